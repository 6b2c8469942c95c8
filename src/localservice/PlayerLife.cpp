#include "localservice/PlayerLife.h"

#include <algorithm>

#include "core/CharacterTypes.h"
#include "localservice/ChatRooms.h"
#include "localservice/Friends.h"
#include "localservice/Groups.h"
#include "localservice/PlayerPages.h"

namespace localservice {

static constexpr std::int64_t HourLength = 3600;

std::vector<LivedHour> HoursSince(std::int64_t from, std::int64_t now, const std::string& whose) {
    std::vector<LivedHour> hours;
    for (std::int64_t hour = std::max(from, now - 48 * HourLength) / HourLength; hour <= now / HourLength; ++hour) {
        Random chance = ChanceOf(fmt::format("{}/{}", whose, hour));
        std::int64_t moment = hour * HourLength + chance.Range(0, int(HourLength));
        if (moment > from && moment <= now) hours.push_back({moment, chance});
    }
    return hours;
}

namespace {

std::vector<std::string> FindableRobots(const std::vector<std::string>& robots, int level) {
    static const Json all = OwnContent("players")["robots"];
    std::vector<std::string> found;
    if (level < 5 || int(robots.size()) >= 8 + level / 3) return found;
    for (const Json& name : all.Items()) {
        bool isOwn = std::ranges::any_of(robots, [&](auto& own) { return own.starts_with(name.Text() + "|"); });
        ShownRobot robot(name.Text() + "|STAR_3|0|0|0|0");
        if (!isOwn && robot.Known()) found.push_back(robot.Text());
    }
    return found;
}

// Improves a good robot by a rank or adds a new one, and returns it. Null if neither is possible at this level.
std::optional<ShownRobot> Better(std::vector<std::string>& robots, int level, Random& chance) {
    std::vector<std::size_t> rising;
    for (std::size_t i = 0; i < robots.size(); ++i)
        if (ShownRobot(robots[i]).CanRise(level)) rising.push_back(i);
    std::vector<std::string> found = FindableRobots(robots, level);
    if (rising.empty() && found.empty()) return {};
    if (!found.empty() && (rising.empty() || !chance.Chance(0.7f)))
        return ShownRobot(robots.emplace_back(chance.Pick(found)));
    std::string& own = robots[chance.Pick(rising)];
    const ShownRobot risen = ShownRobot(own).Risen();
    own = risen.Text();
    return risen;
}

std::optional<Feat> RiseByLevel(State& state, const std::string& number, std::int64_t moment) {
    PlayerRecord record = state.Record(number);
    const int next = state.LevelOf(number) + 1;
    if (next > HighestLevel) return {};
    Reach(record, next, moment);
    Describe(record), state.Keep(number, record);
    NoteLevel(state, number, next, moment);
    return Feat{number, {}, 0};
}

// Null if the bot can't make progress now.
std::optional<Feat> Improve(State& state, const std::string& number, std::int64_t moment, Random& chance) {
    constexpr float LevelsAmongFeats = 0.3f;
    // The bot may already have made progress at a later time, because its alliance and its friends are simulated
    // separately. Its activities must stay in order.
    if (LastRise(state, number) > moment) return {};
    PlayerRecord record = state.Record(number);
    ShownProfile profile(record);
    if (!profile.IsWhole()) return {};
    const int toGo = LevelsBehind(state, number);
    std::optional<ShownRobot> better;
    if (toGo < FarBehindLevels && !chance.Chance(LevelsAmongFeats))
        better = Better(profile.robots, state.LevelOf(number) + std::min(toGo, 0), chance);
    if (!better) return toGo > 0 ? RiseByLevel(state, number, moment) : std::nullopt;
    record.attribs.Set("extras", profile.Text());
    Describe(record), state.Keep(number, record);
    Feat feat{number, better->Info(), better->Rank() > 0 ? better->Rank() + 1 : 0};
    NoteRobot(state, number, feat.robot, feat.rank, moment);
    return feat;
}

}  // namespace

int LevelsBehind(const State& state, const std::string& number) {
    int best = 0;  // strength of the best robot of the players who are the bot's friends
    for (const std::string& other : FriendsOf(state, number))
        if (!state.IsBot(other)) best = std::max(best, ShownProfile(state.Record(other)).Strength(1));
    if (best == 0) return 1;
    const float share = ChanceOf(number + "/pace").Range(0.8f, 1.1f);
    return LevelOfBest(share * float(best)) - state.LevelOf(number);
}

std::optional<Feat> Achieve(State& state, std::vector<std::string> players, std::int64_t moment, Random& chance) {
    chance.Shuffle(players);
    for (const std::string& number : players)
        if (auto feat = Improve(state, number, moment, chance)) return feat;
    return {};
}

// Raises a bot to this level. Stores `versus_skill` first, so that the bot's past wins in versus don't change with its
// level.
void Reach(PlayerRecord& record, int level, std::int64_t moment) {
    const int before = record.Level();
    if (level <= before) return;
    if (!record.versus_skill) record.versus_skill = std::max(before, VersusOpens);
    if (before < VersusOpens && level >= VersusOpens) record.versus_since = moment;
    ShownProfile page(record);
    page.fields[1] = std::to_string(level);
    record.attribs.Set("extras", page.WithTourPlaces(TourPlaces(record.UserName(), level)).Text());
    record.profile_scores.Set("level", level);
}

void NoteLevel(State& state, const std::string& number, int level, std::int64_t moment) {
    AddActivity(state, number, "LEVEL_REACHED", Json::Object({{"level", std::to_string(level)}}), "all", moment);
}

void CountInvites(State& state, const std::string& bot) {
    const int waiting = int(state.store.Below("claninvite/" + bot + "/").size());
    PlayerRecord account = state.Record(bot);
    if (account.profile_scores["x8"].Int() == waiting) return;
    account.profile_scores.Set("x8", waiting);
    state.Keep(bot, account);
}

static constexpr const char* LivedAlone = "lived alone";
std::int64_t LastSeen(const State& state) { return state.store.Get(LivedAlone).Long(); }

void SimulateLoners(State& state) {
    std::int64_t now = state.now(), from = LastSeen(state);
    // This is the first call, or the clock was ahead at the last one.
    if (from == 0 || from > now) state.store.Put(LivedAlone, from = now);
    std::vector<LivedHour> hours = HoursSince(from, now, LivedAlone);
    if (hours.empty()) return;
    std::vector<std::string> alone = state.Accounts();
    std::erase_if(alone, [&](auto& number) { return !state.IsBot(number) || !AllianceOf(state, number).empty(); });
    for (const std::string& number : alone) CountInvites(state, number);
    for (LivedHour& hour : hours) Achieve(state, alone, hour.moment, hour.chance);
    state.store.Put(LivedAlone, now);
}

void KeepStrength(PlayerRecord& record, const ShownProfile& page) {
    const int known = record.profile_scores["hp"].Int();
    if (known > 0) record.counted = std::max(0, page.Strength(page.robots.size()) - known);
}

}  // namespace localservice
