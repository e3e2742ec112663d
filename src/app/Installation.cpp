/*
 * Reads the settings of one installation from a text file, line by line: the first word chooses
 * the field, and the words after it fill it.
 */
#include "app/Installation.h"

#include "data/DataError.h"
#include "data/DataNode.h"
#include "device/Log.h"

namespace {

void readLine(const DataNode& line, Installation& installation) {
    const std::string& kind = line.word(0);
    const std::string& first = line.word(1);
    // A later line of the same kind and key replaces the earlier one. A trouble may lack its third
    // word, which then counts as empty.
    if (kind == "version")
        installation.version = first;
    else if (kind == "project")
        installation.projectNumber = first;
    else if (kind == "page")
        installation.pages[first] = line.word(2, "the page's address");
    else if (kind == "achievement")
        installation.achievements[first] = line.word(2, "the achievement's identifier");
    else if (kind == "trouble")
        installation.troubles[first] = line.has(2) ? line.word(2) : "";
    else
        line.fail("version, project, page, achievement or trouble");
}

} // namespace

Installation Installation::read(const std::filesystem::path& file) {
    Installation installation;
    try {
        const DataNode text = DataNode::readFile(file);
        for (const DataNode& line : text.children()) readLine(line, installation);
    } catch (const DataError& error) {
        // The reading ends at the first error, but what the lines before it have set is kept.
        debugLog(error.what());
    }
    return installation;
}
