// What the stage measures, in the design units of all texts.
#pragma once

inline constexpr double stageWidth = 2272, stageHeight = 1280;
