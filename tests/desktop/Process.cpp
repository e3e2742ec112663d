/*
 * Starts a program by fork and exec and collects both its outputs in a file in memory. Unlike a
 * pipe, that file can't fill up and stall a program whose output nobody reads. The exit code is
 * fetched on request and kept, and the destructor kills what still runs.
 */
#include "desktop/Process.h"

#include <csignal>
#include <cstdio>
#include <fstream>
#include <iterator>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <system_error>
#include <unistd.h>

namespace {

// The pointers lead into the strings themselves, so these must stay unchanged until exec. The null
// at the end is how exec finds the end of the list.
std::vector<char*> pointersTo(std::vector<std::string>& words) {
    std::vector<char*> pointers;
    for (std::string& word : words) pointers.push_back(word.data());
    pointers.push_back(nullptr);
    return pointers;
}

} // namespace

Process::Process(std::vector<std::string> command, std::vector<std::string> environment)
    : outputFile(memfd_create("output", MFD_CLOEXEC)) {
    const std::vector<char*> words = pointersTo(command), variables = pointersTo(environment);
    id = fork();
    if (id < 0) throw std::system_error(errno, std::generic_category(), command.front());
    if (id > 0) return;

    prctl(PR_SET_PDEATHSIG, SIGKILL); // a test that is killed runs no destructor
    // The copies made by dup2 lack the close-on-exec flag, so they stay open in the program while
    // outputFile itself closes.
    dup2(outputFile, STDOUT_FILENO);
    dup2(outputFile, STDERR_FILENO);
    execvpe(words.front(), words.data(), variables.data());
    std::perror(words.front());
    // Reached only if exec fails. _exit skips the exit handlers and buffers copied from the test;
    // 127 is what a shell gives for an unknown command.
    _exit(127);
}

Process::~Process() {
    // Once exitCode has collected the process, its id may belong to another, so the signal is sent
    // only without a code.
    if (!exitCode()) {
        kill(id, SIGKILL);
        waitpid(id, nullptr, 0);
    }
    close(outputFile);
}

// Opened anew, so that reading doesn't move the place where the program writes.
std::string Process::output() const {
    std::ifstream file("/proc/self/fd/" + std::to_string(outputFile));
    return {std::istreambuf_iterator<char>(file), {}};
}

// waitpid hands out a status once, so it is stored for later calls. Death by SIGKILL, number 9,
// gives 137.
std::optional<int> Process::exitCode() {
    if (int status; !code && waitpid(id, &status, WNOHANG) == id)
        code = WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
    return code;
}
