#include "localservice/PlayerLife.h"

#include <algorithm>

#include "characters/CharacterTypes.h"
#include "localservice/ChatRooms.h"
#include "localservice/Friends.h"
#include "localservice/PlayerPages.h"
#include "save/PlayerProfileData.h"
#include "save/ProfileSelectData.h"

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

// Good robots that a player of that level could find, and hasn't yet. Beginners find none.
std::vector<std::string> ToFind(const std::vector<std::string>& robots, int level) {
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

// One of his good robots rises by a rank, or he finds one: that one then. None when nothing is left to do.
std::optional<ShownRobot> Better(std::vector<std::string>& robots, int level, Random& chance) {
    std::vector<std::size_t> rising;
    for (std::size_t i = 0; i < robots.size(); ++i)
        if (ShownRobot(robots[i]).CanRise()) rising.push_back(i);
    std::vector<std::string> found = ToFind(robots, level);
    if (rising.empty() && found.empty()) return {};
    if (!found.empty() && (rising.empty() || !chance.Chance(0.7f)))
        return ShownRobot(robots.emplace_back(chance.Pick(found)));
    std::string& own = robots[chance.Pick(rising)];
    ShownRobot robot(own);
    robot.fields[2] = "0", robot.fields[3] = std::to_string(robot.Rank() + 1);
    own = robot.Text();
    return robot;
}

std::optional<Feat> Improve(State& state, const std::string& number, std::int64_t moment, Random& chance) {
    Json record = state.Record(number), attributes = record["attribs"];
    ShownProfile profile(record);
    if (!profile.IsWhole()) return {};
    auto better = Better(profile.robots, record["profile_scores"]["level"].Int(1), chance);
    if (!better) return {};
    attributes.Set("extras", profile.Text());
    record.Set("attribs", attributes);
    if (attributes.Has("customData")) Describe(record);
    state.Keep(number, record);
    Feat feat{number, better->Info(), better->Rank() > 0 ? better->Rank() + 1 : 0};
    NoteRobot(state, number, feat.robot, feat.rank, moment);
    return feat;
}

}  // namespace

std::optional<Feat> Achieve(State& state, std::vector<std::string> players, std::int64_t moment, Random& chance) {
    chance.Shuffle(players);
    for (const std::string& number : players)
        if (auto feat = Improve(state, number, moment, chance)) return feat;
    return {};
}

void LiveAlone(State& state) {
    const std::string key = "lived alone";
    std::int64_t now = state.now(), from = state.store.Get(key).Long();
    if (from == 0 || from > now) state.store.Put(key, from = now);  // the clock was ahead
    std::vector<LivedHour> hours = HoursSince(from, now, key);
    if (hours.empty()) return;
    std::vector<std::string> alone = state.Accounts();
    std::erase_if(alone, [&](auto& number) { return !state.IsBot(number) || !AllianceOf(state, number).empty(); });
    for (LivedHour& hour : hours) Achieve(state, alone, hour.moment, hour.chance);
    state.store.Put(key, now);
}

// His best robot, and how strong all of them are, as everybody reads it in his profile.
void Describe(Json& record) {
    Json attributes = record["attribs"], scores = record["profile_scores"];
    int level = scores["level"].Int(1);
    ProfileSelectData shown;
    shown.m_playerLevel = level, shown.m_numCharactersUsedForPrestige = 5;
    shown.m_sumCharacterRatingForPrestige = 5 * (200 + 55 * level);
    std::vector<SquadInfo> robots = RobotsOf(record);
    shown.m_characterCount += int(robots.size());
    PlayerProfileData profile;
    profile.Load(attributes["extras"].Text());
    if (auto first = profile.FirstRobot()) shown.m_bestCharacter = first->m_character->Info();
    attributes.Set("customData", shown.Pack());
    scores.Set("hp", double(profile.totalBaseHeroRating));
    record.Set("attribs", attributes), record.Set("profile_scores", scores);
}

}  // namespace localservice
