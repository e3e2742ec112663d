#include "device/PhoneSpeaker.h"

#include <deque>
#include <utility>

namespace {

// In seconds: three frames, less a little for what is lost in adding them up. The fourth is what
// the machine's own output takes.
constexpr double delay = 0.099;

} // namespace

// Stands for a channel from the moment when it is asked for, and passes on late what it is told.
class PhoneSpeaker::LateChannel : public SoundChannel {
public:
    LateChannel(std::function<std::shared_ptr<SoundChannel>()> play, double start)
        : start(start) {
        later([this, play = std::move(play)] {
            heard = play();
            if (!heard) return end();
            heard->onEnd = [this] { end(); };
        });
    }

    double position() const override { return heard ? heard->position() : start; }

    void setMix(SoundMix mix) override {
        if (!over) later([this, mix] { heard->setMix(mix); });
    }

    void stop() override {
        if (!std::exchange(over, true)) later([this] { heard->stop(); });
    }

    void advance(double seconds) {
        time += seconds;
        while (!orders.empty() && orders.front().due <= time) {
            const auto carryOut = std::move(orders.front().carryOut);
            orders.pop_front();
            carryOut();
        }
    }

    bool finished() const { return over && orders.empty(); }

private:
    struct Order {
        double due;
        std::function<void()> carryOut;
    };

    void later(std::function<void()> order) { orders.push_back({time + delay, std::move(order)}); }

    void end() {
        orders.clear();
        if (!std::exchange(over, true) && onEnd) std::exchange(onEnd, {})();
    }

    const double start;
    std::shared_ptr<SoundChannel> heard; // once it has begun
    std::deque<Order> orders;
    double time = 0;
    bool over = false; // it was stopped, or it has ended
};

std::shared_ptr<SoundChannel> PhoneSpeaker::play(std::shared_ptr<const Sound> sound, double start,
                                                 unsigned repeats, SoundMix mix) {
    const auto play = [=, this] { return speaker->play(sound, start, repeats, mix); };
    if (!mix.withPicture) return play();
    return channels.emplace_back(std::make_shared<LateChannel>(play, start));
}

std::shared_ptr<SoundChannel> PhoneSpeaker::play(SoundGenerator generator, SoundMix mix) {
    return speaker->play(std::move(generator), mix);
}

// What is told of an end may start other sounds.
void PhoneSpeaker::advance(double seconds) {
    speaker->advance(seconds);
    for (const auto& channel : std::vector(channels)) channel->advance(seconds);
    std::erase_if(channels, [](const auto& channel) { return channel->finished(); });
}
