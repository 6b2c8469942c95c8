#pragma once
#include <string>

#include "engine/scene/Component.h"
#include "fight/events/FightSoundEvents.h"

// Sounds of the versus screen before a fight, at the moments of its animation.
class PreFightScreenAudioController : public Component {
public:
    std::string vexaPanelTransitionIntroSFXIdentifier = "Transition_vexa";
    std::string characterTransitionSFXIdentifier = "Transition_Characters";
    std::string characterTransitionEntrySFXIdentifier = "Transition_Characters_Entry";
    eAudioSource audioSource = eAudioSource::UI_STATE;

    void OnVEXAPanelIntroTransition();
    void OnCharacterEnter();
    void OnCharacterSwitching();
};
