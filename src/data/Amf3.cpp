/*
 * Turns AMF3 bytes into a tree of values, and such a tree back into bytes. The reader takes a
 * marker, lets it choose how the rest is read and comes back to read() for values held inside; the
 * writer goes the same way through write() and the put() for each kind. Both number strings,
 * objects and classes in the order of their first appearance, because a later reference is just
 * such a number. The two sides must therefore count alike, and a change to one needs its match in
 * the other.
 */
#include "data/Amf3.h"

#include "data/DataError.h"

#include <algorithm>
#include <bit>
#include <map>
#include <tuple>
#include <type_traits>
#include <unordered_map>

namespace {

// The place in this list is the byte in the data, from 0 for undefined to 17 for dictionaries, so
// the order must stay.
enum Marker : std::uint8_t {
    undefinedMarker,
    nullMarker,
    falseMarker,
    trueMarker,
    integerMarker,
    doubleMarker,
    stringMarker,
    legacyXmlMarker,
    dateMarker,
    arrayMarker,
    objectMarker,
    xmlMarker,
    bytesMarker,
    integersMarker,
    unsignedsMarker,
    doublesMarker,
    vectorMarker,
    dictionaryMarker
};

// Far deeper than any file of the game, and shallow enough for whoever walks through the values.
constexpr int deepestNesting = 100;

// A name is copied to every place that refers to it, so a long one could fill the memory.
constexpr std::size_t longestName = 1000;

// The highest number that fits in 29 bits, 536870911.
constexpr std::size_t largestCompact = (1 << 29) - 1;

// std::bit_cast needs both sides to be equally wide, here four or eight bytes.
template <class Number>
using Bits = std::conditional_t<sizeof(Number) == 8, std::uint64_t, std::uint32_t>;

// The caller makes sure that enough bytes follow. The first one ends up highest: 3f f0 and six
// zero bytes give 1.0 as a double.
template <class Number>
Number bigEndian(const std::uint8_t* from) {
    Bits<Number> bits = 0;
    for (std::size_t i = 0; i < sizeof bits; ++i) bits = bits << 8 | from[i];
    return std::bit_cast<Number>(bits);
}

// Goes through the bytes once from front to back. Its tables grow as strings, objects and classes
// turn up, while `depth` and `deepest` bound the nesting, also of what is merely referred to.
class Amf3Reader {
public:
    explicit Amf3Reader(const Bytes& bytes)
        : bytes(bytes) {}

    Value read() {
        const std::uint8_t marker = byte();
        switch (marker) {
        case undefinedMarker:
            return Value();
        case nullMarker:
            return Value::Null();
        case falseMarker:
            return false;
        case trueMarker:
            return true;
        case integerMarker:
            // The shifts carry bit 28, the sign, to the top and back down: 0x1fffffff becomes
            // 0xfffffff8 and then -1.
            return int(compact() << 3) >> 3;
        case doubleMarker:
            return real();
        case stringMarker:
            return string();
        case dateMarker:
            return once([&](std::size_t) { return Value::Date{real()}; });
        case legacyXmlMarker:
        case xmlMarker:
            return once([&](std::size_t length) {
                const Bytes text = take(length);
                // The flag remembers which of the two markers it was, so that the writer can
                // choose the same one again.
                return Value::Xml{{text.begin(), text.end()}, marker == legacyXmlMarker};
            });
        case arrayMarker:
            return once([&](std::size_t count) { return array(count); });
        case objectMarker:
            return once([&](std::size_t head) { return object(head); });
        case bytesMarker:
            return once([&](std::size_t length) { return take(length); });
        case integersMarker:
            return once([&](std::size_t count) { return numbers<std::int32_t>(count); });
        case unsignedsMarker:
            return once([&](std::size_t count) { return numbers<std::uint32_t>(count); });
        case doublesMarker:
            return once([&](std::size_t count) { return numbers<double>(count); });
        case vectorMarker:
            return once([&](std::size_t count) { return vector(count); });
        case dictionaryMarker:
            return once([&](std::size_t count) { return dictionary(count); });
        default:
            fail("there is no kind of value " + std::to_string(marker));
        }
    }

private:
    // Added before its value is read and filled in afterwards. `levels` tells how many objects
    // deep the value goes, itself included.
    struct Known {
        Value value; // undefined as long as it is being read
        int levels = 0;
    };

    struct Traits {
        std::string className;
        std::vector<std::string> members;
        bool dynamic;
    };

    [[noreturn]] void fail(const std::string& what) const {
        throw DataError("byte " + std::to_string(position) + ": " + what);
    }

    // Makes sure that `count` things of at least `size` bytes can still follow.
    void expect(std::size_t count, std::size_t size = 1) const {
        const std::size_t left = bytes.size() - position;
        // Dividing what is left can't overflow, as multiplying the count could. With 20 bytes
        // left, two doubles pass and three don't.
        if (count > left / size)
            fail("a size of " + std::to_string(count * size) + " where " + std::to_string(left) +
                 " are left");
    }

    std::uint8_t byte() {
        expect(1);
        return bytes.data()[position++];
    }

    Bytes take(std::size_t length) {
        expect(length);
        position += length;
        return bytes.slice(position - length, length);
    }

    // A number of 29 bits: seven in each byte that another one follows, eight in the fourth.
    std::uint32_t compact() {
        std::uint32_t number = 0;
        // Bytes 81 00 give 1 and then 1 << 7, which is 128; the second byte is below 80, so the
        // number ends there.
        for (int count = 1; count < 4; ++count) {
            const std::uint8_t next = byte();
            number = number << 7 | (next & 0x7f);
            if (next < 0x80) return number;
        }
        return number << 8 | byte();
    }

    template <class Number>
    std::vector<Number> numbers(std::size_t count) {
        byte(); // whether the vector may grow, which means nothing here
        // Comes before the vector is made, so that a false count can't claim more memory than the
        // data accounts for.
        expect(count, sizeof(Number));
        std::vector<Number> found(count);
        for (Number& number : found) {
            number = bigEndian<Number>(bytes.data() + position);
            position += sizeof(Number);
        }
        return found;
    }

    double real() {
        expect(1, sizeof(double));
        position += sizeof(double);
        return bigEndian<double>(bytes.data() + position - sizeof(double));
    }

    // The result may lie in `strings`, which moves as it grows, so a caller has to copy it or take
    // its text before reading on.
    const Value& string() {
        static const Value empty("");
        const std::uint32_t head = compact();
        if (head & 1) {
            // The empty string gets no place in the table; giving it one would shift the numbers
            // of the strings after it.
            if (head == 1) return empty;
            const Bytes text = take(head >> 1);
            return strings.emplace_back(std::string(text.begin(), text.end()));
        }
        if (head >> 1 >= strings.size()) fail("there is no string " + std::to_string(head >> 1));
        return strings[head >> 1];
    }

    const std::string& name() {
        const std::string& text = *string().text();
        if (text.size() > longestName) fail("a name is too long");
        return text;
    }

    // Reads a value that others can refer to, or finds the one that is referred to.
    template <class Read>
    Value once(Read read) {
        // The lowest bit is 1 for a new value and 0 for a reference. The rest is a length, a count
        // or flags, or else the number of an earlier object.
        const std::uint32_t head = compact();
        if (!(head & 1)) return recall(head >> 1);

        // `deepest` starts afresh to measure this value alone; the former maximum is merged back
        // in at the end.
        const int outer = std::exchange(deepest, depth);
        descend(1);
        const std::size_t index = objects.size();
        // The place is taken before the content is read, since the objects inside get the numbers
        // after it.
        objects.emplace_back();
        ++depth;
        Value value = read(head >> 1);
        --depth;
        // For an array that holds an empty array, read at depth 0, `deepest` is 2 here, which
        // makes 2 levels; the inner one got 2 - 1 = 1. The index is used because `objects` may
        // have moved meanwhile.
        objects[index] = {value, deepest - depth};
        deepest = std::max(deepest, outer);
        return value;
    }

    const Value& recall(std::size_t index) {
        if (index >= objects.size()) fail("there is no object " + std::to_string(index));
        const Known& known = objects[index];
        // Still undefined means that its reading hasn't ended: array 0 with a reference to 0
        // inside fails here instead of forming a loop.
        if (known.value.isUndefined()) fail("an object holds itself");
        // A reference counts with its full height, or a few bytes could stack references into a
        // tree far deeper than the limit.
        descend(known.levels);
        return known.value;
    }

    void descend(int levels) {
        deepest = std::max(deepest, depth + levels);
        if (deepest > deepestNesting) fail("values are nested too deep");
    }

    std::vector<Value::Entry> entries() {
        std::vector<Value::Entry> found;
        while (true) {
            const std::string& key = name();
            if (key.empty()) return found;
            // read() may add to `strings`, yet `key` stays good: the table moves its values, but
            // the text itself sits behind a shared pointer.
            found.emplace_back(key, read());
        }
    }

    // Room is never reserved by the count alone: a few bytes could ask for it many times over.
    std::vector<Value> items(std::size_t count) {
        expect(count);
        std::vector<Value> found;
        while (found.size() < count) found.push_back(read());
        return found;
    }

    Value array(std::size_t count) {
        // An item takes at least its marker byte, so an impossible count fails before the named
        // entries are read.
        expect(count);
        Value::Array array;
        array.named = entries();
        array.items = items(count);
        return array;
    }

    Value vector(std::size_t count) {
        byte(); // as above
        Value::Vector vector;
        vector.className = name();
        vector.items = items(count);
        return vector;
    }

    Value dictionary(std::size_t count) {
        byte(); // whether its keys are weak
        // A key and its value take at least one byte each.
        expect(count, 2);
        Value::Dictionary dictionary;
        while (dictionary.entries.size() < count) {
            Value key = read();
            dictionary.entries.emplace_back(std::move(key), read());
        }
        return dictionary;
    }

    Value object(std::uint32_t head) {
        // The pointer is copied because reading the members may add classes and move the table.
        const std::shared_ptr<const Traits> traits = traitsOf(head);
        Value::Object object;
        object.className = traits->className;
        for (const std::string& member : traits->members)
            object.entries.emplace_back(member, read());
        if (traits->dynamic)
            for (Value::Entry& entry : entries()) object.entries.push_back(std::move(entry));
        return object;
    }

    // once() has already removed the lowest bit. What is left holds, from below, whether the class
    // is new, whether it has its own form, whether it is dynamic, and the member count. The
    // writer's 0b1011 arrives as 0b101: a new, dynamic class without members.
    std::shared_ptr<const Traits> traitsOf(std::uint32_t head) {
        if (!(head & 1)) {
            if (head >> 1 >= classes.size()) fail("there is no class " + std::to_string(head >> 1));
            return classes[head >> 1];
        }
        if (head & 2) fail("the object has a form of its own, which only its maker can read");

        Traits traits;
        traits.dynamic = head & 4;
        traits.className = name();
        const std::size_t count = head >> 3;
        expect(count);
        while (traits.members.size() < count) {
            traits.members.push_back(name());
            if (traits.members.back().empty()) fail("a member has no name");
        }
        // The class has its number before the object's values are read, so objects inside can
        // already refer to it.
        return classes.emplace_back(std::make_shared<Traits>(std::move(traits)));
    }

    // This is no copy, so the buffer must outlive the reader.
    const Bytes& bytes;
    std::size_t position = 0;
    int depth = 0;   // how many values are open around the present one
    int deepest = 0; // and how many there were at most since the innermost of them was opened
    std::vector<Value> strings;
    std::vector<Known> objects;
    std::vector<std::shared_ptr<const Traits>> classes;
};

} // namespace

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
        // The mask keeps the low 29 bits: -1 goes out as 0x1fffffff, which the reader's shifts
        // turn back into -1.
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
        compact(1);
        fixed(date.milliseconds);
        // The reader numbers dates as well; without this, references to later objects would point
        // one place too early.
        ++objectCount;
    }

    void put(const Shared<Value::Xml>& xml) {
        if (repeats(xml->legacy ? legacyXmlMarker : xmlMarker, xml.get())) return;
        length(xml->text.size());
        bytes.insert(bytes.end(), xml->text.begin(), xml->text.end());
    }

    void put(const Bytes& content) {
        // Slices of one buffer can begin at the same address, so the size belongs to the identity:
        // the first 4 bytes and the first 8 are different values.
        if (repeats(bytesMarker, content.data(), content.size())) return;
        length(content.size());
        bytes.insert(bytes.end(), content.begin(), content.end());
    }

    void put(const Shared<Value::Array>& array) {
        // Comes before the items, so that the array gets its number ahead of the objects inside,
        // just as the reader counts.
        if (repeats(arrayMarker, array.get())) return;
        length(array->items.size());
        entries(array->named);
        for (const Value& item : array->items) write(item);
    }

    // Classes are written without members of their own, so that every object names its entries.
    void put(const Shared<Value::Object>& object) {
        if (repeats(objectMarker, object.get())) return;
        const auto [known, isNew] = classes.try_emplace(object->className, classes.size());
        // A new class is 0b1011: object in full, class in full, no form of its own, dynamic, and
        // no members. For known class 3 it is 3 << 2 | 1 = 13: object in full, class by number.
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
        if (repeats(marker, &numbers)) return;
        length(numbers.size());
        bytes.push_back(0);
        for (const Number number : numbers) fixed(number);
    }

    // Begins a value that may have been written before: then a reference to it is all it takes.
    bool repeats(Marker marker, const void* identity, std::size_t size = 0) {
        bytes.push_back(marker);
        // The address stands for the value, so the tree must stay alive and unchanged while it is
        // written. A known entry keeps its first number; equal content at another address is
        // written again.
        const auto [known, isNew] = objects.try_emplace({marker, identity, size}, objectCount);
        if (isNew)
            ++objectCount;
        else
            compact(known->second << 1);
        return !isNew;
    }

    void entries(const std::vector<Value::Entry>& entries) {
        for (const auto& [key, value] : entries) {
            // The reader takes an empty name for the end of the list and would misread what
            // follows.
            if (key.empty()) throw DataError("an entry without a name can't be written");
            name(key);
            write(value);
        }
        string("");
    }

    void name(const std::string& text) {
        // The reader refuses longer names.
        if (text.size() > longestName) throw DataError("a name is too long to be written");
        string(text);
    }

    void string(const std::string& text) {
        // The empty string stays out of the table, as in the reader, and goes out as the single
        // byte 1.
        if (!text.empty()) {
            const auto [known, isNew] = strings.try_emplace(text, strings.size());
            if (!isNew) return compact(known->second << 1);
        }
        length(text.size());
        bytes.insert(bytes.end(), text.begin(), text.end());
    }

    // The lowest bit says that the content follows: 5 becomes 11. The shift leaves 28 bits for the
    // length, so 268435455 is the most.
    void length(std::size_t length) { compact(length << 1 | 1); }

    void compact(std::size_t number) {
        if (number > largestCompact) throw DataError("the data is too large to be written");
        const auto more = [&](int shift) { bytes.push_back(std::uint8_t(number >> shift | 0x80)); };
        // Beyond 21 bits all four bytes are needed, and the last one carries eight bits, so the
        // shifts are 22, 15 and 8.
        if (number > 0x1fffff) {
            more(22);
            more(15);
            more(8);
            bytes.push_back(std::uint8_t(number));
        } else {
            // 128 becomes 81 00, and 16384 becomes 81 80 00.
            if (number > 0x3fff) more(14);
            if (number > 0x7f) more(7);
            bytes.push_back(number & 0x7f);
        }
    }

    template <class Number>
    void fixed(Number number) {
        // Writes the highest byte first, as bigEndian() expects it.
        const auto bits = std::bit_cast<Bits<Number>>(number);
        for (int shift = 8 * sizeof bits - 8; shift >= 0; shift -= 8)
            bytes.push_back(std::uint8_t(bits >> shift));
    }

    std::unordered_map<std::string, std::size_t> strings;
    std::unordered_map<std::string, std::size_t> classes;
    std::map<std::tuple<Marker, const void*, std::size_t>, std::size_t> objects;
    std::size_t objectCount = 0; // dates, which are always written anew, count too
};

// Bytes after the first value are not looked at.
Value readAmf3(const Bytes& bytes) {
    return Amf3Reader(bytes).read();
}

// Throws a DataError for an entry without a name, a name that is too long or a size that doesn't
// fit.
Bytes writeAmf3(const Value& value) {
    Amf3Writer writer;
    writer.write(value);
    return Bytes(std::move(writer.bytes));
}
