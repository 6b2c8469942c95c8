#include "screens/story/PanelPopupRivalChoice.h"

#include "config/Localization.h"
#include "core/GameTypes.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "player/PlayerInventory.h"
#include "progression/PlayedMap.h"
#include "progression/SeasonData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "save/PlayerSaveData.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/squad/PanelMenuSquadListObject.h"
#include "screens/story/NextStoryFight.h"

LAYOUT_CLASS(PanelPopupRivalChoiceObject);
LAYOUT_CLASS(PanelPopupRivalChoice);

void PanelPopupRivalChoiceObject::Init(int i, const SquadInfo& rival, Callback<int> select, bool max) {
    _index = i;
    _callbackSelect = std::move(select);
    PanelPopupRivalInfo::LoadCharacter(rival, *buttonRival, *labelNick, *gridRewards);
    SetActive(labelOr, !max);
    // Boosts change the money among the rewards.
    PlayerInventory::OnBoostsChangedEvent.Add(this, [this, id = rival.ID] {
        const Reward* reward = StoryModeProgressionData::Current()->GetRivalRewardForID(id);
        if (reward) PanelMenuItemObject::ShowRewards(*gridRewards, reward->m_ItemList);
    });
}

void PanelPopupRivalChoiceObject::MakeMain() {
    buttonSelect->SetSprite("ButtonGold");
    labelSelect->SetFont("buttonDark");
}

bool PanelPopupRivalChoice::Offer(Callback<> chosen) {
    StoryModeProgressionData* story = StoryModeProgressionData::Current();
    if (!story || story->CurrentRivalCharacterValid() || !story->CurrentRivalChoiceValid()) return false;
    auto onChoice = [chosen](const std::string& tag, PopupButtonClick, PopUpBase* shown) {
        StoryModeProgressionData::Current()->AssignRivalForNewSeason(ParseInt(tag), true);
        PlayerSaveData::Changed(PlayerSaveData::STORY_MODE | PlayerSaveData::PROGRESSION);
        shown->ClosePopup(true);
        PanelPopupRivalInfo::Show(true);
        chosen();
    };
    PopupManager::Open<PanelPopupRivalChoice>(onChoice).ShowPopup(story->m_currentRivalData.Choices);
    return true;
}

// Whether this is the first season that the game generates. The seasons before were written, and only their fights
// bring experience.
static bool IsFirstWithoutXp(const StoryModeProgressionData& story) {
    auto before = StoryModeManager::Instance().GetStory(-1)->GetSeason(story.m_currentSeasonIndex - 1);
    return story.IsDynamicEpisodeGenerationStarted() && before && !before->m_episodes.empty();
}

void PanelPopupRivalChoice::ShowPopup(const std::vector<SquadInfo>& info) {
    enterWaitsForChoice = true;
    labelSeason->SetText(NextStoryFight().Season());
    if (IsFirstWithoutXp(*StoryModeProgressionData::Current())) labelInfo->SetKey("k_STORY_RIVAL_CHOICE_XP");
    int shown = 0, first = 0;
    for (int k = 0; k < int(info.size()); ++k) {
        const SquadInfo& rival = info[std::size_t(k)];
        if (!CharMasterCollection::Instance().GetCharacterValid(rival.ID, rival.Rarity)) continue;
        auto& object = Layout::Make<PanelPopupRivalChoiceObject>(*gridRivals);
        object.Init(k, rival, Callback<int>(this, &PanelPopupRivalChoice::OnSelectRival), k + 1 == int(info.size()));
        if (shown++ == 0) object.MakeMain(), first = k;
    }
    gridRivals->Reposition();
    if (shown <= 1) OnSelectRival(first);
}

void PanelPopupRivalChoice::OnSelectRival(int index) {
    callbackTag = std::to_string(index);
    OnButton_Center();
}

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
    PlayedMap::TellApart({robot}, eGameMode::STORY_MODE);
    auto& shown = Layout::Make<PanelMenuSquadListObject>(card);
    shown.InitSquad(rival.ID, rival.Rarity, false);
    shown.EnableSquadInfo(robot, StatsOf(*robot));
    shown.Object()
        .FindChild("labelRating")
        ->Get<UILabel>()
        ->SetText("?");  // the rival is as strong as the season's last fight, which isn't known yet
    nick.SetText(Localization::Has(robot->m_nickName) ? Localize(robot->m_nickName) : "");
    const Reward* reward = StoryModeProgressionData::Current()->GetRivalRewardForID(rival.ID);
    if (reward) PanelMenuItemObject::ShowRewards(rewards, reward->m_ItemList);
}

void PanelPopupRivalInfo::ShowPopup(const SquadInfo& rival, bool isNew) {
    LoadCharacter(rival, *objCharacter, *labelNick, *gridRewards);
    const Reward* reward = StoryModeProgressionData::Current()->GetRivalRewardForID(rival.ID);
    objRewards->SetActive(reward && !reward->m_ItemList.empty());
    restrictBackbutton = isNew;
    for (auto* tile : gridRewards->Object().GetAllInChildren<PanelMenuItemObject>(true)) tile->ToggleInput(true);
    labelClose->SetActive(!isNew);
    Filled();
}

void PanelPopupRivalInfo::Appear() {
    if (restrictBackbutton) RestartRoutine("DelayedShowCharacter", DelayedShowCharacter());
}

Routine PanelPopupRivalInfo::DelayedShowCharacter() {
    auto leap = [](SceneObject& part, float size) {
        const float usual = part.transform.LocalScale().x;
        TweenScale::Begin(&part, 0, usual * size);
        TweenScale::Begin(&part, 0.125f, usual);
    };
    co_await RealSeconds(0.25);
    vfxNew->PlayParticle();
    leap(*objCharacter, 1.25f);
    co_await RealSeconds(0.75);
    vfxRewards->PlayParticle();
    leap(*objRewards, 1.15f);
    labelClose->SetActive(true);
    restrictBackbutton = false;
}
