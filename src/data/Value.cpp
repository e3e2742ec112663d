/*
 * Builds Values and looks into them. Text, XML, containers and number lists are moved into shared
 * constant storage, so copying a Value copies a pointer; the small kinds and Bytes sit in the
 * variant itself. The accessors test which kind is held and answer a mismatch with a null pointer,
 * a fallback or an empty result, so that callers can look without checking first.
 */
#include "data/Value.h"

#include <cmath>

namespace {

// The range of 29 bits with a sign: -268435456 to 268435455. Amf3Writer keeps just those bits of
// an integer.
constexpr int smallestInteger = -(1 << 28), largestInteger = (1 << 28) - 1;

template <class T>
std::shared_ptr<const T> share(T&& value) {
    // Callers must pass an rvalue, so that T is the plain type and not a reference.
    return std::make_shared<const T>(std::move(value));
}

} // namespace

Value::Value(bool value)
    : held(value) {}

Value::Value(int value) {
    if (value < smallestInteger || value > largestInteger)
        held = double(value);
    else
        held = value;
}

Value::Value(double value)
    : held(value) {}

Value::Value(std::string value)
    : held(share(std::move(value))) {}

// Without this overload a string literal would turn into a bool, since that built-in conversion is
// preferred to making a std::string.
Value::Value(const char* value)
    : Value(std::string(value)) {}

Value::Value(Bytes value)
    : held(std::move(value)) {}

Value::Value(Null value)
    : held(value) {}

Value::Value(Date value)
    : held(value) {}

Value::Value(Xml value)
    : held(share(std::move(value))) {}

Value::Value(Object value)
    : held(share(std::move(value))) {}

Value::Value(Array value)
    : held(share(std::move(value))) {}

Value::Value(Vector value)
    : held(share(std::move(value))) {}

Value::Value(Dictionary value)
    : held(share(std::move(value))) {}

Value::Value(Integers value)
    : held(share(std::move(value))) {}

Value::Value(Unsigneds value)
    : held(share(std::move(value))) {}

Value::Value(Doubles value)
    : held(share(std::move(value))) {}

Value Value::object(std::vector<Entry> entries) {
    return Object{{}, std::move(entries)};
}

Value Value::list(std::vector<Value> items) {
    return Array{std::move(items), {}};
}

Value Value::vector(std::vector<Value> objects) {
    return Vector{std::move(objects), {}};
}

template <class T>
const T* Value::shared() const {
    // The pointer given out owns nothing: it lasts as long as this Value, or a copy, still holds
    // the contents.
    const auto* pointer = std::get_if<Shared<T>>(&held);
    return pointer ? pointer->get() : nullptr;
}

const std::string* Value::text() const {
    return shared<std::string>();
}

const Bytes* Value::bytes() const {
    // This points into the variant itself, so unlike the shared kinds it doesn't outlive this
    // Value through a copy.
    return std::get_if<Bytes>(&held);
}

const Value::Object* Value::object() const {
    return shared<Object>();
}

const Value::Array* Value::array() const {
    return shared<Array>();
}

const Value::Vector* Value::vector() const {
    return shared<Vector>();
}

const Value::Dictionary* Value::dictionary() const {
    return shared<Dictionary>();
}

const Value::Integers* Value::integers() const {
    return shared<Integers>();
}

const Value::Unsigneds* Value::unsigneds() const {
    return shared<Unsigneds>();
}

const Value::Doubles* Value::doubles() const {
    return shared<Doubles>();
}

const Value::Date* Value::date() const {
    return std::get_if<Date>(&held);
}

const Value::Xml* Value::xml() const {
    return shared<Xml>();
}

bool Value::isUndefined() const {
    return std::holds_alternative<Undefined>(held);
}

bool Value::isNull() const {
    return std::holds_alternative<Null>(held);
}

bool Value::isBoolean() const {
    return std::holds_alternative<bool>(held);
}

bool Value::isNumber() const {
    return std::holds_alternative<std::int32_t>(held) || std::holds_alternative<double>(held);
}

double Value::number(double otherwise) const {
    if (const auto* integer = std::get_if<std::int32_t>(&held)) return *integer;
    if (const auto* real = std::get_if<double>(&held)) return *real;
    // Only number counts a Boolean; isNumber is false for it.
    if (const auto* truth = std::get_if<bool>(&held)) return *truth;
    return otherwise;
}

std::string Value::textOr(std::string otherwise) const {
    const std::string* words = text();
    return words ? *words : otherwise;
}

bool Value::truth() const {
    if (isUndefined() || isNull()) return false;
    if (const std::string* words = text()) return !words->empty();
    // The fallback 1 makes the remaining kinds true, even an empty list. NaN is false, and a text
    // such as "0" has already counted as true above.
    const double value = number(1);
    return value != 0 && !std::isnan(value);
}

const Value& Value::operator[](std::string_view name) const {
    // Static, so that the reference stays valid after the call and lookups can be chained:
    // value["a"]["b"] is undefined when "a" is missing.
    static const Value nothing;
    const std::vector<Entry>* entries = nullptr;
    if (const Object* fields = object()) entries = &fields->entries;
    if (const Array* list = array()) entries = &list->named;
    if (entries)
        for (const auto& [key, value] : *entries)
            if (key == name) return value;
    return nothing;
}

const std::vector<Value>& Value::items() const {
    // Shared by all calls, so that a loop over items() of another kind just runs zero times.
    static const std::vector<Value> none;
    if (const Array* list = array()) return list->items;
    if (const Vector* objects = vector()) return objects->items;
    return none;
}
