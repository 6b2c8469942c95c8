#include "screens/nodemap/PanelMenuNodeSelectBoxObject.h"

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "progression/EpisodeData.h"
#include "progression/MapProgress.h"
#include "progression/PlayedMap.h"
#include "screens/rewards/PanelPopupRewards.h"

LAYOUT_CLASS(PanelMenuNodeSelectBoxObject);

void PanelMenuNodeSelectBoxObject::SetRewardBoxes(int count) {
    StopAllRoutines();
    tweenActive = false;
    total = count;
    labelCount->SetText(FormatText("x{0}", total));
    SetActive(widgetTween, false);
    Object().SetActive(total > 0);
}

void PanelMenuNodeSelectBoxObject::AddRewardBox(glm::vec3 from, const std::string& icon, int amt) {
    Object().SetActive(true);
    total += amt;
    labelTween->SetText(FormatText("x{0}", amt));
    spriteTween->SetSprite(icon);
    tweenActive = true;
    RestartRoutine("DelayedAddRewardBox", DelayedAddRewardBox(from));
}

void PanelMenuNodeSelectBoxObject::OnButton_Boxes() {
    int difficulty = PlayedMap::DifficultyIndex();
    auto boxes = PlayedMap::Episode()->GetRewardBoxItems(PlayedMap::NodeIndex(), difficulty,
                                                         PlayedMap::Progress()->GetDifficultyData());
    PopupManager::Open<PanelPopupRewards>().ShowPopup(Localize("k_POP_REWARDS_BOX_TITLE"), boxes, false);
}

Routine PanelMenuNodeSelectBoxObject::DelayedAddRewardBox(glm::vec3 from) {
    co_await Fly(from, labelCount->transform().Position());
    vfxCollect->PlayParticle();
    labelCount->SetText(FormatText("x{0}", total));
    tweenActive = false;
}
