#pragma once
#include "characters/SquadInfo.h"
#include "engine/widgets/Widgets.h"
#include "ui/ParticleSpawnner.h"
#include "ui/PopUpBase.h"

// The season's rival, and what there is to win from it. A new one is revealed first, and can't be closed before.
class PanelPopupRivalInfo : public PopUpBase {
public:
    static void Show(bool isNew);
    void ShowPopup(const SquadInfo& rival, bool isNew);
    // Its card, its name among the crowd, and the rewards as tiles: for whoever shows a rival.
    static void LoadCharacter(const SquadInfo& rival, SceneObject& card, UILabel& nick, engine::UIGrid& rewards);

protected:
    WIDGET(SceneObject, objCharacter);
    WIDGET(UILabel, labelNick);
    WIDGET(SceneObject, objRewards);
    WIDGET(UIGrid, gridRewards);
    WIDGET(SceneObject, labelClose);
    WIDGET(ParticleSpawnner, vfxNew);
    WIDGET(ParticleSpawnner, vfxRewards);
    void Appear() override;

private:
    void ShowRewards(bool shown);
    Routine DelayedShowCharacter();
};
