/*
 * Narrows a double to an int or reports why it can't.
 */
#include "data/DataError.h"

#include <sstream>

int within(double number, int least, int most, const char* what) {
    // The bounds come first, so that int() only meets numbers that fit; NaN fails them.
    if (number >= least && number <= most && number == int(number)) return int(number);
    std::ostringstream error;
    error << what << " can't be " << number;
    throw DataError(error.str());
}
