#include "screens/home/PanelPopupPlayerProfile.h"

#include "characters/CharacterDetails.h"
#include "config/Localization.h"
#include "economy/XpLevels.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "progression/StoryModeProgressionData.h"
#include "save/PlayerData.h"
#include "screens/squad/PanelMenuSquadListObject.h"
#include "ui/UIManager.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupPlayerProfile);
LAYOUT_CLASS(PanelPopupPlayerProfileCharacterObject);

static void AddCard(const Ptr<CharacterDetails>& robot, SceneObject& holder) {
    auto* card =
        Layout::Create<PanelMenuSquadListObject>("03_UI_Assets/Prefabs/Menu/PanelMenuSquadListObject", &holder);
    if (!card) return;
    card->InitSquad(robot, true);
    card->EnableSquadAll();
}

void PanelPopupPlayerProfileCharacterObject::EnableObject(const Ptr<CharacterDetails>& robot) {
    AddCard(robot, *objCard);
    const CharacterRank* rank = robot->CurrentRank();
    labelRank->SetText(FormatText("{0:00}/{1:00}", robot->m_currentRank + 1, int(robot->m_characterRankList.size())));
    labelLevel->SetText(
        FormatText("{0:00}/{1:00}", robot->m_currentLevel + 1, rank ? int(rank->m_characterLeveList.size()) : 0));
}

void PanelPopupPlayerProfile::Open() {
    if (!PopupManager::Instance) return;
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupPlayerProfile>("PanelPopupPlayerProfile", "", {});
    if (popup) popup->ShowPopup();
}

void PanelPopupPlayerProfile::ShowPopup() {
    UISounds::Play("Popup");
    const PlayerData& player = *PlayerData::Instance;
    labelPlayerNameAndAllianceTag->SetText(UILabel::Plain(UIManager::GetUserName()));
    labelPlayerLevel->SetText(Localize("k_LEVEL_LABEL", player.m_XpLevels->GetCurrentXpLevel()));
    labelTotalHeadlinerBaseRating->SetText(FormatText("{0:N0}", player.GetTotalRating()));
    labelTotalHeadliners->SetNumber(int(player.GetOwnedCharacters().size()));
    const StoryModeProgressionData* story = StoryModeProgressionData::Of(-1);  // the one that all begin with
    labelHighestWinStreak->SetNumber(story ? story->m_highestWinStreak : 0);

    auto robots = player.GetTopCharacters(6);
    if (!robots.empty()) AddCard(robots.front(), *bestCharacter);
    for (const auto& robot : robots)
        if (auto* tile = Layout::Create<PanelPopupPlayerProfileCharacterObject>(
                "03_UI_Assets/Prefabs/Popup/PanelPopupPlayerProfileCharacterObject", &gridTopCharacters->Object()))
            tile->EnableObject(robot);
    gridTopCharacters->Reposition();
}
