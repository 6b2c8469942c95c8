#pragma once
#include <glm/vec3.hpp>
#include <string>

#include "fight/vfx/VFXTypes.h"

enum class BodyPart : int;

// Particles that a move of the older engine brings with it.
struct ParticleInfo {
    bool editorToggle = false;
    std::string prefab;
    float duration = 1;  // until they are taken away
    bool stick = false;  // follow the part
    glm::vec3 offSet{0, 0, 0};
    BodyPart bodyPart{};  // none: the root
    bool m_playOnOpponent = false;
    bool m_playOnAttackingPartner = false;  // the tag partner in a move of two
    eVFXName m_vfxName = eVFXName::None;
    eVFXArenaDocks m_arenaDock = eVFXArenaDocks::MAX;

    ParticleInfo Clone() const { return *this; }
};
