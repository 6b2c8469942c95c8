#include "screens/story/PanelPopupRivalInfo.h"

#include "characters/CharMasterCollection.h"
#include "config/Localization.h"
#include "engine/widgets/Layout.h"
#include "progression/StoryModeProgressionData.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/squad/PanelMenuSquadListObject.h"

LAYOUT_CLASS(PanelPopupRivalInfo);

void PanelPopupRivalInfo::Show(bool isNew) {
    const StoryModeProgressionData* story = StoryModeProgressionData::Current();
    PopupManager::Open<PanelPopupRivalInfo>().ShowPopup({story->m_currentRivalCharacter, story->m_currentRivalRarity},
                                                        isNew);
}

void PanelPopupRivalInfo::LoadCharacter(const SquadInfo& rival, SceneObject& card, UILabel& nick,
                                        engine::UIGrid& rewards) {
    auto robot = CharMasterCollection::Instance().GetCharacter(rival.ID, rival.Rarity, true);
    robot->InitCharacterDetailsForRankAndLevel(0, 0, 1, 0);
    auto& shown = Layout::Make<PanelMenuSquadListObject>(card);
    shown.InitSquad(rival.ID, rival.Rarity, false);
    shown.EnableSquadInfo(robot);
    nick.SetText(Localization::Has(robot->m_nickName) ? Localize(robot->m_nickName) : "");
    const Reward* reward = StoryModeProgressionData::Current()->GetRivalRewardForID(rival.ID);
    if (reward) PanelMenuItemObject::ShowRewards(rewards, reward->m_ItemList);
}

void PanelPopupRivalInfo::ShowPopup(const SquadInfo& rival, bool isNew) {
    LoadCharacter(rival, *objCharacter, *labelNick, *gridRewards);
    restrictBackbutton = isNew;
    for (auto* tile : gridRewards->Object().GetAllInChildren<PanelMenuItemObject>(true)) tile->ToggleInput(true);
    objCharacter->SetActive(!isNew);
    ShowRewards(!isNew);
    Filled();
}

void PanelPopupRivalInfo::Appear() {
    if (restrictBackbutton) RestartRoutine("DelayedShowCharacter", DelayedShowCharacter());
}

void PanelPopupRivalInfo::ShowRewards(bool shown) {
    objRewards->SetActive(shown);
    labelClose->SetActive(shown);
}

Routine PanelPopupRivalInfo::DelayedShowCharacter() {
    co_await RealSeconds(0.25);
    vfxNew->PlayParticle();
    objCharacter->SetActive(true);
    float size = objCharacter->transform.LocalScale().x;
    TweenScale::Begin(objCharacter.Get(), 0, size * 1.25f);
    TweenScale::Begin(objCharacter.Get(), 0.125f, size);
    co_await RealSeconds(0.75);
    vfxRewards->PlayParticle();
    ShowRewards(true);
    restrictBackbutton = false;
}
