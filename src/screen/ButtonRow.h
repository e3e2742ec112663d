// A row of buttons for the remote control of a TV: the focus shows as a larger button with a shine
// around it, and a press of the remote clicks the button that has it.
#pragma once

#include "screen/GameShell.h"

// The buttons are the holder's children of these names; what it lacks is left out.
std::shared_ptr<SiriView> makeButtonRow(const GameShell& shell, const Node& holder,
                                        const std::vector<std::string>& names, double scaleUp,
                                        double seconds = 0.7);
