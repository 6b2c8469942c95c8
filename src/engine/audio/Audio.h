#pragma once
#include <glm/vec3.hpp>

#include "engine/audio/AudioMixer.h"
#include "engine/audio/AudioSource.h"

// All sound. Silent until Open finds a sound card; clips take their time all the same.
namespace engine::Audio {

bool Open();  // the window does this, anew after each Reset; false without a card
void Close();
double Clock();  // seconds; goes on while the game is paused or slowed
AudioMixer& Master();
AudioMixer& Music();
AudioMixer& Effects();
AudioMixer& Voice();
void SetListener(glm::vec3 place, glm::vec3 forward, glm::vec3 up);

}  // namespace engine::Audio

namespace Audio = engine::Audio;
