// A clip can't tell the parts of a figure anything. So where the figure's shadow or face isn't what
// its moves say, a copy that has it so stands in for it.
#pragma once

#include "tools/packer/theatre/Role.h"
#include "tools/packer/theatre/Wardrobe.h"

// The symbol that shows a role in a moment, which is put into the package unless it is there.
std::string addStandIn(PackageContent& package, const Role& role, const Moment& moment,
                       const Wardrobe& wardrobe);
