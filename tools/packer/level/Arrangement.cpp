#include "tools/packer/level/Arrangement.h"

#include "data/DataError.h"

#include <sstream>

namespace {

std::vector<std::string> partsOf(const std::string& key) {
    std::vector<std::string> parts;
    std::istringstream text(key);
    for (std::string part; std::getline(text, part, '_');) parts.push_back(part);
    return parts;
}

std::size_t index(const std::string& digits, std::size_t count, const std::string& key) {
    const bool numeric =
        !digits.empty() && digits.find_first_not_of("0123456789") == std::string::npos;
    const std::size_t number = numeric ? std::stoul(digits) : 0;
    if (number < 1 || number > count) throw DataError("no arrangement has the key " + key);
    return number - 1;
}

} // namespace

Arrangement::Arrangement(const Scene& scene) {
    for (std::size_t slide = 0; slide < scene.slides.size(); ++slide)
        slots.push_back({slide, std::size_t(scene.slides[slide].firstOption - 1), 0});
}

Arrangement::Arrangement(const Scene& scene, const std::string& key) {
    std::vector<std::string> parts = partsOf(key);
    if (parts.size() == scene.slides.size() + 1) {
        initialState = index(parts.front(), scene.initialStates.size(), key);
        parts.erase(parts.begin());
    }
    if (parts.size() != scene.slides.size()) throw DataError("no arrangement has the key " + key);
    for (const std::string& part : parts) {
        Choice choice;
        choice.slide = index(part.substr(0, 1), scene.slides.size(), key);
        const auto& options = scene.slides[choice.slide].options;
        const std::string number = part.substr(1);
        // "12" is option 12 where there are as many, else option 1 in state 2.
        std::size_t digits = number.size();
        while (digits > 1 && std::stoul(number.substr(0, digits)) > options.size()) --digits;
        choice.option = index(number.substr(0, digits), options.size(), key);
        if (digits < number.size())
            choice.state = index(number.substr(digits), options[choice.option].states.size(), key);
        slots.push_back(choice);
    }
}
