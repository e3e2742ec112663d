#include "game/GameCommands.h"

#include "game/Game.h"

#include <algorithm>

namespace {

// The arguments of a command, each with what it is when the cue leaves it out.
class Arguments {
public:
    explicit Arguments(const std::vector<Value>& values)
        : values(values) {}

    double number(std::size_t place, double otherwise) const {
        return place < values.size() ? values[place].number(otherwise) : otherwise;
    }
    std::uint32_t whole(std::size_t place) const {
        const double value = number(place, 0);
        return value >= 1 ? static_cast<std::uint32_t>(std::min(value, 4294967295.0)) : 0;
    }
    std::string text(std::size_t place) const {
        const std::string* text = place < values.size() ? values[place].text() : nullptr;
        return text ? *text : "";
    }

private:
    const std::vector<Value>& values;
};

void showLanguage(const Clip& clip, const std::string& child) {
    if (const auto localised = clip.child<Clip>(child))
        localised->gotoAndStop(Game::getLanguageLabel(*localised));
}

} // namespace

void addGameCommands(ClassSpace& classes) {
    using Values = std::vector<Value>;
    const auto add = [&](const char* name, void (*act)(const Arguments&)) {
        classes.commands[name] = [act](Clip&, const Values& values) { act(Arguments(values)); };
    };
    add("goOn", [](const Arguments& given) { Game::goOn(given.whole(0)); });
    add("end", [](const Arguments& given) { Game::end(given.whole(0)); });
    add("setSlideOptionState", [](const Arguments& given) {
        Game::setSlideOptionState(given.whole(0), given.whole(1), given.whole(2));
    });
    add("extra", [](const Arguments&) { Game::extra(); });
    add("shake", [](const Arguments& given) {
        constexpr double asAcross = std::numeric_limits<double>::quiet_NaN();
        Game::shake(given.number(0, 1), given.number(1, 0.5), given.number(2, asAcross));
    });
    add("achievement", [](const Arguments& given) { Game::achievement(given.text(0)); });

    classes.commands["showLanguage"] = [](Clip& clip, const Values& values) {
        showLanguage(clip, Arguments(values).text(0));
    };
}
