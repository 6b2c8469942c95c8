#include "alliance/war/AllianceWarManager.h"
#include "progression/AllianceMaps.h"

#include <algorithm>

#include "alliance/AllianceMessage.h"
#include "alliance/war/AllianceWarAPI.h"
#include "alliance/war/SharedWar.h"
#include "config/GameVariables.h"
#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Time.h"
#include "online/backend/Ask.h"
#include "online/clan/ClanActivityManager.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanMembership.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivities.h"
#include "online/records/QV_League.h"
#include "player/items/EconomyEvents.h"
#include "progression/MapPosition.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"

using enum eAllianceWarStates;
using namespace SharedWar;

AllianceWarManager::AllianceWarManager() { Listen(); }
AllianceWarManager::~AllianceWarManager() { ExpireMark(); }

static bool IsRivalNamed(const std::string& leagueId) {
    Ptr<QV_Clan> clan = OwnClan();
    return clan &&
           std::ranges::any_of(clan->activities->GetActivities(ActivityType::CLAN_CUSTOM_MSG), [&](auto& activity) {
               AllianceMessage message = AllianceMessage::Read(activity->tag, "");
               return message.state == eAllianceActivityCustomMessageState::WAR_RIVAL && message.league == leagueId;
           });
}

void AllianceWarManager::Listen() {
    ClanActivityManager::OnClanActivitiesReceived.Add(this, [this](auto&) {
        if (status_ == MATCHMAKING && !rival_ && IsRivalNamed(_eventData->LeagueID())) nextRival_ = 0;
    });
    QV_Clan::OnSavedDataEvent.Add(this, [this](const QV_Clan& clan) {
        bool isFirst = !std::exchange(isRead_, true);
        LoadShared(clan);
        if (isFirst) LeaveLastFight(clan);
    });
    ClanMembership::OnPlayerKickedEvent.Add(this, [this](auto&, auto& clan, auto&&) { removedFrom_ = clan; });
    EconomyEvents::OnKitUsed.Add(this, [this](auto&, auto&, int, int used) {
        if (!CanAttack() || MapPosition::Here() != eGameMode::ALLIANCE_WAR) return;
        const ActiveMemberInfo* own = GetActiveMemberInfo(QV_AsyncMultiplayer::userName);
        kitsUsed_ = std::max(kitsUsed_, own ? own->KitsUsed : 0) + used;
        areKitsUntold_ = true;
    });
}

static MapProgress* MapOfWar(eGameMode mode) {
    AllianceWarManager* wars = AllianceWarManager::Instance.Get();
    if (!wars) return nullptr;
    return mode == eGameMode::ALLIANCE_WAR ? &wars->MapData : &wars->DefenseMap;
}
[[maybe_unused]] static const bool hasMaps = (AllianceMaps::OfWar = &MapOfWar);

static constexpr const char* LookedAt = "WarLookedAt";

List<EventData> AllianceWarManager::Running() {
    if (!GameVariables::Instance().m_AllianceWarConstants.EnableWarTab) return {};
    return EventManager::Instance->GetEvents(eGameMode::ALLIANCE_WAR, QV_LeagueStatus::Started);
}
void AllianceWarManager::LookAt(const EventData& other) { Settings::SetText(LookedAt, other.LeagueID()); }

// The war to look at. Before the player changes to another one, the results of the current one must have been sent.
Ptr<EventData> AllianceWarManager::WarOfToday() const {
    const List<EventData> running = Running();
    const bool isOn = std::ranges::count(running, _eventData) > 0;
    if (isOn && (isUnsaved_ || isSaving_ || areKitsUntold_ || enlistDone_)) return _eventData;
    for (auto& war : running)
        if (war->LeagueID() == Settings::GetText(LookedAt)) return war;
    return isOn ? _eventData : running.empty() ? nullptr : running.front();
}

bool AllianceWarManager::HasEnlisted(Text leagueId) {
    Ptr<QV_Clan> clan = OwnClan();
    return clan && ReadShared<Json>(*clan, KeyOf(leagueId, StatusWord))["status"].Text() == "1";
}

void AllianceWarManager::Update(std::int64_t now) {
    constexpr double Step = 0.5;
    if (Time::Unscaled() - lookedAt_ < Step) return;
    lookedAt_ = Time::Unscaled();
    Ptr<QV_Clan> clan = OwnClan();
    Ptr<EventData> war = WarOfToday();
    bool isOther = clanId_ != (clan ? clan->id : "") || (war && war != _eventData);
    if (isOther) {
        clanId_ = clan ? clan->id : "";
        Bind(war ? war : _eventData);
        if (_eventData) RefreshStatus(now);  // the menu shows the status while the service is asked
        if (clan) LoadShared(*clan);
        if (clan && _eventData) RememberFight();
    }
    if (!_eventData) return;
    RefreshStatus(now);
    if (!removedFrom_.empty()) PayAfterRemoval();
    if (clan) AskWhatIsDue(*clan, now);
    if (CanPerformDefence()) WatchGuards();
}

void AllianceWarManager::Clear() {
    status_ = NONE;
    isRead_ = isEnlisted_ = hasNoRival_ = isMoving_ = isUnsaved_ = hasSentGuards_ = areKitsUntold_ = false;
    rival_.reset(), isRivalFinal_ = false;
    otherSide_.clear();
    guards_.clear();
    m_ActiveMemberInfoList.clear();
    data_ = {};
    MapData.Clear(), DefenseMap.Clear();
    uncounted_.clear(), refused_.clear();
    nextShared_ = nextRival_ = 0;
    kitsUsed_ = unsentPoints_ = 0;
}

void AllianceWarManager::Bind(Ptr<EventData> war) {
    ReleaseFightLock();
    Clear();
    _eventData = war;
    if (!war) return;
    times_ = AllianceWarProgressionData(*war->league);
    MapData.Initialize(*war), DefenseMap.Initialize(*war);
}

// Whether the alliance takes part in another war that is in its battle phase. The robots that fight there aren't free
// before the battle is over.
static bool IsInOtherBattle(const Ptr<EventData>& war, std::int64_t now) {
    return std::ranges::any_of(AllianceWarManager::Running(), [&](auto& other) {
        return other != war && AllianceWarManager::HasEnlisted(other->LeagueID()) &&
               AllianceWarProgressionData(*other->league).StatusAt(now) == BATTLE;
    });
}

void AllianceWarManager::FreeFighters() const {
    if (!IsInOtherBattle(_eventData, GameClock::Seconds())) WarMapData::EndBattle();
}

// An alliance that knows its rival early may place its robots at once. One without a rival waits until the war is over.
void AllianceWarManager::RefreshStatus(std::int64_t now) {
    eAllianceWarStates next = times_.StatusAt(now);
    if (next == MATCHMAKING && rival_) next = DEFENSE;
    if ((next == DEFENSE || next == BATTLE) && (hasNoRival_ || (isRead_ && !isEnlisted_))) next = BYE_CONDITION;
    eAllianceWarStates before = std::exchange(status_, next);
    if (before == next) return;
    nextShared_ = nextRival_ = 0;
    if (next == DEFENSE) hasSentGuards_ = false;  // sends defenders that the player has chosen meanwhile
    if (next != BATTLE) FreeFighters();
    if (next == MATCHMAKING) {
        std::int64_t start = times_.enlist_end_ts, length = times_.match_end_ts - start;
        if (!IsRivalNamed(_eventData->LeagueID())) nextRival_ = start + length * 3 / 10 + Random::Game.Range(60, 180);
    }
    if (before != NONE) OnWarStatusChanged(next, before);
}

std::int64_t AllianceWarManager::TimeRemaining() const {
    return std::max<std::int64_t>(0, times_.EndOf(status_) - GameClock::Seconds());
}

bool AllianceWarManager::IsKnown() const {
    bool hasSides = status_ == DEFENSE || status_ == BATTLE || IsBattleOver();
    return isRead_ && (!hasSides || !isEnlisted_ || rival_ || hasNoRival_);
}

bool AllianceWarManager::CanParticipate() const { return !clanId_.empty() && status_ == ENLISTING; }
bool AllianceWarManager::CanPerformDefence() const { return rival_ && status_ == DEFENSE; }
bool AllianceWarManager::TakesGuards() const {
    return CanPerformDefence() || CanParticipate() || (isEnlisted_ && status_ == MATCHMAKING);
}
bool AllianceWarManager::CanAttack() const { return rival_ && status_ == BATTLE && otherSide_.empty(); }
bool AllianceWarManager::IsBattleOver() const { return status_ == RESULT || status_ == END; }
bool AllianceWarManager::HasEnded() const { return _eventData && GameClock::Seconds() > times_.EndOf(BATTLE); }

static constexpr const char* EnlistLock = "|<WAR>|-|<Enlist>|-";

// Only one member at a time may enlist or withdraw the alliance.
void AllianceWarManager::AttemptEnlist(bool enlists, Done done) {
    constexpr std::int64_t LockSeconds = 120;
    if (!OwnClan() || !CanParticipate() || enlistDone_) return done(false);
    if (enlists == isEnlisted_) return done(true);
    enlistDone_ = std::move(done);
    AskService(AcquireClanLock::Own(EnlistLock, LockSeconds), {this, [this, enlists](auto& lock) {
                                                                   if (lock && OwnClan()) return Enlist(enlists);
                                                                   if (lock.IsLost())
                                                                       QV_AsyncClanData::ReleaseLock(EnlistLock);
                                                                   std::exchange(enlistDone_, {})(false);
                                                               }});
}

void AllianceWarManager::Enlist(bool enlists) {
    const Ptr<QV_Clan> clan = OwnClan();
    UpdateParticipation changes(*clan, _eventData->LeagueID());
    changes.status = enlists ? "1" : "0";
    WhoAsks<Json> hears(this, [this, enlists](auto& now) {
        const bool isIn = enlists && now.Error().err_code == Participate::EnlistedAlready;
        const bool isDone = now || isIn;
        if (now) OnEnlisted(*now);
        else QV_AsyncClanData::ReleaseLock(EnlistLock);
        if (!now && isDone) nextShared_ = 0;
        std::exchange(enlistDone_, {})(isDone);
    });
    if (ReadShared<Json>(*clan, Key(StatusWord))["status"]) return AskService(changes, hears);
    Participate begins(*clan, _eventData->LeagueID());
    AskService(GetParticipation(*clan, _eventData->LeagueID()),
               {this, [changes, begins, hears](auto& now) {
                    if (now && (*now)["status"].Text() == changes.status) return hears.Tell(now);
                    if (now) return AskService(changes, hears);
                    const bool isNew = now.Error().err_code == GetParticipation::NeverEnlisted;
                    if (isNew && changes.status == "1") return AskService(begins, hears);
                    hears.Tell(now);
                }});
}

void AllianceWarManager::OnEnlisted(const Json& told) {
    AskService(UpdateClanSavedData::Own({{Key(StatusWord), told.Print()}}),
               {this, [](auto&) { QV_AsyncClanData::ReleaseLock(EnlistLock); }});
    using enum eAllianceActivityCustomMessageState;
    bool takesPart = told["status"].Text() == "1";
    if (!told["isNew"].Bool(true)) return;
    AllianceMessage{takesPart ? WAR_ENLISTED : WAR_CALLED_OFF, _eventData->LeagueID(), {_eventData->league->name}}
        .Post();
}

std::string AllianceWarManager::CalledOffBy() const {
    Ptr<QV_Clan> clan = OwnClan();
    const Json status = clan && _eventData ? ReadShared<Json>(*clan, Key(StatusWord)) : Json();
    return status["status"].Text() == "0" ? status["userName"].Text() : "";
}

void AllianceWarManager::AskWhatIsDue(const QV_Clan& clan, std::int64_t now) {
    constexpr std::int64_t OwnData = 40, RivalsData = 45, Calm = 300, Save = 5;
    bool isLively = status_ == DEFENSE || status_ == BATTLE;
    // Shortens waits that are too long, because the clock may have been wrong when these times were set.
    nextSave_ = std::min(nextSave_, now + Save), nextShared_ = std::min(nextShared_, now + Calm);
    if (status_ != MATCHMAKING) nextRival_ = std::min(nextRival_, now + RivalsData);
    if (isUnsaved_ && !isSaving_ && nextSave_ <= now) {
        nextSave_ = now + Save;
        return SavePlaces();
    }
    if (areKitsUntold_ && nextSave_ <= now) {
        nextSave_ = now + Save;
        return SendKitsUsed();
    }
    if (TakesGuards() && isRead_ && !hasSentGuards_ && nextSave_ <= now) {
        nextSave_ = now + Save;
        return SendGuards();
    }
    if (nextShared_ <= now) {
        nextShared_ = now + (isLively ? OwnData : Calm);
        return AskService(GetClanSavedData::Own());
    }
    if (nextRival_ > now) return;
    bool isWanted = isEnlisted_ && status_ > ENLISTING && status_ < END && !hasNoRival_;
    bool isSettled = isRivalFinal_ && IsCounted(_eventData->LeagueID());
    bool changes = !rival_ || status_ == DEFENSE || status_ == BATTLE || (status_ == RESULT && !isSettled);
    if (!uncounted_.empty()) {
        nextRival_ = now + 5;
        return AskForRival(clan, uncounted_);
    }
    nextRival_ = now + (status_ == MATCHMAKING ? Random::Game.Range(60, 180) : RivalsData);
    if (isWanted && changes) AskForRival(clan, _eventData->LeagueID());
}

void AllianceWarManager::LookAgain() {
    if (CanAttack() || (CanPerformDefence() && !isMoving_)) nextShared_ = nextRival_ = 0;
}

// The player hasn't asked for this, so a failure isn't shown.
void AllianceWarManager::AskForRival(const QV_Clan& clan, const std::string& leagueId) {
    AskService(GetMatchMakeInfo(clan, leagueId), {this, [this, leagueId](auto& now) {
                                                      if (now) return OnRivalTold(*now, leagueId);
                                                      if (leagueId == uncounted_ && now.IsRefused())
                                                          refused_.insert(std::exchange(uncounted_, ""));
                                                      if (GetMatchMakeInfo::HasNoOpponent(now.Error()))
                                                          OnNoRival(leagueId);
                                                  }});
}

void AllianceWarManager::OnRivalTold(const RivalTold& rival, Text leagueId) {
    if (!rival.IsValid() || clanId_.empty()) return;
    if (rival.isOver) Count(rival, rival.timestamp);
    else if (leagueId == uncounted_) refused_.insert(std::exchange(uncounted_, ""));
    if (!_eventData || leagueId != _eventData->LeagueID()) return;
    if (rival_ && rival_->ClanID != rival.ClanID)  // another rival, which hasn't taken any place yet
        std::ranges::fill(DefenseMap.Places, WarPlace());
    bool isNew = !std::exchange(rival_, rival);
    hasNoRival_ = false, isRivalFinal_ = rival.isOver;
    otherSide_ = rival.otherSide;
    DefenseMap.MergePlaces(rival_->Places);
    if (!rival_->m_ActiveMemberInfoList.empty()) MapData.PlaceDefenders(rival_->m_ActiveMemberInfoList);
    if (isNew) RefreshStatus(GameClock::Seconds()), OnRivalFound();
    OnRefreshMemsInfoEvent();
}

// If the rival was dissolved before the end, the war isn't counted.
void AllianceWarManager::OnNoRival(Text leagueId) {
    if (!_eventData || leagueId != _eventData->LeagueID() || status_ <= MATCHMAKING) return;
    hasNoRival_ = true;
    if (!IsCounted(leagueId)) rival_.reset();
}
