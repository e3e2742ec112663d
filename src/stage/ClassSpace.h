// The ClassSpace is where everything that content packages bring is found by its name: clips,
// pictures and sounds. All packages share it, and where two define the same name, the one that came
// first serves.
//
// It also knows the commands that the cues of clips may give, which the game fills in.
#pragma once

#include "stage/Clip.h"
#include "stage/Image.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

class Sound;

using Definition = std::variant<std::shared_ptr<const Timeline>, std::shared_ptr<const Image>,
                                std::shared_ptr<const Sound>>;

class ClassSpace {
public:
    // What a command does; the clip is the one whose cue gives it.
    using Act = std::function<void(Clip&, const std::vector<Value>& arguments)>;

    // Makes a clip of the game's own kind from a timeline of that name.
    using Maker = std::function<std::shared_ptr<Clip>(std::shared_ptr<const Timeline>)>;

    // `package` names who defines; what it defined goes when it is forgotten, and a later
    // definition of the same name, if there is one, takes over.
    void define(std::string name, Definition definition, const void* package = nullptr);
    void forget(const void* package);

    bool has(std::string_view name) const;

    // All names, in the order in which they were first defined.
    const std::vector<std::string>& names() const { return order; }

    // An instance of the class. Null pointers when there is no such class, or none of that kind.
    NodeRef make(std::string_view name) const;
    std::shared_ptr<Clip> makeClip(std::string_view name) const;
    std::shared_ptr<const Sound> sound(std::string_view name) const;

    std::map<std::string, Maker, std::less<>> makers;
    std::map<std::string, Act, std::less<>> commands;

private:
    struct Entry {
        const void* package;
        Definition definition;
    };

    // What the name stands for; a null pointer when that is nothing, or of another kind.
    template <class Kind>
    std::shared_ptr<const Kind> find(std::string_view name) const;

    std::map<std::string, std::vector<Entry>, std::less<>> entries;
    std::vector<std::string> order;
    mutable std::vector<const Timeline*> beingMade; // clips inside each other
};
