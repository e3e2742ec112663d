// What it costs to load the packages of all levels, measured against reading and inflating the same
// files.
#include "Measure.h"
#include "data/Zlib.h"
#include "device/Files.h"
#include "stage/Package.h"

#include <cstdio>

int main() {
    ClassSpace classes;
    double loading = 0, inflating = 0;
    int packages = 0;
    for (const auto& file :
         std::filesystem::directory_iterator(installDirectory() / "assets" / "levels")) {
        // Reads the file as well, just as the other lambda does, so the two differ only in what
        // building the package adds.
        const auto load = [&] { Package(readPackage(readFile(file), file.path()), classes); };
        const auto inflate = [&] { decompress(readFile(file)); };
        // Out of five rounds each side keeps its own shortest time, which need not come from the
        // same round.
        const auto [whole, least] = shortest(
            5, [&] { return milliseconds(load); }, [&] { return milliseconds(inflate); });
        loading += whole;
        inflating += least;
        ++packages;
    }
    // The ratio is one of sums, so large packages weigh more: 10 ms against 5 and 2 against 2 give
    // 12 / 7, about 1.7, and not the mean of 2 and 1.
    std::printf("Loading the packages of %d levels costs %.2f times reading and inflating them "
                "(%.1f ms against %.1f ms for each; the goal is 2)\n",
                packages, loading / inflating, loading / packages, inflating / packages);
}
