#include "rehearsal/Rehearsal.h"

#include "stage/Painter.h"
#include "stage/Picture.h"

#include <cmath>

namespace {

constexpr int columns = 5;
constexpr int cellWidth = 384, cellHeight = 216, gap = 6;

} // namespace

Rehearsal::Rehearsal(std::unique_ptr<Speaker> speaker, std::filesystem::path folder)
    : speaker(std::move(speaker))
    , game(stage, *this->speaker)
    , folder(std::move(folder)) {}

void Rehearsal::frame() {
    const double seconds = 1 / stage.frameRate;
    speaker->advance(seconds);
    stage.frame(stage.now() + seconds);
}

void Rehearsal::wait(double seconds) {
    for (const double end = stage.now() + seconds; stage.now() < end - 0.001;) frame();
}

bool Rehearsal::waitUntil(const std::function<bool()>& so, double limit) {
    for (const double end = stage.now() + limit; stage.now() < end && !so();) frame();
    return so();
}

void Rehearsal::tap(double x, double y) {
    stage.pointer(PointerAction::Move, x, y);
    stage.pointer(PointerAction::Press, x, y);
    frame();
    frame();
    stage.pointer(PointerAction::Release, x, y);
    frame();
}

void Rehearsal::drag(Point from, Point to, double seconds) {
    stage.pointer(PointerAction::Move, from.x, from.y);
    stage.pointer(PointerAction::Press, from.x, from.y);
    const int steps = std::max(1, static_cast<int>(std::lround(seconds * stage.frameRate)));
    for (int step = 1; step <= steps; ++step) {
        const double way = double(step) / steps;
        stage.pointer(PointerAction::Move, std::lerp(from.x, to.x, way),
                      std::lerp(from.y, to.y, way));
        frame();
    }
    stage.pointer(PointerAction::Release, to.x, to.y);
    frame();
}

Bytes Rehearsal::look() {
    paper.canvas().clear({0, 0, 0, 255});
    stage.draw(paper.canvas());
    return paper.pixels();
}

void Rehearsal::savePicture(const std::string& name) {
    ::savePicture(folder / (name + ".png"), 1280, 720, look());
}

void Rehearsal::saveSheet(const std::string& name, double seconds, double every) {
    Node sheet;
    for (int count = 0; count <= seconds / every; ++count) {
        const double x = gap + count % columns * (cellWidth + gap);
        const double y = gap + count / columns * (cellHeight + gap);
        sheet.add(std::make_shared<Picture>(std::make_shared<Image>(
            1280, 720, look(), Rect{x, y, double(cellWidth), double(cellHeight)})));
        wait(every);
    }
    const Rect size = sheet.bounds();
    Paper large(static_cast<int>(size.right()) + gap, static_cast<int>(size.bottom()) + gap);
    Painter(large.canvas()).draw(sheet, {});
    large.save(folder / (name + ".png"));
}

void Rehearsal::perform(const DataNode& script) {
    for (const DataNode& line : script.children()) {
        const std::string& word = line.word(0);
        const auto number = [&](std::size_t index) { return line.number(index); };
        if (word == "wait") {
            wait(number(1));
        } else if (word == "tap") {
            tap(number(1), number(2));
        } else if (word == "drag") {
            drag({number(1), number(2)}, {number(3), number(4)}, line.has(5) ? number(5) : 0.3);
        } else if (word == "key" && line.word(1) == "back") {
            stage.key(Key::Back, true);
            stage.key(Key::Back, false);
        } else if (word == "picture") {
            savePicture(line.word(1));
        } else if (word == "sheet") {
            saveSheet(line.word(1), number(2), line.has(3) ? number(3) : 1);
        } else {
            line.fail("wait, tap, drag, key back, picture or sheet");
        }
    }
}
