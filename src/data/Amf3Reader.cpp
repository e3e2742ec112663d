/*
 * Builds a tree of values from AMF3 bytes in a single pass. read() takes a marker, and the
 * function that it picks comes back to read() for values held inside. Kinds that can be referred
 * to go through once(), which numbers them in order of appearance; strings and classes have tables
 * of their own. Sizes are checked against the bytes left before anything is taken, and a failure
 * leaves as a DataError without a partial result.
 */
#include "data/Amf3.h"

#include "data/Amf3Format.h"
#include "data/DataError.h"

#include <algorithm>
#include <bit>

namespace {

// Far deeper than any file of the game, and shallow enough for whoever walks through the values.
constexpr int deepestNesting = 100;

// Takes the first byte as the highest, whatever the machine's own order: 00 00 01 02 gives 258 as
// a whole number. The caller checks that the bytes are there.
template <class Number>
Number bigEndian(const std::uint8_t* from) {
    Bits<Number> bits = 0;
    for (std::size_t i = 0; i < sizeof bits; ++i) bits = bits << 8 | from[i];
    return std::bit_cast<Number>(bits);
}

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
            // The highest of the 29 bits is the sign: 0x10000000 becomes 0x80000000 and then
            // -268435456.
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
    struct Known {
        Value value; // undefined as long as it is being read
        int levels = 0;
    };

    // What objects of one class share: the member names, in the order in which the values follow,
    // and whether named entries come after them.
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
        // With 7 bytes left, 7 / 4 allows one number of four bytes; a product could overflow for a
        // huge count.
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
        // Stops at the first byte below 80 or after the fourth: ff ff ff ff sets all 29 bits.
        for (int count = 1; count < 4; ++count) {
            const std::uint8_t next = byte();
            number = number << 7 | (next & 0x7f);
            if (next < 0x80) return number;
        }
        return number << 8 | byte();
    }

    template <class Number>
    std::vector<Number> numbers(std::size_t count) {
        byte(); // whether it may grow, which means nothing here
        // Guards both the allocation and the loop, which reads without further checks.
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

    const Value& string() {
        static const Value empty("");
        const std::uint32_t head = compact();
        if (head & 1) {
            // A head of 1 is a new string of length 0. It isn't added to the table, so it doesn't
            // use up a number.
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
        const std::uint32_t head = compact();
        if (!(head & 1)) return recall(head >> 1);

        // Puts the enclosing value's maximum aside, so that `deepest` can measure this value
        // alone.
        const int outer = std::exchange(deepest, depth);
        descend(1);
        const std::size_t index = objects.size();
        // Reserves this value's number before the objects inside take theirs; until it is filled
        // in, its undefined value marks it as open.
        objects.emplace_back();
        ++depth;
        Value value = read(head >> 1);
        --depth;
        // An empty array read at depth 3 raises `deepest` to 4 and so has one level. A later
        // reference adds these levels to the depth at which it stands.
        objects[index] = {value, deepest - depth};
        deepest = std::max(deepest, outer);
        return value;
    }

    const Value& recall(std::size_t index) {
        if (index >= objects.size()) fail("there is no object " + std::to_string(index));
        const Known& known = objects[index];
        // Values that come through once() are not undefined when finished, so this one is still
        // open around the reference.
        if (known.value.isUndefined()) fail("an object holds itself");
        // Without this, each new array could refer to the one before and deepen the tree
        // unnoticed.
        descend(known.levels);
        return known.value;
    }

    void descend(int levels) {
        // With 99 values open, one more level passes and two fail.
        deepest = std::max(deepest, depth + levels);
        if (deepest > deepestNesting) fail("values are nested too deep");
    }

    std::vector<Value::Entry> entries() {
        std::vector<Value::Entry> found;
        while (true) {
            const std::string& key = name();
            // The empty name closes the list and has no value after it.
            if (key.empty()) return found;
            // `key` outlasts the growth of `strings` during read(), as the text is held through a
            // shared pointer.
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
        expect(count);
        Value::Array array;
        array.named = entries();
        array.items = items(count);
        return array;
    }

    Value vector(std::size_t count) {
        byte(); // whether it may grow
        Value::Vector vector;
        vector.className = name();
        vector.items = items(count);
        return vector;
    }

    Value dictionary(std::size_t count) {
        byte(); // whether its keys are weak
        // Two bytes are the least for an entry, one marker for the key and one for the value.
        expect(count, 2);
        Value::Dictionary dictionary;
        while (dictionary.entries.size() < count) {
            Value key = read();
            dictionary.entries.emplace_back(std::move(key), read());
        }
        return dictionary;
    }

    Value object(std::uint32_t head) {
        // Keeps its own pointer, since objects among the members may add to `classes` and move it.
        const std::shared_ptr<const Traits> traits = traitsOf(head);
        Value::Object object;
        object.className = traits->className;
        for (const std::string& member : traits->members)
            object.entries.emplace_back(member, read());
        // Dynamic entries follow the values of the fixed members, so the order of these two steps
        // is that of the data.
        if (traits->dynamic)
            for (Value::Entry& entry : entries()) object.entries.push_back(std::move(entry));
        return object;
    }

    std::shared_ptr<const Traits> traitsOf(std::uint32_t head) {
        // once() has shifted the head, so its lowest bit now tells a new class from a known one: 6
        // refers to class 3, while 5 is a new, dynamic class without members.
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
        return classes.emplace_back(std::make_shared<Traits>(std::move(traits)));
    }

    // Refers to the caller's buffer, which must outlive the reader.
    const Bytes& bytes;
    std::size_t position = 0;
    int depth = 0;   // how many values are open around the present one
    int deepest = 0; // and how many there were at most since the innermost of them was opened
    std::vector<Value> strings;
    std::vector<Known> objects;
    std::vector<std::shared_ptr<const Traits>> classes;
};

} // namespace

Value readAmf3(const Bytes& bytes) {
    return Amf3Reader(bytes).read();
}
