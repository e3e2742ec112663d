/*
 * Writes clips as lines of text, built up from commands to cues to whole clips. Only definitions
 * that hold a Timeline with at least one cue get a line, in the order of the package's
 * definitions.
 */
#include "tools/packer/level/Listing.h"

#include <sstream>

namespace {

void write(std::ostream& text, const Command& command) {
    text << command.name << '(';
    // The separator starts out empty and is set after the first argument, so a command without
    // arguments ends up as "stop()".
    const char* before = "";
    for (const Value& argument : command.arguments) {
        text << before;
        if (argument.text())
            text << '"' << *argument.text() << '"';
        else
            text << argument.number();
        before = ", ";
    }
    text << ')';
}

} // namespace

std::string listCues(const std::vector<Cue>& cues) {
    std::ostringstream text;
    for (const Cue& cue : cues) {
        // Comparing addresses finds the first cue even if a later one has the same content.
        if (&cue != &cues.front()) text << " | ";
        text << cue.frame;
        const char* before = " ";
        for (const Command& command : cue.commands) {
            text << before;
            write(text, command);
            before = "; ";
        }
    }
    return text.str();
}

std::string listClip(const std::string& name, int frames, const std::vector<Cue>& cues) {
    return name + ' ' + std::to_string(frames) + ": " + listCues(cues) + '\n';
}

std::string listClips(const PackageContent& package) {
    std::string lines;
    for (const auto& [name, definition] : package.definitions) {
        // get_if gives a null pointer for a definition of another kind, which is then skipped.
        const auto* const clip = std::get_if<std::shared_ptr<const Timeline>>(&definition);
        if (!clip || (*clip)->cues.empty()) continue;
        lines += listClip(name, (*clip)->frames, (*clip)->cues);
    }
    return lines;
}
