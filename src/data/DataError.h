// A DataError says in one sentence what is wrong with data that came from outside the program.
#pragma once

#include <stdexcept>

class DataError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// Gives the number back if it is whole and within its bounds. If not, the DataError says that
// `what` can't be so.
int within(double number, int least, int most, const char* what);
