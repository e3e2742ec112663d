#include "stage/Registry.h"

// Pointers that `read` gave for this name end here; an unknown name changes nothing.
void Registry::erase(std::string_view name) {
    if (const auto found = values.find(name); found != values.end()) values.erase(found);
}
