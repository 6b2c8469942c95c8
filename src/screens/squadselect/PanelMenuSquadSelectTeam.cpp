#include "screens/squadselect/PanelMenuSquadSelectTeam.h"

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/PerRun.h"
#include "engine/base/Random.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Theme.h"
#include "engine/widgets/UIRoot.h"
#include "fight/audio/AudioManager.h"
#include "fight/menu/MenuManagerEvents.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/TeamSystem.h"
#include "player/items/EconomyEvents.h"
#include "progression/EpisodeData.h"
#include "progression/MatchUp.h"
#include "progression/NightlyRepair.h"
#include "progression/PlayedMap.h"
#include "progression/versus/VersusBout.h"
#include "progression/versus/VersusResult.h"
#include "screens/frame/UIManager.h"
#include "screens/items/ItemLook.h"
#include "screens/items/PanelMenuFilterObject.h"
#include "screens/squad/PanelMenuSquadInfo.h"
#include "screens/squad/PanelPopupRepair.h"
#include "screens/squad/PanelPopupSynergy.h"
#include "screens/squad/PanelPopupTeamInfo.h"
#include "screens/squad/SquadLook.h"
#include "screens/squadselect/PanelMenuSquadSelectObject.h"
#include "screens/squadselect/PanelMenuSquadSelectTeamObject.h"
#include "screens/squadselect/TooHurtHint.h"
#include "screens/story/StoryTitles.h"
#include "ui/TileList.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelMenuSquadInfoEvents.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"
#include "ui/events/PanelTooltipEvents.h"
#include "ui/events/TutorialEvents.h"

class PanelMenuSquadSelectOpponentObject : public engine::UIView {
public:
    void SetOpponent(eCharacterColors type, int count) {
        spriteType->SetSprite(SquadLook::GetTypeSprite(type));
        spriteType->SetAlpha(count < 1 ? 0.2f : 1);
        labelCount->SetText(count > 1 ? "x" + std::to_string(count) : "");
    }

protected:
    WIDGET(UISprite, spriteType);
    WIDGET(UILabel, labelCount);
};

LAYOUT_CLASS(PanelMenuSquadSelectTeam);
LAYOUT_CLASS(PanelMenuSquadSelectOpponentObject);

using Events = PanelMenuSquadSelectTeamEvents;
Event<int> Events::OnTeamSelectEvent, Events::OnTeamSynergyEvent, Events::OnTeamSelectIndexEvent,
    Events::OnListSelectEvent;

Team& PanelMenuSquadSelectTeam::CurrentTeam() const {
    return *PlayerData::Instance->m_teamSystem->GetTeam(request.mode);
}

void PanelMenuSquadSelectTeam::InitializePanel() {
    OnTeamWantedEvent.Add(this, [this](const TeamRequest& team) { request = team, picked.clear(); });
    OnBackEvent.Add(this, &PanelMenuSquadSelectTeam::OnListBack);
    for (int i = 0; i < INIT_TEAM; ++i) {
        AddTile(teamObjects, *gridTeam).InitTeam(i);
        AddTile(listSelectedObjects, *gridSelected).InitTeam(i);
    }
    for (int i = 0; i < 6; ++i) AddTile(opponentObjects, *gridOpponents);
    if (filterSort.empty()) filterSort = {{eFilterSort::RATING, {true, 1}}};
    Measure();
    gridList->scrollbar = objScrollbar;
    AddCells();
    gridList->Init(Rows, scrollList->Panel().Height(), {this, &PanelMenuSquadSelectTeam::WrapSquadSelect});
    filterObj = &Layout::Make<PanelMenuFilterObject>(*objFilterPanel);
    filterObj->widthBeside = RobotPlate::Room();
    filterObj->InitFilters(eFilterMode::SQUAD_SELECT, filterSort, filterTypes, gridList.Get(), nullptr,
                           {this,
                            [this](bool, int columns, float) {
                                listColumns = columns;
                                listMax = int(listObjects.size()) / columns * columns;
                            }},
                           {this, &PanelMenuSquadSelectTeam::LoadSquadSelect});
    filterObj->LowerButtons(72);
    OnTeamSelectEvent.Add(this, &PanelMenuSquadSelectTeam::OnTeamSelect);
    OnTeamSynergyEvent.Add(this, &PanelMenuSquadSelectTeam::OnTeamSynergy);
    OnTeamSelectIndexEvent.Add(this, &PanelMenuSquadSelectTeam::OnTeamSelectIndex);
    OnListSelectEvent.Add(this, &PanelMenuSquadSelectTeam::OnListSelect);
    PanelMenuSquadInfoEvents::OnItemsRefreshEvent.Add(this, &PanelMenuSquadSelectTeam::OnRepaired);
    NightlyRepair::OnRepaired.Add(this, &PanelMenuSquadSelectTeam::OnRepaired);
    EconomyEvents::OnRested.Add(this, &PanelMenuSquadSelectTeam::OnRested);
    PlayerInventory::OnInventoryChangedEvent.Add(this, [this] {
        if (Active() && _listActive) LoadSquadSelect();
    });
    UIRoot::OnResize.Add(this, &PanelMenuSquadSelectTeam::OnResize);
}

void PanelMenuSquadSelectTeam::DestroyPanel() {
    if (filterObj) filterObj->DestroyFilters();
}

void PanelMenuSquadSelectTeam::PrepareEnablePanel(bool) {
    tabs.Hide();
    PanelMenuSubNavigationEvents::HideTabs();
    UIManager::OnMenuSubstateChangeEvent(1);
    LoadTeam();
    LoadOpponents();
    LoadRules();
    RefreshTeam();
    if (Robots before = std::exchange(picked, {}); !before.empty()) OpenList(teamIndex, std::move(before));
    else if (request.slot >= 0) OpenList(request.slot);
    else EnableList(false);
    ShowRepair();
    RestartRoutine("WatchEvent", WatchEvent());
}

void PanelMenuSquadSelectTeam::CompleteEnablePanel() { TellOfWounds(); }

void PanelMenuSquadSelectTeam::PrepareDisablePanel(bool) {
    StopRoutine("WatchEvent");
    if (_listActive) picked = PickedInList();
    _listActive = false;
    tabs.Show();
    PanelMenuPlayerEvents::OnPriceShownEvent(eCurrency::None);
}

void PanelMenuSquadSelectTeam::RegisterListeners() {
    PlayerInventory::OnSeasonPassChangedEvent.Add(this, [this](bool, bool) { LoadRules(); });
}
void PanelMenuSquadSelectTeam::UnRegisterListeners() { PlayerInventory::OnSeasonPassChangedEvent.RemoveAll(this); }

void PanelMenuSquadSelectTeam::LoadTeam() {
    Team& team = CurrentTeam();
    int places = request.places > 0 ? request.places : std::min(INIT_TEAM, team.Count());
    teamMax = std::min(places, team.GetUnlockedSlotCount());
    // Removes the robots that these rules don't admit. The team may still be that of another event.
    if (request.rules) request.rules->SendHome(team);
    for (int i = places; i < team.Count(); ++i) team.SetCharacterForSlot(nullptr, i);
    Robots robots = team.GetCharacters();
    for (int i = 0; i < INIT_TEAM; ++i) {
        auto& slot = *teamObjects[std::size_t(i)];
        slot.Object().SetActive(i < places);
        if (i >= places) continue;
        if (team.IsSlotUnlocked(i)) slot.EnableTeam(robots[std::size_t(i)], robots, request.mode);
        else slot.DisableTeam(team.GetSlotUnlock(i));
    }
    gridTeam->Reposition();
    const bool isRoomy = places <= 3 && !request.episode;
    gridTeam->transform().SetLocalScale(glm::vec3(isRoomy ? 1.25f : 1));
    gridTeam->transform().SetLocalPosition({0, isRoomy ? 40 : 0, 0});
}

bool PanelMenuSquadSelectTeam::IsFull() const { return std::ssize(CurrentTeam().GetCharacterListForTeam()) >= teamMax; }

PanelMenuSquadSelectTeam::Robots PanelMenuSquadSelectTeam::Members() const {
    return CurrentTeam().GetCharacterListForTeam();
}

bool PanelMenuSquadSelectTeam::MayCome(const Ptr<CharacterDetails>& robot) const {
    return !request.rules || request.rules->GetEligible(robot);
}

std::string PanelMenuSquadSelectTeam::WhoMayCome() const {
    std::string who =
        request.rules ? request.rules->GetEligibilityInfo(false, request.rules->bMatchExactCharacter) : "";
    return who.empty() && LeastRobots() > 1 ? Localize("k_VS_ONE_GENDER") : who;
}

std::string PanelMenuSquadSelectTeam::WhatToDo() const {
    if (CurrentTeam().GetSlotColor(0) != eCharacterColors::TRANSPERENT) return Localize("k_UI_CHOOSE_BY_CLASS");
    return Localize(teamMax == 1 ? "k_UI_CHOOSE_ROBOT" : "k_UI_CHOOSE_ROBOTS");
}

void PanelMenuSquadSelectTeam::LoadRules() {
    bool isForRival = request.mode == eGameMode::PVP_RIVAL;
    std::string rules = WhoMayCome(), gender = LeastRobots() > 1 ? Localize("k_VS_ONE_GENDER") : rules;
    if (request.episode)
        gender = MatchUp::GenderRuleOf(request.episode->GetDifficulty(Number(request.difficulty)), request.rules.Get(),
                                       request.mode, PlayedMap::OpponentMultiplier());
    if (rules != gender) rules += (rules.empty() || gender.empty() ? "" : ". ") + gender;
    const std::string& rival = VersusBout::Current().wantedName;
    std::string way = rival.empty() ? Localize("k_VS_EVENT_RIVALS_DESC") : Localize("k_VS_EVENT_RIVALS_OF", rival);
    labelRules->SetText((isForRival ? way + " " : "") + rules);
    buttonFeaturedHeadliner->SetActive(Stars());
    buttonRewards->SetActive(request.mode == eGameMode::STORY_MODE || request.mode == eGameMode::PVE_EVENT ||
                             request.mode == eGameMode::ALLIANCE_EVENT);
    buttonPreview->SetActive(bool(request.preview));
    gridButtonsCenter->Reposition();
    bool lacksPass = LacksPass(), isPaid = request.cost.Valid() && !lacksPass;
    buttonPass->SetActive(lacksPass);
    SetActive(widgetButton, !lacksPass);
    const bool isKnown = !VersusBout::Current().wanted.empty();
    labelReady->SetText(Localize(!isPaid ? "k_UI_READY" : isKnown ? "k_BUTTON_ENTER" : "k_BUTTON_FINDMATCH"));
    objCost->SetActive(isPaid);
    objCostList->SetActive(isPaid && request.slot >= 0);
    for (auto* icon : {&spriteCost, &spriteCostList})
        if (isPaid) (*icon)->SetSprite(ItemLook::GetCurrencyIcon(request.cost.Type, true));
    for (auto* amount : {&labelCost, &labelCostList}) (*amount)->SetNumber(int(request.cost.Amount));
    PanelMenuPlayerEvents::OnPriceShownEvent(isPaid ? request.cost.Type : eCurrency::None);
}

void PanelMenuSquadSelectTeam::LoadOpponents() {
    panelOpponents->SetActive(bool(request.episode));
    opponents.clear();
    labelEpisode->SetText(request.episode ? StoryTitles::Here() : Localize("k_TEAM"));
    recommendedRating = 0;
    // In an alliance war the opponents are robots of other players, so the map recommends no rating.
    bool isWritten = request.episode && request.mode != eGameMode::ALLIANCE_WAR;
    SetActive(labelRatingTarget, isWritten);
    if (!request.episode) return;
    auto& nodes = request.episode->GetDifficulty(Number(request.difficulty)).Nodes;
    // A map node whose fights all have opponents stays as it is, because these opponents may be damaged already.
    auto isReady = [](auto& fight) { return bool(fight->m_fight); };
    for (const auto& node : nodes)
        if (!std::ranges::all_of(node->m_nodeFightList, isReady)) PlayedMap::SetFights(*node);
    opponents = request.episode->GetAllOpponents(request.difficulty);
    std::erase(opponents, nullptr);
    for (int i = 0; i < int(opponentObjects.size()); ++i) {
        auto type = eCharacterColors(i + 1);
        auto isOfType = [type](auto& robot) { return robot->m_characterColors == type; };
        opponentObjects[std::size_t(i)]->SetOpponent(type, int(std::ranges::count_if(opponents, isOfType)));
    }
    oppMale->SetNumber(int(std::ranges::count_if(opponents, &CharacterDetails::m_IsMale)));
    oppFemale->SetNumber(int(std::ranges::count_if(opponents, [](auto& robot) { return !robot->m_IsMale; })));
    auto asks = std::ranges::count_if(nodes, [](auto& node) { return node->GetEligibilityValid(); });
    objReq->SetActive(asks > 0);
    oppReq->SetNumber(int(asks));
    if (isWritten)
        recommendedRating =
            request.episode->GetIdealRating(Number(request.difficulty), PlayedMap::OpponentMultiplier());
    labelRatingTarget->SetNumber(recommendedRating);
}

PanelMenuSquadSelectTeam::Robots PanelMenuSquadSelectTeam::WhoMayFight(const Robots& robots) const {
    if (!request.episode) return robots;
    return MatchUp::WhoMayFight(robots, request.episode->GetDifficulty(Number(request.difficulty)), request.rules.Get(),
                                request.mode, PlayedMap::OpponentMultiplier());
}

void PanelMenuSquadSelectTeam::RefreshTeam() {
    Robots team = CurrentTeam().GetCharacterListForTeam();
    totalRating = std::max(0, int(CharacterDetails::GetTeamRating(WhoMayFight(team), team, request.mode)));
    labelRatingTotal->SetNumber(totalRating);
    const bool isTooWeak = totalRating < recommendedRating;
    constexpr Color Weak{1, 0.42f, 0.36f, 1};
    labelRatingTotal->SetColor(isTooWeak ? Weak : Color::White);
    labelRatingTotalTitle->SetColor(isTooWeak ? Weak : Theme::GetColor("dim"));
    for (auto& slot : teamObjects) slot->CheckSynergy(team, teamMax, request.mode);
    widgetButton->SetAlpha(int(team.size()) < LeastRobots() || IsMixedForVersus() ? 0.25f : 1);
    // If the team is too weak for the player's winning streak, the next opponents will be much stronger (a "death
    // squad"), and a win brings other points. So this is decided before the points are shown.
    if (IsForBout()) VersusBout::Current().DecideDeathSquad();
    const bool isInEvent = PlayedEvent() && request.mode == eGameMode::PVP_EVENT && int(team.size()) >= LeastRobots();
    SetActive(labelWorth, isInEvent);
    if (isInEvent) labelWorth->SetNumber(VersusResult::PointsOfWin(VersusBout::Current()));
    SuggestUpgrades();
}

void PanelMenuSquadSelectTeam::SuggestUpgrades() const {
    static PerRun<int> told;
    const GameVOData& voices = GameVariables::Instance().m_GameVOData;
    bool isTooWeak = totalRating > 0 && totalRating < recommendedRating &&
                     100 * float(totalRating) / float(recommendedRating) <= voices.TeamRatingThreshold;
    if (!isTooWeak || told >= voices.LevelupVoTriggerLimit || !AudioManager::Instance()) return;
    if (!Random::Show.Chance(voices.LevelUpVoProbabilityOnTeamSelectScreen / 100)) return;
    ++told;
    AudioManager::Instance()->PlayVO(eAudioSource::VOICE_COMM2, "Level_Up_Your_Robot", false, false, 1.5f);
}

void PanelMenuSquadSelectTeam::OnTeamSelect(int index) {
    if (InTransition()) return;
    const auto& robot = teamObjects[std::size_t(index)]->Robot();
    if (!robot) return OpenList(index);
    PopupManager::Open<PanelPopupTeamInfo>({this, &PanelMenuSquadSelectTeam::OnPopupTeamInfo}, std::to_string(index))
        .ShowPopup(request.mode, robot, true);
}

void PanelMenuSquadSelectTeam::OnPopupTeamInfo(const std::string& tag, PopupButtonClick button, PopUpBase* popup) {
    if (button == PopupButtonClick::CloseButtonClick) return;
    PopupManager::Instance->DeactivatePopup(popup);
    int index = std::stoi(tag);
    if (button == PopupButtonClick::LeftButtonClick) OpenList(index);
    else PanelMenuSquadInfo::ShowSquad(teamObjects[std::size_t(index)]->Robot());
}

void PanelMenuSquadSelectTeam::OnTeamSynergy(int index) {
    if (InTransition()) return;
    Robots team = CurrentTeam().GetCharacterListForTeam();
    PopupManager::Open<PanelPopupSynergy>().ShowPopup(request.mode, teamObjects[std::size_t(index)]->Robot(), &team);
}

Ptr<CharacterDetails> PanelMenuSquadSelectTeam::WhoNeedsRepair() const {
    Robots robots = CurrentTeam().GetCharacterListForTeam();
    if (_listActive) robots = {listSelectedObjects[0]->Robot()};
    robots.push_back(missing);
    std::erase(robots, nullptr);
    auto most = std::ranges::min_element(robots, {}, [](auto& robot) { return robot->HealthFactor(); });
    return most != robots.end() && (*most)->IsHurt() ? *most : nullptr;
}

void PanelMenuSquadSelectTeam::ShowRepair() {
    missing = IsForBout() ? VersusBout::Current().WhoIsMissing() : nullptr;
    bool isNeeded = IsForBout() && WhoNeedsRepair();
    buttonHeal->SetActive(isNeeded);
    buttonHealList->SetActive(isNeeded && request.slot >= 0);
    gridButtonsCenter->Reposition();
}

// Before a versus fight, hints at damaged robots, or else at robots that are busy or resting.
void PanelMenuSquadSelectTeam::TellOfWounds() {
    static TooHurtHint tooHurt;
    if (!IsForBout() || TutorialEvents::Active()) return;  // a tutorial would wait until the hint is gone
    SceneObject& button = _listActive ? *buttonHealList : *buttonHeal;
    tooHurt.Tell(button, missing);
    if (auto robot = WhoNeedsRepair(); robot && robot != missing && VersusBout::IsBadlyHurt(*robot))
        return PanelTooltipEvents::ShowHint(button, Localize("k_VS_TEAM_HURT"));
    if (missing || _listActive) return;
    std::string hint = WhyNobody();
    if (auto best = VersusBout::Current().WhoRests(); hint.empty() && best && MayCome(best->m_character))
        hint = Localize("k_VS_BEST_RESTS", best->m_character->GetNameDisplay(),
                        QVAsyncTimer::FormattedTime(best->m_PVPCoolDownTimer.UpdateTime()));
    if (!hint.empty()) PanelTooltipEvents::ShowHint(teamObjects[0]->Object(), hint);
}

void PanelMenuSquadSelectTeam::OnButton_Heal() {
    auto robot = WhoNeedsRepair();
    if (!robot) return;
    Robots hurt{robot}, others = _listActive ? listCharacters : CurrentTeam().GetCharacterListForTeam();
    others.push_back(missing);
    for (auto& other : others)
        if (other && other->IsHurt() && !std::ranges::count(hurt, other)) hurt.push_back(other);
    PopupManager::Open<PanelPopupRepair>().ShowPopup(hurt, robot, eSquadState::ALL);
}

void PanelMenuSquadSelectTeam::OnRepaired() {
    if (!Active()) return;
    if (!IsForBout()) return _listActive ? LoadSquadSelect() : void();
    const Robots now = _listActive ? PickedInList() : Robots();
    const bool hasPicked = std::ranges::any_of(now, [](auto& robot) { return bool(robot); }) && now != TeamByPlace();
    if (CurrentTeam().m_id != Team::PlayersChoice) VersusBout::Current().FillTeam();
    LoadTeam();
    RefreshTeam();
    if (_listActive) OpenList(hasPicked ? teamIndex : std::max(teamIndex, 0), hasPicked ? now : TeamByPlace());
    ShowRepair();
}

void PanelMenuSquadSelectTeam::OnRested() {
    if (!_listActive) return OnRepaired();
    bool hasPicked = CurrentTeam().m_id == Team::PlayersChoice || teamMax != 1 ||
                     listSelectedObjects[0]->Robot() != CurrentTeam().GetCharacterForSlot(0);
    if (!Active() || !IsForBout() || hasPicked) return;
    VersusBout::Current().FillTeam();
    listSelectedObjects[0]->EnableTeam(CurrentTeam().GetCharacterForSlot(0), true);
    ShowChosen();
    RefreshCells();
    ShowOpponent();
    ShowRepair();
}
