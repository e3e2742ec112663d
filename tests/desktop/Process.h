// A Process is another program, which a test has started. It never outlives the test, however that
// ends.
#pragma once

#include <optional>
#include <string>
#include <sys/types.h>
#include <vector>

class Process {
public:
    // The environment is all that it gets, as NAME=value: nothing of the test's own is passed on.
    explicit Process(std::vector<std::string> command, std::vector<std::string> environment = {});
    ~Process();
    Process(const Process&) = delete;
    Process& operator=(const Process&) = delete;

    // All that it has written so far, to either output.
    std::string output() const;
    bool said(const std::string& words) const { return output().find(words) != std::string::npos; }

    // Nothing while it runs. A signal counts as 128 and its number, as in a shell.
    std::optional<int> exitCode();

private:
    const int outputFile;
    pid_t id = 0;
    std::optional<int> code;
};
