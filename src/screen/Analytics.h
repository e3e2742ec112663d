// The hooks by which an installation could learn how the game is played. Nobody listens.
#pragma once

#include <limits>
#include <string>

inline void analyticsTrackView(const std::string& /*viewName*/) {}

inline void analyticsTrackEvent(const std::string& /*category*/, const std::string& /*action*/,
                                const std::string& /*label*/ = {},
                                double /*value*/ = std::numeric_limits<double>::quiet_NaN()) {}

inline void analyticsTrackException(const std::string& /*description*/, bool /*fatal*/ = false) {}
