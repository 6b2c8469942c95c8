#pragma once
#include <glm/vec3.hpp>
#include <vector>

#include "engine/audio/AudioMixer.h"
#include "engine/audio/AudioSource.h"

// All sound. Silent until Open finds a sound card; clips take their time all the same.
namespace engine::Audio {

bool Open();  // the window does this, anew after each Reset; false without a card
// In place of a sound card: each game frame adds 1/60 s of the mix, two channels at 44,100 Hz, to what Heard gives and
// forgets. For tools and tests.
bool OpenOffline();
std::vector<float> Heard();
bool IsOpen();
void Close();
void Prepare(const Ptr<const AudioClip>& clip);  // unpacks it in the background, so that it starts without delay
double Clock();                                  // seconds; goes on while the game is paused or slowed
AudioMixer& Master();
AudioMixer& Music();
AudioMixer& Effects();
AudioMixer& Voice();
void SetListener(glm::vec3 place, glm::vec3 forward, glm::vec3 up);

}  // namespace engine::Audio

namespace Audio = engine::Audio;
