// A Signal tells everybody who listens that something has happened. Whoever listens keeps the
// Listener that it is given; letting go of it ends the listening, at any time.
#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

using Listener = std::shared_ptr<void>;

template <class... Arguments>
class Signal {
public:
    using Call = std::function<void(Arguments...)>;

    [[nodiscard]] Listener listen(Call call) {
        auto listener = std::make_shared<Call>(std::move(call));
        std::erase_if(calls, [](const auto& call) { return call.expired(); });
        calls.push_back(listener);
        return listener;
    }

    // Calls those who listen now, in the order in which they began. One that stops listening
    // meanwhile is left out, one that begins meanwhile waits for the next time.
    void operator()(Arguments... arguments) const {
        if (calls.empty()) return;
        const auto now = calls;
        for (const auto& call : now)
            if (const auto listener = call.lock()) (*listener)(arguments...);
    }

    // How many listen now.
    std::size_t listeners() const {
        return std::ranges::count_if(calls, [](const auto& call) { return !call.expired(); });
    }

private:
    std::vector<std::weak_ptr<Call>> calls;
};
