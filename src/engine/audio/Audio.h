#pragma once
#include <glm/vec3.hpp>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioMixer.h"

// Without a sound card nothing is heard, but each sound still plays for its normal time.
namespace engine::Audio {

// Opens the sound card, unless it is open already. False if there is none. Call this again after each `engine::Reset`.
bool Open();
// For tools and tests: mixes into memory. Each game frame adds 1/60 s of sound, with two channels at 44,100 Hz. `Heard`
// returns what has been added since its last call.
bool OpenOffline();
std::vector<float> Heard();
bool IsOpen();
void Close();
void Prepare(const Ptr<const AudioClip>& clip);  // decodes the clip ahead, so that it can start without delay
double Clock();                                  // seconds; runs on while the game is paused or slowed down
AudioMixer& Master();
AudioMixer& Music();
AudioMixer& Effects();
AudioMixer& Voice();
void SetListener(glm::vec3 place, glm::vec3 forward, glm::vec3 up);

}  // namespace engine::Audio

namespace Audio = engine::Audio;
