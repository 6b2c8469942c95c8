#pragma once
#include "ui/ParticleSpawnner.h"
#include "ui/PopUpBase.h"

class CharacterDetails;

// A robot that nobody expected fights for the player, this once.
class PanelPopupSurpriseFight : public PopUpBase {
public:
    static bool Open(const Ptr<CharacterDetails>& robot, Callback<> seen);  // false when it can't be shown

protected:
    WIDGET(SceneObject, objCharacter);
    WIDGET(UILabel, labelDesc);
    WIDGET(ParticleSpawnner, vfxNew);

    void Appear() override;
};
