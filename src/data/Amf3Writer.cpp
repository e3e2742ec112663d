/*
 * Turns a Value and what is nested in it into AMF3 bytes, depth first. The type held picks the put
 * that writes it, and containers call write again for their parts. Strings, classes and objects
 * are numbered in three separate tables by first appearance, and a repeat is written as its
 * number. A reader counts along in the same way, so things must enter the tables in the order in
 * which they reach the bytes.
 */
#include "data/Amf3.h"

#include "data/Amf3Format.h"
#include "data/DataError.h"

#include <bit>
#include <map>
#include <tuple>
#include <unordered_map>

// The largest number that fits into 29 bits.
constexpr std::size_t largestCompact = (1 << 29) - 1;

// Knows what has been written, so that nothing is written twice.
class Amf3Writer {
public:
    void write(const Value& value) {
        std::visit([this](const auto& held) { put(held); }, value.held);
    }

    std::vector<std::uint8_t> bytes;

private:
    template <class T>
    using Shared = std::shared_ptr<const T>;

    void put(Value::Undefined) { bytes.push_back(undefinedMarker); }
    void put(Value::Null) { bytes.push_back(nullMarker); }
    void put(bool truth) { bytes.push_back(truth ? trueMarker : falseMarker); }

    void put(std::int32_t integer) {
        bytes.push_back(integerMarker);
        // The mask keeps the low 29 bits of the two's complement form, so -1 becomes 0x1fffffff.
        // The sign survives because Value's int constructor stores larger magnitudes as doubles.
        compact(std::uint32_t(integer) & largestCompact);
    }

    void put(double number) {
        bytes.push_back(doubleMarker);
        fixed(number);
    }

    void put(const Shared<std::string>& text) {
        bytes.push_back(stringMarker);
        string(*text);
    }

    void put(Value::Date date) {
        bytes.push_back(dateMarker);
        // The low bit 1 says that the date itself follows, not a reference.
        compact(1);
        fixed(date.milliseconds);
        ++objectCount;
    }

    void put(const Shared<Value::Xml>& xml) {
        if (repeats(xml->legacy ? legacyXmlMarker : xmlMarker, xml.get())) return;
        length(xml->text.size());
        bytes.insert(bytes.end(), xml->text.begin(), xml->text.end());
    }

    void put(const Bytes& content) {
        // Slices may begin at the same byte, so the size is part of the identity too.
        if (repeats(bytesMarker, content.data(), content.size())) return;
        length(content.size());
        bytes.insert(bytes.end(), content.begin(), content.end());
    }

    void put(const Shared<Value::Array>& array) {
        if (repeats(arrayMarker, array.get())) return;
        length(array->items.size());
        // The named entries and their end mark come before the items, even when there are none.
        entries(array->named);
        for (const Value& item : array->items) write(item);
    }

    // Classes are written without members of their own, so that every object names its entries.
    void put(const Shared<Value::Object>& object) {
        if (repeats(objectMarker, object.get())) return;
        const auto [known, isNew] = classes.try_emplace(object->className, classes.size());
        // The bits of 0b1011, from the lowest: no object reference, a class described here, not
        // externalizable, and dynamic; the zero above them is the count of fixed members. A known
        // class takes its number and the bits 01, so class 3 gives 13.
        compact(isNew ? 0b1011 : known->second << 2 | 1);
        if (isNew) name(object->className);
        entries(object->entries);
    }

    void put(const Shared<Value::Vector>& vector) {
        if (repeats(vectorMarker, vector.get())) return;
        length(vector->items.size());
        bytes.push_back(0);
        name(vector->className);
        for (const Value& item : vector->items) write(item);
    }

    void put(const Shared<Value::Dictionary>& dictionary) {
        if (repeats(dictionaryMarker, dictionary.get())) return;
        length(dictionary->entries.size());
        bytes.push_back(0);
        for (const auto& [key, value] : dictionary->entries) {
            write(key);
            write(value);
        }
    }

    void put(const Shared<Value::Integers>& integers) { numbers(integersMarker, *integers); }
    void put(const Shared<Value::Unsigneds>& unsigneds) { numbers(unsignedsMarker, *unsigneds); }
    void put(const Shared<Value::Doubles>& doubles) { numbers(doublesMarker, *doubles); }

    template <class Number>
    void numbers(Marker marker, const std::vector<Number>& numbers) {
        // The vector is passed on by reference from the shared pointer, so its address is the same
        // wherever that pointer is shared.
        if (repeats(marker, &numbers)) return;
        length(numbers.size());
        bytes.push_back(0);
        for (const Number number : numbers) fixed(number);
    }

    // Begins a value that may have been written before: then a reference to it is all it takes.
    bool repeats(Marker marker, const void* identity, std::size_t size = 0) {
        bytes.push_back(marker);
        // The number is given before the contents are written, so a container comes before its
        // parts. In a list that holds one object twice, the list is 0 and the object 1, and the
        // second time compact(2) stands for the object. Addresses can serve as keys because the
        // Value being written keeps its parts alive.
        const auto [known, isNew] = objects.try_emplace({marker, identity, size}, objectCount);
        if (isNew)
            ++objectCount;
        else
            compact(known->second << 1);
        // True means that the reference is complete and the caller must add nothing.
        return !isNew;
    }

    void entries(const std::vector<Value::Entry>& entries) {
        for (const auto& [key, value] : entries) {
            // An empty name is the mark that ends the entries, so a reader would stop here.
            if (key.empty()) throw DataError("an entry without a name can't be written");
            name(key);
            write(value);
        }
        string("");
    }

    void name(const std::string& text) {
        if (text.size() > longestName) throw DataError("a name is too long to be written");
        string(text);
    }

    void string(const std::string& text) {
        // Empty text is never numbered: it is always the single byte 1, which also ends a run of
        // entries. Names and text values share one table.
        if (!text.empty()) {
            const auto [known, isNew] = strings.try_emplace(text, strings.size());
            if (!isNew) return compact(known->second << 1);
        }
        length(text.size());
        bytes.insert(bytes.end(), text.begin(), text.end());
    }

    void length(std::size_t length) { compact(length << 1 | 1); }

    void compact(std::size_t number) {
        if (number > largestCompact) throw DataError("the data is too large to be written");
        const auto more = [&](int shift) { bytes.push_back(std::uint8_t(number >> shift | 0x80)); };
        // Seven bits go into each byte, highest first, and 0x80 says that another byte follows:
        // 300 becomes 82 2c in hexadecimal. Beyond 21 bits there are four bytes, the last of which
        // carries eight bits, so 7 + 7 + 7 + 8 makes 29.
        if (number > 0x1fffff) {
            more(22);
            more(15);
            more(8);
            bytes.push_back(std::uint8_t(number));
        } else {
            if (number > 0x3fff) more(14);
            if (number > 0x7f) more(7);
            bytes.push_back(number & 0x7f);
        }
    }

    template <class Number>
    void fixed(Number number) {
        const auto bits = std::bit_cast<Bits<Number>>(number);
        // The highest byte goes first. The shift must be signed, since the loop ends when it drops
        // below 0.
        for (int shift = 8 * sizeof bits - 8; shift >= 0; shift -= 8)
            bytes.push_back(std::uint8_t(bits >> shift));
    }

    std::unordered_map<std::string, std::size_t> strings;
    std::unordered_map<std::string, std::size_t> classes;
    std::map<std::tuple<Marker, const void*, std::size_t>, std::size_t> objects;
    std::size_t objectCount = 0; // dates, which are always written anew, count too
};

Bytes writeAmf3(const Value& value) {
    // The tables belong to one run of data, so each call needs a writer of its own.
    Amf3Writer writer;
    writer.write(value);
    return Bytes(std::move(writer.bytes));
}
