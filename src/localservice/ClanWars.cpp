#include "localservice/ClanWars.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "alliance/AllianceMessage.h"
#include "alliance/war/AllianceWarAPI.h"
#include "alliance/war/AllianceWarRules.h"
#include "alliance/war/WarRecords.h"
#include "core/CharacterTypes.h"
#include "engine/base/Text.h"
#include "localservice/Calendar.h"
#include "localservice/ChatRooms.h"
#include "localservice/ClanEvents.h"
#include "localservice/ClanLife.h"
#include "localservice/Clans.h"
#include "localservice/PlayerPages.h"
#include "online/backend/OBAppState.h"
#include "progression/EpisodeLists.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

namespace localservice {
namespace {

using enum eAllianceActivityCustomMessageState;
constexpr std::int64_t AnHour = 3600;
constexpr std::int64_t LongestFight = 300;  // seconds for which a member can keep a place on the map
constexpr int NoOpponent = 1012;
constexpr const char* FightLock = "|<WAR>|-|<FightAccess>|-";  // followed by the war's id and the place
using Members = std::vector<ActiveMemberInfo>;
using Places = std::vector<WarPlace>;

struct War {
    std::string id;
    BattleMap map;  // the paths between the places; empty if the service can't read the map
    std::int64_t enlistEnd = 0, matchEnd = 0, defenseEnd = 0, end = 0;
    int places = 0;
    std::vector<int> ways;  // places that only belong to a path: nobody defends them, and they can't be conquered
};

bool IsWar(const Turn& turn) { return ModeOf(turn.plan) == "ALLIANCE_WAR"; }

War WarOf(const State& state, const Turn& turn) {
    const Json league = turn.League(state);
    const auto& maps = MapsOf(state, turn.plan["config"][0]["config_data"][0]["missionData"].Text());
    for (const Json& block : league["config"].Items())
        if (const Json& times = block["config_data"][0]; block["config_type"].Text() == "extras")
            return {turn.Id(),
                    maps.empty() ? BattleMap() : maps[0],
                    times["enlist_end_ts"].Long(),
                    times["match_end_ts"].Long(),
                    times["defense_end_ts"].Long(),
                    times["war_end_ts"].Long(),
                    times["places"].Int(),
                    engine::FromJson<std::vector<int>>(times["ways"]).Or({})};
    return {turn.Id()};
}

std::string UserNameOf(const State& state, const std::string& number) { return state.Record(number).UserName(); }
std::string SharedIn(const War& war, const std::string& clan, const std::string& word) {
    return "clandata/" + clan + "/" + war.id + ":_" + word;
}
Places TakenBy(const State& state, const War& war, const std::string& clan) {
    Places places = engine::FromJson<Places>(state.store.Get(SharedIn(war, clan, "WarMap"))["value"].Text()).Or({});
    places.resize(std::size_t(war.places));
    return places;
}

// One alliance in one war.
class Side {
public:
    Side(State& state, const War& war, const std::string& clanId)
        : clan(Clan::Find(state, clanId)), state_(state), war_(war), record_(state.store.Get(Path())) {
        if (!record_) record_ = Json::Object();
        for (auto& [number, member] : clan.Members().Members())
            if (member["since"].Long() <= war.end) (state.IsBot(number) ? bots : players).push_back(number);
        ChanceOf(Path()).Shuffle(bots);
    }
    Clan clan;
    std::vector<std::string> players, bots;  // account numbers; the bots in the order in which they act

    std::string Path() const { return "war/" + war_.id + "/" + clan.id; }
    const Json& operator[](std::string_view name) const { return record_[name]; }
    void Set(std::string_view name, Json value) {
        record_.Set(name, std::move(value));
        state_.store.Put(Path(), record_);
    }
    void Tell(const std::string& who, eAllianceActivityCustomMessageState what, const std::string& ofWhom,
              std::int64_t when) {
        Clan now = Clan::Find(state_, clan.id);  // read again, because the alliance's record may have changed since
        now.moment = when;
        now.Tell(who, {what, war_.id, {ofWhom}});
    }
    std::string Name() const { return clan.record["name"].Text(); }
    std::string Rival() const {  // empty if the alliance has no rival, or if the rival was dissolved
        const std::string id = record_["rival"].Text();
        return state_.store.Find("clan/" + id) ? id : "";
    }
    // If no member has decided it, an alliance takes part if a bot has led it since before the enlisting ended.
    bool IsEnlisted() const {
        if (record_["enlisted"]) return record_["enlisted"].Bool();
        const std::string leader = clan.Owner();
        const Json& since = clan.Members()[leader];
        return state_.IsBot(leader) && since["leads"].Long(since["since"].Long()) <= war_.enlistEnd;
    }
    double Level() const {
        double sum = 0;
        for (auto& [number, member] : clan.Members().Members()) sum += state_.LevelOf(number);
        return sum / double(std::max<std::size_t>(clan.Members().Size(), 1));
    }

    std::string Shared(const std::string& word) const { return SharedIn(war_, clan.id, word); }
    void Share(const std::string& word, const std::string& text) { clan.Share(war_.id + ":_" + word, text); }
    void Enlist() {  // writes the key by which the members' games later find the war and count it
        if (!state_.store.Find(Shared("Status")))
            Share("Status", Json::Object({{"status", "1"}, {"timestamp", state_.now()}}).Print());
    }
    Places Taken() const { return TakenBy(state_, war_, clan.id); }
    Members Defenders() const {
        Members members;
        for (auto& [key, stored] : state_.store.Below(Shared("MemInfo-")))
            members.push_back(engine::FromJson<ActiveMemberInfo>((*stored)["value"].Text()).Or({}));
        return members;
    }
    // The defenders and the taken places. They are saved when the war ends, because the members' games delete the
    // shared data later.
    Json Standing() const {
        if (record_["end"]) return record_["end"];
        return Json::Object({{"members", engine::ToJson(Defenders())}, {"places", engine::ToJson(Taken())}});
    }

private:
    State& state_;
    const War& war_;
    Json record_;
};

// Another alliance for which the player has conquered places in this war; empty if there is none.
std::string OtherSideOf(const State& state, const War& war, const std::string& clan, const std::string& userName) {
    const std::string folder = "war/" + war.id + "/";
    for (auto& [path, side] : state.store.Below(folder)) {
        std::string id = path.substr(folder.size());
        if (id != clan && std::ranges::count(TakenBy(state, war, id), userName, &WarPlace::CapturedBy)) return id;
    }
    return "";
}

double StrengthOfPlayers(const State& state, const Side& side, const Side& rival) {
    double strength = 0;
    int count = 0;
    for (const Side* one : {&side, &rival})
        for (const std::string& number : one->players)
            if (const BestRobots best(state.Record(number)); best.count > 0) strength += best.Average(), ++count;
    return count ? strength / count : 60.0;
}

// Prefers alliances with players, then those of about the same level. Never chooses the rival of the last war again.
void FindRival(State& state, const War& war, Side& side) {
    std::string best, last = state.store.Get("lastrival/" + side.clan.id).Text();
    double least = 0;
    for (const std::string& id : Clan::All(state)) {
        if (id == side.clan.id || id == last) continue;
        Side other(state, war, id);
        bool hasPlayers = !other.players.empty();
        if (!other.Rival().empty() || !other.IsEnlisted() || (!hasPlayers && !other.clan.record["home"].Bool()))
            continue;
        double distance = std::abs(other.Level() - side.Level()) - (hasPlayers ? 1000 : 0) +
                          ChanceOf(war.id + side.clan.id + id).Range(0.0f, 6.0f);
        if (best.empty() || distance < least) best = id, least = distance;
    }
    if (best.empty()) return;
    Side rival(state, war, best);
    const double strength = StrengthOfPlayers(state, side, rival);
    for (auto [one, other] : {std::pair(&side, &rival), std::pair(&rival, &side)}) {
        const bool isSecond = bool((*one)["rival"]), isAttacked = isSecond && state.now() > war.defenseEnd;
        const std::int64_t found = isSecond ? state.now() : war.enlistEnd;
        one->Set("rival", other->clan.id);
        one->Enlist();
        state.store.Put("lastrival/" + one->clan.id, other->clan.id);
        BeginEvents(state, one->clan.id);
        one->Set("strength", strength);
        one->Tell(one->clan.Owner(), isAttacked ? WAR_BATTLE : WAR_RIVAL, other->Name(), found);
        if (isAttacked) one->Set("begun", true);
    }
}

// The strength of the bots' robots at a place. The last places are the hardest.
double StrengthAt(const Side& side, const War& war, int place) {
    return side["strength"].Double() * (0.6 + 0.6 * place / std::max(1, war.places - 1));
}

DefendingCharacterData GuardFrom(const ShownRobot& robot, int place) {
    const SquadInfo kind = robot.Info();
    DefendingCharacterData guard(kind.ID, kind.Rarity, robot.Rank(), robot.Level(), robot.Rating(),
                                 robot.Rating() / robot.PlainRating() - 1);
    guard.m_eOutFit = ParseEnum(robot.fields[5], eCharOutFitIDs::None);
    guard.m_NodeID = place;
    return guard;
}

// If the alliance has players, bots leave some places free for them until shortly before the battle.
void SetUp(State& state, const War& war, Side& side) {
    if (const std::string rival = side.Rival(); !rival.empty() && state.now() < war.defenseEnd)
        if (double now = StrengthOfPlayers(state, side, Side(state, war, rival)); now > side["strength"].Double())
            side.Set("strength", now);
    constexpr int LeftForPlayers = 5;
    constexpr std::int64_t LastHours = 2 * AnHour;
    std::int64_t start = war.enlistEnd, length = war.defenseEnd - LastHours - start;
    const Members members = side.Defenders();
    std::vector<bool> taken(std::size_t(war.places));
    for (int way : war.ways)
        if (std::size_t(way) < taken.size()) taken[std::size_t(way)] = true;
    for (const ActiveMemberInfo& member : members)
        for (const DefendingCharacterData& robot : member.m_ListOfDefendingCharacters)
            if (robot.m_NodeID >= 0 && robot.m_NodeID < war.places) taken[std::size_t(robot.m_NodeID)] = true;
    bool isLate = state.now() > war.defenseEnd - LastHours;
    std::size_t most = std::size_t(side.players.empty() || isLate ? war.places : war.places - LeftForPlayers);
    const std::ptrdiff_t house = side.players.empty() ? std::max(0, war.places - int(side.bots.size())) : 0;
    for (std::size_t i = 0; i < std::min(side.bots.size(), most); ++i) {
        if (state.now() < start + length * std::int64_t(i + 1) / war.places) break;
        const std::string& number = side.bots[i];
        const std::string name = UserNameOf(state, number);
        auto free = std::find(taken.begin() + house, taken.end(), false);
        if (free == taken.end() || std::ranges::count(members, name, &ActiveMemberInfo::UserName)) continue;
        const int place = int(free - taken.begin());
        *free = true;
        const ShownRobot robot = RobotFor(state.Record(number), float(StrengthAt(side, war, place)), ChanceOf(number));
        const ActiveMemberInfo member{.UserName = name, .m_ListOfDefendingCharacters = {GuardFrom(robot, place)}};
        side.Share("MemInfo-" + name, engine::PrintJson(member));
        Reveal(state, number, robot.Text(), false);
    }
}

// Bots attack less often if players can fight, so that the players' fights decide.
int AttacksOf(const Side& side, const Side& rival, bool isMissed) {
    constexpr int MostWithPlayers = 8, Most = 12;
    if (!side.players.empty() && !isMissed) return std::min(MostWithPlayers, int(side.bots.size()) * 2);
    return std::min(rival.players.empty() || isMissed ? Most : MostWithPlayers, 5 + int(rival.clan.Members().Size()));
}

// Null if a standard robot defends the place.
const DefendingCharacterData* DefenderAt(const Members& defenders, int place) {
    for (const ActiveMemberInfo& member : defenders)
        for (const DefendingCharacterData& robot : member.m_ListOfDefendingCharacters)
            if (robot.m_NodeID == place) return &robot;
    return nullptr;
}

float ChanceAt(const Side& side, const War& war, const DefendingCharacterData* defender, int place) {
    return defender
               ? std::clamp(float(0.6 * StrengthAt(side, war, place) / std::max(defender->m_rating, 1.0f)), 0.1f, 0.85f)
               : 0.9f;
}

bool IsLocked(const State& state, const Side& side, const std::string& key) {
    const Json* lock = state.store.Find("clanlock/" + side.clan.id + "/key/" + key);
    return lock && (*lock)["end"].Long() > state.now();
}

// The bot whose turn it is; empty if none can attack.
std::string AttackerOf(const State& state, const War& war, const Side& side, int attack, std::int64_t time) {
    for (std::size_t i = 0; i < side.bots.size(); ++i) {
        const std::string& number = side.bots[(std::size_t(attack) + i) % side.bots.size()];
        bool isThere = side.clan.Members()[number]["since"].Long() <= time;
        if (isThere && OtherSideOf(state, war, side.clan.id, UserNameOf(state, number)).empty()) return number;
    }
    return "";
}

// The place that the alliance attacks next: the first one that isn't conquered yet, because paths lead from places with
// lower numbers to those with higher ones. -1 if all are conquered.
int NextPlace(const War& war, const Places& places) {
    for (int i = 0; i < war.places; ++i)
        if (!places[std::size_t(i)].IsTaken() && !std::ranges::count(war.ways, i)) return i;
    return -1;
}

void Attack(State& state, const War& war, Side& side, const Side& rival) {
    if (side.bots.empty()) return;
    if (!side["planned"])  // members who join or leave later don't change the number of attacks
        side.Set("planned", AttacksOf(side, rival, state.now() > war.end));
    int done = side["attacks"].Int(), most = side["planned"].Int();
    std::int64_t length = war.end - war.defenseEnd, now = std::min(state.now(), war.end);
    if (done >= most) return;
    Places places = side.Taken();
    const Members defenders = rival.Defenders();
    int before = done;
    for (; done < most; ++done) {
        Random chance = ChanceOf(fmt::format("{}/{}", side.Path(), done));
        std::int64_t time =
            war.defenseEnd + std::int64_t((float(done) + chance.Range(0.1f, 0.9f)) * float(length) / float(most));
        if (now < time) break;
        const int place = NextPlace(war, places);
        if (place < 0) continue;
        if (IsLocked(state, side, fmt::format("{}:{}:{}", FightLock, war.id, place)))
            break;  // a member is fighting there, so the bots wait
        const std::string attacker = AttackerOf(state, war, side, done, time);
        if (attacker.empty()) continue;
        ++places[std::size_t(place)].Attempts;
        const DefendingCharacterData* defender = DefenderAt(defenders, place);
        if (!chance.Chance(ChanceAt(side, war, defender, place))) continue;
        places[std::size_t(place)].CapturedBy = UserNameOf(state, attacker);
        if (NextPlace(war, places) < 0) side.Tell(attacker, WAR_MAP, rival.Name(), time);
        else side.Tell(attacker, WAR_PLACE, defender ? std::to_string(Number(defender->m_eName)) : "", time);
    }
    if (done == before) return;
    side.Set("attacks", done);
    side.Share("WarMap", engine::PrintJson(places));
}

// True if a member's game is writing the map, and would overwrite other changes.
bool IsBeingWritten(const State& state, const Side& side) { return IsLocked(state, side, "|<WAR>|-|<WarMapData>|-"); }

// Empty if the alliance doesn't fight in this war, or not yet.
std::string RivalOf(State& state, const War& war, const std::string& clanId) {
    Side side(state, war, clanId);
    if (!side.IsEnlisted()) return "";
    side.Enlist();
    if (state.now() <= war.enlistEnd) return "";
    if (side.Rival().empty()) FindRival(state, war, side);
    return side.Rival();
}

void Fight(State& state, const War& war, const std::string& clanId, const std::string& rivalId) {
    Side side(state, war, clanId), rival(state, war, rivalId);
    if (rival["end"]) return;
    for (Side* one : {&side, &rival}) {
        if ((*one)["stands"].Bool()) continue;  // bots that join later don't place a defender
        SetUp(state, war, *one);
        if (state.now() > war.defenseEnd) one->Set("stands", true);
    }
    if (state.now() <= war.defenseEnd) return;
    if (!side["begun"]) {
        side.Set("begun", true);
        side.Tell(side.clan.Owner(), WAR_BATTLE, rival.Name(), war.defenseEnd);
    }
    bool isOver = state.now() > war.end;
    for (auto [one, other] : {std::pair(&side, &rival), std::pair(&rival, &side)}) {
        if (IsBeingWritten(state, *one)) isOver = false;
        else Attack(state, war, *one, *other);
    }
    for (Side* one : {&side, &rival})
        if (isOver) one->Set("end", one->Standing());
}

// Simulates the war up to `moment`, but with the present members.
void Live(State& state, const War& war, const std::string& clanId, std::int64_t moment) {
    CatchUp(state, clanId);
    std::string rival;
    {
        const Moment then(state, moment);
        rival = RivalOf(state, war, clanId);
    }
    if (rival.empty()) return;
    CatchUp(state, rival);
    const Moment then(state, moment);
    Fight(state, war, clanId, rival);
}

WarPersistentData PastWarsOf(const State& state, const std::string& clan) {
    return engine::FromJson<WarPersistentData>(
               state.store.Get("clandata/" + clan + "/" + PersistantDataKey)["value"].Text())
        .Or({});
}

struct Question {
    War war;
    Clan clan;
    std::string user;
    Json body;
};
Question ReadQuestion(State& state, const Call& call) {
    Json body = Json::Parse(call.body).Or({});
    state.RequireCaller({"username", body["userName"].Text()});
    Question asked{WarOf(state, FindTurn(state, body["leagueId"].Text())), Clan::Find(state, body["clanId"].Text()),
                   state.FindAccount("username", body["userName"].Text()), body};
    if (asked.clan.Role(asked.user).empty())
        throw Refusal{-150005, "E_GROUP_CLAN_PERMISSION_DENIED", "only members may do this"};
    return asked;
}

Json Participation(const State& state, const Question& asked, bool takesPart, bool isNew) {
    return Json::Object({{"data", Json::Object({{"leagueId", asked.war.id},
                                                {"clanId", asked.clan.id},
                                                {"userName", asked.body["userName"]},
                                                {"status", takesPart ? "1" : "0"},
                                                {"isNew", isNew},
                                                {"timestamp", state.now()}})}});
}

Json GetParticipation(State& state, const Call& call) {
    Question asked = ReadQuestion(state, call);
    Side side(state, asked.war, asked.clan.id);
    if (!side["enlisted"] && !side.IsEnlisted())
        throw Refusal{1003, "E_NOT_ENLISTED", "this alliance has not enlisted yet"};
    return Participation(state, asked, side.IsEnlisted(), false);
}

Json Enlist(State& state, const Question& asked, bool takesPart) {
    if (state.now() > asked.war.enlistEnd) throw Refusal{1004, "E_TOO_LATE", "the alliances are being matched"};
    Side side(state, asked.war, asked.clan.id);
    bool isNew = side.IsEnlisted() != takesPart;  // false if this changes nothing
    side.Set("enlisted", takesPart);
    return Participation(state, asked, takesPart, isNew);
}
Json Participate(State& state, const Call& call) { return Enlist(state, ReadQuestion(state, call), true); }
// Any member may call off the war, but nobody can join the alliance to do this, or do it when it is too late for others
// to enlist again. Leaders always may.
bool MayCallOff(const State& state, const Question& asked) {
    return asked.clan.May(asked.user, "initiate_event") ||
           (asked.clan.Members()[asked.user]["since"].Long() < FindTurn(state, asked.war.id).start &&
            state.now() < asked.war.enlistEnd - AnHour);
}
Json UpdateParticipation(State& state, const Call& call) {
    Question asked = ReadQuestion(state, call);
    const bool takesPart = asked.body["status"].Text() == "1";
    if (!takesPart && !MayCallOff(state, asked))
        throw Refusal{-150005, "E_GROUP_CLAN_PERMISSION_DENIED", "only leaders may call off the war now"};
    return Enlist(state, asked, takesPart);
}

// The rival's defenders are only revealed when the battle begins.
RivalInfo DescribeRival(State& state, const War& war, const std::string& rivalId) {
    const Side rival(state, war, rivalId);
    const Json described = rival.clan.Describe();
    const double rating = PastWarsOf(state, rivalId).LastCompletedRating,
                 first = rival.players.empty() ? 850 + 12 * rival.Level() : WarPersistentData().Rating();
    RivalInfo told{.EventID = war.id,
                   .ClanID = rivalId,
                   .ClanName = described["name"].Text(),
                   .ClanTag = described["attributes"]["tag"].Text(),
                   .ClanOwner = described["owner"]["attribs"]["username"].Text(),
                   .ClanData = described["attributes"]["customData"].Text(),
                   .WarRating = rating > 0 ? rating : first};
    if (state.now() <= war.defenseEnd) return told;
    const Json standing = rival.Standing();
    told.m_ActiveMemberInfoList = engine::FromJson<Members>(standing["members"]).Or({});
    told.Places = engine::FromJson<Places>(standing["places"]).Or({});
    return told;
}

Json OpponentInfo(State& state, const Call& call) {
    Question asked = ReadQuestion(state, call);
    Live(state, asked.war, asked.clan.id, state.now());
    Side side(state, asked.war, asked.clan.id);
    if (side.Rival().empty()) throw Refusal{NoOpponent, "E_NO_OPPONENT", "this alliance has no rival"};
    const std::string other = OtherSideOf(state, asked.war, asked.clan.id, asked.body["userName"].Text());
    Json data = engine::ToJson(RivalTold{DescribeRival(state, asked.war, side.Rival()), state.now() > asked.war.end,
                                         state.store.Get("clan/" + other)["name"].Text(),
                                         std::min(state.now(), asked.war.end)});
    data.Set("matchMakingStatus", "1");
    if (state.now() <= asked.war.defenseEnd)
        for (const char* hidden : {"members", "places"}) data.Remove(hidden);
    return Json::Object({{"data", data}});
}

}  // namespace

void LiveWars(State& state, const std::string& clan, std::int64_t since) {
    for (const Turn& turn : TurnsBetween(state, since + 1, state.now(), "ALLIANCE_WAR"))
        Live(state, WarOf(state, turn), clan, std::min(turn.end, state.now()));
}

void RemoveDefendersOf(State& state, const Clan& clan, const std::string& member) {
    const std::string name = UserNameOf(state, member), word = "MemInfo-" + name;
    for (const Turn& turn : TurnsBetween(state, state.now(), state.now(), "ALLIANCE_WAR")) {
        const War war = WarOf(state, turn);
        const std::string path = SharedIn(war, clan.id, word);
        const auto info = engine::FromJson<ActiveMemberInfo>(state.store.Get(path)["value"].Text()).Or({});
        const bool hasFought = !info.m_ListOfDefendingCharacters.empty() ||
                               std::ranges::count(TakenBy(state, war, clan.id), name, &WarPlace::CapturedBy) > 0;
        if (state.now() <= war.defenseEnd || !hasFought) state.store.Remove(path);
    }
}

static std::optional<War> FindWar(const State& state, const std::string& league) try {
    const Turn turn = FindTurn(state, league);
    return IsWar(turn) ? WarOf(state, turn) : std::optional<War>();
} catch (const Refusal&) {
    return {};
}
std::int64_t EndOfWar(const State& state, const std::string& league) {
    const std::optional<War> war = FindWar(state, league);
    return war ? war->end : 0;
}

// Adds the results of wars that a member's game reports as over. The service counts the points itself.
static std::string CountWars(State& state, const std::string& clanId, const std::string& told) {
    auto reported = engine::FromJson<WarPersistentData>(told).Or({});
    reported.History.resize(std::min<std::size_t>(reported.History.size(), WarPersistentData::Kept));
    const auto rules =
        engine::FromJson<AllianceWarScoreInfo>(GameFile(state, "Alliance/AllianceWar/AllianceWarScoringData")).Or({});
    WarPersistentData wars = PastWarsOf(state, clanId);
    // Removes wars whose time is in the future, because they were saved while the clock was ahead.
    std::erase_if(wars.History, [&](const PastWar& war) { return war.Time > state.now(); });
    for (auto past = reported.History.rbegin(); past != reported.History.rend(); ++past) {
        const std::optional<War> war = FindWar(state, past->LeagueID);
        if (!war || state.now() <= war->end || wars.Has(war->id)) continue;
        Live(state, *war, clanId, state.now());
        const Side side(state, *war, clanId);
        if (const std::string rival = side.Rival(); !rival.empty())
            rules.Count(wars, DescribeRival(state, *war, rival), side.Defenders(), side.Taken(), war->end);
    }
    const std::string text = engine::PrintJson(wars);
    Clan::Find(state, clanId).Share(PersistantDataKey, text);
    return text;
}

// Where a member has begun fights in the latest war, and when. Nobody fights at two places at once. So a fight that is
// followed by another one too soon wasn't fought.
static constexpr std::int64_t ShortestFight = 10;  // seconds from the lock of a place to the end of the fight
static Json FightsIn(const State& state, const War& war, const std::string& clan, const std::string& member) {
    const Json known = state.store.Get("warfights/" + member), fights = known[war.id + "/" + clan];
    return fights ? fights : Json::Object();
}
void BeginWarFight(State& state, const std::string& clan, const std::string& member, const std::string& lock,
                   bool isNew) {
    const std::vector<std::string> parts = Split(lock, ':');  // the word for such locks, the war's id and the place
    const std::optional<War> war = parts.size() == 3 && parts[0] == FightLock ? FindWar(state, parts[1]) : std::nullopt;
    if (!war || std::size_t(ParseInt(parts[2], -1)) >= std::size_t(war->places)) return;
    Json fights = FightsIn(state, *war, clan, member);
    const std::int64_t before = fights[parts[2]].Long();
    std::erase_if(fights.ChangeMembers(),
                  [&](auto& fight) { return fight.second.Long() + ShortestFight > state.now(); });
    // If the lock has ended during a long fight, the game takes it again.
    fights.Set(parts[2], before > 0 ? std::min(before, state.now()) : state.now());
    const Json known = state.store.Get("warfights/" + member);
    state.store.Put("warfights/" + member, Json::Object({{war->id + "/" + clan, fights},
                                                         {"untold", isNew ? Json(parts[2]) : known["untold"]},
                                                         {"told", known["told"].Long()}}));
}

// Whether the member can tell of an attempt at this place now: once for each lock, and not faster than anybody fights.
static bool CountAttempt(State& state, const War& war, const std::string& clan, const std::string& member,
                         std::size_t place) {
    Json known = state.store.Get("warfights/" + member);
    if (!known[war.id + "/" + clan] || known["untold"].Text() != std::to_string(place) ||
        known["told"].Long() + ShortestFight > state.now())
        return false;
    known.Set("untold", ""), known.Set("told", state.now());
    state.store.Put("warfights/" + member, known);
    return true;
}

// Whether a path leads to the place that the alliance has already taken up to there.
static bool IsReached(const War& war, const Places& taken, std::size_t place) {
    const auto& map = war.map.places;
    if (place >= map.size() || war.map.IsStart(int(place))) return true;
    for (std::size_t before = 0; before < std::min(place, taken.size()); ++before) {
        const bool isPassed =
            taken[before].IsTaken() || (std::ranges::count(war.ways, int(before)) > 0 && IsReached(war, taken, before));
        if (isPassed && std::ranges::count(map[before].next, int(place)) > 0) return true;
    }
    return false;
}

// Taken places stay taken. Members take places only in their own names, and only where they have fought and could get
// to. Games tell of an attempt at the first blow of each fight.
static std::string MergePlaces(State& state, const War& war, const std::string& clan, const std::string& member,
                               const std::string& told) {
    const Json fought = FightsIn(state, war, clan, member);
    auto hasFoughtAt = [&](std::size_t place) {
        const std::int64_t begun = fought[std::to_string(place)].Long();
        return begun > 0 && begun + ShortestFight <= state.now();
    };
    Places places = TakenBy(state, war, clan), sent = engine::FromJson<Places>(told).Or({});
    if (state.now() <= war.defenseEnd) sent.clear();
    for (std::size_t i = 0; i < std::min(sent.size(), places.size()); ++i) {
        const bool isTried = sent[i].Attempts > places[i].Attempts && IsReached(war, places, i) &&
                             CountAttempt(state, war, clan, member, i);
        sent[i].Attempts = places[i].Attempts + isTried;
        const bool isOwn = sent[i].IsTaken() && state.FindOther({"username", sent[i].CapturedBy}) == member &&
                           hasFoughtAt(i) && IsReached(war, places, i);
        sent[i].CapturedBy = isOwn ? UserNameOf(state, member) : "";
        places[i].Merge(sent[i]);
    }
    return engine::PrintJson(places);
}

// Limits what a member's game tells of a defending robot to what such a robot can have. Else it could take the place of
// a stronger one.
static void MakePossible(DefendingCharacterData& guard) {
    const bool isEstimated = guard.m_rank == 0 && guard.m_level == 0 && guard.m_classBonusMultiplier == 0;
    guard.m_classBonusMultiplier = std::min(1.0f, std::max(0.0f, guard.m_classBonusMultiplier));
    float most = 0;
    if (auto known = KnownRobots().GetCharacter(guard.m_eName, guard.m_eRarityType, true); known && !isEstimated) {
        known->InitCharacterDetailsForExactRankAndLevel(guard.m_rank, guard.m_level, 1,
                                                        std::clamp(guard.m_OverDriveLevel, 0, 50));
        most = known->m_CharRating + 1;
    }
    // If only the rating is known, the robot gets the rarity that reaches it.
    for (const auto& known : KnownRobots().m_CharCollection)
        if (isEstimated && known->m_eNames == guard.m_eName) most = std::max(most, known->m_MaxCharRating);
    guard.m_rating = std::min(most, std::max(0.0f, guard.m_rating));
}

bool CheckWarRecord(State& state, const std::string& clan, const std::string& member, OBAppStateEntry& entry) {
    const bool isDeleted = entry.key.starts_with('-') && entry.value.empty();
    const std::string key = entry.key.substr(isDeleted);
    // Games can't write the list of past duels, and can't delete that of past wars.
    if (key == PastDuelsKey || (key == PersistantDataKey && isDeleted)) return false;
    if (key == PersistantDataKey) entry.value = CountWars(state, clan, entry.value);
    const std::size_t end = key.find(":_");
    const std::optional<War> war = end == key.npos ? std::nullopt : FindWar(state, key.substr(0, end));
    if (!war) return true;
    const std::string word = key.substr(end + 2);
    const Side side(state, *war, clan);
    if (isDeleted) {
        const bool isFought = side.IsEnlisted() && !side.Rival().empty(),
                   isNeeded = state.now() <= war->end || (isFought && !PastWarsOf(state, clan).Has(war->id));
        return word.starts_with("Fighter-") || !isNeeded;
    }
    if (word == "WarMap") {
        entry.value = MergePlaces(state, *war, clan, member, entry.value);
    } else if (word.starts_with("Fighter-")) {
        // Members can keep a place for themselves only while they hold its lock.
        const std::string place = word.substr(word.find('-') + 1);
        const Json lock = state.store.Get(fmt::format("clanlock/{}/key/{}:{}", clan, FightLock, war->id + ":" + place));
        if (ParseInt(place) >= war->places) return false;
        if (lock["holder"].Text() != member || lock["end"].Long() <= state.now()) return false;
        const std::int64_t until = engine::FromJson<WarFighter>(entry.value).Or({}).Until;
        entry.value =
            engine::PrintJson(WarFighter{UserNameOf(state, member), std::min(until, state.now() + LongestFight)});
    } else if (constexpr std::string_view Member = "MemInfo-"; word.starts_with(Member)) {
        auto info = engine::FromJson<ActiveMemberInfo>(entry.value);
        if (!info) return false;
        info->UserName = word.substr(Member.size());
        static const std::size_t most =
            OwnContent("../02_PlayerData/CharacterSlotsAllianceDefense")["m_characterSlots"].Size();
        auto& guards = info->m_ListOfDefendingCharacters;
        guards.resize(std::min(guards.size(), most));
        if (info->UserName == UserNameOf(state, member)) std::ranges::for_each(guards, MakePossible);
        auto& attackers = info->m_ListOfAttackingCharaters;
        constexpr std::size_t LargestTeam = 20;
        attackers.resize(std::min(attackers.size(), LargestTeam));
        // Nobody can change the defence during the battle. But what a member moves in the last moment arrives later.
        constexpr std::int64_t Late = 300;
        if (state.now() > war->defenseEnd + Late)
            guards = engine::FromJson<ActiveMemberInfo>(state.store.Get(SharedIn(*war, clan, word))["value"].Text())
                         .Or({})
                         .m_ListOfDefendingCharacters;
        entry.value = engine::PrintJson(*info);
    } else if (word == "Status") {
        Json status = Json::Parse(entry.value).Or(Json::Object());
        status.Set("status", side.IsEnlisted() ? "1" : "0");
        entry.value = status.Print();
    }
    return true;
}

const std::vector<Route>& WarRoutes() {
    static const std::vector<Route> routes{
        {"POST", "qvgamesapi/userParticipate/get", GetParticipation},
        {"POST", "qvgamesapi/userParticipate/participate", Participate},
        {"POST", "qvgamesapi/userParticipate/update", UpdateParticipation},
        {"POST", "qvgamesapi/fetchOpponentInfo", OpponentInfo},
    };
    return routes;
}

}  // namespace localservice
