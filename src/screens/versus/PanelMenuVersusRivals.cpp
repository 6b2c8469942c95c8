#include "screens/versus/PanelMenuVersusRivals.h"

#include <algorithm>
#include <cmath>

#include "config/Localization.h"
#include "core/GameTypes.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "fight/menu/MenuManagerEvents.h"
#include "hub/GameManager.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_Session.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/PlayerData.h"
#include "player/Team.h"
#include "progression/EpisodeData.h"
#include "progression/PlayerProgressionData.h"
#include "progression/versus/PvPRivalProgressionData.h"
#include "progression/versus/VersusBout.h"
#include "robots/CharacterDetails.h"
#include "robots/RobotTexts.h"
#include "save/PlayerSaveData.h"
#include "screens/alliance/chat/UIChatMessage.h"
#include "screens/home/PanelPopupPlayerProfile.h"
#include "screens/items/ItemLook.h"
#include "screens/squad/PanelMenuSquadCardObject.h"
#include "screens/squad/PanelPopupSynergy.h"
#include "screens/squad/SquadLook.h"
#include "ui/Gains.h"
#include "ui/TileList.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"
#include "ui/events/PanelMenuVersusEvents.h"
#include "ui/widgets/NewsBadge.h"

LAYOUT_CLASS(PanelMenuVersusDefenseObject);

void PanelMenuVersusDefenseObject::InitTeam(int index, Callback<int> select) {
    PanelMenuSquadSelectTeamObject::InitTeam(index);
    _select = std::move(select);
    _squad->HideHealth();
}

void PanelMenuVersusDefenseObject::EnableTeam(Team& team) {
    _team = team.GetCharacterListForTeam();
    const CharacterSlot& slot = team.m_characterSlots[std::size_t(_index)];
    Ptr<CharacterDetails> robot = slot.GetCharacter();
    if (slot.IsUnlocked()) PanelMenuSquadSelectTeamObject::EnableTeam(robot, _team, eGameMode::PVP_DEFENSE);
    else DisableTeam(slot.m_unlocklevel);
    CheckSynergy(_team, team.GetUnlockedSlotCount(), eGameMode::PVP_DEFENSE);
    InitBonus(slot.m_SlotColor, slot.m_SlotBonus);
    float bonus = slot.ClassBonus();
    // Faint if no robot gets the bonus. An empty slot shows it, too, so that the player learns which class gets it.
    objBonus->SetAlpha(bonus > 0 ? 1 : 0.7f);
    if (bonus > 0)
        _squad->ShowRating(SquadLook::GetRating(StatsOf(*robot, _team, eGameMode::PVP_DEFENSE).rating * (1 + bonus)));
}

void PanelMenuVersusDefenseObject::InitBonus(eCharacterColors color, float bonus) {
    _color = color, _bonus = int(std::floor(bonus * 100 + 0.001f));
    SetActive(objBonus, color != eCharacterColors::TRANSPERENT && color != eCharacterColors::MAX);
    spriteBonus->SetSprite(SquadLook::GetTypeSprite(color));
    labelBonus->SetText(fmt::format("+{}%", _bonus));
}

void PanelMenuVersusDefenseObject::OnButton_Select() { _select(_index); }

void PanelMenuVersusDefenseObject::OnButton_Synergy() {
    PopupManager::Open<PanelPopupSynergy>().ShowPopup(eGameMode::PVP_DEFENSE, Robot(), &_team);
}

void PanelMenuVersusDefenseObject::OnButton_Bonus() {
    PopupManager::Tell(Localize("k_POP_DEFENSE_BONUS"),
                       Localize("k_POP_DEFENSE_BONUS_INFO", RobotTexts::GetClassName(_color), _bonus));
}

LAYOUT_CLASS(PanelMenuVersusRevengeObject);
LAYOUT_CLASS(PanelMenuVersusRivals);

using engine::TweenAlpha;
using engine::TweenPosition;
using Income = eCoinGenerationStates;

void PanelMenuVersusRevengeObject::EnableRaid(const QV_Session& raid) {
    const QV_SessionUserInfo& rival = raid.OppnInfo();
    sessionID = raid.id, _userName = rival.userName;
    buttonRevenge->SetActive(raid.CanTakeRevenge());
    labelHeld->SetActive(!raid.CanTakeRevenge());
    textureUser->SetPicture(SquadLook::Portrait(PvPRivalProgressionData::FaceOf(raid)));
    labelName->SetText(MachineSign::Name(rival.DisplayName(), rival.bIsBot));
    auto told = [&](const char* score) {
        return rival.profileScores ? int(rival.profileScores->Find(score).value_or(0)) : 0;
    };
    // `x7` is the rating of the defence team. Without a defence team it repeats that of the attackers (`x6`), and the
    // level is shown instead.
    const int rating = told("x7") == told("x6") ? 0 : told("x7");
    std::string level = Localize("k_LEVEL_LABEL", rival.profileScores ? std::max(1, rival.profileScores->level) : 1);
    labelRating->SetText(rating > 0 ? Localize("k_VS_STAT_DEFENSE") + " " + FormatText("{0}", rating) : level);
    labelLevel->SetText(rating > 0 ? level : "");
    UIChatMessage::ShowAgo(*labelTime, raid.updatedOn);
}

void PanelMenuVersusRevengeObject::OnButton_Select() { PanelMenuVersusEvents::OnRivalsRevengeSelectEvent(sessionID); }
void PanelMenuVersusRevengeObject::OnButton_Profile() { PanelPopupPlayerProfile::Open(_userName); }

Ref<PanelMenuVersusRivals> PanelMenuVersusRivals::_instance;
bool PanelMenuVersusRivals::ShowsRevenges() { return _instance && _instance->panelRivalsMatch->IsActiveInScene(); }

void PanelMenuVersusRivals::EnableRivals() {
    _instance = this;
    bool isNew = !Object().IsActiveInScene();
    Object().SetActive(true);
    if (isNew) inputRivalsSearch->SetText("", false);  // otherwise the player would type a new name behind the old one
    using Navigation = PanelMenuSubNavigationEvents;
    Navigation::OnSubNavigationNavEvent(Number(_state), {Localize("k_DEFENSE"), Localize("k_OPPONENT")},
                                        [this](int page) {
                                            ChangeState(eVersusRivalsState(page), true);
                                            return true;
                                        });
    Navigation::OnRefreshSubNavigationBadgeCount(0, PvPRivalProgressionData::Current().HasIncome());
    ChangeState(_state, isNew);
}

void PanelMenuVersusRivals::ChangeState(eVersusRivalsState state, bool isNew) {
    _state = state;
    panelRivalsDefense->SetActive(state == eVersusRivalsState::DEFENSE);
    panelRivalsMatch->SetActive(state == eVersusRivalsState::OPPONENT);
    PanelMenuSubNavigationEvents::OnRefreshSubNavigationBadgeCount(
        1, NewsBadge::Of(0, int(PvPRivalProgressionData::Revenges().size())));
    LoadMatch();
    ShowCompany();
    RestartRoutine("UpdateIncome", UpdateIncome());
    if (state == eVersusRivalsState::OPPONENT) return LoadRevenge();
    LoadDefense();
    if (isNew) PanelMenuVersusEvents::OnDefenseShown();
}

void PanelMenuVersusRivals::ShowCompany() {
    const bool isBeside = _state == eVersusRivalsState::OPPONENT;
    objMatch->transform.SetLocalPosition({isBeside ? 300 : 0, 0, 0});
    if (isBeside) return MenuManagerEvents::ShowBesidePage({PlayerData::Instance->m_bestCharacter});
    MenuManagerEvents::OnCameraTransitionEvent(eMenuView::FIGHT);
    MenuManagerEvents::ShowTeam({}, true, eMenuView::FIGHT);
}

void PanelMenuVersusRivals::LoadDefense() {
    Team& team = PlayerData::Instance->RivalDefenseTeam();
    while (int(defenseObjects.size()) < team.Count())
        AddTile(defenseObjects, *gridDefense)
            .InitTeam(int(defenseObjects.size()) - 1,
                      {this, [](int slot) { PanelMenuVersusEvents::OnRivalsDefenseSelectEvent(slot); }});
    for (std::size_t i = 0; i < defenseObjects.size(); ++i) defenseObjects[i]->EnableTeam(team);
    gridDefense->Reposition();
    ShowFromBeginning(*scrollDefense, defenseObjects.size(), *gridDefense);
    labelDefense->SetNumber(team.StrengthInDefense());
}

void PanelMenuVersusRivals::LoadMatch() {
    bool isOn = PvPRivalProgressionData::Current().m_bPvpRivalSessionOn;
    objMatchActive->SetActive(isOn);
    objMatchInactive->SetActive(!isOn);
    objSearch->SetActive(!isOn);
    if (isOn) {
        labelRival->SetText(PvPRivalProgressionData::Current().Title());
        labelProgress->SetText(PvPRivalProgressionData::Current().HowFar());
        return;
    }
    VersusBout search;
    search.mode = eVersusMode::RIVALS;
    Currency cost = search.SearchCost(false);
    objFindCost->SetActive(cost.Valid());
    labelFind->SetPlace({cost.Valid() ? -50 : 0, 4});
    spriteFindCost->SetSprite(ItemLook::GetCurrencyIcon(cost.Type, true));
    labelFindCost->SetNumber(int(cost.Amount));
    buttonFind->SetAlpha(PlayerData::Instance->RivalDefenseTeam().GetNonEmptySlotCount() > 0 ? 1 : 0.25f);
}

void PanelMenuVersusRivals::LoadRevenge() {
    List<QV_Session> raids = PvPRivalProgressionData::Revenges();
    for (auto& held : PvPRivalProgressionData::HeldRaids()) raids.push_back(held);
    StableSort(raids, std::greater(), &QV_Session::updatedOn);
    ShowTiles(revengeObjects, *gridRevenge, raids.size(),
              [&](auto& card, std::size_t i) { card.EnableRaid(*raids[i]); });
    scrollRevenge->ResetPosition();
    labelRevengeEmpty->SetActive(raids.empty());
}

Routine PanelMenuVersusRivals::UpdateIncome() {
    for (;; co_await Seconds(0.5f)) {
        const SquadIncome& income = PvPRivalProgressionData::Current().Income;
        bool isReady = PvPRivalProgressionData::Current().HasIncome(), isActive = income.State() == Income::Active;
        if (isReady && !objIncomeClaim->IsActive())
            PanelMenuSubNavigationEvents::OnRefreshSubNavigationBadgeCount(0, 1);
        labelIncome->SetNumber(int(income.TotalIncome()));
        objIncomeClaim->SetActive(isReady);
        SetActive(labelIncomeTime, !isReady);
        labelIncomeTime->SetText(
            isActive ? Localize("k_VS_INCOME_READY", QVAsyncTimer::FormattedTime(income.TimeRemaining()))
                     : Localize("k_VS_INCOME_NONE"));
    }
}

void PanelMenuVersusRivals::OnButton_ClaimIncome() {
    int respect = PvPRivalProgressionData::Current().ClaimIncome();
    if (respect <= 0) return;
    PanelMenuVersusEvents::OnIncomeTaken(respect);
    PanelMenuSubNavigationEvents::OnRefreshSubNavigationBadgeCount(0, 0);
    PanelMenuNavigationEvents::OnRefreshNavigationEvent(PanelMenuNavigationEvents::NavigationState::VERSUS);
    PlayerSaveData::Instance->Save();
    UISounds::Play("Gold");
    SceneObject* taken = &labelIncomeTween->Object();
    labelIncomeTween->SetText(Localize("k_VS_POINTS_WON", respect));
    taken->transform.SetLocalPosition(labelIncome->transform().LocalPosition());
    TweenAlpha::Begin(taken, 0, 1);
    TweenPosition::Begin(taken, 1.2f, labelIncome->transform().LocalPosition() + glm::vec3(0, 160, 0));
    TweenAlpha::Begin(taken, 1.2f, 0)->With(engine::Ease::In);
    RestartRoutine("UpdateIncome", UpdateIncome());
    ShowGains();  // the points may have reached a milestone of the season
}

// Ignores Enter in an empty field, because a search costs money.
void PanelMenuVersusRivals::OnSearchSubmit() {
    if (!Trim(inputRivalsSearch->Text()).empty()) OnButton_AttemptFindMatch();
}

// Only removes the spaces around a name, because names such as "Mina K." may contain some.
void PanelMenuVersusRivals::OnButton_AttemptFindMatch() {
    bool canBeNamed = panelRivalsMatch->IsActive();
    OnFind(canBeNamed ? std::string(Trim(inputRivalsSearch->Text())) : "");
}
