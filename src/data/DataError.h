// A DataError says in one sentence what is wrong with data that came from outside the program.
#pragma once

#include <stdexcept>

class DataError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};
