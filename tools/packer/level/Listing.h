// The Listing gives clips back as text, each on a line with its length and all that it does:
//
//     Anm_forest_12_23 257: 7 playFX("heroStepNormal6") | 15 ... | 257 stop(); goOn()
//
// How a change to a level is looked at before anybody plays it.
#pragma once

#include "stage/Package.h"

#include <string>
#include <vector>

std::string listCues(const std::vector<Cue>& cues);
std::string listClip(const std::string& name, int frames, const std::vector<Cue>& cues);

// Clips that do nothing but show their pictures are left out.
std::string listClips(const PackageContent& package);
