// A Value is one piece of the data that the game keeps in files: the level table, the progress
// record, a whole content package. It can hold whatever AMF3 can say.
#pragma once

#include "data/Bytes.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

class Value {
public:
    struct Undefined {};
    struct Null {};
    struct Date {
        double milliseconds = 0;
    };
    struct Xml {
        std::string text;
        bool legacy = false; // of the older of the two kinds that AMF3 has
    };
    using Entry = std::pair<std::string, Value>;

    // Named entries in the order in which they were written.
    struct Object {
        std::string className;
        std::vector<Entry> entries;
    };

    // A list; `named` holds the entries of an array that also has text keys.
    struct Array {
        std::vector<Value> items;
        std::vector<Entry> named;
    };

    // A list of objects of one class, which may have no name: the form of the level table.
    struct Vector {
        std::vector<Value> items;
        std::string className;
    };

    struct Dictionary {
        std::vector<std::pair<Value, Value>> entries;
    };

    using Integers = std::vector<std::int32_t>;
    using Unsigneds = std::vector<std::uint32_t>;
    using Doubles = std::vector<double>;

    Value() = default; // undefined
    Value(bool value);
    Value(int value); // a double where AMF3 integers, of 29 bits, are too small for it
    Value(double value);
    Value(std::string value);
    Value(const char* value);
    Value(Bytes value);
    Value(Null value);
    Value(Date value);
    Value(Xml value);
    Value(Object value);
    Value(Array value);
    Value(Vector value);
    Value(Dictionary value);
    Value(Integers value);
    Value(Unsigneds value);
    Value(Doubles value);

    static Value object(std::vector<Entry> entries);
    static Value list(std::vector<Value> items);
    static Value vector(std::vector<Value> objects);

    // Each gives a null pointer when the value is of another kind.
    const std::string* text() const;
    const Bytes* bytes() const;
    const Object* object() const;
    const Array* array() const;
    const Vector* vector() const;
    const Dictionary* dictionary() const;
    const Integers* integers() const;
    const Unsigneds* unsigneds() const;
    const Doubles* doubles() const;
    const Date* date() const;
    const Xml* xml() const;

    bool isUndefined() const;
    bool isNull() const;
    bool isBoolean() const;
    bool isNumber() const; // an integer or a double

    // The number, or `otherwise` when this is none. A Boolean counts as 0 or 1.
    double number(double otherwise = 0) const;

    // The text, or `otherwise` when this is none.
    std::string textOr(std::string otherwise) const;

    // False for nothing: undefined, null, 0, and a text without a letter.
    bool truth() const;

    // The entry of an object or of an array under a name; undefined when there is none.
    const Value& operator[](std::string_view name) const;

    // The items of an array or of a vector of objects; none for any other kind.
    const std::vector<Value>& items() const;

private:
    friend class Amf3Writer;

    template <class T>
    using Shared = std::shared_ptr<const T>;

    template <class T>
    const T* shared() const; // a null pointer when the value is of another kind

    std::variant<Undefined, Null, bool, std::int32_t, double, Shared<std::string>, Date,
                 Shared<Xml>, Bytes, Shared<Object>, Shared<Array>, Shared<Vector>,
                 Shared<Dictionary>, Shared<Integers>, Shared<Unsigneds>, Shared<Doubles>>
        held;
};
