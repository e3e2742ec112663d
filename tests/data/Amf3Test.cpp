/*
 * Checks the reading and writing of AMF3 against bytes spelled out by hand. One helper turns a
 * readable spelling into bytes, another turns a value into a short text, and tables pair the two.
 * Each plain case is read, compared and written back byte for byte, and is used again, cut short
 * at each length, to show that damage is refused. Further tests take encodings that the writer
 * doesn't choose itself, and the limits on sizes, references and nesting.
 */
#include "data/Amf3.h"
#include "data/DataError.h"

#include <gtest/gtest.h>
#include <sstream>

namespace {

// "0a 0b 01" as bytes; anything in quotes stands for its own letters.
Bytes hex(std::string_view text) {
    std::vector<std::uint8_t> bytes;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == ' ') continue;
        if (text[i] == '\'') {
            // Copies letters up to the closing quote, which the outer loop's ++i then steps over.
            // Each quote needs its partner, as nothing else ends this loop.
            for (++i; text[i] != '\''; ++i) bytes.push_back(std::uint8_t(text[i]));
        } else {
            // Takes two digits: i++ moves past the first and the loop's ++i past the second.
            bytes.push_back(std::uint8_t(std::stoi(std::string(text.substr(i++, 2)), nullptr, 16)));
        }
    }
    return Bytes(std::move(bytes));
}

std::string hex(const Bytes& bytes) {
    std::ostringstream text;
    // The int keeps the stream from printing a character, and the two halves keep a leading zero:
    // 10 comes out as "0a", not "a".
    for (const int byte : bytes) text << std::hex << byte / 16 << byte % 16 << ' ';
    return text.str();
}

// Declared ahead, since the lists below call it for their items and it calls them for what it
// holds.
std::string describe(const Value& value);

template <class Items>
std::string list(const Items& items) {
    std::ostringstream text;
    // Six digits, the default, would turn 2097152 into 2.09715e+06. Ten are enough for 4294967295.
    text.precision(10);
    for (const auto& item : items) text << ' ' << item;
    return text.str();
}

// For a vector of Values this overload wins over the template, so that nested values are described
// in turn.
std::string list(const std::vector<Value>& items) {
    std::string text;
    for (const Value& item : items) text += " " + describe(item);
    return text;
}

std::string list(const std::vector<Value::Entry>& entries) {
    std::string text;
    for (const auto& [key, value] : entries) text += " " + key + "=" + describe(value);
    return text;
}

std::string describe(const Value& value) {
    if (value.isUndefined()) return "undefined";
    if (value.isNull()) return "null";
    if (value.isBoolean()) return value.truth() ? "true" : "false";
    // The list puts a space before each item, and substr(1) takes it off again.
    if (value.isNumber()) return list(std::vector{value.number()}).substr(1);
    if (const auto* text = value.text()) return "'" + *text + "'";
    if (const auto* date = value.date()) return "date" + list(std::vector{date->milliseconds});
    if (const auto* xml = value.xml()) return (xml->legacy ? "old " : "") + xml->text;
    if (const auto* bytes = value.bytes())
        return "bytes" + list(std::vector<int>(bytes->begin(), bytes->end()));
    if (const auto* integers = value.integers()) return "integers" + list(*integers);
    if (const auto* unsigneds = value.unsigneds()) return "unsigneds" + list(*unsigneds);
    if (const auto* doubles = value.doubles()) return "doubles" + list(*doubles);
    if (const auto* array = value.array())
        return "[" + list(array->items) + list(array->named) + " ]";
    if (const auto* vector = value.vector())
        return vector->className + "<" + list(vector->items) + " >";
    if (const auto* object = value.object())
        return object->className + "{" + list(object->entries) + " }";
    // A dictionary is what remains when the other kinds are ruled out. A new kind of value needs
    // its check above this line, or it is taken for a dictionary here.
    std::string text = "dictionary";
    for (const auto& [key, entry] : value.dictionary()->entries)
        text += " " + describe(key) + ":" + describe(entry);
    return text;
}

// Gives the description or else the error's message, so one comparison can check both good and
// damaged input.
std::string errorOf(const Bytes& bytes) {
    try {
        return describe(readAmf3(bytes));
    } catch (const DataError& error) {
        return error.what();
    }
}

// The bytes are in the spelling that hex reads; the value is what errorOf should return, which in
// the table of damage is a message.
struct Case {
    const char* bytes;
    const char* value;
};

// In the form in which they are written, too.
constexpr Case plainCases[] = {
    {"00", "undefined"},
    {"01", "null"},
    {"02", "false"},
    {"03", "true"},
    {"04 00", "0"},
    {"04 7f", "127"},
    {"04 81 00", "128"},
    {"04 ff 7f", "16383"},
    {"04 81 80 00", "16384"},
    {"04 ff ff 7f", "2097151"},
    {"04 80 c0 80 00", "2097152"},
    {"04 bf ff ff ff", "268435455"},
    {"04 c0 80 80 00", "-268435456"},
    {"04 ff ff ff ff", "-1"},
    {"05 3f f8 00 00 00 00 00 00", "1.5"},
    {"06 01", "''"},
    {"06 07 c3 a9 '!'", "'é!'"},
    {"07 09 '<a/>'", "old <a/>"},
    {"0b 09 '<a/>'", "<a/>"},
    {"08 01 40 59 00 00 00 00 00 00", "date 100"},
    {"09 05 01 04 07 06 03 'a'", "[ 7 'a' ]"},
    {"09 03 03 'k' 03 01 06 00", "[ 'k' k=true ]"},
    {"0a 0b 01 0b 'level' 04 03 07 'end' 04 00 01", "{ level=3 end=0 }"},
    {"0a 0b 05 'Me' 01", "Me{ }"},
    {"0c 07 00 80 ff", "bytes 0 128 255"},
    {"0d 05 00 00 00 01 02 ff ff ff fe", "integers 258 -2"},
    {"0e 03 00 ff ff ff fe", "unsigneds 4294967294"},
    {"0f 03 00 3f f8 00 00 00 00 00 00", "doubles 1.5"},
    {"10 05 00 01 0a 0b 01 03 'a' 02 01 0a 01 00 03 01", "< { a=false } { a=true } >"},
    {"11 05 00 04 01 06 03 'a' 06 00 01", "dictionary 1:'a' 'a':null"},
    {"09 07 01 08 01 00 00 00 00 00 00 00 00 0a 0b 01 01 0a 04", "[ date 0 { } { } ]"},
};

} // namespace

TEST(Amf3, ReadsAndWritesEveryKindOfValue) {
    for (const auto& [bytes, value] : plainCases) {
        EXPECT_EQ(errorOf(hex(bytes)), value) << bytes;
        // The expected side goes through hex twice, to bytes and back to text, so that quotes and
        // spacing in the table make no difference.
        EXPECT_EQ(hex(writeAmf3(readAmf3(hex(bytes)))), hex(hex(bytes))) << value;
    }
    // The largest integer that AMF3 holds is 2^28 - 1 = 268435455. One more has to be written as a
    // double.
    EXPECT_EQ(hex(writeAmf3(1 << 28)), hex(writeAmf3(268435456.0)));
}

TEST(Amf3, ReadsWhatOthersWrite) {
    // These cases are compared by value after the second reading, not by bytes, because the writer
    // may choose another form. In the first, 23 announces a class with two fixed members, and the
    // second object names that class by its number, 0. In the second, 1b has one fixed member, a,
    // and lets b follow by name.
    const Case cases[] = {
        {"09 05 01 0a 23 05 'Me' 03 'a' 03 'b' 04 01 04 02 0a 01 03 02",
         "[ Me{ a=1 b=2 } Me{ a=true b=false } ]"},
        {"0a 1b 01 03 'a' 04 01 03 'b' 04 02 01", "{ a=1 b=2 }"},
        {"09 05 01 08 01 00 00 00 00 00 00 00 00 08 02", "[ date 0 date 0 ]"},
        {"10 01 01 03 'T'", "T< >"},
    };
    for (const auto& [bytes, value] : cases) {
        EXPECT_EQ(errorOf(hex(bytes)), value) << bytes;
        EXPECT_EQ(errorOf(writeAmf3(readAmf3(hex(bytes)))), value);
    }
}

TEST(Amf3, SharesTheBuffer) {
    const Bytes file = hex("09 03 01 0c 05 01 02");
    // Five bytes come before the content: three for the array, then the kind and the size. The
    // address must lie within the file's own buffer, so the bytes are not copied.
    EXPECT_EQ(readAmf3(file).items()[0].bytes()->data(), file.data() + 5);
}

TEST(Amf3, RefusesDamage) {
    for (const Case& whole : plainCases) {
        const Bytes bytes = hex(whole.bytes);
        // Stops short of the full length, so each slice lacks at least its last byte.
        for (std::size_t length = 0; length < bytes.size(); ++length)
            EXPECT_THROW(readAmf3(bytes.slice(0, length)), DataError) << whole.bytes << length;
    }
    // Sizes are held against the bytes that are left, counted by what an item takes at least:
    // 268435455 integers of 4 bytes make 1073741820, and 3 dictionary entries need 6, a byte each
    // for key and value. In the last case the array's only item refers to object 0, the array
    // itself, which is still being read.
    const Case cases[] = {
        {"", "byte 0: a size of 1 where 0 are left"},
        {"12", "byte 1: there is no kind of value 18"},
        {"06 09 'abc'", "byte 2: a size of 4 where 3 are left"},
        {"0c ff ff ff ff 00", "byte 5: a size of 268435455 where 1 are left"},
        {"0d ff ff ff ff 00 00 00 00 00", "byte 6: a size of 1073741820 where 4 are left"},
        {"09 ff ff ff ff 01 00", "byte 5: a size of 268435455 where 2 are left"},
        {"11 07 00 00 00 00 00 00", "byte 3: a size of 6 where 5 are left"},
        {"06 00", "byte 2: there is no string 0"},
        {"0a 02", "byte 2: there is no object 1"},
        {"0a 01", "byte 2: there is no class 0"},
        {"0a 07 03 'X'", "byte 2: the object has a form of its own, which only its maker can read"},
        {"0a 13 01 01 00", "byte 4: a member has no name"},
        {"09 03 01 09 00", "byte 5: an object holds itself"},
    };
    for (const auto& [bytes, error] : cases) EXPECT_EQ(errorOf(hex(bytes)), error) << bytes;
}

TEST(Amf3, RefusesEndlessNesting) {
    // Each "09 03 01" is an array with one item, and the final 00 is the undefined in the
    // innermost.
    const auto nested = [](int levels) {
        std::string bytes;
        for (int i = 0; i < levels; ++i) bytes += "09 03 01 ";
        return hex(bytes + "00");
    };
    EXPECT_NO_THROW(readAmf3(nested(100)));
    // The 101st array starts at byte 300; its kind and size are read when the limit strikes at
    // 302.
    EXPECT_EQ(errorOf(nested(101)), "byte 302: values are nested too deep");

    // Every item holds the one before it.
    const auto chain = [](int length) {
        // The first item is an empty list, one level deep, and each further item is a level
        // deeper. The list around them adds one more, so 99 items make 100 levels and 100 items
        // make one too many.
        std::vector<Value> items{Value::list({})};
        while (int(items.size()) < length) items.push_back(Value::list({items.back()}));
        return writeAmf3(Value::list(items));
    };
    EXPECT_NO_THROW(readAmf3(chain(99)));
    EXPECT_TRUE(errorOf(chain(100)).ends_with("values are nested too deep"));
}

TEST(Amf3, NeverWritesWhatCanNotBeRead) {
    // An empty name marks the end of an object's members, so a member with that name could not be
    // told from the end.
    EXPECT_THROW(writeAmf3(Value::object({{"", 1}})), DataError);
    EXPECT_THROW(writeAmf3(Value::object({{std::string(1001, 'n'), 1}})), DataError);
}
