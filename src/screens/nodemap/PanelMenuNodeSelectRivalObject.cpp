#include "screens/nodemap/PanelMenuNodeSelectRivalObject.h"

#include "characters/CharMasterCollection.h"
#include "engine/base/Text.h"
#include "screens/story/PanelPopupRivalInfo.h"
#include "ui/PopupManager.h"
#include "ui/SquadLook.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelMenuNodeSelectRivalObject);

void PanelMenuNodeSelectRivalObject::EnableRival(const SquadInfo& rival) {
    auto robot = CharMasterCollection::Instance().GetCharacter(rival.ID, rival.Rarity);
    Object().SetActive(bool(robot));
    if (!robot) return;
    TweenAlpha::Begin(&Object(), 0, 1);
    textureCharacter->SetPicture("03_UI_Assets/TexturesUI/Characters/" + robot->GetCharacterTexture());
    labelCharacter->SetText(ToUpper(robot->GetNameDisplay()));
    for (int i = 0; i < int(spriteStars.size()); ++i)
        SetActive(spriteStars[std::size_t(i)], i < SquadLook::GetStars(rival.Rarity));
    gridStars->Reposition();
}

void PanelMenuNodeSelectRivalObject::Reveal() {
    if (Object().IsActiveInScene()) RestartRoutine("DelayedReveal", DelayedReveal());
}

// Once the player has read who he is.
Routine PanelMenuNodeSelectRivalObject::DelayedReveal() {
    TweenAlpha::Begin(&Object(), 0, 0);
    while (PopupManager::Instance->PopupActive()) co_await NextFrame();
    TweenAlpha::Begin(&Object(), 0.125f, 1);
    vfxProgress->PlayParticle();
    UISounds::Play("Upgrade_Level");
}

void PanelMenuNodeSelectRivalObject::OnButton_Info() { PanelPopupRivalInfo::Show(false); }
