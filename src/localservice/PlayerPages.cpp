#include "localservice/PlayerPages.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <numeric>
#include <set>

#include "core/CharacterTypes.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "localservice/ServiceRoutes.h"
#include "player/ProfileSelectData.h"
#include "progression/PlayerProfileData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "robots/WholeRating.h"

namespace localservice {

const CharMasterCollection& KnownRobots() {
    static const CharMasterCollection* known = [] {
        const CharMasterCollection& all = CharMasterCollection::Instance();
        auto* own = new CharMasterCollection;
        own->m_CharCollection = all.m_CharCollection, own->m_characterDict = all.m_characterDict;
        return own;
    }();
    return *known;
}

ShownRobot::ShownRobot(const std::string& text) : fields(Split(text, '|')) { fields.resize(7); }
std::string ShownRobot::Text() const { return engine::Join(fields, "|"); }

SquadInfo ShownRobot::Info() const {
    SquadInfo robot(ParseEnum(fields[0], eCharacterNames::None), ParseEnum(fields[1], eRarity::NONE));
    const CharMasterCollection& all = KnownRobots();
    if (robot.Valid() && !all.GetCharacter(robot.ID, robot.Rarity)) robot.Rarity = all.GetLowestRarityForID(robot.ID);
    return robot;
}
Ptr<CharacterDetails> ShownRobot::Known() const {
    return KnownRobots().GetCharacter(ParseEnum(fields[0], eCharacterNames::None), ParseEnum(fields[1], eRarity::NONE));
}

int ShownRobot::Rank() const { return ParseInt(fields[3]); }
int ShownRobot::Level() const { return ParseInt(fields[4]); }
float ShownRobot::PlainRating() const {
    const SquadInfo robot = Info();
    auto known = KnownRobots().GetCharacter(robot.ID, robot.Rarity);
    return known ? known->RatingAt(std::min(Rank(), known->MaxRank()), Level()) : 0;
}
float ShownRobot::Rating() const {
    const float told = ParseFloat(fields[2]), plain = PlainRating();
    return told > 0 && plain > 0 ? told : plain;
}
ShownRobot ShownRobot::Risen() const {
    ShownRobot next = *this;
    next.fields[2] = "0", next.fields[3] = std::to_string(Rank() + 1), next.fields[4] = "0";
    return next;
}

ShownProfile::ShownProfile(const std::string& page) : fields(Split(page, '`')) {
    if (IsWhole()) robots = Split(fields[RobotsField], ';');
}
int ShownProfile::Strength(std::size_t best) const {
    std::vector<int> ratings;
    for (const std::string& robot : robots) ratings.push_back(WholeRating(ShownRobot(robot).Rating()));
    std::ranges::sort(ratings, std::greater());
    ratings.resize(std::min(best, ratings.size()));
    return std::accumulate(ratings.begin(), ratings.end(), 0);
}
std::string ShownProfile::Text() {
    fields[2] = std::to_string(robots.size()), fields[RobotsField] = engine::Join(robots, ";");
    return engine::Join(fields, "`");
}

// Two thirds of the wins in versus are single fights. The longest winning streak grows slowly with the wins.
ShownProfile& ShownProfile::WithVersusWins(std::int64_t all) {
    const std::int64_t leastStreak = std::bit_width(std::uint64_t(all));
    fields[4] = std::to_string(all), fields[5] = std::to_string(all * 2 / 3);
    fields[6] = std::to_string(std::max(engine::ParseLong(fields[6]), leastStreak));
    return *this;
}

bool ShownProfile::Show(const ShownRobot& sent) {
    auto known = sent.Known();
    if (!known) return false;
    std::string name = sent.fields[0] + "|" + sent.fields[1] + "|";
    auto own = std::ranges::find_if(robots, [&](auto& robot) { return robot.starts_with(name); });
    if (own != robots.end() && WholeRating(ShownRobot(*own).Rating()) >= WholeRating(sent.Rating())) return false;
    if (own == robots.end()) own = robots.emplace(own);
    *own = fmt::format("{}|{}|{}|{}|{}|{}|{}", NameOf(known->m_eNames), NameOf(known->m_characterRarity),
                       NumberText(std::clamp(ParseFloat(sent.fields[2]), 0.0f, known->m_MaxCharRating)), sent.Rank(),
                       sent.Level(), ParseInt(sent.fields[5]), ParseInt(sent.fields[6]));
    return true;
}

std::vector<SquadInfo> RobotsOf(const PlayerRecord& account) {
    std::vector<std::pair<float, SquadInfo>> robots;
    for (const std::string& text : ShownProfile(account).robots) {
        const ShownRobot robot(text);
        if (SquadInfo one = robot.Info(); one.Valid()) robots.emplace_back(robot.Rating(), one);
    }
    StableSort(robots, std::greater(), [](auto& robot) { return robot.first; });
    std::vector<SquadInfo> strongestFirst;
    for (auto& [rating, robot] : robots) strongestFirst.push_back(robot);
    return strongestFirst;
}
int RankOf(const PlayerRecord& account, const SquadInfo& robot) {
    int highest = 0;
    for (const std::string& text : ShownProfile(account).robots)
        if (const ShownRobot own(text); own.Info() == robot) highest = std::max(highest, own.Rank() + 1);
    return highest;
}

// Uses the lowest rarity, from the present one on, that can reach this rating, or else the highest.
ShownRobot ShownRobot::GrownTo(float rating) const {
    const SquadInfo own = Info();
    Ptr<CharacterDetails> robot;
    for (int rarity = Number(own.Rarity); rarity <= Number(eRarity::STAR_6); ++rarity) {
        if (auto known = KnownRobots().GetCharacter(own.ID, eRarity(rarity))) robot = known;
        if (robot && robot->m_MaxCharRating >= rating) break;
    }
    if (!robot) return *this;
    auto [rank, level] = robot->NearestTo(rating);
    return ShownRobot(
        fmt::format("{}|{}|0|{}|{}|{}", Kind(), NameOf(robot->m_characterRarity), rank, level, fields[5]));
}

// The rating of the best robot of a regular player at that level.
static float BestAt(int level) {
    constexpr std::array<std::pair<float, float>, 8> known{
        {{1, 60}, {4, 200}, {6, 380}, {10, 1100}, {16, 2500}, {30, 3300}, {50, 4000}, {80, 4500}}};
    auto next = std::ranges::find_if(known, [&](auto& step) { return step.first >= float(level); });
    if (next == known.begin() || next == known.end()) return next == known.end() ? known.back().second : next->second;
    auto last = next - 1;
    return std::lerp(last->second, next->second, (float(level) - last->first) / (next->first - last->first));
}

float MostAt(int level) { return std::max(1.1f * BestAt(level), BestAt(level) + 150); }

int LevelWith(float best) {
    int level = 1;
    while (level < HighestLevel && MostAt(level) < best) ++level;
    return level;
}

int LevelOfBest(float best) {
    int level = 1;
    while (level < HighestLevel && BestAt(level + 1) <= best) ++level;
    return level;
}

bool ShownRobot::CanRise(int playersLevel) const {
    auto known = Known();
    if (!known || known->m_characterRarity < eRarity::STAR_3 || Rank() >= known->MaxRank()) return false;
    const float next = Risen().Rating();
    return next > Rating() && LevelWith(next) <= playersLevel;
}

ShownRobot ShownRobot::LimitedTo(float rating) const {
    // Without a rating of its own, a robot with overdrive is stronger than its rank and level say.
    const bool isStronger = ParseFloat(fields[2]) <= 0 && ParseInt(fields[6]) > 0;
    if (WholeRating(Rating()) <= WholeRating(rating) && !isStronger) return *this;
    return ShownRobot(Kind() + "|STAR_1|0|0|0|0").GrownTo(std::min(Rating(), rating));
}

int TourPlaces(const std::string& userName, int level) {
    return int(float(level * level) * ChanceOf(userName + "/tours").Range(0.15f, 0.25f));
}

// The strongest first. Corrects star counts that don't exist, and removes duplicates.
static std::vector<ShownRobot> Sorted(const std::vector<std::string>& texts) {
    std::vector<ShownRobot> robots(texts.begin(), texts.end()), sorted;
    StableSort(robots, std::greater(), &ShownRobot::Rating);
    std::set<std::pair<std::string, std::string>> known;
    for (ShownRobot& robot : robots) {
        if (SquadInfo real = robot.Info(); real.Valid()) robot.fields[1] = NameOf(real.Rarity);
        if (known.emplace(robot.fields[0], robot.fields[1]).second) sorted.push_back(robot);
    }
    return sorted;
}

std::string Equipped(const std::string& page, int level) {
    const std::size_t best = std::min<std::size_t>(6, KindsAt(level));
    constexpr float Behind = 0.85f;  // share of the strength that suits the bot's level; weaker robots are improved
    ShownProfile profile(page);
    if (!profile.IsWhole()) return page;
    const std::vector<ShownRobot> robots = Sorted(profile.robots);
    profile.robots.clear();
    for (const ShownRobot& robot : robots) profile.robots.push_back(robot.Text());
    float due = BestAt(level);
    std::set<std::string> equipped;
    for (const ShownRobot& robot : robots) {
        if (equipped.size() == best || equipped.contains(robot.fields[0])) continue;
        if (robot.Rating() < Behind * due) {
            const ShownRobot better = robot.GrownTo(due);
            if (better.Rating() < Behind * due) continue;  // some robots can't be that strong
            std::erase(profile.robots, robot.Text());
            profile.Show(better);
        }
        equipped.insert(robot.fields[0]);
        due *= 0.95f;
    }
    return profile.Text();
}

// Prefers a robot that already has about this rating to one that must be improved first.
ShownRobot RobotFor(const PlayerRecord& account, float rating, Random chance) {
    constexpr float About = 0.05f;
    static const Json all = OwnContent("players")["robots"];
    std::vector<std::string> kinds;
    for (const Json& name : all.Items()) kinds.push_back(name.Text());
    chance.Shuffle(kinds);
    std::vector<ShownRobot> able, grown;
    for (const ShownRobot& robot : Sorted(ShownProfile(account).robots)) {
        if (robot.Rating() <= 0 || std::ranges::count(able, robot.Kind(), &ShownRobot::Kind)) continue;
        able.push_back(robot);
        if (robot.Rating() < rating) grown.push_back(robot.GrownTo(rating));
    }
    for (const std::string& kind : kinds)
        if (!std::ranges::count(able, kind, &ShownRobot::Kind))
            grown.push_back(ShownRobot(kind + "|STAR_1|0|0|0|0").GrownTo(rating));
    able.insert(able.end(), grown.begin(), grown.end());
    auto stepsOff = [step = About * std::max(rating, 1.0f), rating](const ShownRobot& robot) {
        return std::floor(std::abs(robot.Rating() - rating) / step);
    };
    return *std::ranges::min_element(able, {}, stepsOff);
}

BestRobots::BestRobots(const PlayerRecord& account) {
    constexpr int Most = 10;
    // Twice the usual maximum, because overdrive raises ratings further.
    static const double strongest = 2 * KnownRobots().StrongestRating();
    ProfileSelectData shown;
    shown.Load(account.attribs["customData"].Text());
    count = std::clamp(shown.m_numCharactersUsedForPrestige, 0, Most);
    strength = std::clamp(double(shown.m_sumCharacterRatingForPrestige), 0.0, count * strongest);
}

// If the bot has more robots than its profile page shows in full size, the total must be above the sum of those.
static std::string TotalOn(const ShownProfile& page, int counted) {
    constexpr std::size_t Large = 6;
    return std::to_string(std::max(page.Strength(Large + 1), page.Strength(page.robots.size()) - counted));
}

void Describe(PlayerRecord& record) {
    const int level = record.Level();
    ProfileSelectData shown;
    shown.m_playerLevel = level, shown.m_numCharactersUsedForPrestige = 5;
    shown.m_sumCharacterRatingForPrestige = 5 * (200 + 55 * level);
    std::vector<SquadInfo> robots = RobotsOf(record);
    shown.m_characterCount += int(robots.size());
    if (record.counted > 0) {
        ShownProfile page(record);
        page.fields[3] = TotalOn(page, record.counted);
        record.attribs.Set("extras", page.Text());
    }
    PlayerProfileData profile;
    profile.Load(record.attribs["extras"].Text());
    if (auto first = profile.FirstRobot()) shown.m_bestCharacter = first->m_character->Info();
    record.attribs.Set("customData", shown.Pack());
    record.profile_scores.Set("hp", double(profile.totalBaseHeroRating));
}

}  // namespace localservice
