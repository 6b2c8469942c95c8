#include "screens/squadselect/PanelMenuSquadSelect.h"

#include <cmath>

#include "alliance/IngameAccess.h"
#include "alliance/economy/AllianceBoostManager.h"
#include "alliance/events/AllianceEventProgressionData.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/Arenas.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "fight/match/FightForm.h"
#include "fight/menu/MenuManager.h"
#include "online/backend/Ask.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanMembership.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/Team.h"
#include "player/items/BeltBonus.h"
#include "progression/EpisodeData.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/MapProgress.h"
#include "progression/NightlyRepair.h"
#include "progression/PlayedMap.h"
#include "progression/RepairKits.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventData.h"
#include "progression/mapfight/EntryFee.h"
#include "progression/mapfight/FreeRepair.h"
#include "progression/mapfight/OpponentHealth.h"
#include "progression/mapfight/ProposedTeam.h"
#include "progression/tutorial/LessonOrder.h"
#include "progression/versus/VersusBout.h"
#include "robots/CharacterDetails.h"
#include "save/PlayerSaveData.h"
#include "screens/alliance/MemberName.h"
#include "screens/frame/MainButton.h"
#include "screens/frame/UIManager.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/nodemap/BeatenByOthers.h"
#include "screens/nodemap/MapFight.h"
#include "screens/rewards/PanelPopupRewards.h"
#include "screens/squad/PanelMenuSquadInfo.h"
#include "screens/squad/PanelPopupClassInfo.h"
#include "screens/squad/PanelPopupRepair.h"
#include "screens/squad/PanelPopupTeamInfo.h"
#include "screens/squadselect/PanelMenuSquadSelectObject.h"
#include "screens/squadselect/TeamRequest.h"
#include "screens/squadselect/TooHurtHint.h"
#include "screens/store/StoreOffers.h"
#include "screens/story/PanelPopupModeUnlocked.h"
#include "screens/story/StoryTitles.h"
#include "shop/adverts/Adverts.h"
#include "ui/TileList.h"
#include "ui/UISounds.h"
#include "ui/events/FightSoundEvents.h"
#include "ui/events/PanelMenuSquadInfoEvents.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"
#include "ui/events/PanelTooltipEvents.h"
#include "ui/events/ScreenOrder.h"
#include "ui/events/TutorialEvents.h"

LAYOUT_CLASS(PanelMenuSquadSelect);

Event<int> PanelMenuSquadSelectEvents::OnSquadSelectEvent, PanelMenuSquadSelectEvents::OnSquadSelectTagEvent;

void PanelMenuSquadSelect::InitializePanel() {
    for (int i = 0; i < 5; ++i) AddTile(selectObjects, *gridTeam).InitSelect(i);
    for (int i = 0; i < 3; ++i) AddTile(versusTagObjs, *gridVSTag).InitTag(i);
    OnFightWantedEvent.Add(this, &PanelMenuSquadSelect::EnableSquadSelect);
    OnBackEvent.Add(this, &PanelMenuSquadSelect::OnBack);
    OnSquadSelectEvent.Add(this, &PanelMenuSquadSelect::OnSquadSelect);
    OnSquadSelectTagEvent.Add(this, &PanelMenuSquadSelect::OnSquadSelectTag);
    auto refresh = [this] {
        if (!Active() || !_callback) return;
        const Ptr<CharacterDetails> picked = IsSingle() ? nullptr : PickedRobot();
        FollowTeam();
        if (picked && PlaceOf(picked) >= 0) OnSquadSelectCard(PlaceOf(picked));
    };
    PlayerInventory::OnBoostsChangedEvent.Add(this, refresh);
    AllianceBoostManager::OnMultiplierChanged.Add(this, refresh);
    PanelMenuSquadInfoEvents::OnItemsRefreshEvent.Add(this, &PanelMenuSquadSelect::GatherAgain);
    NightlyRepair::OnRepaired.Add(this, &PanelMenuSquadSelect::GatherAgain);
    PopupManager::OnPopupCloseEvent.Add(this, [this] {
        FollowOthers();  // while the popup was open, other players may have beaten this opponent
        if (Active() && _callback && !TutorialEvents::Active()) TellWhoIsMissing();
    });
    CooperativeTargets::OnChanged.Add(this, [this](EventData&) { FollowOthers(); });
    AllianceEventProgressionData::OnEventSetsChanged.Add(this, [this](EventData&) { FollowOthers(); });
    auto isLedAway = [this](auto&&...) {
        if (Active() && selectMode == eGameMode::ALLIANCE_EVENT) EntryFee::GiveBack();
    };
    ClanMembership::OnPlayerKickedEvent.Add(this, isLedAway);
    ClanMembership::OnClanDissolvedEvent.Add(this, isLedAway);
}

void PanelMenuSquadSelect::EnableSquadSelect(const SquadRequest& request) {
    selectMode = request.mode, selectEpisode = request.episode, selectDifficulty = request.difficulty;
    selectNode = request.node, selectFightIndex = request.fight;
    selectDetails = request.team;
    chosen.clear();
    match.reset();
    _callback = request.done;
}

static eArenaType ArenaOf(const EpisodeData& episode, eGameMode mode) {
    const eTutorial guided = mode == eGameMode::STORY_MODE ? LessonOrder::FightToGuide(true) : eTutorial::NONE;
    const TUTORIAL_DATA& makers = GameVariables::Instance().TutorialData;
    const eArenaType moved = guided == eTutorial::GAMEPLAY_2   ? makers.FTUE_FIGHT2_ARENA
                             : guided == eTutorial::GAMEPLAY_3 ? makers.FTUE_FIGHT3_ARENA
                                                               : eArenaType::NONE;
    return moved == eArenaType::NONE ? episode.m_arenaType : moved;
}

void PanelMenuSquadSelect::PrepareEnablePanel(bool) {
    quiet.emplace();
    tabs.Hide();
    MainButton::RestUntilCalm();  // the key press that closed the previous page must not start the fight
    PanelMenuSubNavigationEvents::HideTabs();
    UIManager::OnMenuSubstateChangeEvent(1);
    MenuManagerEvents::OnStageArenaEvent(ArenaOf(*selectEpisode, selectMode));
    MenuManagerEvents::OnCameraTransitionEvent(eMenuView::FIGHT);
    FightSoundEvents::OnPlayAudio(eAudioSource::UI_STATE, "Transition_vexa", false, 0);
    Adverts::ShowInterstitialAd_Delay("prefight", 1);
    labelClock->SetText("");
    loadedPlayer = loadedOpponent = false;
    stageLeader = nullptr;
    onStage = {};
    widgetScreen->SetAlpha(1);
    if (chosen.empty()) selectIndex = -1;
    labelTitle->SetText(IsMatched() ? Localize("k_NAV_VERSUS") : StoryTitles::Here());
    const EpisodeDifficulty& map = selectEpisode->GetDifficulty(Number(selectDifficulty));
    // On maps with several paths the number of fights depends on the path, so it isn't shown.
    bool isCounted = !IsMatched() && !selectEpisode->m_IsBranchNode;
    labelMatch->SetText(
        isCounted ? FormatText("{0} / {1}", map.GetCurrentFightNodeIndex(PlayedMap::NodeIndex()), map.GetTotalFights())
                  : "");
    if (auto healths = FreeRepair::TakeRepaired(); !healths.empty())
        StartRoutine("DelayedRepair", DelayedRepair(std::move(healths)));
    else if (match && !PlayedMap::IsOver()) GatherTeam();
    else LoadTeam();
    if (HasOthers()) StartRoutine("DelayedFollowGroup", DelayedFollowGroup());
    if (selectMode == eGameMode::ALLIANCE_EVENT) StartRoutine("DelayedGiveUpPlace", DelayedGiveUpPlace());
    RestartRoutine("WatchEvent", WatchEvent());
}

Routine PanelMenuSquadSelect::DelayedRepair(FreeRepair::Healths healths) {
    FreeRepair::Exchange(healths);
    LoadTeam();
    FreeRepair::Exchange(healths);
    co_await Seconds(1);
    while (!MayShow(eLayer::LESSON)) co_await NextFrame();
    PanelTooltipEvents::ShowHint(selectObjects[0]->Object(), Localize("k_ALL_REPAIRED"));
    UISounds::Play("Healing");
    LoadTeam();
    for (auto& [robot, before] : healths)
        for (std::size_t i = 0; i < selectDetails.size(); ++i)
            if (selectDetails[i] == robot) selectObjects[i]->ShowRepair(before / robot->FullHealth());
    bool isSingle = selectIndex >= 0;
    if (int best = isSingle ? FirstPick() : -1; best != selectIndex) SelectSquad(best, false);
}

// Whether other players fight against this opponent, too.
bool PanelMenuSquadSelect::HasOthers() const {
    return selectNode->m_nodeType == eNodeType::ALLIANCE_COOP_NODE &&
           (selectMode == eGameMode::ALLIANCE_EVENT || CooperativeTargets::Played(PlayedMap::NodeIndex()));
}

Routine PanelMenuSquadSelect::DelayedFollowGroup() {
    for (;; co_await Seconds(4)) {
        if (selectMode == eGameMode::ALLIANCE_EVENT) AskService(GetClanSavedData::Own());
        else MapPosition::Current().m_PvEEvent->coopTargets->Refresh();
    }
}

void PanelMenuSquadSelect::FollowOthers() {
    if (!IsShown() || !_callback || !HasOthers() || PopupManager::Instance->PopupActive()) return;
    if (!IsBeatenByOthers()) {
        float before = MapPosition::Current().opponentHealth;
        OpponentHealth::Restore(MapPlace());
        if (MapPosition::Current().opponentHealth != before) LoadTeam();
        return;
    }
    const bool isOfAlliance = selectMode == eGameMode::ALLIANCE_EVENT;
    if (!isOfAlliance) MapPosition::Current().m_PvEEvent->coopTargets->toldAt = PlayedMap::NodeIndex();
    const CooperativeTarget* target = CooperativeTargets::Played(PlayedMap::NodeIndex());
    const char* whose = isOfAlliance                      ? "k_AE_TARGET_COUNTS"
                        : target && target->yourScore > 0 ? "k_COOP_TARGET_PAYS_YOU"
                                                          : "k_COOP_TARGET_PAYS";
    PopupManager::Ask("PanelPopupOk", "UGEDefeated",
                      {.title = Localize("k_UGE_DEFEATED_HEADER"),
                       .body = Localize("k_UGE_DEFEATED_TEXT") + " " + Localize(whose),
                       .tellsBackKey = true},
                      {this, [this](const std::string&, PopupButtonClick, PopUpBase* popup) {
                           PopupManager::Instance->DeactivatePopup(popup);
                           // Without a callback, the page counts as closed and tells the player nothing more.
                           _callback = {};
                           EntryFee::GiveBack();
                           UIManager::Instance->HideSquadSelect();
                       }});
}

// The player has reserved a map node for a limited time. When that time has run out, gives up the node, so that other
// members of the alliance can take it.
Routine PanelMenuSquadSelect::DelayedGiveUpPlace() {
    const Ptr<EventData>& event = MapPosition::Current().m_AllianceEvent;
    auto* held = AllianceEventProgressionData::Of(event);
    if (held && event->IsAllianceEventSet() && !held->TimeToBegin())
        Log::Error("Alliance", "nobody holds place {}", PlayedMap::NodeIndex());
    for (;; co_await Seconds(1)) {
        auto* record = AllianceEventProgressionData::Of(MapPosition::Current().m_AllianceEvent);
        std::optional<std::int64_t> left = record ? record->TimeToBegin() : std::nullopt;
        labelClock->SetText(left > 0 ? Localize("k_BG_PLACE_CLOCK", *left) : "");
        if (!left || *left > 0) continue;
        if (InTransition() || !_callback || PopupManager::Instance->PopupActive()) continue;
        // The alliance member who has taken the node meanwhile; empty if nobody has.
        std::string other = record->OtherAt(PlayedMap::NodeIndex());
        record->ReleaseLock();
        co_return LosePlace(other.empty() ? Localize("k_BG_PLACE_GIVEN_UP")
                                          : Localize("k_BG_PLACE_LOST", BusyMemberName(other)));
    }
}

void PanelMenuSquadSelect::CompleteEnablePanel() {
    FollowOthers();  // while the page opened, other players may have beaten this opponent
    if (TutorialEvents::Active()) return;
    OfferRevival();
    if (StoreOffers::IsTitleOfferLeft() && CanFight(Fighters())) OfferForTitle();
    TellWhoIsMissing();
    if (PlayerData::Instance->m_autoFightUnlockActivityCompleted || !OffersAutoFight() || !AutoFightUnlocked()) return;
    if (MapFight::ChanceByItself(Fighters()) < MapFight::SafeChance) return;
    PanelPopupEpisodeUnlocked::ShowAutoFight([](const std::string&, PopupButtonClick, PopUpBase*) {
        PlayerData::Instance->UnlockAutoFight();
        PlayerSaveData::Instance->Save(SaveTo::Service);
    });
}

void PanelMenuSquadSelect::PrepareDisablePanel(bool) {
    // If there still is a callback, the page closes without a fight. The player may then fight on another device.
    if (_callback) IngameAccess::Instance().ReleaseAccess();
    quiet.reset();
    tabs.Show();
    MenuManagerEvents::OnUnitPlayerPreviewEvent({}, eMenuView::FIGHT, {});
    MenuManagerEvents::OnUnitOpponentPreviewEvent({}, eMenuView::FIGHT, {});
    MenuManagerEvents::OnStageBackgroundEvent(selectMode);
    StopAllRoutines();
}

void PanelMenuSquadSelect::OnBack() {
    if (!InTransition() && _callback) UIManager::Instance->HideSquadSelect();
}

bool PanelMenuSquadSelect::IsSingle() const { return FightForm::GetFightSingle(selectFight); }
const NodeFight& PanelMenuSquadSelect::ThisFight() const {
    return *selectNode->m_nodeFightList[std::size_t(selectFightIndex)];
}
Ptr<CharacterDetails> PanelMenuSquadSelect::RobotAt(int index) const {
    return index >= 0 && index < int(selectDetails.size()) ? selectDetails[std::size_t(index)] : nullptr;
}

int PanelMenuSquadSelect::PlaceOf(const Ptr<CharacterDetails>& robot) const {
    auto found = std::ranges::find(selectDetails, robot);
    return found == selectDetails.end() ? -1 : int(found - selectDetails.begin());
}

void PanelMenuSquadSelect::LoadTeam() {
    const NodeFight& fight = ThisFight();
    if (auto lent = fight.MakeLentRobot()) selectDetails = {lent};
    else if (Team* team = PlayerData::Instance->CurrentTeam()) selectDetails = team->GetCharacters();
    selectFight = fight.m_fightType;
    opponentDetails = fight.m_fight->GetAllOpponents();
    CharacterDetails::TellApart(opponentDetails, selectDetails);
    match.emplace(*selectNode, selectFightIndex);
    LoadRules(fight);
    const bool isSingle = IsSingle();

    Team* slots = PlayerData::Instance->CurrentTeam();
    for (std::size_t i = 0; i < selectObjects.size(); ++i) {
        auto& card = *selectObjects[i];
        // The team needs no cards here: only a lent robot fights, and it stands on the stage.
        if (IsRobotLent()) card.DisableSelect();
        else if (auto robot = RobotAt(int(i)))
            card.EnableSelect(robot, PlayedMap::StatsOfOwn(*robot, isSingle ? opponentDetails[0].Get() : nullptr),
                              *match);
        else if (slots && slots->IsSlotUnlocked(int(i)) && !IsTeamFixed()) card.EnableFree();
        else card.DisableSelect();
        card.HighlightSelect(false, true);
    }
    gridTeam->Reposition();

    panelSingle->SetActive(isSingle);
    panelTag->SetActive(!isSingle);
    buttonSwap->SetActive(isSingle && !IsTeamFixed());
    buttonTeam->SetActive(!IsTeamFixed());
    buttonUpgrade->SetActive(isSingle && !IsRobotLent() && !IsMatched());
    buttonHeal->SetActive(MayHeal());
    // In versus, this button leads to the boosts for the points of events. Elsewhere it leads to those for fights.
    buttonVersusBoost->SetActive(IsMatched() ? !isSingle : !IsRobotLent() && !MayHeal());
    spriteBoosts->SetSprite(IsMatched() ? "VersusBoost1" : "BoostAttack1");
    gridActions->Reposition();
    if (isSingle) LoadSingle();
    else LoadTag();
}

void PanelMenuSquadSelect::LoadRules(const NodeFight& fight) {
    badgeMatch->EnableBadge(fight.m_matchType, selectEpisode->m_arenaType);
    if (!badgeMatch->Object().IsActive()) badgeMatch->EnableBadge(fight.m_fightType);
    // In all versus fights except those against rivals, the robots' classes don't count.
    labelRule->SetText(IsMatched() ? Localize("k_VS_NO_CLASSES") : match->GenderRule());
    SetActive(spriteRule, !labelRule->Text().empty());
    PanelMenuItemObject::ShowSmallRewards(*gridRewards, PlayedMap::PrizeWithBelt(fight));
    auto tiles = std::ranges::count_if(gridRewards->Object().Children(), &SceneObject::IsActive);
    SetActive(labelPrizes, VersusBout::IsByPoints());
    labelPrizes->SetText(VersusBout::Current().PrizeRule());
    const bool isSponsored = IsMatched() && VersusBout::Current().IsSponsored();
    widgetRewards->SetWidth(isSponsored ? labelPrizes->Width() : gridRewards->cellWidth * float(tiles));
    widgetRewards->SetPlace({0, isSponsored ? labelPrizes->Place().y : gridRewards->transform().LocalPosition().y});
}

void PanelMenuSquadSelect::OnSquadSelect(int index) {
    if (InTransition() || !_callback) return;
    auto robot = RobotAt(index);
    if (!robot) return ShowTeam(index);
    if (!match->GetEligible(robot)) return PanelNotificationTextEvents::AttemptShowText(match->WhyNot(robot), 3);
    if (!IsSingle()) return OnSquadSelectCard(index);
    if (index != selectIndex) SelectSquad(index, false);
    chosen = {robot};
}

// The position in the team of the robot that is selected at first. The tutorial about classes explains the green arrow
// of a robot whose class is stronger. During that tutorial such a robot is preferred, unless it is much weaker than the
// opponent.
int PanelMenuSquadSelect::FirstPick() const {
    const CharacterDetails& other = *opponentDetails[0];
    auto canShowIt = [&](auto& robot) {
        return match->CanFight(robot) && robot->IsFit() &&
               CharacterDetails::checkClassBonus(robot->m_characterColors, other.m_characterColors) > 0 &&
               PlayedMap::StatsOfOwn(*robot, &other).rating >=
                   0.8f * PlayedMap::StatsOfOther(other, robot.Get()).rating;
    };
    Robots winners = selectDetails;
    for (auto& robot : winners)
        if (!canShowIt(robot)) robot = nullptr;
    const bool isTold = TutorialEvents::Tutorial() == eTutorial::STORY_3;
    const int shown = isTold ? match->DefaultSelection_1v1(winners) : -1;
    return shown >= 0 ? shown : match->DefaultSelection_1v1(selectDetails);
}

// Selects the robot that was selected before, or the one that has taken its place in the team, if it may fight.
// Otherwise makes a new choice.
void PanelMenuSquadSelect::LoadSingle() {
    if (int place = chosen.empty() ? -1 : PlaceOf(chosen[0]); place >= 0) selectIndex = place;
    int pick = match->GetEligible(PickedRobot()) ? selectIndex : FirstPick();
    ShowOpponent();
    if (pick >= 0) return SelectSquad(pick, true);
    selectIndex = -1;
    versusObj->Object().SetActive(false);
    SetFightButtonVisibility(false);
}

// The angle, in degrees, of the needle that shows which of two robots is stronger.
static float MeterAngle(float value) {
    constexpr float Most = 80;
    return value < -1 ? -Most : std::copysign(std::pow(std::abs(value), 0.6f), value) * Most;
}

void PanelMenuSquadSelect::SelectSquad(int index, bool instant) {
    if (selectIndex >= 0) selectObjects[std::size_t(selectIndex)]->HighlightSelect(false, instant);
    selectIndex = index;
    selectObjects[std::size_t(index)]->HighlightSelect(true, instant);
    Ptr<CharacterDetails> robot = PickedRobot();
    PulseHeal(robot->CurrentHealth() <= 0);
    versusObj->Object().SetActive(true);
    versusObj->EnableVersus(robot, opponentDetails[0]);
    float value = match->GetMeterValue_1v1(robot, opponentDetails[0]);
    TweenRotation::Begin(spriteMeter.Get(), 0.25f, {0, 0, MeterAngle(value)});
    LoadPreview(instant);
    SetFightButtonVisibility(match->CanFight(robot));
}

void PanelMenuSquadSelect::PulseHeal(bool pulse) {
    auto* tween = TweenScale::Begin(buttonHeal.Get(), pulse ? 0.5f : 0, pulse ? 1.08f : 1);
    tween->style = pulse ? engine::TweenStyle::PingPong : engine::TweenStyle::Once;
}

void PanelMenuSquadSelect::ShowOpponent() {
    MenuManagerEvents::OnUnitOpponentPreviewEvent(opponentDetails[0]->Info(), eMenuView::FIGHT,
                                                  {this, [this](MenuCharacterBase*) { OnUnitPreview(false); }});
}

Ptr<CharacterDetails> PanelMenuSquadSelect::Leader() const { return IsSingle() ? PickedRobot() : stageLeader; }

void PanelMenuSquadSelect::LoadPreview(bool instant) {
    if (!instant) return void(RestartRoutine("DelayedLoadPreview", DelayedLoadPreview()));
    StopRoutine("DelayedLoadPreview");
    MenuManagerEvents::OnUnitPlayerPreviewEvent(Leader()->Info(), eMenuView::FIGHT,
                                                {this, [this](MenuCharacterBase* base) {
                                                     MenuManagerEvents::Stands(Leader()->HealthFactor())(base);
                                                     const SquadInfo now = Leader()->Info();
                                                     if (std::exchange(onStage, now) != now) OnUnitPreview(true);
                                                 }});
}

Routine PanelMenuSquadSelect::DelayedLoadPreview() {
    MenuManagerEvents::OnStageAnimEvent("PlayerSlideOut");
    onStage = {};
    co_await Seconds(0.5f);
    LoadPreview(true);
}

void PanelMenuSquadSelect::OnUnitPreview(bool player) {
    bool& loaded = player ? loadedPlayer : loadedOpponent;
    bool both = player ? loadedOpponent : loadedPlayer;
    if (both && (player || !loaded)) {
        MenuManagerEvents::OnStageAnimEvent(loaded ? "PlayerSlideIn" : "Entry");
        if (loaded) FightSoundEvents::OnPlayAudio(eAudioSource::UI, "Transition_Characters", false, 0);
        else FightSoundEvents::OnPlayAudio(eAudioSource::UI_STATE, "Transition_Characters_Entry", false, 0);
    }
    loaded = true;
}

std::string PanelMenuSquadSelect::WhyNot() const {
    if (FightForm::GetFightTagMix(selectFight)) return Localize("k_SQUAD_SELECT_INVALID_MIX");
    if (std::ranges::any_of(selectDetails, [this](auto& robot) { return match->GetEligible(robot); }))
        return Localize(MayHeal() ? "k_SQUAD_SELECT_KO" : "k_SQUAD_SELECT_INVALID");
    auto somebody = std::ranges::find_if(selectDetails, [](auto& robot) { return bool(robot); });
    return somebody == selectDetails.end() ? Localize("k_POP_TEAM_EMPTY_DESC") : match->WhyNot(*somebody);
}

void PanelMenuSquadSelect::SetFightButtonVisibility(bool allowed) {
    buttonFight->SetActive(allowed);
    buttonFightInvalid->SetActive(!allowed);
    buttonChange->SetActive(!IsTeamFixed());
    buttonFightAuto->Object().SetActive(allowed && OffersAutoFight());
    buttonFightAuto->SetAlpha(AutoFightUnlocked() ? 1 : 0.4f);
    if (!allowed) labelFightInvalid->SetText(WhyNot());
}

bool PanelMenuSquadSelect::MayHeal() const { return !IsRobotLent() && RepairKits::AreAllowed(selectMode); }

void PanelMenuSquadSelect::OpenRepair(const Ptr<CharacterDetails>& robot) {
    if (!robot || !MayHeal()) return;
    Robots squad = RepairKits::Squad(robot);
    std::erase_if(squad, [&](auto& other) { return other != robot && !match->GetEligible(other); });
    PopupManager::Open<PanelPopupRepair>().ShowPopup(squad, robot);
}

Ptr<CharacterDetails> PanelMenuSquadSelect::MostHurt() const {
    auto order = [this](auto& robot) {
        return std::pair(!match->GetEligible(robot), robot ? robot->HealthFactor() : 2);
    };
    auto most = std::ranges::min_element(selectDetails, {}, order);
    return most == selectDetails.end() ? nullptr : *most;
}

void PanelMenuSquadSelect::OfferRevival() {
    auto isThere = [](auto& robot) { return bool(robot); };
    auto nobodyStands = [robots = selectDetails] {
        return std::ranges::none_of(robots, [](auto& robot) { return robot && robot->CurrentHealth() > 0; });
    };
    if (!MayHeal() || std::ranges::none_of(selectDetails, isThere) || !nobodyStands()) return;
    PanelNotificationTextEvents::AttemptShowText(Localize("k_POP_SQUAD_INJURED_TITLE"), 3, nobodyStands);
    OpenRepair(MostHurt());
}

void PanelMenuSquadSelect::GatherAgain() {
    if (Active() && _callback && !PlayedMap::IsOver()) GatherTeam();
}

void PanelMenuSquadSelect::GatherTeam() {
    if (!IsTeamFixed()) ProposedTeam::Gather(*PlayedMap::Progress(), *match);
    FollowTeam();
}

void PanelMenuSquadSelect::FollowTeam() {
    Team* team = PlayerData::Instance->CurrentTeam();
    const Robots now = team ? team->GetCharacters() : selectDetails;
    auto isThere = [&](auto& robot) { return robot && std::ranges::count(now, robot) > 0; };
    if (now != selectDetails && std::ranges::none_of(chosen, isThere)) {
        chosen.clear();
        selectIndex = -1;
        for (auto& place : versusTagObjs) place->indexTeam = -1;
    }
    LoadTeam();
}

Ptr<CharacterDetails> PanelMenuSquadSelect::WhoIsMissing() const {
    auto missing = ProposedTeam::WhoIsMissing(*match, selectDetails);
    return missing || !chosen.empty() ? missing : ProposedTeam::WhoSitsOut(*match, selectDetails);
}
void PanelMenuSquadSelect::TellWhoIsMissing() {
    if (auto [comes, goes] = ProposedTeam::TakeChange(); comes && PlaceOf(comes) >= 0 && PlaceOf(goes) < 0)
        return PanelTooltipEvents::ShowHint(
            selectObjects[std::size_t(PlaceOf(comes))]->Object(),
            Localize("k_UI_NEW_IN_TEAM", comes->GetNameDisplay(), goes->GetNameDisplay()));
    if (!MayHeal()) return;
    constexpr float Even = 0.5f;
    const float chance = MapFight::ChanceByItself(Fighters());
    if (chance < Even) TooHurtHint::OnMaps().MayRepeat();
    auto isHurt = [](auto& robot) { return robot && VersusBout::IsBadlyHurt(*robot); };
    if (chance < MapFight::SafeChance && std::ranges::any_of(Fighters(), isHurt))
        PanelTooltipEvents::ShowHint(*buttonHeal, Localize("k_VS_TEAM_HURT"));
    else TooHurtHint::OnMaps().Tell(*buttonHeal, WhoIsMissing());
    auto better = ProposedTeam::WhoStaysAtHome(*match, selectDetails);
    if (!better) return;
    auto idle =
        std::ranges::find_if(selectDetails, [this](auto& robot) { return robot && !match->GetEligible(robot); });
    PanelTooltipEvents::ShowHint(selectObjects[std::size_t(idle - selectDetails.begin())]->Object(),
                                 Localize("k_UI_STRONGER_AT_HOME", better->GetNameDisplay()));
}

void PanelMenuSquadSelect::OnButton_VersusBoosts() {
    UIManager::Instance->ShowItems({}, IsMatched() ? eItemsState::VERSUS_BOOST : eItemsState::BOOST);
}

// Offers to repair a robot that doesn't fight only because it is damaged. If there is none, offers it for the selected
// robot if that is damaged, or else for the most damaged one.
void PanelMenuSquadSelect::OnButton_Heal() {
    if (auto missing = WhoIsMissing(); missing && MayHeal()) return OpenRepair(missing);
    if (auto picked = RobotAt(selectIndex); picked && picked->IsHurt()) return OpenRepair(picked);
    OpenRepair(MostHurt());
}

void PanelMenuSquadSelect::OnButton_Class() {
    auto robot = PickedRobot();
    PanelPopupClassInfo::Open(robot ? robot->m_characterColors : eCharacterColors::TRANSPERENT);
}

void PanelMenuSquadSelect::OnButton_Rewards() {
    if (!selectNode) return;
    const NodeFight& fight = ThisFight();
    PrizeParts prize = PlayedMap::PrizeInParts(fight);
    if (prize.ofBelt.empty() && BeltBonusList::BeltOf(selectMode) != eBeltTypes::NONE)
        // The prizes that the player would also get as the holder of the champion's belt.
        prize.ofBelt = fight.m_beltBonusReward.m_ItemList;
    const auto* story = selectMode == eGameMode::STORY_MODE ? StoryModeProgressionData::Current() : nullptr;
    PopupManager::Open<PanelPopupRewards>().ShowPopup(
        story ? Localize("k_EPISODE_MATCH_LABEL", story->m_currentEpisodeIndex + 1, story->m_currentNodeIndex + 1)
              : Localize("k_PVP_REWARD_TEXT"),
        selectMode, prize.own, prize.ofBelt);
}

void PanelMenuSquadSelect::OnButton_Upgrade() {
    if (auto robot = PickedRobot(); robot) PanelMenuSquadInfo::ShowSquad(robot);
}

void PanelMenuSquadSelect::OnButton_Swap() {
    if (!_callback || selectIndex < 0) return;
    chosen = {PickedRobot()};
    ShowTeam(selectIndex);
}

void PanelMenuSquadSelect::ShowTeam(int slot) {
    TeamRequest request{.mode = selectMode, .episode = selectEpisode, .difficulty = selectDifficulty, .slot = slot};
    if (const EntryEligibilty* rules = PlayedMap::EntryRules()) request.rules = Make<EntryEligibilty>(*rules);
    if (const MapProgress* map = PlayedMap::Progress()) request.places = map->TeamPlaces();
    if (selectMode == eGameMode::STORY_MODE || selectMode == eGameMode::PVE_EVENT)
        request.preview = [this] { ShowMap(); };
    UIManager::Instance->ShowSquadSelectTeam(request);
}

void PanelMenuSquadSelect::ShowMap() {
    using State = UIManager::MenuState;
    bool isElsewhere = selectMode == eGameMode::STORY_MODE && UIManager::StateMenu() != State::STORY;
    if (isElsewhere) UIManager::OnMenuUITransitionEvent(State::STORY);
    else UIManager::Instance->HideSquadSelect();
}

void PanelMenuSquadSelect::OnButton_Team() {
    if (_callback) ShowTeam(-1);
}
