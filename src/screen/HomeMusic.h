// The music of the title screen and the level map, which goes on from one to the other.
#pragma once

class AudioController;

void playHomeMusic(AudioController& audio);
