#pragma once
#include <fmt/format.h>
#include <fmt/ranges.h>

#include <cmath>
#include <cstring>
#include <string>
#include <utility>
#include <vector>

#include "core/MatchTypes.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "progression/NodeFight.h"
#include "progression/OpponentData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

namespace {

struct Robot {
    Robot(const char* name) : id(ParseEnum(name, eCharacterNames::None)) {}
    eCharacterNames id;
};
using Class = eCharacterColors;
constexpr const char* Folder = "content/QuorvelGamesData/game_variable_api_files/cdn_files/12_ProgressionData/";

struct Ladder {  // strength of the opponents in one difficulty, from the first to the last
    eRarity rarity;
    float rating, lastRating;
    int ai, lastAi;
};

struct Map {
    const char* name;
    const char* arena;          // NONE: a random one each time
    Class color;                // class of the materials that the map gives
    std::vector<Robot> robots;  // the last one is the strongest
    const char* gate = "";      // from the second difficulty on, only robots of this class may take one of the branches
};

inline std::string Item(const char* category, int kind, int second, int quantity) {
    return fmt::format(R"({{"m_ItemCategory": "{}", "m_subType1": {}, "m_subType2": {}, "m_quantity": {}}})", category,
                       kind, second, quantity);
}
inline std::string Gold(int amount) { return Item("CURRENCY", 0, -1, amount); }
inline std::string Rewards(const std::vector<std::string>& items) {
    return fmt::format(R"({{"m_ItemList": [{}]}})", engine::Join(items, ", "));
}

inline bool isShown = false;  // --show: prints the opponents, and writes no files

inline eAiBalanceInfo StyleOf(Class color) {
    return eAiBalanceInfo(Number(eAiBalanceInfo::BC_Zaduzod) + Number(color) - Number(Class::ZADUZOD));
}

// Makes an opponent as strong as the ladder says for `step`, from 0 (first opponent) to 1 (last). If the robot doesn't
// exist in the ladder's rarity, the next higher rarity counts.
inline OpponentData Opponent(Robot robot, const Ladder& ladder, float step) {
    OpponentData opponent;
    opponent.m_eName = robot.id, opponent.m_eRarityType = ladder.rarity;
    const CharMasterCollection& robots = CharMasterCollection::Instance();
    while (!robots.GetCharacter(robot.id, opponent.m_eRarityType) && opponent.m_eRarityType < eRarity::HERO)
        opponent.m_eRarityType = eRarity(Number(opponent.m_eRarityType) + 1);
    float wanted = ladder.rating * std::pow(ladder.lastRating / ladder.rating, step);
    opponent.MatchRating(wanted);
    opponent.m_aiBehaviour = StyleOf(opponent.m_characterDetails->m_characterColors);
    opponent.m_aiDifficulty = int(std::lround(float(ladder.ai) + step * float(ladder.lastAi - ladder.ai)));
    if (isShown)
        fmt::print("  {:<12} {} {}/{} {:.0f} of {:.0f}, AI {}\n", NameOf(robot.id), NameOf(opponent.m_eRarityType),
                   opponent.m_rank, opponent.m_level, opponent.m_characterDetails->m_CharRating, wanted,
                   opponent.m_aiDifficulty);
    return opponent;
}

constexpr const char* Choices =
    R"(, "m_EnhancementChoices": [{"enhancementType": "ENHANCE_DAMAGE_ALL", "value": 1.2, "playerType": "PLAYER"}, )"
    R"({"enhancementType": "ENHANCE_ENERGY_GAIN", "value": 1.3, "playerType": "PLAYER"}, )"
    R"({"enhancementType": "ENHANCE_CRITICAL_RATE", "value": 1.5, "playerType": "PLAYER"}])";
inline std::string Weighs(float blows, const char* whose = "AI") {  // multiplies the damage of one side or both
    return fmt::format(
        R"(, "m_enhancement": {{"enhancementType": "ENHANCE_DAMAGE_ALL", "value": {:.4g}, "playerType": "{}"}})", blows,
        whose);
}
const std::string HitsHarder = Weighs(1.15f);
const std::string Charged =  // both sides gain energy faster
    R"(, "m_enhancement": {"enhancementType": "ENHANCE_ENERGY_GAIN", "value": 1.5, "playerType": "BOTH"})";
inline std::string Teaches(const char* ability, const char* when) {
    return fmt::format(
        R"(, "m_dynamicAbility": {{"m_abilityGroupList": [{{"m_ability": "{}", "m_abilityTrigger": "{}"}}]}})", ability,
        when);
}
const std::string GetsAngry =  // each special move of the opponent that hits raises its damage
    Teaches("DAMAGE", "SPECIAL_SUCCESS");

struct Bout {
    const char *fight = "FIGHT_1v1", *match = "STANDARD";
    std::vector<OpponentData> opponents;
    std::string more = "", special = "";  // more JSON for the fight, and for its node
};
inline std::string Text(const OpponentData& opponent) {
    std::string more;
    if (opponent.m_overrideType != eOpponentOverride::NONE)
        more = fmt::format(R"(, "m_overrideType": "{}", "m_overridenHealth": {:.0f})", NameOf(opponent.m_overrideType),
                           opponent.m_overridenHealth);
    return fmt::format(
        R"({{"m_eName": "{}", "m_eRarityType": "{}", "m_rank": {}, "m_level": {}, "m_aiBehaviour": "{}", )"
        R"("m_aiDifficulty": {}{}}})",
        NameOf(opponent.m_eName), NameOf(opponent.m_eRarityType), opponent.m_rank, opponent.m_level,
        NameOf(opponent.m_aiBehaviour), opponent.m_aiDifficulty, more);
}
inline std::string Text(const Bout& bout) {
    std::vector<std::string> opponents;
    for (const OpponentData& opponent : bout.opponents) opponents.push_back(Text(opponent));
    std::string match = std::strcmp(bout.match, "STANDARD") ? fmt::format(R"("m_matchType": "{}", )", bout.match) : "";
    return fmt::format(
        R"({{"m_nodeType": "FIGHT_REWARD", "m_nodeFightList": [{{{}"m_fightType": "{}"{}, "m_opponentList": [{}]}}]{}}})",
        match, bout.fight, bout.more, engine::Join(opponents, ", "), bout.special);
}
inline std::string Fight(const OpponentData& opponent, bool isTitle, const std::string& special = "") {
    return Text({.fight = isTitle ? "FIGHT_1v1_TITLE" : "FIGHT_1v1", .opponents = {opponent}, .special = special});
}
inline std::string Box(int tier) {
    return fmt::format(
        R"({{"m_nodeType": "REWARD_BOX", "m_overridenTraversalCost": 0, "m_nodeFightList": [], "m_nodeReward": {}}})",
        Rewards({Item("REWARD_BOX", tier, -1, 1)}));
}

struct Difficulty {
    std::vector<std::string> nodes;
    std::string reward, completion;
    std::string more = "";  // more JSON for this difficulty
};

inline void Write(const Map& map, int cost, const std::string& links, const std::vector<Difficulty>& difficulties,
                  const std::string& rules = "") {
    std::string text =
        fmt::format("{{\n  \"m_arenaType\": \"{}\", \"m_traversalCost\": {},\n", map.arena, cost) + rules;
    if (!links.empty()) text += fmt::format("  \"m_nodeLinkData\": \"{}\",\n", links);
    std::vector<std::string> parts;
    for (std::size_t i = 0; i < difficulties.size(); ++i) {
        const Difficulty& difficulty = difficulties[i];
        std::string part = fmt::format("    {{\"m_id\": {}, \"m_difficultyReward\": {}", i, difficulty.reward);
        if (!difficulty.completion.empty()) part += ",\n     \"m_completionReward\": " + difficulty.completion;
        part += difficulty.more;
        parts.push_back(part + ", \"Nodes\": [\n      " + engine::Join(difficulty.nodes, ",\n      ") + "\n    ]}");
    }
    text += "  \"m_episodeDifficulty\": [\n" + engine::Join(parts, ",\n") + "\n  ]\n}\n";
    if (!Json::Parse(text)) fmt::print("{} is no JSON\n", map.name);
    if (!isShown) (void)Files::WriteWhole(std::string(Folder) + "PveEpisodes/" + map.name + ".json", text);
}

inline std::string Links(const std::vector<std::vector<int>>& children, const std::vector<std::pair<int, int>>& places,
                         int difficulties) {
    std::vector<std::string> links, positions, all;
    for (std::size_t i = 0; i < children.size(); ++i)
        if (!children[i].empty()) links.push_back(fmt::format("{}84;{}", i, fmt::join(children[i], "83;")));
    for (std::size_t i = 0; i < places.size(); ++i)
        positions.push_back(fmt::format("n{}83;{}83;{}", i, places[i].first, places[i].second));
    for (int i = 0; i < difficulties; ++i)
        all.push_back(fmt::format("{}81;{}86;{}", i, engine::Join(links, "85;"), engine::Join(positions, "84;")));
    return engine::Join(all, "82;");
}

}  // namespace
