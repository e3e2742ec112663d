/*
 * Turns a row of loosely typed values into a Level, and a Level into a row, XML or a line of text.
 * Where a number is missing or null, the field keeps its default. The others are all brought into
 * 32 bits before they are stored, and the XML is joined by hand, so text is escaped first.
 */
#include "core/Level.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

// A table may also give its numbers as text.
double numberOf(const Value& value) {
    const std::string* text = value.text();
    if (!text) return value.number();
    double number = 0;
    const char* const end = text->data() + text->size();
    // The whole text must be a number: "12" gives 12, but "12a", " 12" and an empty text give 0.
    return std::from_chars(text->data(), end, number).ptr == end ? number : 0;
}

// Cuts the fraction off and wraps what 32 bits can't hold.
std::uint32_t whole(double number) {
    constexpr double range = 4294967296.0;
    if (!std::isfinite(number)) return 0;
    // The remainder keeps the sign, so -1 becomes 4294967295, which the cast for `index` turns
    // back into -1.
    const double rest = std::fmod(std::trunc(number), range);
    return std::uint32_t(rest < 0 ? rest + range : rest);
}

bool present(const Value& value) {
    return !value.isUndefined() && !value.isNull();
}

std::string element(const std::string& name, const std::string& content) {
    return "<" + name + ">" + content + "</" + name + ">";
}

std::string replaced(std::string text, std::string_view old, std::string_view by) {
    // Goes on behind what was put in, which may itself contain `old`.
    for (auto at = text.find(old); at != text.npos; at = text.find(old, at + by.size()))
        text.replace(at, old.size(), by);
    return text;
}

} // namespace

Level Level::fromObject(const Value& row) {
    // The title starts as null and not as the field's empty text, so toObject can give a missing
    // one back as null.
    Level level{row["codename"].textOr(""), std::nullopt};
    if (const std::string* title = row["title"].text()) level.title = *title;
    if (present(row["plays"])) level.numPlays = whole(numberOf(row["plays"]));
    // A negative number means no extra here; unclamped it would wrap to a huge one.
    if (present(row["extra"])) level.extra = whole(std::max(0.0, numberOf(row["extra"])));
    if (present(row["index"])) level.index = std::int32_t(whole(numberOf(row["index"])));
    return level;
}

Value Level::toObject() const {
    return Value::object({{"codename", codename},
                          {"title", title ? Value(*title) : Value(Value::Null{})},
                          {"plays", double(numPlays)},
                          {"extra", double(extra)}});
}

std::string Level::toXML() const {
    // Ampersands go first, or those that the second replacement brings would be escaped again.
    const std::string name = replaced(replaced(codename, "&", "&amp;"), "<", "&lt;");
    // The end mark of a CDATA section inside the title is split over two sections, which a parser
    // joins again.
    const std::string text = replaced(title.value_or(""), "]]>", "]]]]><![CDATA[>");
    return "<level index=\"" + std::to_string(index) + "\">" + element("codename", name) +
           element("title", "<![CDATA[" + text + "]]>") +
           element("plays", std::to_string(numPlays)) + element("extra", std::to_string(extra)) +
           "</level>";
}

std::string Level::toString() const {
    return "[Level -" + codename + "- " + title.value_or("null") + "]";
}
