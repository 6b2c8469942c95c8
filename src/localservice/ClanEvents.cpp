#include "localservice/ClanEvents.h"

#include <algorithm>

#include "alliance/AllianceMessage.h"
#include "alliance/events/EventSetData.h"
#include "alliance/war/WarRecords.h"
#include "core/MatchTypes.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "localservice/Calendar.h"
#include "localservice/ClanDuels.h"
#include "localservice/ClanLife.h"
#include "localservice/ClanPoints.h"
#include "localservice/ClanTreasury.h"
#include "localservice/ClanWars.h"
#include "localservice/Clans.h"
#include "localservice/PlayerPages.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/items/BattleGroupsCosting.h"
#include "player/items/ServerWallet.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeLists.h"

namespace localservice {
namespace {

constexpr std::int64_t Minute = 60;

// The event's maps with the places where alliances fight, one map for each difficulty.
std::vector<BattleMap> ReadMaps(const State& state, const std::string& name) {
    // A `name` with a ";" is the map itself. It can't be read here, because that needs the catalogue of robots, which
    // belongs to the game's thread.
    if (name.find(';') != name.npos) return {};
    const Json file = GameFile(state, EpisodeData::AssetPath + name);
    EpisodeData episode;
    static_cast<BattleGroupRules&>(episode) = engine::FromJson<BattleGroupRules>(file.Print()).Or({});
    episode.m_difficulty.clear();
    for (const Json& difficulty : file["m_episodeDifficulty"].Items())
        episode.m_difficulty.push_back(engine::FromJson<EpisodeDifficulty>(difficulty.Print()).Or({}));
    episode.m_nodeLinkData = file["m_nodeLinkData"].Text();
    episode.m_IsBranchNode = episode.LoadNodeLinkData();
    std::vector<BattleMap> maps;
    for (int i = 0; episode.IsDifficultyValid(i); ++i) maps.emplace_back(episode, i);
    return maps;
}
}  // namespace

const std::vector<BattleMap>& MapsOf(const State& state, const std::string& name) {
    static OrderedMap<std::string, std::vector<BattleMap>> known;
    if (!known.contains(name)) known[name] = ReadMaps(state, name);
    return known[name];
}

namespace {

std::string PlayedKey(const Clan& clan, const Turn& turn) { return "clanevent/" + clan.id + "/" + turn.Id(); }

// An alliance's shared data of one event.
class SharedPlay {
protected:
    SharedPlay(State& state, Clan& clan, const Turn& turn, const Json& plan)
        : state_(state),
          clan_(clan),
          turn_(turn),
          league_(turn.Id()),
          playedKey_(PlayedKey(clan, turn)),
          maps_(MapsOf(state, plan["missionData"].Text())),
          played_(state.store.Get(playedKey_).Long(turn.start)) {
        for (auto& [path, entry] : state.store.Below(folder_))
            data_[path.substr(folder_.size())] = (*entry)["value"].Text();
    }
    std::string NameOf(const std::string& number) const { return state_.Record(number).UserName(); }
    void Keep();

    State& state_;
    Clan& clan_;
    const Turn& turn_;
    const std::string league_, folder_ = "clandata/" + clan_.id + "/", playedKey_;
    const std::vector<BattleMap>& maps_;
    std::int64_t played_;
    TextMap data_, written_;
};

void SharedPlay::Keep() {
    if (!written_.empty()) EventSets::NoteEnd(league_, turn_.end, data_, written_);
    state_.store.Put(playedKey_, state_.now());
    for (auto& [key, value] : written_)
        if (value.empty()) state_.store.Remove(folder_ + key);
        else clan_.Share(key, value);
    const Json minutes =
        GameFile(state_, "GameBalancing/_GameVariables")["m_allianceData"]["m_ClanRewardExpiryTimeInMin"];
    for (const std::string& key : EventSets::Expired(data_, state_.now(), Minute * minutes.Long()))
        state_.store.Remove(folder_ + key);
}

class SetPlay : SharedPlay {
public:
    SetPlay(State& state, Clan& clan, const Turn& turn, const Json& plan);
    void Run();

private:
    struct Step {
        std::int64_t time = 0;
        std::string number;
        Random chance;
    };
    void EndInTime();
    std::int64_t OpeningTime() const;
    int MapForPlayer(int level) const;
    bool Open(std::int64_t when);
    void TellOfEnd(const EventSetData& set);  // reports the end of a set once, no matter which member has opened it
    bool Pay(int group, int map);
    void Report(std::int64_t when, const char* type, const std::string& text);
    void Play(EventSetData& set);
    std::vector<Step> Steps(const EventSetData& set) const;
    void Fight(EventSetData& set, Step& step);
    void TellOf(const EventSetData& set, int group, int place, const Step& step);
    int PlaceFor(const EventSetData& set, const BattleGroupData& group, Step& step) const;

    const std::int64_t seconds_;  // length of a set
    EventSets sets_;
};

// How long a set lasts, in seconds: as long as one that a player has opened.
std::int64_t SecondsOfSet(const State& state, const Json& plan) {
    Json minutes = plan["extra"]["setMinutes"];
    if (!minutes)
        minutes = GameFile(state, "GameBalancing/_GameVariables")["m_AllianceBGConstants"]["EventSetDurationInMinutes"];
    return Minute * std::max(1, minutes.Int(30));
}

SetPlay::SetPlay(State& state, Clan& clan, const Turn& turn, const Json& plan)
    : SharedPlay(state, clan, turn, plan),
      seconds_(SecondsOfSet(state, plan)),
      sets_(EventSets::Read(data_, league_, maps_)) {}

void SetPlay::Run() {
    std::int64_t now = state_.now();
    if (maps_.empty()) return;
    EndInTime();
    for (;;) {
        if (!sets_.sets.empty()) Play(sets_.sets.back()), TellOfEnd(sets_.sets.back());
        std::int64_t next = OpeningTime();
        if (next > now || next + 30 * Minute > turn_.end) break;
        if (!Open(next)) break;
    }
    if (!sets_.sets.empty()) NoteFirstSet(state_, turn_, clan_.id, sets_.sets.front().m_StartTimeStamp);
    Keep();
}

// A set that was opened while the clock was far ahead ends now, so that the next one can begin.
void SetPlay::EndInTime() {
    const std::int64_t now = state_.now();
    auto isAhead = [&](auto& set) { return set.m_EndTimeStamp > now + seconds_ + QVAsyncTimer::WrongZone; };
    if (std::ranges::none_of(sets_.sets, isAhead)) return;
    for (EventSetData& set : sets_.sets)
        if (isAhead(set)) set.m_StartTimeStamp = std::min(set.m_StartTimeStamp, now), set.m_EndTimeStamp = now;
    sets_.Write(league_, written_);
}

// When a bot that leads the alliance opens the next set. If a player leads it, no set opens by itself.
std::int64_t SetPlay::OpeningTime() const {
    const std::string leader = clan_.Owner();
    if (!state_.IsBot(leader)) return INT64_MAX;
    std::int64_t last = std::max(sets_.sets.empty() ? turn_.start : sets_.sets.back().m_EndTimeStamp,
                                 clan_.Members()[leader]["leads"].Long());
    std::int64_t pause = ChanceOf(fmt::format("{}/{}/{}", clan_.id, league_, last)).Range(6, 25) * Minute;
    return std::max(last, state_.now() - Day) + pause;
}

// The hardest map on which a player of this level finds fitting opponents.
int SetPlay::MapForPlayer(int level) const {
    constexpr int Levels[]{9, 13, 15, 17, 22, 40, 58};  // levels from which the next map is suitable
    return std::min(int(maps_.size()) - 1, int(std::ranges::upper_bound(Levels, level) - std::begin(Levels)));
}

// Returns false if the treasury can't pay for any battle group.
bool SetPlay::Open(std::int64_t when) {
    const int members = int(clan_.Members().Size());
    const int map = std::min({int(maps_.size()) - 1, Number(eDifficulty::INSANE), clan_.record["level"].Int(1) / 9});
    int hardest = map;  // hardest map that suits the alliance or one of its players
    for (auto& [number, member] : clan_.Members().Members())
        if (!state_.IsBot(number)) hardest = std::max(hardest, MapForPlayer(state_.LevelOf(number)));
    EventSetData next;
    next.openedBy = NameOf(clan_.Owner());
    next.m_StartTimeStamp = when;
    next.m_EndTimeStamp = std::min(when + seconds_, turn_.end);
    // The second battle group gets an easier map, because it is for weaker members.
    for (int i = 0; i < std::clamp(members / 7, 1, 3); ++i) {
        int own = i == 0 ? hardest : std::max(0, map - i % 2);
        bool isPaid = Pay(i, own);
        // If the treasury can't pay for the first battle group's map, that group gets an easier one.
        while (!isPaid && i == 0 && own > 0) isPaid = Pay(i, --own);
        if (isPaid) next.m_BattleGroupList.push_back({.id = int(next.m_BattleGroupList.size()), .m_mapIndex = own});
    }
    if (next.m_BattleGroupList.empty()) return false;
    sets_.Open(league_, std::move(next), clan_.record["scores"]["x13"].Double(), written_);
    Report(
        when, "CLAN_EVENT_START",
        fmt::format("{}: set {} has begun. Join a battlegroup!", turn_.plan["name"].Text(), sets_.sets.back().id + 1));
    played_ = when;
    return true;
}

// The report has the event's name, because the feed may have sets of several events.
void SetPlay::TellOfEnd(const EventSetData& set) {
    // The amount isn't named, because fights that are still running can increase it.
    const char* prize = set.Explored() > 0 ? ". Whoever fought finds a share in the inbox" : "";
    if (set.m_EndTimeStamp > played_ && set.m_EndTimeStamp <= state_.now())
        Report(set.m_EndTimeStamp, "CLAN_EVENT_END",
               fmt::format("{}: set {} is over{}", turn_.plan["name"].Text(), set.id + 1, prize));
}

void SetPlay::Report(std::int64_t when, const char* type, const std::string& text) {
    clan_.moment = when;
    clan_.Report(type, clan_.Owner(), Json::Object({{"customData", text}, {"tag", league_}}));
    clan_.moment = 0;
}

// Returns false if the treasury lacks the money.
bool SetPlay::Pay(int group, int map) {
    const auto prices =
        engine::FromJson<BattleGroupsCosting>(GameFile(state_, "Alliance/AllianceBattleGroupsCostingData")).Or({});
    Amounts amounts;
    for (const Currency& price : prices.GetGroupCost(group, map))
        amounts[ServerWallet::KeyOf(price.Type)] += double(price.Amount);
    try {
        if (!amounts.empty()) BookTreasury(state_, clan_, clan_.Owner(), amounts, -1);
        return true;
    } catch (const Refusal&) {
        return false;
    }
}

std::vector<SetPlay::Step> SetPlay::Steps(const EventSetData& set) const {
    std::vector<Step> steps;
    float length = float(set.m_EndTimeStamp - set.m_StartTimeStamp);
    for (auto& [number, member] : clan_.Members().Members()) {
        if (!state_.IsBot(number) || member["since"].Long() >= set.m_StartTimeStamp) continue;
        Random chance = ChanceOf(fmt::format("{}/{}/{}/{}", clan_.id, league_, set.id, number));
        if (chance.Chance(0.25f)) continue;  // this bot doesn't fight in this set
        float at = chance.Range(0.03f, 0.7f);
        for (int fights = chance.Range(1, 4); fights > 0; --fights, at += chance.Range(0.02f, 0.12f)) {
            std::int64_t time = set.m_StartTimeStamp + std::int64_t(at * length);
            if (time > played_ && time <= state_.now() && time < set.m_EndTimeStamp)
                steps.push_back({time, number, ChanceOf(fmt::format("{}/{}", number, time))});
        }
    }
    StableSort(steps, {}, &Step::time);
    return steps;
}

void SetPlay::Play(EventSetData& set) {
    if (set.isSettled) return;
    set.Count(maps_);
    for (Step& step : Steps(set)) Fight(set, step);
}

// Picks a node of the map that the bot can reach, and where no other member is fighting. -1 if there is none.
int SetPlay::PlaceFor(const EventSetData& set, const BattleGroupData& group, Step& step) const {
    std::vector<int> open;
    for (int i = 0; std::size_t(i) < group.nodes.size(); ++i) {
        const Json* lock =
            state_.store.Find("clanlock/" + clan_.id + "/key/" + EventSets::NodeKey(league_, set.id, group.id, i));
        if (group.IsOpen(maps_[std::size_t(group.m_mapIndex)], i) && !group.nodes[std::size_t(i)].IsFought(step.time) &&
            !(lock && (*lock)["end"].Long() > state_.now()))
            open.push_back(i);
    }
    return open.empty() ? -1 : step.chance.Pick(open);
}

void SetPlay::TellOf(const EventSetData& set, int group, int place, const Step& step) {
    std::string time = std::to_string(step.time);
    clan_.moment = step.time;
    clan_.Tell(step.number,
               {eAllianceActivityCustomMessageState::FIGHT_END,
                league_,
                {league_, std::to_string(set.id), std::to_string(group), std::to_string(place), time, time, "1"}});
    clan_.moment = 0;
}

void SetPlay::Fight(EventSetData& set, Step& step) {
    std::string name = NameOf(step.number);
    int own = set.GroupOf(name);
    if (own < 0) {
        auto& groups = set.m_BattleGroupList;
        auto emptiest = std::ranges::min_element(groups, {}, [](auto& group) { return group.userStatsData.size(); });
        if (emptiest == groups.end() || emptiest->IsFull()) return;
        own = emptiest->id;
    }
    BattleGroupData& group = set.m_BattleGroupList[std::size_t(own)];
    UserStats& stats = group.userStatsData[name];
    if (stats.Joined == 0) stats.Joined = step.time;
    const BattleMap& map = maps_[std::size_t(group.m_mapIndex)];
    if (int place = PlaceFor(set, group, step); place >= 0) {
        BattleGroupNodeData& node = group.nodes[std::size_t(place)];
        double health = map.places[std::size_t(place)].health, left = health - node.TotalScore();
        double strength = std::clamp(state_.LevelOf(step.number) / (4 + 9.0 * group.m_mapIndex), 0.4, 1.2);
        bool isLast = map.places[std::size_t(place)].next.empty();
        double damage =
            std::min(left, std::floor(health * strength * double(step.chance.Range(0.2f, 0.6f)) * (isLast ? 0.5 : 1)));
        node.userContribution[name] += damage;
        if (damage >= left) {
            node.capturedBy = name, ++stats.Wins;
            TellOf(set, own, place, step);
        }
        stats.Points += EventSetScoring::GetPoints(set.Scoring.GetDifficultyMultiplier(map.baseDifficulty), damage);
        written_[EventSets::NodeKey(league_, set.id, own, place)] = engine::PrintJson(node);
    }
    stats.CharacterList.clear();
    for (const SquadInfo& robot : RobotsOf(state_.Record(step.number)))
        if (stats.CharacterList.size() < 3) stats.CharacterList.push_back({robot, step.chance.Range(0.1f, 1.0f)});
    written_[EventSets::StatsKey(league_, set.id, own, name)] = engine::PrintJson(stats);
    set.Count(maps_);
}

class TargetPlay : SharedPlay {
public:
    TargetPlay(State& state, Clan& clan, const Turn& turn, const Json& plan) : SharedPlay(state, clan, turn, plan) {}
    void Run();

private:
    void Fight(const std::string& number, int difficulty, int node, Random& chance);
};

// On most days, each bot fights the opponent that suits its strength.
void TargetPlay::Run() {
    for (auto& [number, member] : clan_.Members().Members())
        for (std::int64_t day = turn_.start; state_.IsBot(number) && day < std::min(turn_.end, state_.now());
             day += Day) {
            Random chance = ChanceOf(fmt::format("{}/{}/{}/{}", clan_.id, league_, number, day));
            std::int64_t time = day + chance.Range(0, int(Day));
            int difficulty = std::min(int(maps_.size()) - 1, state_.LevelOf(number) / 9);
            if (time <= std::max(played_, member["since"].Long()) || time > state_.now() || !chance.Chance(0.6f))
                continue;
            for (std::size_t node = 0; difficulty >= 0 && node < maps_[std::size_t(difficulty)].places.size(); ++node)
                if (maps_[std::size_t(difficulty)].places[node].isTarget) {
                    clan_.moment = time;
                    Fight(number, difficulty, int(node), chance);
                }
        }
    clan_.moment = 0;
    Keep();
}

void TargetPlay::Fight(const std::string& number, int difficulty, int node, Random& chance) {
    constexpr int Rounds = 5;  // how often bots play a map again at most
    double health = maps_[std::size_t(difficulty)].places[std::size_t(node)].health;
    for (int round = 0; round <= Rounds; ++round) {
        std::string key = EventSets::TargetKey(league_, difficulty, node, round);
        BattleGroupNodeData target = BattleGroupNodeData::Read(data_, key);
        if (target.IsCaptured()) continue;
        std::string name = NameOf(number);
        double left = health - target.TotalScore(), damage = std::floor(health * double(chance.Range(0.03f, 0.08f)));
        target.userContribution[name] += std::min(left, damage);
        if (damage >= left) {
            target.capturedBy = name;
            clan_.Tell(number, {eAllianceActivityCustomMessageState::TARGET_BEATEN,
                                league_,
                                {turn_.plan["name"].Text(), std::to_string(difficulty), std::to_string(round)}});
        }
        data_[key] = written_[key] = engine::PrintJson(target);
        return;
    }
}

// A bot that was a member at `clan.moment`. Empty if there was none.
std::string TellerOf(const State& state, const Clan& clan) {
    const std::vector<std::string> bots = BotsIn(state, clan.id, clan.moment);
    return bots.empty() ? "" : bots.front();
}

PastWar ResultOf(State& state, const Turn& turn, const Clan& clan, const Clan& rival) {
    const BoardPlan board = AllianceBoardOf(turn);
    PastWar duel{.LeagueID = turn.Id(),
                 .RivalName = rival.record["name"].Text(),
                 .RivalTag = rival.record["attributes"]["tag"].Text(),
                 .Time = turn.end,
                 .Points = int(AllianceScore(state, turn, board, clan.id)),
                 .RivalPoints = int(AllianceScore(state, turn, board, rival.id)),
                 .IsDuel = true};
    auto members = MemberScores(state, turn, board, clan.id);
    StableSort(members, std::greater(), &std::pair<std::string, double>::second);
    for (auto& [number, points] : members) duel.Members[state.Record(number).UserName()] = int(points);
    return duel;
}

void TellOfDuels(State& state, Clan& clan, std::int64_t since) {
    constexpr std::size_t KeptDuels = 10;
    constexpr std::int64_t Longest = 60 * Day;
    std::string known = state.store.Get("clandata/" + clan.id + "/" + PastDuelsKey)["value"].Text();
    auto past = engine::FromJson<std::vector<PastWar>>(known).Or({});
    // Removes results whose time is in the future, because they were saved while the clock was ahead.
    std::erase_if(past, [&](auto& duel) { return duel.Time > state.now(); });
    std::int64_t last = past.empty() ? clan.record["created"].Long() : past[0].Time;
    for (const Turn& turn :
         TurnsBetween(state, std::max(last + 1, state.now() - Longest), state.now(), "ALLIANCE_RIVAL")) {
        std::vector<std::string> sides = DuelOf(state, turn, clan.id, turn.end > since);
        if (turn.end > state.now() || sides.size() < 2) continue;
        CatchUp(state, sides[1]);
        AddDuelBonus(state, turn, sides);
        PastWar duel = ResultOf(state, turn, clan, Clan::Find(state, sides[1]));
        past.insert(past.begin(), duel);
        past.resize(std::min(past.size(), KeptDuels));
        clan.Share(PastDuelsKey, engine::PrintJson(past));
        clan.moment = turn.end;
        const std::string machine = TellerOf(state, clan);
        clan.Tell(machine.empty() ? clan.Owner() : machine,
                  {eAllianceActivityCustomMessageState::DUEL_OVER,
                   turn.Id(),
                   {duel.RivalName, std::to_string(duel.Points), std::to_string(duel.RivalPoints)}});
        clan.moment = 0;
    }
}

// A bot reports that an event has begun, and later that half and three quarters of its time are over.
void TellPhases(State& state, Clan& clan) {
    std::string path = "clandata/" + clan.id + "/" + EventPhases::Key, shared = state.store.Get(path)["value"].Text();
    const EventPhases::Told before = EventPhases::Read(&shared);
    EventPhases::Told told;  // replaces the old record, without events that are over
    bool hasNews = false;
    for (const Turn& turn : TurnsBetween(state, state.now(), state.now())) {
        std::string mode = ModeOf(turn.plan), league = turn.Id();
        if (mode != "ALLIANCE_EVENT" && mode != "ALLIANCE_SEASONS" && mode != "ALLIANCE_RIVAL") continue;
        int& last = told[league];
        if (const int* known = before.Find(league)) last = *known;
        for (double part : {0.0, 0.5, 0.75}) {
            double length = double(turn.end - turn.start);
            clan.moment = turn.start + std::int64_t(part * length) + ChanceOf(clan.id + league).Range(1, 20) * Minute;
            auto phase = EventPhases::Of(mode == "ALLIANCE_SEASONS", double(turn.end - clan.moment) / length);
            if (clan.moment > state.now() || Number(phase) <= last) continue;
            const std::string teller = TellerOf(state, clan);
            if (teller.empty()) continue;
            clan.Tell(teller, {phase, league, {turn.plan["name"].Text()}});
            last = Number(phase), hasNews = true;
        }
    }
    clan.moment = 0;
    if (!hasNews) return;
    clan.Share(EventPhases::Key, engine::PrintJson(told));
}

// The events that run, and those that have ended since somebody last looked, because their last fights still count.
std::vector<Turn> TurnsToPlay(const State& state, const Clan& clan, std::int64_t since) {
    constexpr std::int64_t Longest = 6 * Day;  // by then, the shared data of an event are deleted
    const std::int64_t now = state.now();
    std::vector<Turn> turns = TurnsBetween(state, std::min(since, now - Longest), now);
    std::erase_if(turns, [&](const Turn& turn) {
        const std::int64_t played = state.store.Get(PlayedKey(clan, turn)).Long();
        return turn.end < now && (std::max(since, played) >= turn.end || (played && turn.end < now - Longest));
    });
    return turns;
}

}  // namespace

void PlayEvents(State& state, const std::string& clanId) {
    CatchUp(state, clanId);  // members may have joined or left meanwhile
    Clan clan = Clan::Find(state, clanId);
    BeginEvents(state, clan.id);
    constexpr std::int64_t Longest = 40 * Day;  // older events aren't simulated any more
    const std::int64_t now = state.now(),
                       since = std::clamp(state.store.Get(EventsUntil + clan.id).Long(), now - Longest, now);
    TellPhases(state, clan);
    TellOfDuels(state, clan, since);
    for (const Turn& turn : TurnsToPlay(state, clan, since)) {
        const Moment then(state, std::min(turn.end, now));
        for (const Json& block : turn.plan["config"].Items()) {
            const Json& plan = block["config_data"][0];
            if (plan["mode"].Text() != "ALLIANCE_EVENT") continue;
            if (plan["subMode"].Text() == "EVENT_SET") SetPlay(state, clan, turn, plan).Run();
            else TargetPlay(state, clan, turn, plan).Run();
        }
    }
    LiveWars(state, clan.id, since);
    state.store.Put(EventsUntil + clan.id, now);
}

}  // namespace localservice
