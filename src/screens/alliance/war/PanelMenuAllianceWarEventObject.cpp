#include "screens/alliance/war/PanelMenuAllianceWarEventObject.h"

#include <algorithm>

#include "alliance/war/AllianceWarManager.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/widgets/Theme.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/AsyncAlliance.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_League.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "progression/EpisodeData.h"
#include "progression/events/EventData.h"
#include "screens/story/StoryTitles.h"

LAYOUT_CLASS(PanelMenuAllianceWarPhaseObject);
LAYOUT_CLASS(PanelMenuAllianceWarEventObject);

using enum eAllianceWarStates;

void PanelMenuAllianceWarPhaseObject::Show(eAllianceWarStates phase, eAllianceWarStates now) {
    static constexpr const char* icons[] = {"IconTeam", "MatchHandicap", "NavAlliance", "IconFist", "", "IconTrophy"};
    bool isNow = phase == now, isDone = phase < now;
    spriteDisc->SetSprite(isNow ? "NodeActive" : "NodeInactive");
    spriteIcon->SetSprite(isDone ? "IconCheck" : icons[Number(phase)]);
    spriteIcon->SetColor(Theme::GetColor(isNow ? "gold" : isDone ? "green" : "faint"));
    labelPhase->SetKey("k_WAR_PHASE_" + std::string(NameOf(phase)));
    labelPhase->SetColor(Theme::GetColor(isNow ? "gold" : isDone ? "dim" : "faint"));
}

static std::string NameWithTag(const std::string& tag, const std::string& name) {
    return UILabel::Plain((tag.empty() ? "" : "[" + tag + "] ") + name);
}

void PanelMenuAllianceWarEventObject::EnableWarObject() {
    const AllianceWarManager& war = *AllianceWarManager::Instance;
    bool isThere = war.CurrentEventData() && war.WarStatus() != NONE && war.WarStatus() != END && QV_SignedIn::Clan();
    Object().SetActive(isThere);
    if (!isThere) return;
    LoadInfo(war);
    LoadWarStatus(war);
    RestartRoutine("DelayedUpdateEvent", DelayedUpdateEvent());
}

static std::size_t PlaceIn(const List<EventData>& wars) {
    return std::size_t(std::ranges::find(wars, AllianceWarManager::Instance->CurrentEventData()) - wars.begin());
}
void PanelMenuAllianceWarEventObject::OnButton_Other() {
    const List<EventData> wars = AllianceWarManager::Running();
    if (!wars.empty()) AllianceWarManager::LookAt(*wars[(PlaceIn(wars) + 1) % wars.size()]);
}

void PanelMenuAllianceWarEventObject::LoadInfo(const AllianceWarManager& war) {
    const EventData& event = *war.CurrentEventData();
    const List<EventData> running = AllianceWarManager::Running();
    buttonOther->SetActive(running.size() > 1);
    labelOther->SetText(Localize("k_WAR_OTHER", PlaceIn(running) + 1, running.size()));
    labelName->SetText(event.league->name);
    StoryTitles::ShowGround(event, war.MapData.episodeData.Get(), *textureBkg);
    const QV_Clan& own = *QV_SignedIn::Clan();
    const RivalInfo* rival = war.Rival();
    signPlayer->Show(own);
    labelPlayerClanName->SetText(NameWithTag(own.tag, own.name));
    SetActive(signOpp, rival);
    objUnknown->SetActive(!rival);
    if (rival) signOpp->Show(ParseInt(AsyncAlliance::ClanIcon(rival->ClanData), 1));
    labelOppClanName->SetText(rival ? NameWithTag(rival->ClanTag, rival->ClanName) : "?");
}

static const Team& OwnDefenders() { return PlayerData::Instance->m_teamSystem->m_allianceDefenseTeam; }

// The alliance's situation in the war, as a part of text keys. An alliance without a rival waits for the next war.
static std::string SituationOf(const AllianceWarManager& war) {
    eAllianceWarStates status = war.WarStatus();
    if (!war.IsKnown()) return "UNKNOWN";
    if (status == ENLISTING) return war.IsEnlisted() ? "ENLISTED" : "ENLISTING";
    if (!war.IsEnlisted()) return "OUT";
    if (status == MATCHMAKING) return "MATCHMAKING";
    if (!war.Rival()) return "BYE_CONDITION";
    const ActiveMemberInfo* sent = war.GetActiveMemberInfo(QV_SignedIn::userName);
    if (status == DEFENSE && sent && !sent->m_ListOfDefendingCharacters.empty())
        return war.IsInReserve() ? "RESERVE" : "DEFENDED";
    if (war.IsBattleOver()) return std::string(NameOf(WarResultOf(war.Points(), war.RivalPoints())));
    if (status == BATTLE && !war.OtherSide().empty()) return "OTHER_SIDE";
    return status == BATTLE && war.MapData.IsAllTaken() ? "TAKEN" : std::string(NameOf(status));
}

static bool IsOlderThanAlliance(const AllianceWarManager& war) {
    return QV_SignedIn::Clan()->creationTime.UnixSeconds() > war.WarProgressionData().EndOf(ENLISTING);
}

static std::string TellDefenders() {
    const Team& team = OwnDefenders();
    int chosen = team.GetNonEmptySlotCount();
    return chosen > 0 ? Localize("k_WAR_DEFENDERS_CHOSEN", chosen, team.GetUnlockedSlotCount())
                      : Localize("k_WAR_CHOOSE_DEFENDERS");
}

void PanelMenuAllianceWarEventObject::LoadWarStatus(const AllianceWarManager& war) {
    static constexpr eAllianceWarStates phases[] = {ENLISTING, MATCHMAKING, DEFENSE, BATTLE, RESULT};
    std::string situation = SituationOf(war);
    eAllianceWarStates now = situation == "OUT"                 ? NONE  // the alliance takes no part in this war
                             : war.WarStatus() == BYE_CONDITION ? BATTLE
                                                                : war.WarStatus();
    for (std::size_t i = 0; i < phaseObjects.size(); ++i) phaseObjects[i]->Show(phases[i], now);
    bool isFought = war.Rival() && war.WarStatus() >= BATTLE;
    labelScore->SetText(isFought ? FormatText("{0} : {1}", war.Points(), war.RivalPoints()) : "VS");
    const std::string info = situation == "OUT" && IsOlderThanAlliance(war) ? "YOUNG" : situation;
    labelDesc->SetText(Localize("k_WAR_INFO_" + info, TellDefenders(),
                                AllianceWarScoreInfo::Instance().DefenderDiversityValue,
                                UILabel::Plain(war.OtherSide()), war.CurrentEventData()->league->description));
    std::string button = "k_WAR_DO_" + situation;
    buttonEnter->SetActive(Localization::Has(button));
    labelEnter->SetText(Localization::Has(button) ? Localize(button) : "");
    buttonWithdraw->SetActive(war.CanParticipate() && war.IsEnlisted());
}

Routine PanelMenuAllianceWarEventObject::DelayedUpdateEvent() {
    for (;; co_await Seconds(0.5f)) {
        const AllianceWarManager& war = *AllianceWarManager::Instance;
        // For an alliance that takes no part in this war, shows the time until the next one.
        eAllianceWarStates phase = SituationOf(war) == "OUT" ? RESULT : war.WarStatus();
        std::int64_t left = war.WarProgressionData().EndOf(phase) - GameClock::Seconds();
        // The war ends with its battle. In the hours after that, only the result is shown.
        std::int64_t whole = war.WarProgressionData().war_end_ts - GameClock::Seconds();
        labelWarTimer->SetText(whole > 0 ? Localize("k_UI_EVENT_ENDS", QVAsyncTimer::FormattedTime(whole)) : "");
        // Nothing is left to attack, so the time gets another text.
        if (phase == BATTLE && war.MapData.IsAllTaken()) phase = BYE_CONDITION;
        labelTimer->SetText(
            left > 0 ? Localize("k_WAR_TIME_" + std::string(NameOf(phase)), QVAsyncTimer::FormattedTime(left)) : "");
    }
}
