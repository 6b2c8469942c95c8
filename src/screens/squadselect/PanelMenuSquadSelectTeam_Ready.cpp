#include "screens/squadselect/PanelMenuSquadSelectTeam.h"

#include "alliance/AllianceSeason.h"
#include "alliance/events/AllianceEventProgressionData.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "player/PlayerData.h"
#include "player/Team.h"
#include "player/TutorialProgressionData.h"
#include "player/items/SeasonPass.h"
#include "player/items/Warehouse.h"
#include "player/store/StoreDataItem.h"
#include "player/store/StoreDataManager.h"
#include "progression/EpisodeData.h"
#include "progression/MapPosition.h"
#include "progression/MatchUp.h"
#include "progression/PlayedMap.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/FeaturedCharacters.h"
#include "progression/versus/VersusBout.h"
#include "robots/CharacterDetails.h"
#include "screens/alliance/events/PanelPopupFeaturedHeadliner.h"
#include "screens/frame/UIManager.h"
#include "screens/liveevents/PanelMenuEpisodeSelect.h"
#include "screens/liveevents/PanelPopupEventRewards.h"
#include "screens/squad/PanelPopupClassInfo.h"
#include "screens/store/StoreOffers.h"
#include "screens/story/PanelMenuEpisodeSelectObject.h"
#include "ui/PopUpBase.h"
#include "ui/events/PanelMenuObjectivesEvents.h"
#include "ui/events/PanelMenuStoreEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/PanelTooltipEvents.h"
#include "ui/events/TutorialEvents.h"

// Asks whether the player wants to fight with a team that is weaker than the map recommends.
class PanelPopupRatingMismatch : public PopUpBase {
public:
    void ShowPopup(int totalRating, int recommendedRating, const char* why, bool canBeStronger);

protected:
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelLeft);
    WIDGET(UILabel, labelRight);
    WIDGET(UISprite, buttonRight);
    WIDGET(UILabel, labelRatingTotal);
    WIDGET(UILabel, labelRatingRecommended);
};

// Asks whether the player wants to fight in a versus event although the team is weaker than expected. The strength of a
// team is called its weight there.
class PanelPopupVsWeightWarning : public PopUpBase {
public:
    void ShowPopup(float totalRating, float recommendedRating);

protected:
    WIDGET(UILabel, labelRatingTotal);
    WIDGET(UILabel, labelRatingRecommended);
};

LAYOUT_CLASS(PanelPopupRatingMismatch);
LAYOUT_CLASS(PanelPopupVsWeightWarning);

void PanelPopupRatingMismatch::ShowPopup(int totalRating, int recommendedRating, const char* why, bool canBeStronger) {
    labelInfo->SetText(Localize(why));
    labelLeft->SetText(Localize(canBeStronger ? "k_UI_EDIT_TEAM" : "k_UI_WEAK_TEAM_LATER"));
    enterSaysYes = !canBeStronger;
    buttonRight->SetSprite(enterSaysYes ? "ButtonGold" : "ButtonBlue");
    labelRight->SetFont(enterSaysYes ? "buttonDark" : "button");
    labelRatingTotal->SetNumber(totalRating);
    labelRatingRecommended->SetNumber(recommendedRating);
}

void PanelPopupVsWeightWarning::ShowPopup(float totalRating, float recommendedRating) {
    labelRatingTotal->SetText(FormatText("{0:0.##}", totalRating));
    labelRatingRecommended->SetText(FormatText("{0:0.##}", recommendedRating));
}

void PanelMenuSquadSelectTeam::OnButton_ClassInfo() { PanelPopupClassInfo::Open(eCharacterColors::TRANSPERENT); }

void PanelMenuSquadSelectTeam::OnButton_ReqInfo() { Say("k_SQUAD_SELECT_OPP_REQ_TITLE", "k_SQUAD_SELECT_OPP_REQ"); }

void PanelMenuSquadSelectTeam::OnButton_Preview() { request.preview(); }

void PanelMenuSquadSelectTeam::OnButton_Rewards() {
    if (const Ptr<EventData> event = PlayedEvent())
        return PanelMenuDifficultyObject::ShowRewards(event, Number(request.difficulty));
    const StoryModeProgressionData& story = *StoryModeProgressionData::Current();
    PanelMenuEpisodeSelectObject::ShowRewards(StoryModeManager::Instance().m_storyIndex, story.m_currentSeasonIndex,
                                              story.m_currentEpisodeIndex, story.m_currentDifficultyIndex);
}

Ptr<EventData> PanelMenuSquadSelectTeam::PlayedEvent() const {
    return request.mode == eGameMode::PVP_EVENT        ? VersusBout::Current().event
           : request.mode == eGameMode::PVE_EVENT      ? MapPosition::Current().m_PvEEvent
           : request.mode == eGameMode::ALLIANCE_EVENT ? MapPosition::Current().m_AllianceEvent
                                                       : nullptr;
}

// Whether the event needs a season pass that the player doesn't have. The pass may have expired since the player
// entered the event.
bool PanelMenuSquadSelectTeam::LacksPass() const {
    Ptr<EventData> event = PlayedEvent();
    return event && event->LacksPass();
}

void PanelMenuSquadSelectTeam::OnButton_SeasonPass() {
    auto pass = Warehouse::Instance().MySeasonPassCollection->GetActiveSeasonPass();
    auto item = pass ? StoreDataManager::Instance->GetStoreDataItem(pass->m_OfferId) : nullptr;
    if (item && item->GetItemValid()) PanelMenuStoreEvents::OnStoreAttemptInfoEvent(item, false, "");
    // If the store doesn't sell the pass now, opens the season's page, which describes it.
    else UIManager::Instance->ShowObjectives(eObjectivesState::SEASON);
}

void PanelMenuSquadSelectTeam::Say(const std::string& title, const std::string& text) {
    PopupManager::Tell(Localize(title), Localize(text));
}

void PanelMenuSquadSelectTeam::SayTooFew() {
    Say("k_POP_TAG_TEAM_EMPTY_TITLE",
        LeastRobots() == 3 ? "k_POP_TAG_TEAM_EMPTY_DESC_3V3" : "k_POP_TAG_TEAM_EMPTY_DESC");
}

void PanelMenuSquadSelectTeam::OnButton_SelectTeam() {
    if (int least = LeastRobots(); CurrentTeam().GetNonEmptySlotCount() < least) {
        std::string nobody = WhyNobody();
        PanelTooltipEvents::Leave(true);
        if (least > 1 && nobody.empty()) return SayTooFew();
        return PanelNotificationTextEvents::AttemptShowText(nobody.empty() ? WhatToDo() : nobody, 3);
    }
    if (request.mode == eGameMode::PVP_EVENT) return ConfirmVersus();
    if (const char* missing = MissingGender())
        return Say(std::string(missing) + "_TITLE",
                   AskedGender() == eMatchGenderWarningType::MIX ? "k_POP_SQUAD_NO_MIX" : missing);
    auto isStar = [this](auto& robot) { return Stars()->Contains(robot->Info()); };
    if (Stars() && std::ranges::none_of(CurrentTeam().GetCharacterListForTeam(), isStar)) return AskForStars();
    ConfirmRating(GameVariables::Instance().PvEModeConfig.RatingWarningPopupMulti);
}

// The key of a text that says which gender the team lacks for the fights on this map, or null if there is nothing to
// say.
const char* PanelMenuSquadSelectTeam::MissingGender() const {
    if (!request.episode || TutorialEvents::Active() || CurrentTeam().m_id != Team::PlayersChoice) return nullptr;
    Robots team = CurrentTeam().GetCharacterListForTeam();
    for (bool male : {true, false}) {
        auto isOfGender = [male](auto& robot) { return robot->m_IsMale == male; };
        if (std::ranges::none_of(team, isOfGender) && Needs(male))
            return male ? "k_POP_SQUAD_NO_MALE" : "k_POP_SQUAD_NO_FEMALE";
    }
    return nullptr;
}

eMatchGenderWarningType PanelMenuSquadSelectTeam::AskedGender() const {
    return request.episode->GetDifficulty(Number(request.difficulty)).m_warningType;
}

bool PanelMenuSquadSelectTeam::Needs(bool male) const {
    using enum eMatchGenderWarningType;
    const auto asked = AskedGender();
    if (asked != NONE) return asked == MIX || asked == (male ? MALE : FEMALE);
    return MatchUp::NeedsGender(*request.episode, Number(request.difficulty), male);
}

bool PanelMenuSquadSelectTeam::IsMixedForVersus() const {
    Robots team = CurrentTeam().GetCharacterListForTeam();
    return request.mode == eGameMode::PVP_EVENT &&
           std::ranges::any_of(team, [&](auto& robot) { return robot->m_IsMale != team[0]->m_IsMale; });
}

// Warns the player if the team's weight (its strength in versus events) is lower than expected, because it then meets
// much stronger opponents. The expected weight rises with each win in a row.
void PanelMenuSquadSelectTeam::ConfirmVersus() {
    if (IsMixedForVersus()) return Say("k_POP_SQUAD_INELIGIBLE_TITLE", "k_POP_SQUAD_INELIGIBLE_MIX");
    SquadWeight weight = VersusBout::Current().Weight();
    if (!weight.IsTooLight()) return SelectTeam();
    PopupManager::Open<PanelPopupVsWeightWarning>({this, &PanelMenuSquadSelectTeam::OnPopupRatingMismatch})
        .ShowPopup(weight.own, weight.expected);
}

const FeaturedCharacters* PanelMenuSquadSelectTeam::Stars() const {
    Ptr<EventData> season = request.mode == eGameMode::ALLIANCE_EVENT ? AllianceSeason::Active() : nullptr;
    return season && season->featuredCharacter && season->featuredCharacter->IsValid() ? season->featuredCharacter.Get()
                                                                                       : nullptr;
}

void PanelMenuSquadSelectTeam::OnButton_FeaturedCharacter() {
    if (const FeaturedCharacters* stars = Stars())
        PanelPopupFeaturedHeadliner::Open(*stars, AllianceSeason::Active()->featuredHeadlinerOffer);
}

void PanelMenuSquadSelectTeam::AskForStars() {
    PopupManager::Ask("PanelPopupYesNo", "",
                      {.title = Localize("k_FEATURED_HEADLINER_BONUSES"),
                       .body = Localize("k_POP_AL_PBONUS_WARNING"),
                       .left = Localize("k_BUTTON_CONTINUE"),
                       .right = Localize("k_FEATURED_HEADLINER")},
                      {this, [this](const std::string&, PopupButtonClick button, PopUpBase* shown) {
                           PopupManager::Instance->DeactivatePopup(shown);
                           if (button == PopupButtonClick::RightButtonClick) OnButton_FeaturedCharacter();
                           if (button == PopupButtonClick::LeftButtonClick) ConfirmRating(1);
                       }});
}

void PanelMenuSquadSelectTeam::ConfirmRating(float tolerance) {
    // Whether other robots would make the team stronger. If not, only upgrades help, so a player who hasn't learnt
    // about upgrades isn't warned that the team is weak.
    const bool canBeStronger = CanBeStronger();
    if (tolerance * float(totalRating) >= float(recommendedRating) ||
        (!canBeStronger && !TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1)))
        return SelectTeam();
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupRatingMismatch>(
        "PanelPopupRatingWarning", "", {this, &PanelMenuSquadSelectTeam::OnPopupRatingMismatch});
    if (!popup) return;
    const float size = float(WhoMayFight(CurrentTeam().GetCharacterListForTeam()).size()) / float(teamMax);
    popup->ShowPopup(totalRating, recommendedRating,
                     float(totalRating) >= size * float(recommendedRating) ? "k_UI_SMALL_TEAM"
                     : canBeStronger                                       ? "k_UI_WEAK_TEAM"
                                                                           : "k_UI_WEAK_TEAM_BEST",
                     canBeStronger);
}

// True if another robot could fill an empty slot, or if a stronger one could replace the weakest.
bool PanelMenuSquadSelectTeam::CanBeStronger() const {
    Robots team = WhoMayFight(CurrentTeam().GetCharacterListForTeam());
    auto rating = [](auto& robot) { return robot->m_CharRating; };
    auto weakest = int(team.size()) < teamMax ? 0 : rating(*std::ranges::min_element(team, {}, rating));
    return std::ranges::any_of(WhoMayFight(PlayerData::Instance->AllCharacters()), [&](auto& robot) {
        return rating(robot) > weakest && MayCome(robot) && !std::ranges::count(team, robot);
    });
}

void PanelMenuSquadSelectTeam::OnPopupRatingMismatch(const std::string&, PopupButtonClick button, PopUpBase* popup) {
    PopupManager::Instance->DeactivatePopup(popup);
    if (button == PopupButtonClick::RightButtonClick) SelectTeam();
}

bool PanelMenuSquadSelectTeam::IsOver() const {
    if (request.isOver) return request.isOver();
    if (request.episode) return PlayedMap::IsOver();
    Ptr<EventData> event = PlayedEvent();
    return event && event->Status() != QV_LeagueStatus::Started;
}

Routine PanelMenuSquadSelectTeam::WatchEvent() {
    while (!IsOver() || InTransition()) co_await Seconds(1);
    PopupManager::Instance->CloseSeen();
    LeaveOver();
}

void PanelMenuSquadSelectTeam::LeaveOver() {
    UIManager::Instance->HideSquadSelectTeam();
    if (request.episode) return;
    if (auto done = std::exchange(request.done, {})) done();
}

void PanelMenuSquadSelectTeam::SelectTeam() {
    if (IsOver()) return LeaveOver();
    if (request.mode == eGameMode::ALLIANCE_EVENT)
        if (auto* record = AllianceEventProgressionData::Of(MapPosition::Current().m_AllianceEvent)) record->TellTeam();
    OnTeamChosen(request.mode, totalRating, recommendedRating);
    StoreOffers::SuggestStart(request.mode, Number(request.difficulty));
    UIManager::Instance->HideSquadSelectTeam();
    if (auto done = std::exchange(request.done, {})) done();
}
