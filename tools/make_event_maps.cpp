// Writes the maps of live events: content/.../PveEpisodes/Event_*.json and AllianceEvent_*.json. The tables below list
// the opponents and their strength; the tool finds the rank and level for this strength. Run it again after changing
// the robots' stats.
//   make_event_maps [--show]: only prints the opponents, and how close they come to the wanted strength
#include <algorithm>

#include "MapWriter.h"
#include "config/GameVariables.h"
#include "core/Currency.h"
#include "core/GachaTypes.h"
#include "core/ItemTypes.h"
#include "core/MatchTypes.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "progression/NodeFight.h"
#include "progression/OpponentData.h"

namespace {

constexpr Ladder ClassDay[]{{eRarity::STAR_1, 70, 137, 12, 20},
                            {eRarity::STAR_2, 176, 388, 28, 38},
                            {eRarity::STAR_3, 381, 670, 48, 60},
                            {eRarity::STAR_4, 747, 1215, 70, 85}};
// For maps that all members of an alliance share. These opponents don't adapt to the players' strength.
constexpr Ladder ForAll[]{{eRarity::STAR_1, 70, 137, 12, 20},
                          {eRarity::STAR_2, 220, 480, 28, 38},
                          {eRarity::STAR_3, 600, 1200, 48, 60},
                          {eRarity::STAR_4, 1500, 2600, 70, 85}};
constexpr Ladder Show[]{
    {eRarity::STAR_2, 150, 330, 22, 36}, {eRarity::STAR_3, 340, 640, 42, 58}, {eRarity::STAR_4, 700, 1200, 64, 82}};

const std::vector<Map> ClassDays{
    {"Event_Class_Zaduzod", "NONE", Class::ZADUZOD, {"Proclaim", "Zada", "Ace55", "Karvanth", "Marshal"}},
    {"Event_Class_Scrapyard", "NONE", Class::SCRAPYARD, {"Cudgel", "Hopsy", "Bulwark", "Kolos90", "Rustfiend"}},
    {"Event_Class_Precision", "NONE", Class::PRECISION, {"Falkonet", "Selenko", "Lanfeng", "Dioscur", "UNIT_K7R"}},
    {"Event_Class_Combat", "NONE", Class::COMBAT, {"Tavro", "Solmadd", "K41", "Wyrmcrest", "Ruzude"}},
    {"Event_Class_Hitech", "NONE", Class::HITECH, {"Krillo", "Orbita2", "Convulsor", "Dazuvaz", "Synthar_VV"}},
    {"Event_Class_Underground",
     "NONE",
     Class::UNDERGROUND,
     {"The_Crow", "Nokturn", "Rebeldor", "Gravecaller", "Gourd_Helm"}},
    {"Event_HomeCrowd", "CITY_STREET", Class::COMBAT, {"Cudgel", "Orbita2", "K41", "Dioscur", "Marshal"}},
    {"Event_HomeCrowd_Tourists",
     "CITY_STREET_DAY",
     Class::HITECH,
     {"Hopsy", "Proclaim", "Falkonet", "Lanfeng", "Zada"}},
    {"Event_HomeCrowd_Ferry",
     "SHIPYARD",
     Class::UNDERGROUND,
     {"Nokturn", "Tavro", "Rebeldor", "Solmadd", "Gravecaller"}},
    {"Event_HomeCrowd_Fair", "HANGAR", Class::PRECISION, {"Krillo", "UNIT_K7R", "Ace55", "Synthar_VV", "Convulsor"}},
    {"Event_HomeCrowd_Builders",
     "INDUSTRIAL",
     Class::SCRAPYARD,
     {"The_Crow", "Selenko", "Bulwark", "Ruzude", "Kolos90"}},
    {"Event_HomeCrowd_Inspectors",
     "CITY",
     Class::HITECH,
     {"Marshal", "Dazuvaz", "Gourd_Helm", "Karvanth", "Rustfiend"}},
    {"Event_HomeCrowd_Choir", "ROOFTOP_DAY", Class::ZADUZOD, {"Synthar_VV", "Hopsy", "Wyrmcrest", "Zada", "Dioscur"}},
};
const std::vector<Map> Shows{
    {"Event_Show_Duvizirud",
     "STADIUM_CENTER",
     Class::TRANSPERENT,
     {"Proclaim", "Convulsor", "Rebeldor", "Lanfeng", "Solmadd", "Karvanth"},
     "HITECH"},
    {"Event_Show_Vedezaduz",
     "CITY_STREET",
     Class::TRANSPERENT,
     {"Cudgel", "Selenko", "Nokturn", "Zada", "Synthar_VV", "Ruzude"},
     "HITECH"},
    {"Event_Show_Zurerariduz",
     "STADIUM_NEW",
     Class::TRANSPERENT,
     {"Falkonet", "Tavro", "The_Crow", "Orbita2", "Bulwark", "Marshal"},
     "HITECH"},
    {"Event_Show_FreeAgents",
     "SHIPYARD",
     Class::TRANSPERENT,
     {"Krillo", "K41", "Ace55", "Rustfiend", "UNIT_K7R", "Gourd_Helm"},
     "UNDERGROUND"},
    {"Event_Show_Legends",
     "CITY",
     Class::TRANSPERENT,
     {"Hopsy", "Dazuvaz", "Dioscur", "Kolos90", "Wyrmcrest", "Gravecaller"},
     "SCRAPYARD"},
};

void MakeGiant(OpponentData& robot, float times) {
    robot.m_overrideType = eOpponentOverride::HEALTH;
    robot.m_overridenHealth = std::round(robot.m_characterDetails->m_Health * times / 100) * 100;
}

void WriteClassDay(const Map& map) {
    constexpr int gold[]{3, 6, 10, 15}, tiers[]{2, 3, 3, 4}, chips[]{5, 3, 4, 3};
    int color = Number(map.color);
    std::vector<Difficulty> difficulties;
    for (int i = 0; i < 4; ++i) {
        if (isShown) fmt::print("{} {}\n", map.name, i);
        Difficulty& difficulty = difficulties.emplace_back();
        std::vector<Robot> robots = map.robots;
        std::rotate(robots.begin() + i + 1, robots.begin() + i + 2, robots.end());
        for (std::size_t n = 0; n < robots.size(); ++n)
            difficulty.nodes.push_back(
                Fight(Opponent(robots[n], ClassDay[i], float(n) / 4), n + 1 == robots.size(), n == 2 ? Choices : ""));
        std::vector<std::string> items{Gold(gold[i]), Item("CHAR_LEVELUP_MATERIAL", tiers[i], color, chips[i])};
        if (i > 0) items.push_back(Item("CHAR_RANKUP_MATERIAL", i, color + 1, 1));
        difficulty.reward = Rewards(items);
        if (i > 1)
            difficulty.completion = Rewards({Item("GACHA", Number(GachaType::CLASS_ZADUZOD) + color - 1, -1, 1)});
    }
    Write(map, 1, "", difficulties);
}

// An event with a single opponent that has several times its normal health, against the player's whole squad.
struct Giant {
    const char *name, *arena;
    std::vector<Robot> robots;  // one for each difficulty
    std::string habit = "";
    float health = 3;
};
// clang-format off
const Giant Giants[]{
    {"Event_Giant", "THE_PIT", {"Cudgel", "Bulwark", "Karvanth", "Kolos90"}},
    {"Event_Giant_Sleeper", "HANGAR", {"Gourd_Helm", "Hopsy", "Gravecaller", "Rustfiend"}, Teaches("DAMAGE", "LOW_HEALTH")},
    {"Event_Giant_Landlord", "CITY", {"Zada", "Marshal", "Proclaim", "Dazuvaz"}, Teaches("ENERGY_STEAL", "SPECIAL_SUCCESS")},
    {"Event_Giant_OilWell", "INDUSTRIAL", {"Tavro", "K41", "Solmadd", "Wyrmcrest"}, Teaches("HEALTH_REGEN", "SPECIAL_SUCCESS")},
    {"Event_Giant_Wall", "CITY_STREET", {"Lanfeng", "Selenko", "Ruzude", "UNIT_K7R"}, Teaches("REDUCE_DAMAGE", "BLOCK_SUCCESS")},
    {"Event_Giant_Dynamo", "ROOFTOP", {"Krillo", "Orbita2", "Convulsor", "Synthar_VV"}, Teaches("ENERGY_GAIN", "HIT_SUCCESS")},
    {"Event_Giant_EarlyBird", "ROOFTOP_DAY", {"Falkonet", "The_Crow", "Nokturn", "Dioscur"}, Teaches("CRITICAL_ALL", "START_MATCH")},
    {"Event_Giant_TinOpener", "SHIPYARD", {"Ace55", "Rebeldor", "Bulwark", "Marshal"}, Teaches("REDUCE_BLOCK", "SPECIAL_SUCCESS")},
    {"Event_Giant_Leak", "CAVE", {"Nokturn", "Rustfiend", "Gourd_Helm", "Gravecaller"}, Teaches("HEALTH_BLEED", "SPECIAL_SUCCESS")},
    {"Event_Giant_Cushion", "STADIUM", {"Hopsy", "Zada", "Cudgel", "Karvanth"}, Weighs(0.75f), 4},
    {"Event_Giant_ShortOne", "STADIUM_NEW", {"Selenko", "Tavro", "Ace55", "Rebeldor"}, Weighs(1.3f), 2},
    {"Event_Giant_Collector", "INDUSTRIAL", {"Lanfeng", "Dioscur", "UNIT_K7R", "Dazuvaz"}, Teaches("HEALTH_STEAL", "SPECIAL_SUCCESS")},
    {"Event_Giant_Gambler", "CITY_STREET_DAY", {"K41", "Krillo", "Kolos90", "Proclaim"}, Teaches("RANDOM_BUFF", "TIME_INTERVAL")}};
// clang-format on

// How strong a giant is after growing with a strong player's robots. The number only serves to compare difficulties.
float GrownStrength(const OpponentData& giant, int difficulty) {
    const CharacterDetails& robot = *giant.m_characterDetails;
    const float share = GameVariables::Instance().PvEModeConfig.LeastOpponentShares[std::size_t(difficulty)];
    const float grown = CharacterDetails::StatFactor(share / robot.m_CharRating);
    return giant.m_overridenHealth * grown * robot.m_Damage * grown;
}

void WriteGiant(const Giant& plan) {
    constexpr int gold[]{4, 8, 14, 20};
    constexpr float step = 1.15f;  // each difficulty's giant is at least this many times as strong as the one before
    float before = 0;
    std::vector<Difficulty> difficulties;
    for (int i = 0; i < 4; ++i) {
        if (isShown) fmt::print("{} {}\n", plan.name, i);
        OpponentData giant = Opponent(plan.robots[std::size_t(i)], ClassDay[i], 1);
        MakeGiant(giant, plan.health);
        const float more = std::max(1.0f, step * before / GrownStrength(giant, i));
        giant.m_overridenHealth = std::round(giant.m_overridenHealth * more / 100) * 100;
        before = GrownStrength(giant, i);
        difficulties.push_back(
            {{Fight(giant, false, plan.habit)},
             Rewards({Gold(gold[i]), Item("OVERDRIVE_MATERIAL", i < 3 ? i + 1 : Number(eRarity::STAR_5), -1, 1)}),
             ""});
    }
    Write({plan.name, plan.arena, Class::TRANSPERENT, {}}, 1, "", difficulties);
}

std::string Prize(int cash, int xp) {
    return fmt::format(", \"m_reward\": {}",
                       Rewards({Item("CURRENCY", Number(eCurrency::Cash), -1, cash), Item("XP", 0, -1, xp)}));
}

std::string FightTogether(const OpponentData& giant, const std::string& prize, const std::string& habit) {
    std::string fight = Text({.opponents = {giant}, .more = prize, .special = habit});
    return engine::Replace(fight, "FIGHT_REWARD", "ALLIANCE_COOP_NODE");
}

constexpr int EndGold[]{8, 16, 25};  // gold for finishing each difficulty, on a map that has three

void WriteShow(const Map& map) {
    std::string links = Links({{1, 2}, {3}, {4}, {5}, {5}, {6}, {7}, {}},
                              {{0, 0}, {170, -90}, {170, 90}, {340, -90}, {340, 90}, {510, 0}, {680, 0}, {850, 0}}, 3);
    std::string gate = fmt::format(R"(, "m_entryEligibility": {{"colorList": ["{}"]}})", map.gate);
    std::string specials[] = {"", "", HitsHarder, Choices, "", GetsAngry};
    std::vector<Difficulty> difficulties;
    for (int i = 0; i < 3; ++i) {
        if (isShown) fmt::print("{} {}\n", map.name, i);
        std::vector<std::string> fights;
        if (i == 1) specials[2] = gate + HitsHarder;
        for (std::size_t n = 0; n < map.robots.size(); ++n)
            fights.push_back(
                Fight(Opponent(map.robots[n], Show[i], float(n) / 5), n + 1 == map.robots.size(), specials[n]));
        Difficulty& difficulty = difficulties.emplace_back();
        difficulty.nodes = {fights[0], fights[1], fights[2], Box(1 + i), Box(2 + i), fights[3], fights[4], fights[5]};
        difficulty.reward = Rewards({Gold(EndGold[i])});
        difficulty.completion =
            Rewards({Gold(10 * (i + 1)), Item("CHARACTERS", Number(map.robots[std::size_t(3 + i)].id), i ? 2 : 1, 1)});
    }
    Write(map, 1, links, difficulties);
}

struct GrandNight {
    const char *name, *arena, *show;  // show: the arena's decoration
    std::vector<std::pair<const char*, const char*>> fights;
};
const GrandNight GrandNights[]{{"Event_GrandNight",
                                "STADIUM_CENTER",
                                "CHAMPIONS_CUP",
                                {{"Tavro", "ELIMINATION"},
                                 {"Krillo", "MELEE"},
                                 {"Selenko", "SUBMISSION"},
                                 {"Ace55", "SPECIAL_9"},
                                 {"Kolos90", "SPECIAL_8"},
                                 {"Karvanth", "LADDER"}}},
                               {"Event_GrandNight_Ladders",
                                "SHIPYARD",
                                "HARBOUR_BRAWL",
                                {{"Hopsy", "LADDER"},
                                 {"Orbita2", "LADDER"},
                                 {"The_Crow", "SPECIAL_9"},
                                 {"Lanfeng", "LADDER"},
                                 {"Falkonet", "SPECIAL_9"},
                                 {"Wyrmcrest", "LADDER"}}},
                               {"Event_GrandNight_Knots",
                                "HANGAR",
                                "SNOW_CUP",
                                {{"Zada", "SUBMISSION"},
                                 {"K41", "SUBMISSION"},
                                 {"Rebeldor", "ELIMINATION"},
                                 {"Nokturn", "SUBMISSION"},
                                 {"UNIT_K7R", "ELIMINATION"},
                                 {"Solmadd", "SUBMISSION"}}},
                               {"Event_GrandNight_Edge",
                                "ROOFTOP",
                                "MASKED_NIGHT",
                                {{"Cudgel", "MELEE"},
                                 {"Proclaim", "SPECIAL_8"},
                                 {"Convulsor", "MELEE"},
                                 {"Ruzude", "SPECIAL_8"},
                                 {"Gourd_Helm", "MELEE"},
                                 {"Bulwark", "SPECIAL_8"}}},
                               {"Event_GrandNight_Count",
                                "STADIUM",
                                "PUMPKIN_NIGHT",
                                {{"Marshal", "ELIMINATION"},
                                 {"Dioscur", "MELEE"},
                                 {"Synthar_VV", "ELIMINATION"},
                                 {"Rustfiend", "SUBMISSION"},
                                 {"Dazuvaz", "ELIMINATION"},
                                 {"Gravecaller", "ELIMINATION"}}},
                               {"Event_GrandNight_Cages",
                                "INDUSTRIAL",
                                "IRON_DERBY",
                                {{"Rebeldor", "SPECIAL_8"},
                                 {"Falkonet", "SPECIAL_8"},
                                 {"Zada", "SUBMISSION"},
                                 {"Bulwark", "SPECIAL_8"},
                                 {"Synthar_VV", "ELIMINATION"},
                                 {"Wyrmcrest", "SPECIAL_8"}}},
                               {"Event_GrandNight_ScrapHeap",
                                "THE_PIT",
                                "LAST_CALL",
                                {{"Krillo", "SPECIAL_9"},
                                 {"Cudgel", "SPECIAL_9"},
                                 {"Orbita2", "LADDER"},
                                 {"Solmadd", "SPECIAL_9"},
                                 {"Marshal", "LADDER"},
                                 {"Rustfiend", "SPECIAL_9"}}}};

void WriteGrandNight(const GrandNight& night) {
    std::vector<Difficulty> difficulties;
    for (int i = 0; i < 3; ++i) {
        if (isShown) fmt::print("{} {}\n", night.name, i);
        Difficulty& difficulty = difficulties.emplace_back();
        for (std::size_t n = 0; n < night.fights.size(); ++n) {
            auto [robot, match] = night.fights[n];
            bool isLast = n + 1 == night.fights.size();
            std::string fight = Text({.fight = isLast ? "FIGHT_1v1_TITLE" : "FIGHT_1v1",
                                      .match = match,
                                      .opponents = {Opponent(robot, Show[i], float(n) / 5)},
                                      .special = n == 3 ? Choices : ""});
            if (isLast) fight = engine::Replace(fight, "}]}]", R"(, "m_aiDifficultyArc": "BecomePerfect"}]}])");
            difficulty.nodes.push_back(fight);
        }
        difficulty.reward = Rewards({Gold(5 * (i + 1)), Item("GACHA_SHARDS", Number(GachaType::PPV_MAIN), -1, 250)});
        std::vector<std::string> items{Item("GACHA_SHARDS", Number(GachaType::PPV_MAIN), -1, 250 * (i + 1))};
        if (i == 2) items.push_back(Item("BADGE", Number(eBadgeType::Badge_03), -1, 1));
        difficulty.completion = Rewards(items);
    }
    Write({night.name, night.arena, Class::TRANSPERENT, {}}, 1, "", difficulties,
          fmt::format("  \"m_showType\": \"{}\",\n", night.show));
}

// `bout(difficulty, place, opponent)` returns the fight for a node. `prize` is an additional reward for finishing the
// highest difficulty.
template <class F>
void WriteWeekend(const Map& map, F bout, const std::string& prize = "") {
    std::vector<Difficulty> difficulties;
    for (int i = 0; i < 3; ++i) {
        if (isShown) fmt::print("{} {}\n", map.name, i);
        Difficulty& difficulty = difficulties.emplace_back();
        for (std::size_t n = 0; n < map.robots.size(); ++n)
            difficulty.nodes.push_back(
                Text(bout(i, n, Opponent(map.robots[n], Show[i], float(n) / float(map.robots.size() - 1)))));
        difficulty.reward = Rewards({Gold(EndGold[i])});
        std::vector<std::string> items{Gold(10 * (i + 1)),
                                       Item("CHARACTERS", Number(map.robots[std::size_t(i)].id), i ? 2 : 1, 1)};
        if (i == 2 && !prize.empty()) items.push_back(prize);
        difficulty.completion = Rewards(items);
    }
    Write(map, 1, "", difficulties);
}

void WriteTower() {
    const std::vector<Robot> robots{"Krillo", "Tavro",      "Selenko", "Zada",
                                    "Cudgel", "Synthar_VV", "Lanfeng", "Wyrmcrest"};
    constexpr int gold[]{6, 12, 18, 25};
    std::vector<Difficulty> floors;
    for (int i = 0; i < 4; ++i) {
        if (isShown) fmt::print("Event_Weekend_Tower {}\n", i);
        floors.push_back({{Fight(Opponent(robots[std::size_t(2 * i)], ClassDay[i], 0.6f), false, Choices),
                           Fight(Opponent(robots[std::size_t(2 * i + 1)], ClassDay[i], 1), i == 3)},
                          Rewards({Gold(gold[i]), Item("CHAR_RANKUP_MATERIAL", i + 1, i % 2, 2)}),
                          ""});
    }
    Write({"Event_Weekend_Tower", "ROOFTOP", Class::TRANSPERENT, {}}, 1, "", floors);
}

// The player fights with a lent robot. `share`: strength of the first opponent compared with that robot.
Bout Lent(Robot robot, eRarity rarity, std::size_t place, OpponentData opponent, float share = 0.7f) {
    NodeFight fight;
    fight.m_fightType = eFightType::FIGHT_SURPRISE;
    fight.m_surpriseID = robot.id;
    fight.m_surpriseRarity = std::max(rarity, CharMasterCollection::Instance().GetLowestRarityForID(robot.id));
    opponent.MatchRating(fight.MakeLentRobot()->m_CharRating * (share + 0.05f * float(place)));
    return {.fight = "FIGHT_SURPRISE",
            .opponents = {opponent},
            .more = fmt::format(R"(, "m_surpriseID": "{}", "m_surpriseRarity": "{}")", NameOf(robot.id),
                                NameOf(fight.m_surpriseRarity))};
}

Bout Team(const Map& map, int difficulty, std::size_t place, const OpponentData& first) {
    bool isLast = place + 1 == map.robots.size();
    Bout bout{.fight = isLast ? "FIGHT_3v3_TAG" : "FIGHT_TAG", .opponents = {first}};
    for (std::size_t i = 1; i < (isLast ? 3u : 2u); ++i)
        bout.opponents.push_back(Opponent(map.robots[(place + i) % map.robots.size()], Show[difficulty],
                                          float(place) / float(map.robots.size())));
    if (isLast) std::ranges::reverse(bout.opponents);  // in a team of three, the map's last opponent comes in last
    return bout;
}

void WriteWeekends() {
    constexpr Class any = Class::TRANSPERENT;
    WriteTower();
    const std::vector<Robot> lost{"Karvanth", "Hopsy", "Ace55", "Orbita2", "Gravecaller", "Kolos90"};
    WriteWeekend(
        {"Event_Weekend_LostProperty", "HANGAR", any, {"Rebeldor", "Falkonet", "K41", "Zada", "Dioscur", "Marshal"}},
        [&](int i, std::size_t n, const OpponentData& opponent) { return Lent(lost[n], eRarity(i + 1), n, opponent); });
    WriteWeekend(
        {"Event_Weekend_HomeGame", "SHIPYARD", any, {"Solmadd", "Falkonet", "Hopsy", "Krillo", "Marshal", "Proclaim"}},
        [](int, std::size_t n, const OpponentData& opponent) -> Bout {
            return {.opponents = {opponent}, .special = n == 2 ? Choices : n == 5 ? HitsHarder : ""};
        });
    WriteWeekend({"Event_Weekend_NineToFive",
                  "CITY_STREET_DAY",
                  any,
                  {"Cudgel", "K41", "Lanfeng", "Tavro", "Dazuvaz", "Ruzude"}},
                 [](int, std::size_t n, const OpponentData& opponent) -> Bout {
                     return {.match = n == 5 ? "BestOf3Rounds" : "RoundBaseFights", .opponents = {opponent}};
                 });
    const Map twins{
        "Event_Weekend_Twins", "STADIUM", any, {"Zada", "Krillo", "Nokturn", "Selenko", "Bulwark", "Solmadd"}};
    WriteWeekend(twins, [&](int i, std::size_t n, const OpponentData& first) { return Team(twins, i, n, first); });
    WriteWeekend({"Event_Weekend_Headliners",
                  "STADIUM_CENTER",
                  any,
                  {"Ace55", "Hopsy", "Rebeldor", "Wyrmcrest", "Ruzude", "Karvanth"}},
                 [](int, std::size_t n, const OpponentData& opponent) -> Bout {
                     return {.opponents = {opponent}, .special = n > 3 ? GetsAngry : ""};
                 });
    WriteWeekend(
        {"Event_Weekend_LastBell", "THE_PIT", any, {"Rustfiend", "Gourd_Helm", "Kolos90"}},
        [](int, std::size_t, OpponentData giant) -> Bout {
            MakeGiant(giant, 3);
            return {.opponents = {giant}};
        },
        Item("GACHA_SHARED_KEYS", Number(eGachaSharedKeysType::STAR5_S_KEYS), -1, 1));
}

template <class F>
void WriteRun(const char* name, const char* arena, const std::vector<Robot>& robots, F bout) {
    if (isShown) fmt::print("{}\n", name);
    Difficulty map{{}, Rewards({Gold(5)}), "", ", \"m_targetDifficulty\": \"MEDIUM\""};
    for (std::size_t i = 0; i < robots.size(); ++i)
        map.nodes.push_back(Text(bout(i, Opponent(robots[i], ClassDay[1], float(i) / 6))));
    Write({name, arena, Class::TRANSPERENT, {}}, 1, "", {map});
}

void WriteRuns() {
    auto by = [](const char* match) {
        return [match](std::size_t i, const OpponentData& robot) -> Bout {
            return {.match = match, .opponents = {robot}, .special = i == 3 ? Choices : ""};
        };
    };
    auto with = [](const std::string& special) {
        return [special](std::size_t, const OpponentData& robot) -> Bout {
            return {.opponents = {robot}, .special = special};
        };
    };
    WriteRun("Event_Run", "NONE", {"Hopsy", "Selenko", "Cudgel", "Nokturn", "Dioscur", "Proclaim", "Rustfiend"},
             by("STANDARD"));
    WriteRun("Event_Run_Clock", "CITY_STREET_DAY",
             {"K41", "Falkonet", "Zada", "Lanfeng", "Tavro", "Orbita2", "Dazuvaz"}, by("RoundBaseFights"));
    WriteRun("Event_Run_NoReferee", "CITY_STREET",
             {"The_Crow", "Krillo", "Rebeldor", "Ruzude", "Marshal", "Solmadd", "Kolos90"}, by("NoDQ"));
    WriteRun("Event_Run_Uphill", "ROOFTOP_DAY",
             {"Ace55", "Gourd_Helm", "Convulsor", "Bulwark", "UNIT_K7R", "Wyrmcrest", "Karvanth"},
             [](std::size_t i, const OpponentData& robot) -> Bout {
                 return {.opponents = {robot}, .special = i ? Weighs(1 + 0.05f * float(i)) : ""};
             });
    WriteRun("Event_Run_Toolbox", "INDUSTRIAL",
             {"Synthar_VV", "Hopsy", "Nokturn", "Selenko", "Dioscur", "K41", "Gravecaller"}, with(Choices));
    const std::vector<Robot> lent{"Cudgel", "Falkonet", "Marshal", "Tavro", "Dazuvaz", "Lanfeng", "Karvanth"};
    WriteRun("Event_Run_Borrowed", "HANGAR",
             {"Orbita2", "Proclaim", "The_Crow", "Zada", "Rustfiend", "Convulsor", "Kolos90"},
             [&](std::size_t i, const OpponentData& robot) { return Lent(lent[i], eRarity::STAR_3, i, robot); });
    const char* rules[]{"MELEE", "STANDARD", "SUBMISSION", "NoDQ", "ELIMINATION", "RoundBaseFights", "LADDER"};
    WriteRun(
        "Event_Run_Carousel", "STADIUM", {"Krillo", "Rebeldor", "Cudgel", "Ace55", "Solmadd", "Ruzude", "Gourd_Helm"},
        [&](std::size_t i, const OpponentData& robot) -> Bout { return {.match = rules[i], .opponents = {robot}}; });
    WriteRun("Event_Run_HighTension", "CITY",
             {"Falkonet", "Bulwark", "Selenko", "UNIT_K7R", "Hopsy", "Wyrmcrest", "Synthar_VV"}, with(Charged));
    WriteRun("Event_Run_LongEvening", "STADIUM_NEW",
             {"Lanfeng", "Zada", "Tavro", "Dioscur", "Proclaim", "Marshal", "Karvanth"}, by("BestOf3Rounds"));
    WriteRun("Event_Run_SharpEdges", "STADIUM_CENTER",
             {"Zada", "Krillo", "Falkonet", "Rebeldor", "Lanfeng", "Ruzude", "Dioscur"},
             with(Teaches("CRITICAL_RATE", "HIT_SUCCESS")));
    WriteRun("Event_Run_ThinIce", "SHIPYARD",
             {"K41", "The_Crow", "Ace55", "Tavro", "Marshal", "Convulsor", "Gourd_Helm"}, with(Weighs(1.4f, "BOTH")));
    WriteRun("Event_Run_BigShoes", "THE_PIT",
             {"Hopsy", "Cudgel", "Orbita2", "Bulwark", "Proclaim", "Rustfiend", "Kolos90"},
             [](std::size_t, OpponentData robot) -> Bout {
                 MakeGiant(robot, 1.5f);
                 return {.opponents = {robot}};
             });
    const std::vector<Robot> pairs{"Hopsy", "Cudgel", "Orbita2", "Convulsor", "K41", "Rustfiend", "Gravecaller"};
    WriteRun("Event_Run_TwoByTwo", "STADIUM_CENTER", pairs, [&](std::size_t i, const OpponentData& robot) -> Bout {
        return {.fight = "FIGHT_TAG",
                .opponents = {robot, Opponent(pairs[(i + 3) % pairs.size()], ClassDay[1], float(i) / 6)}};
    });
}

// An event in which fights for each single player alternate with opponents that many players beat together.
struct Together {
    const char *name, *arena;
    std::vector<Robot> own, common;
    std::string habit;
    const char* match = "STANDARD";  // kind of match for the players' own fights
};
const Together Togethers[]{{"Event_Together",
                            "INDUSTRIAL",
                            {"Falkonet", "Rebeldor", "K41", "Zada", "Synthar_VV"},
                            {"Hopsy", "Rustfiend", "Marshal", "Ruzude", "Kolos90"},
                            GetsAngry},
                           {"Event_Together_Barricade",
                            "CITY_STREET",
                            {"Tavro", "Orbita2", "Cudgel", "Ace55", "Nokturn"},
                            {"Bulwark", "Lanfeng", "Selenko", "UNIT_K7R", "Karvanth"},
                            Teaches("REDUCE_DAMAGE", "BLOCK_SUCCESS")},
                           {"Event_Together_PowerCut",
                            "CITY",
                            {"The_Crow", "Hopsy", "Dioscur", "Krillo", "Proclaim"},
                            {"Convulsor", "Zada", "Synthar_VV", "Dazuvaz", "Gravecaller"},
                            Teaches("ENERGY_BLEED", "SPECIAL_SUCCESS"),
                            "NoDQ"},
                           {"Event_Together_SoreLosers",
                            "STADIUM",
                            {"Selenko", "Gourd_Helm", "Marshal", "Falkonet", "Solmadd"},
                            {"Ace55", "Rebeldor", "Tavro", "Cudgel", "Wyrmcrest"},
                            Teaches("DAMAGE", "LOW_HEALTH")},
                           {"Event_Together_Workshop",
                            "SHIPYARD",
                            {"Kolos90", "Lanfeng", "Ruzude", "Bulwark", "Rustfiend"},
                            {"K41", "Orbita2", "Hopsy", "Proclaim", "Dioscur"},
                            Teaches("HEALTH_REGEN", "LOW_HEALTH"),
                            "RoundBaseFights"},
                           {"Event_Together_FirstBell",
                            "HANGAR",
                            {"Dazuvaz", "Zada", "Karvanth", "Convulsor", "The_Crow"},
                            {"Falkonet", "Krillo", "Nokturn", "Gourd_Helm", "Solmadd"},
                            Teaches("CRITICAL_ALL", "START_MATCH")},
                           {"Event_Together_LeakyPipes",
                            "CAVE",
                            {"Krillo", "Ace55", "Solmadd", "UNIT_K7R", "Cudgel"},
                            {"Nokturn", "Marshal", "The_Crow", "Rustfiend", "Gourd_Helm"},
                            Teaches("HEALTH_BLEED", "SPECIAL_SUCCESS")},
                           {"Event_Together_DebtCollectors",
                            "CITY_STREET_DAY",
                            {"Proclaim", "Wyrmcrest", "Lanfeng", "Hopsy", "Rebeldor"},
                            {"Zada", "Kolos90", "Selenko", "Ruzude", "Dazuvaz"},
                            Teaches("ENERGY_STEAL", "SPECIAL_SUCCESS"),
                            "NoDQ"},
                           {"Event_Together_CasinoNight",
                            "ROOFTOP",
                            {"Orbita2", "K41", "Gravecaller", "Selenko", "Tavro"},
                            {"Krillo", "Dioscur", "Convulsor", "Synthar_VV", "Karvanth"},
                            Teaches("RANDOM_BUFF", "TIME_INTERVAL")},
                           {"Event_Together_NightTrain",
                            "INDUSTRIAL",
                            {"Selenko", "Nokturn", "Ruzude", "Falkonet", "Bulwark"},
                            {"Tavro", "K41", "Marshal", "Solmadd", "Gravecaller"},
                            Teaches("REDUCE_BLOCK", "SPECIAL_SUCCESS")},
                           {"Event_Together_LostAndFound",
                            "HANGAR",
                            {"Synthar_VV", "Dazuvaz", "Rustfiend", "Krillo", "Dioscur"},
                            {"Hopsy", "The_Crow", "Ace55", "Wyrmcrest", "Kolos90"},
                            Teaches("HEALTH_STEAL", "SPECIAL_SUCCESS"),
                            "RoundBaseFights"},
                           {"Event_Together_Removals",
                            "CITY_STREET",
                            {"Convulsor", "Karvanth", "Orbita2", "Proclaim", "K41"},
                            {"Cudgel", "Bulwark", "Rebeldor", "Gourd_Helm", "UNIT_K7R"},
                            Weighs(1.3f)}};

void WriteTogether(const Together& plan) {
    if (isShown) fmt::print("{}\n", plan.name);
    Difficulty map{{}, Rewards({}), "", ", \"m_targetDifficulty\": \"HARD\""};
    for (std::size_t i = 0; i < plan.own.size(); ++i) {
        map.nodes.push_back(Text({.match = plan.match,
                                  .opponents = {Opponent(plan.own[i], ClassDay[0], float(i) / 5)},
                                  .special = i % 2 ? Choices : ""}));
        map.nodes.push_back(FightTogether(Opponent(plan.common[i], ClassDay[0], 1), "", plan.habit));
    }
    Write({plan.name, plan.arena, Class::TRANSPERENT, {}}, 1, "", {map});
}

// For events that open late in the game: the gold for finishing each difficulty.
constexpr int LateGold[]{12, 20, 32, 50};

void WriteLate(const Map& map, const std::vector<Difficulty>& ways, const std::string& links = "",
               const std::string& rules = "") {
    std::vector<Difficulty> difficulties = ways;
    for (std::size_t i = 0; i < difficulties.size(); ++i) {
        difficulties[i].reward = Rewards({Gold(LateGold[i])});
        std::vector<std::string> items{Item("GACHA", Number(GachaType::OVERDRIVE), -1, int(i) + 1)};
        if (i > 2) items.push_back(Item("GACHA_SHARED_KEYS", Number(eGachaSharedKeysType::STAR5_S_KEYS), -1, 2));
        difficulties[i].completion = Rewards(items);
    }
    Write(map, 1, links, difficulties, rules);
}

struct TollRoad {
    Map map;
    // Conditions for a robot to take the map's first and second upper branch; they change places from one difficulty to
    // the next.
    const char *first, *second;
};
const TollRoad TollRoads[]{
    {{"Event_Late_TollRoad", "CITY_STREET", Class::TRANSPERENT, {"Tavro", "Lanfeng", "Zada", "Rustfiend", "Kolos90"}},
     R"("rarityList": ["HERO"])",
     R"("rarityList": ["STAR_5"])"},
    {{"Event_Late_GuestList", "ROOFTOP", Class::TRANSPERENT, {"Falkonet", "Cudgel", "Orbita2", "Ruzude", "Marshal"}},
     R"("characterList": ["Karvanth"])",
     R"("characterList": ["Wyrmcrest"])"},
    {{"Event_Late_StageDoor", "STADIUM", Class::TRANSPERENT, {"Hopsy", "K41", "Selenko", "Dazuvaz", "Synthar_VV"}},
     R"("showTypeList": ["LEGENDS"])",
     R"("overDriveList": ["HERO"])"},
    {{"Event_Late_Customs", "SHIPYARD", Class::TRANSPERENT, {"Ace55", "Rebeldor", "Dioscur", "Solmadd", "Gourd_Helm"}},
     R"("overDriveList": ["STAR_4"])",
     R"("overDriveList": ["STAR_5"])"},
    {{"Event_Late_Lift", "HANGAR", Class::TRANSPERENT, {"The_Crow", "Nokturn", "Proclaim", "Convulsor", "Bulwark"}},
     R"("characterList": ["Kolos90"])",
     R"("rarityList": ["STAR_5"])"},
    {{"Event_Late_NightWatch", "CITY", Class::TRANSPERENT, {"Krillo", "Zada", "UNIT_K7R", "Karvanth", "Wyrmcrest"}},
     R"("showTypeList": ["FREE_AGENTS"])",
     R"("overDriveList": ["STAR_5"])"}};

void WriteTollRoad(const TollRoad& road) {
    auto gate = [](const char* rule) {
        return fmt::format(R"({{"m_nodeType": "GATE_NODE", "m_nodeFightList": [], "m_overridenTraversalCost": 0, )"
                           R"("m_entryEligibility": {{{}}}}})",
                           rule);
    };
    std::string links =
        Links({{1, 2}, {3}, {4}, {4}, {5, 6}, {7}, {8}, {8}, {}},
              {{0, 0}, {170, -90}, {255, 90}, {340, -90}, {510, 0}, {680, -90}, {765, 90}, {850, -90}, {1020, 0}}, 4);
    std::vector<Difficulty> ways;
    for (int i = 0; i < 4; ++i) {
        if (isShown) fmt::print("{} {}\n", road.map.name, i);
        std::vector<std::string> fights;
        for (std::size_t n = 0; n < road.map.robots.size(); ++n)
            fights.push_back(Fight(Opponent(road.map.robots[n], ClassDay[i], float(n) / 4),
                                   n + 1 == road.map.robots.size(), n == 2 ? Choices : ""));
        const char* rules[]{road.first, road.second};
        ways.push_back({{fights[0], gate(rules[i % 2]), fights[1], Box(3 + i / 2), fights[2], gate(rules[1 - i % 2]),
                         fights[3], Box(4 + i / 2), fights[4]},
                        "",
                        ""});
    }
    WriteLate(road.map, ways, links);
}

// Two ordinary fights, and between them fights of one robot against two or three, and of two against three.
const Map Outnumbered[]{{"Event_Late_Outnumbered",
                         "STADIUM_CENTER",
                         Class::TRANSPERENT,
                         {"Hopsy", "Krillo", "Nokturn", "Cudgel", "Selenko", "Kolos90"}},
                        {"Event_Late_Bouncers",
                         "THE_PIT",
                         Class::TRANSPERENT,
                         {"Bulwark", "Rebeldor", "Marshal", "Tavro", "Dioscur", "Karvanth"}},
                        {"Event_Late_FamilyBusiness",
                         "CITY_STREET_DAY",
                         Class::TRANSPERENT,
                         {"Zada", "Falkonet", "The_Crow", "Lanfeng", "Proclaim", "Gravecaller"}},
                        {"Event_Late_RushHour",
                         "CITY_STREET",
                         Class::TRANSPERENT,
                         {"K41", "Orbita2", "Ace55", "Convulsor", "Rustfiend", "Synthar_VV"}},
                        {"Event_Late_Committee",
                         "STADIUM_NEW",
                         Class::TRANSPERENT,
                         {"Ruzude", "Solmadd", "Gourd_Helm", "Dazuvaz", "UNIT_K7R", "Wyrmcrest"}}};

void WriteOutnumbered(const Map& map) {
    constexpr struct {
        const char* fight;
        std::size_t opponents;
        float share;  // strength of each opponent, compared with one that fights alone
    } bouts[]{{"FIGHT_1v1", 1, 1},          {"FIGHT_HANDICAP", 2, 0.68f},     {"FIGHT_2v3_HANDICAP", 3, 0.78f},
              {"FIGHT_HANDICAP", 2, 0.68f}, {"FIGHT_1v3_HANDICAP", 3, 0.55f}, {"FIGHT_1v1_TITLE", 1, 1}};
    std::vector<Difficulty> ways;
    for (int i = 0; i < 4; ++i) {
        if (isShown) fmt::print("{} {}\n", map.name, i);
        Difficulty& way = ways.emplace_back();
        for (std::size_t n = 0; n < std::size(bouts); ++n) {
            Ladder ladder = ClassDay[i];
            ladder.rating *= bouts[n].share, ladder.lastRating *= bouts[n].share;
            Bout bout{.fight = bouts[n].fight, .special = n == 2 ? Choices : ""};
            for (std::size_t k = 0; k < bouts[n].opponents; ++k)
                bout.opponents.push_back(Opponent(map.robots[(n + k) % map.robots.size()], ladder, float(n) / 5));
            way.nodes.push_back(Text(bout));
        }
    }
    WriteLate(map, ways);
}

// An event of ring fights. The opponents are good at pins, or their skill varies from fight to fight.
struct RingNight {
    Map map;
    const char* show;
    std::vector<const char*> matches;
    std::string special, mood;
};
const RingNight RingNights[]{{{"Event_Late_ShortCount",
                               "HANGAR",
                               Class::TRANSPERENT,
                               {"Orbita2", "Tavro", "Zada", "Bulwark", "Ruzude", "Marshal"}},
                              "NIGHT_SHIFT",
                              {"ELIMINATION", "MELEE"},
                              Teaches("PIN_EARLY", "PASSIVE")},
                             {{"Event_Late_NoWayOut",
                               "INDUSTRIAL",
                               Class::TRANSPERENT,
                               {"K41", "Selenko", "Rustfiend", "Lanfeng", "Solmadd", "Wyrmcrest"}},
                              "OLD_GUARD",
                              {"ELIMINATION", "SUBMISSION"},
                              Teaches("PIN_NO_LAST_CHANCE", "PASSIVE")},
                             {{"Event_Late_Moods",
                               "STADIUM_NEW",
                               Class::TRANSPERENT,
                               {"Krillo", "Ace55", "Convulsor", "Nokturn", "Dazuvaz", "Gourd_Helm"}},
                              "CARNIVAL",
                              {"MELEE", "SUBMISSION", "LADDER"},
                              "",
                              R"(, "m_aiDiffPercentageMin": 20, "m_aiDiffPercentageMax": 90)"},
                             {{"Event_Late_NineLives",
                               "ROOFTOP_DAY",
                               Class::TRANSPERENT,
                               {"Hopsy", "Rebeldor", "Falkonet", "Dioscur", "Cudgel", "Kolos90"}},
                              "MASKED_NIGHT",
                              {"ELIMINATION", "SPECIAL_8"},
                              Teaches("PIN_2_LAST_CHANCE", "PASSIVE")}};

void WriteRingNight(const RingNight& night) {
    std::vector<Difficulty> ways;
    for (int i = 0; i < 4; ++i) {
        if (isShown) fmt::print("{} {}\n", night.map.name, i);
        Difficulty& way = ways.emplace_back();
        for (std::size_t n = 0; n < night.map.robots.size(); ++n)
            way.nodes.push_back(Text({.fight = n + 1 == night.map.robots.size() ? "FIGHT_1v1_TITLE" : "FIGHT_1v1",
                                      .match = night.matches[n % night.matches.size()],
                                      .opponents = {Opponent(night.map.robots[n], ClassDay[i], float(n) / 5)},
                                      .more = night.mood,
                                      .special = night.special}));
    }
    WriteLate(night.map, ways, "", fmt::format("  \"m_showType\": \"{}\",\n", night.show));
}

// The path forks twice: above waits an easy opponent before a small box, below a hard one before a better box.
void WriteSecondThoughts() {
    const Map map{"Event_Late_SecondThoughts",
                  "CITY_STREET_DAY",
                  Class::TRANSPERENT,
                  {"Rebeldor", "Krillo", "Bulwark", "Selenko", "The_Crow", "Synthar_VV", "Kolos90"}};
    std::string links = Links({{1, 2}, {3}, {4}, {5}, {5}, {6, 7}, {8}, {9}, {10}, {10}, {}},
                              {{0, 0},
                               {170, -90},
                               {170, 90},
                               {340, -90},
                               {340, 90},
                               {510, 0},
                               {680, -90},
                               {680, 90},
                               {850, -90},
                               {850, 90},
                               {1020, 0}},
                              4);
    std::vector<Difficulty> ways;
    for (int i = 0; i < 4; ++i) {
        if (isShown) fmt::print("{} {}\n", map.name, i);
        auto fight = [&](std::size_t robot, float step, const std::string& special = "") {
            return Fight(Opponent(map.robots[robot], ClassDay[i], step), robot + 1 == map.robots.size(), special);
        };
        const std::string hard = Weighs(1.3f);
        ways.push_back({{fight(0, 0.3f), fight(1, 0), fight(2, 0.8f, hard), Box(3), Box(4 + i / 2), fight(3, 0.5f),
                         fight(4, 0.2f), fight(5, 1, hard), Box(3), Box(5 + i / 2), fight(6, 1)},
                        "",
                        ""});
    }
    WriteLate(map, ways, links);
}

// `bout` makes the fight of a node: bout(difficulty, node, opponent).
template <class F>
void WriteLateNight(const Map& map, F bout) {
    std::vector<Difficulty> ways;
    for (int i = 0; i < 4; ++i) {
        if (isShown) fmt::print("{} {}\n", map.name, i);
        Difficulty& way = ways.emplace_back();
        for (std::size_t n = 0; n < map.robots.size(); ++n)
            way.nodes.push_back(
                Text(bout(i, n, Opponent(map.robots[n], ClassDay[i], float(n) / float(map.robots.size() - 1)))));
    }
    WriteLate(map, ways);
}

void WriteLateNights() {
    constexpr Class any = Class::TRANSPERENT;
    const std::vector<Robot> shown{"Krillo", "Cudgel", "Nokturn", "Selenko", "Tavro", "Proclaim"};
    WriteLateNight({"Event_Late_TestDrive", "HANGAR", any, {"Ace55", "Falkonet", "Hopsy", "K41", "Zada", "Orbita2"}},
                   [&](int i, std::size_t n, OpponentData opponent) {
                       opponent.m_eRarityType = eRarity::STAR_5;
                       return Lent(shown[n], eRarity::STAR_5, n, opponent, 0.55f + 0.12f * float(i));
                   });
    WriteLateNight({"Event_Late_GlassJaws",
                    "CITY_STREET",
                    any,
                    {"Dioscur", "Rebeldor", "Lanfeng", "Marshal", "Ruzude", "Solmadd"}},
                   [](int, std::size_t, const OpponentData& robot) -> Bout {
                       return {.opponents = {robot}, .special = Weighs(2, "BOTH")};
                   });
    const char* rings[]{"MELEE", "SUBMISSION", "ELIMINATION"};
    WriteLateNight(
        {"Event_Late_Learners",
         "STADIUM",
         any,
         {"The_Crow", "Convulsor", "Gourd_Helm", "Kolos90", "Karvanth", "Bulwark"}},
        [&](int, std::size_t n, const OpponentData& robot) -> Bout {
            return {.match = rings[n % 3], .opponents = {robot}, .more = R"(, "m_aiDifficultyArc": "BecomePerfect")"};
        });
    auto wish = [](const char* what, float times) {
        return fmt::format(R"({{"enhancementType": "ENHANCE_{}", "value": {:.4g}, "playerType": "PLAYER"}})", what,
                           times);
    };
    const std::string wishes[]{wish("DAMAGE_ALL", 1.5f),  wish("ENERGY_GAIN", 2), wish("HEALTH", 1.6f),
                               wish("CRITICAL_RATE", 3),  wish("BLOCK", 1.5f),    wish("DAMAGE_SPECIAL", 1.8f),
                               wish("CRITICAL_DAMAGE", 2)};
    WriteLateNight(
        {"Event_Late_Wishes", "ROOFTOP", any, {"UNIT_K7R", "Hopsy", "Rustfiend", "Dazuvaz", "Wyrmcrest", "Nokturn"}},
        [&](int, std::size_t n, const OpponentData& robot) -> Bout {
            auto one = [&](std::size_t k) { return wishes[(2 * n + k) % std::size(wishes)]; };
            return {.opponents = {robot},
                    .special = fmt::format(R"(, "m_EnhancementChoices": [{}, {}, {}])", one(0), one(1), one(2)) +
                               (n + 1 == 6 ? GetsAngry : "")};
        });
    WriteLateNight(
        {"Event_Late_UnpaidBill", "INDUSTRIAL", any, {"Orbita2", "Krillo", "Synthar_VV", "Cudgel", "Tavro", "Dazuvaz"}},
        [](int, std::size_t, const OpponentData& robot) -> Bout {
            return {.opponents = {robot},
                    .special = R"(, "m_enhancement": {"enhancementType": "ENHANCE_ENERGY_GAIN", "value": 0.4, )"
                               R"("playerType": "BOTH"})"};
        });
    WriteLateNight(
        {"Event_Late_BigAndLittle", "SHIPYARD", any, {"Bulwark", "Selenko", "Kolos90", "Falkonet", "Cudgel", "Hopsy"}},
        [](int, std::size_t n, OpponentData robot) -> Bout {
            const bool isBig = n % 2 == 0;
            if (isBig) MakeGiant(robot, 1.8f);
            else robot.MatchRating(0.8f * robot.m_characterDetails->m_CharRating);
            return {.opponents = {robot}, .special = Weighs(isBig ? 0.65f : 1.35f)};
        });
    const Map relay{
        "Event_Late_FreshLegs", "STADIUM_NEW", any, {"Zada", "K41", "Ruzude", "Proclaim", "Lanfeng", "Solmadd"}};
    WriteLateNight(relay, [&](int i, std::size_t n, const OpponentData& first) -> Bout {
        Bout bout{.fight = n + 1 == 6 ? "FIGHT_3v3_TAG" : "FIGHT_TAG",
                  .opponents = {first},
                  .special = Teaches("HOT_TAG", "TAG_SUCCESS")};
        for (std::size_t k = 1; k < (n + 1 == 6 ? 3u : 2u); ++k)
            bout.opponents.push_back(Opponent(relay.robots[(n + k) % 6], ClassDay[i], float(n) / 5));
        return bout;
    });
    WriteLateNight({"Event_Late_MechanicsBall",
                    "THE_PIT",
                    any,
                    {"UNIT_K7R", "Convulsor", "Tavro", "Marshal", "Rustfiend", "Gravecaller"}},
                   [](int, std::size_t, const OpponentData& robot) -> Bout {
                       return {.opponents = {robot}, .special = Teaches("HEALTH_REGEN", "PASSIVE")};
                   });
    const std::string subjects[]{Teaches("REDUCE_DAMAGE", "BLOCK_SUCCESS"),  Teaches("ENERGY_STEAL", "HIT_SUCCESS"),
                                 Teaches("CRITICAL_ALL", "START_MATCH"),     Teaches("HEALTH_REGEN", "LOW_HEALTH"),
                                 Teaches("HEALTH_BLEED", "SPECIAL_SUCCESS"), Teaches("RANDOM_BUFF", "TIME_INTERVAL")};
    WriteLateNight(
        {"Event_Late_Faculty", "CITY", any, {"Proclaim", "Ace55", "Zada", "Gourd_Helm", "Karvanth", "Dioscur"}},
        [&](int, std::size_t n, const OpponentData& robot) -> Bout {
            return {.opponents = {robot}, .special = subjects[n]};
        });
    const Map doubles{"Event_Late_MixedDoubles", "CITY", any, {"Zada", "Cudgel", "Selenko", "Kolos90", "Hopsy"}};
    const Robot partners[]{"Cudgel", "Selenko", "Kolos90", "Hopsy", "Marshal"};
    WriteLateNight(doubles, [&](int i, std::size_t n, const OpponentData& first) -> Bout {
        return {.fight = "FIGHT_2v2_MIX_TAG",
                .opponents = {first, Opponent(partners[n], ClassDay[i], float(n) / 4)},
                .special = n == 2 ? Choices : ""};
    });
}

// An opponent that all members of an alliance fight together.
OpponentData Shared(Robot robot, const Ladder& ladder, float step, float times) {
    OpponentData opponent = Opponent(robot, ladder, step);
    MakeGiant(opponent, times);
    return opponent;
}

// The points for the alliance's season: for each fight won, and for finishing the map.
std::string SeasonPoints(int difficulty) {
    constexpr int points[][2]{{40, 200},   {60, 300},   {90, 500},   {120, 800},
                              {150, 1200}, {180, 1700}, {210, 2300}, {240, 3000}};
    return fmt::format(", \"m_ScorePointData\": {{\"MatchPoints\": {}, \"CompletionPoints\": {}}}",
                       points[difficulty][0], points[difficulty][1]);
}

// The four difficulties of an event for one class, and four more for players of level 17, 30, 45 and 65.
constexpr Ladder Siege[]{ClassDay[0],
                         ClassDay[1],
                         ClassDay[2],
                         ClassDay[3],
                         {eRarity::STAR_4, 1450, 2400, 72, 86},
                         {eRarity::STAR_5, 2250, 3500, 75, 88},
                         {eRarity::STAR_5, 2850, 4000, 78, 91},
                         {eRarity::STAR_5, 3350, 4200, 82, 94}};

// Two branches lead to the last two opponents, so that members of a battle group needn't wait for each other.
void WriteSiege() {
    const std::vector<Robot> robots{"Cudgel",  "Falkonet", "Tavro",   "Krillo", "Nokturn",  "Zada",  "Kolos90",
                                    "Selenko", "Orbita2",  "Bulwark", "K41",    "Proclaim", "Ruzude"},
        great{"Karvanth", "Rustfiend", "Lanfeng", "Solmadd",     "Synthar_VV", "Gourd_Helm", "Kolos90",
              "Dioscur",  "Ruzude",    "Dazuvaz", "Gravecaller", "Marshal",    "Wyrmcrest",  "UNIT_K7R"};
    std::string links =
        Links({{1, 2}, {3}, {4}, {5}, {5}, {6}, {}},
              {{0, 0}, {170, -90}, {170, 90}, {340, -90}, {340, 90}, {510, 0}, {680, 0}}, int(std::size(Siege)));
    // For each difficulty, the prestige of an alliance that it suits.
    const int prestige[]{300, 600, 1000, 1500, 2100, 2700, 2950, 3400};
    std::vector<Difficulty> difficulties;
    for (int i = 0; i < int(std::size(Siege)); ++i) {
        if (isShown) fmt::print("AllianceEvent_Siege {}\n", i);
        Difficulty& difficulty = difficulties.emplace_back();
        const float steps[]{0, 0.2f, 0.2f, 0.4f, 0.4f, 0.7f, 1};
        const std::vector<Robot>& there = Siege[i].rarity > eRarity::STAR_4 ? great : robots;
        for (int n = 0; n < 7; ++n)
            difficulty.nodes.push_back(
                Fight(Shared(there[std::size_t(n + i * 2) % there.size()], Siege[i], steps[n], n == 6 ? 4 : 2), false,
                      n == 5 ? HitsHarder : ""));
        difficulty.reward = Rewards({});
        difficulty.completion =
            Rewards({Gold(4 + 2 * i), Item("GACHA_SHARDS", Number(GachaType::ALLIANCE_SHARDS), -1, 300 * (i + 1))});
        difficulty.more = fmt::format(
            ", \"m_diffMultiplier\": {}, \"m_RecommendedUserCount\": {},\n     \"m_percentageCompletionReward\": {},\n"
            "     \"m_conquerorReward\": {}{}",
            prestige[i], std::min(3 + i, 6),
            Rewards({Item("CURRENCY", Number(eCurrency::Cash), -1, 900 * (i + 1)),
                     Item("GACHA_SHARDS", Number(GachaType::ALLIANCE_SHARDS), -1, 300 * (i + 1))}),
            Rewards({Item("ALLIANCE_HEAL_REVIVE_KIT", i, -1, 2)}), SeasonPoints(i));
        // The target is the rating of a team of three robots, each as strong as the last opponent.
        if (i > Number(eDifficulty::INSANE))
            difficulty.more += fmt::format(", \"m_targetRating\": {}", int(3 * Siege[i].lastRating));
    }
    Write({"AllianceEvent_Siege", "SHIPYARD", Class::TRANSPERENT, {}}, 1, links, difficulties,
          "  \"m_battleGroupCount\": 5, \"m_usersPerBattleGroup\": 10, \"m_restrictionPercentage\": 12,\n");
}

struct Titan {
    const char *name, *arena;
    std::vector<Robot> robots, titans;
    std::string habit;
};
const Titan Titans[]{{"AllianceEvent_Titan",
                      "THE_PIT",
                      {"Hopsy", "Lanfeng", "Solmadd", "Rebeldor", "Dioscur", "Convulsor"},
                      {"Bulwark", "Wyrmcrest", "Gravecaller", "Karvanth"},
                      GetsAngry},
                     {"AllianceEvent_Titan_Lighthouse",
                      "SHIPYARD",
                      {"Krillo", "Cudgel", "Falkonet", "Orbita2", "Tavro", "Zada"},
                      {"Kolos90", "Marshal", "Rustfiend", "Dazuvaz"},
                      Teaches("ENERGY_BLEED", "SPECIAL_SUCCESS")},
                     {"AllianceEvent_Titan_Furnace",
                      "INDUSTRIAL",
                      {"K41", "Selenko", "The_Crow", "Ruzude", "Ace55", "Proclaim"},
                      {"Gourd_Helm", "Rebeldor", "Solmadd", "Wyrmcrest"},
                      Teaches("HEALTH_BLEED", "SPECIAL_SUCCESS")},
                     {"AllianceEvent_Titan_Vault",
                      "CAVE",
                      {"Nokturn", "Synthar_VV", "UNIT_K7R", "Hopsy", "Falkonet", "Lanfeng"},
                      {"Cudgel", "Dioscur", "Convulsor", "Bulwark"},
                      Teaches("REDUCE_DAMAGE", "BLOCK_SUCCESS")}};

void WriteTitan(const Titan& plan) {
    const std::string prizes[]{Prize(640, 60), Prize(1200, 110), Prize(2000, 190), Prize(3400, 320)};
    std::vector<Difficulty> difficulties;
    for (int i = 0; i < 4; ++i) {
        if (isShown) fmt::print("{} {}\n", plan.name, i);
        Difficulty& difficulty = difficulties.emplace_back();
        for (int n = 0; n < 3; ++n)
            difficulty.nodes.push_back(Fight(Opponent(plan.robots[std::size_t(i + n)], ForAll[i], float(n) / 3), false,
                                             n == 1 ? Choices : ""));
        difficulty.nodes.push_back(
            FightTogether(Shared(plan.titans[std::size_t(i)], ForAll[i], 1, 6), prizes[i], plan.habit));
        difficulty.more = SeasonPoints(i);
        difficulty.reward =
            Rewards({Gold(4 * (i + 1)), Item("GACHA_SHARDS", Number(GachaType::ALLIANCE_SHARDS), -1, 250)});
    }
    Write({plan.name, plan.arena, Class::TRANSPERENT, {}}, 1, "", difficulties);
}

void WriteWar() {
    const Ladder house{eRarity::STAR_1, 60, 130, 10, 20};
    const Robot robots[]{"Cudgel", "Hopsy", "Falkonet", "Proclaim", "Krillo",   "The_Crow",
                         "Tavro",  "K41",   "Bulwark",  "Nokturn",  "Rebeldor", "Marshal"};
    std::string links = Links({{1, 2}, {3, 4}, {4, 5}, {6}, {6, 7}, {7}, {8, 9}, {9, 10}, {11}, {11}, {11}, {}},
                              {{0, 0},
                               {170, -80},
                               {170, 80},
                               {340, -160},
                               {340, 0},
                               {340, 160},
                               {510, -80},
                               {510, 80},
                               {680, -160},
                               {680, 0},
                               {680, 160},
                               {850, 0}},
                              1);
    if (isShown) fmt::print("Event_AllianceWar\n");
    Difficulty map{{}, Rewards({Gold(5), Item("GACHA_SHARDS", Number(GachaType::ALLIANCE_SHARDS), -1, 500)}), ""};
    std::string abilities[std::size(robots)];
    abilities[3] = Teaches("HEALTH_REGEN", "LOW_HEALTH"), abilities[4] = Teaches("DAMAGE", "SPECIAL_SUCCESS"),
    abilities[5] = Teaches("ENERGY_GAIN", "LOW_HEALTH");
    for (std::size_t n = 0; n < std::size(robots); ++n)
        map.nodes.push_back(Fight(Opponent(robots[n], house, float(n) / 11), false, abilities[n]));
    // Three opponents each help a later one until they are beaten.
    std::string influence = "  \"m_nodeInfluenceData\": \"EASYinf1;8inf3;3inf2;9inf3;4inf2;10inf3;5\",\n";
    constexpr int cost = 4;  // energy for an attack, so that nobody can take the whole map in one evening
    Write({"Event_AllianceWar", "INDUSTRIAL", Class::TRANSPERENT, {}}, cost, links, {map}, influence);
}

}  // namespace

int main(int count, char** arguments) {
    isShown = count > 1 && !std::strcmp(arguments[1], "--show");
    for (const Map& map : ClassDays) WriteClassDay(map);
    for (const Map& map : Shows) WriteShow(map);
    for (const Giant& giant : Giants) WriteGiant(giant);
    for (const GrandNight& night : GrandNights) WriteGrandNight(night);
    WriteWeekends();
    WriteRuns();
    for (const Together& evening : Togethers) WriteTogether(evening);
    for (const TollRoad& road : TollRoads) WriteTollRoad(road);
    for (const Map& map : Outnumbered) WriteOutnumbered(map);
    for (const RingNight& night : RingNights) WriteRingNight(night);
    WriteSecondThoughts();
    WriteLateNights();
    WriteSiege();
    for (const Titan& titan : Titans) WriteTitan(titan);
    WriteWar();
}
