// The Registry holds named values for everybody. A name that was never written gives nothing.
#pragma once

#include <any>
#include <functional>
#include <map>
#include <string>
#include <string_view>

class Registry {
public:
    void write(std::string name, std::any value) { values[std::move(name)] = std::move(value); }

    // The value when there is one of exactly that type, else a null pointer.
    template <class Type>
    const Type* read(std::string_view name) const {
        const auto found = values.find(name);
        return found == values.end() ? nullptr : std::any_cast<Type>(&found->second);
    }

    // Whether the name holds true.
    bool flag(std::string_view name) const {
        const bool* value = read<bool>(name);
        return value && *value;
    }

private:
    std::map<std::string, std::any, std::less<>> values;
};
