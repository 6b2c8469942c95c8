// Writes all tours except the first: the maps, content/.../PveEpisodes/{Harbour,Grid,Pit}*.json, and the rewards,
// content/.../Stories/ExtendedStory_*.json. Run it again after changing the robots' stats.
//   make_tour_maps [--show]: only prints the opponents, and how close they come to the wanted strength
#include "MapWriter.h"
#include "core/Currency.h"
#include "core/ItemTypes.h"

namespace {

// What the fights of three episodes have in common.
struct Rule {
    const char *fight, *match;
    std::string special;  // special feature of every other node
    std::vector<const char*> arenas;
    std::vector<Robot> bosses;
    std::vector<Robot> others;  // five other opponents
    float healthFactor = 1;     // multiplies the health of opponents that fight alone, except the boss
};
struct Season {
    int level;    // account level that unlocks the season
    Robot prize;  // five-star robot for finishing everything in the season
    Rule rules[2];
};

std::string Won(const Robot& robot, eRarity rarity) { return Item("CHARACTERS", Number(robot.id), Number(rarity), 1); }

struct Tour {
    const char *name, *storyLine;
    int number;
    Robot host;         // introduces the tour, and is its last opponent
    std::string prize;  // additional reward for finishing everything in the tour
    std::vector<Season> seasons;
};

constexpr const char *Single = "FIGHT_1v1", *Pair = "FIGHT_TAG", *Three = "FIGHT_3v3_TAG", *Plain = "STANDARD";

// clang-format off
const Tour Tours[]{
    {"Harbour", "STORY_4", 1, "Cudgel", Won("Hopsy", eRarity::HERO), {
        {14, "Rustfiend", {
            {Single, "RoundBaseFights", Choices, {"SHIPYARD", "CAVE", "INDUSTRIAL"}, {"Krillo", "The_Crow", "Rustfiend"},
             {"Hopsy", "Tavro", "Proclaim", "Bulwark", "Lanfeng"}},
            {Single, "NoDQ", Teaches("HEALTH_BLEED", "SPECIAL_SUCCESS"), {"SHIPYARD", "CITY_STREET", "CAVE"},
             {"Tavro", "Ruzude", "Bulwark"}, {"Krillo", "K41", "Nokturn", "Gourd_Helm", "Selenko"}}}},
        {18, "Kolos90", {
            {Single, "MELEE", "", {"INDUSTRIAL", "HANGAR", "SHIPYARD"}, {"K41", "Falkonet", "Kolos90"},
             {"Krillo", "Rebeldor", "Solmadd", "Zada", "Gourd_Helm"}},
            {Single, Plain, Teaches("CRITICAL_ALL", "SPECIAL_SUCCESS"), {"ROOFTOP_DAY", "INDUSTRIAL", "HANGAR"},
             {"Orbita2", "Wyrmcrest", "Convulsor"}, {"Falkonet", "Zada", "Hopsy", "Solmadd", "Marshal"}}}},
        {22, "Marshal", {
            {Pair, Plain, Choices, {"HANGAR", "SHIPYARD", "CITY_STREET"}, {"Zada", "Nokturn", "Marshal"},
             {"Convulsor", "The_Crow", "Selenko", "Ruzude", "K41"}},
            {Single, Plain, Choices, {"HANGAR", "SHIPYARD", "INDUSTRIAL"}, {"Hopsy", "UNIT_K7R", "Dazuvaz"},
             {"Cudgel", "Karvanth", "Rebeldor", "Tavro", "Lanfeng"}, 1.5f}}},
        {26, "Gourd_Helm", {
            {Single, "LADDER", HitsHarder, {"SHIPYARD", "ROOFTOP", "ROOFTOP_DAY"}, {"Ace55", "Selenko", "Cudgel"},
             {"Orbita2", "Falkonet", "Wyrmcrest", "Nokturn", "Dioscur"}},
            {Single, "RoundBaseFights", Charged, {"ROOFTOP", "SHIPYARD", "ROOFTOP"}, {"Dioscur", "Lanfeng", "Cudgel"},
             {"Ace55", "Rustfiend", "Synthar_VV", "Orbita2", "Bulwark"}}}}}},
    {"Grid", "STORY_5", 2, "Convulsor", Won("UNIT_K7R", eRarity::STAR_5), {
        {34, "Dazuvaz", {
            {Single, Plain, Charged, {"INDUSTRIAL", "CITY", "STADIUM"}, {"Orbita2", "Gourd_Helm", "Dazuvaz"},
             {"Krillo", "Synthar_VV", "UNIT_K7R", "Hopsy", "Bulwark"}},
            {Single, Plain, Teaches("ENERGY_BLEED", "SPECIAL_SUCCESS"), {"INDUSTRIAL", "HANGAR", "CITY"},
             {"Rustfiend", "Kolos90", "Bulwark"}, {"Falkonet", "Tavro", "Zada", "Proclaim", "Nokturn"}}}},
        {42, "Ruzude", {
            {Single, "NoDQ", HitsHarder, {"CITY_STREET", "CITY", "CITY_STREET_DAY"}, {"Rebeldor", "Ruzude", "Lanfeng"},
             {"Cudgel", "Marshal", "The_Crow", "Tavro", "Selenko"}},
            {Pair, Plain, Choices, {"CITY_STREET", "CITY", "CITY_STREET_DAY"}, {"Cudgel", "Ace55", "Marshal"},
             {"Hopsy", "Orbita2", "Selenko", "Ruzude", "The_Crow"}}}},
        {49, "Synthar_VV", {
            {Single, Plain, GetsAngry, {"ROOFTOP", "STADIUM_NEW", "CITY_STREET"}, {"Proclaim", "Synthar_VV", "UNIT_K7R"},
             {"Ace55", "Solmadd", "Zada", "Rustfiend", "Dazuvaz"}},
            {Single, "BestOf3Rounds", "", {"ROOFTOP", "STADIUM", "CITY"}, {"Zada", "Solmadd", "Nokturn"},
             {"Krillo", "Gourd_Helm", "K41", "Rebeldor", "Lanfeng"}}}},
        {55, "Karvanth", {
            {Three, Plain, Charged, {"STADIUM_CENTER", "HANGAR", "STADIUM_NEW"}, {"Dioscur", "Karvanth", "Convulsor"},
             {"Proclaim", "Nokturn", "Kolos90", "Gravecaller", "Falkonet"}},
            {Single, "SUBMISSION", "", {"STADIUM_NEW", "INDUSTRIAL", "STADIUM_CENTER"}, {"Hopsy", "K41", "Convulsor"},
             {"Wyrmcrest", "Dioscur", "Gravecaller", "UNIT_K7R", "Dazuvaz"}}}}}},
    {"Pit", "EVENT_1", 3, "Bulwark",
     Won("Lanfeng", eRarity::STAR_5) + ", " + Item("BADGE", Number(eBadgeType::Badge_10), -1, 1), {
        {60, "Wyrmcrest", {
            {Single, Plain, Choices, {"CAVE", "THE_PIT", "INDUSTRIAL"}, {"Tavro", "Hopsy", "Wyrmcrest"},
             {"Kolos90", "Cudgel", "Marshal", "K41", "Karvanth"}, 1.5f},
            {Single, "SPECIAL_9", "", {"INDUSTRIAL", "CAVE", "THE_PIT"}, {"Cudgel", "Lanfeng", "Kolos90"},
             {"Rebeldor", "Falkonet", "Selenko", "Zada", "Synthar_VV"}}}},
        {65, "Solmadd", {
            {Single, "SUBMISSION", "", {"CAVE", "HANGAR", "THE_PIT"}, {"Solmadd", "Nokturn", "Gourd_Helm"},
             {"Lanfeng", "Orbita2", "Ace55", "Rebeldor", "Convulsor"}},
            {Single, "RoundBaseFights", GetsAngry, {"CAVE", "THE_PIT", "HANGAR"}, {"Falkonet", "The_Crow", "Proclaim"},
             {"Tavro", "Karvanth", "Ruzude", "Dazuvaz", "Hopsy"}}}},
        {70, "Dioscur", {
            {Single, "ELIMINATION", HitsHarder, {"SHIPYARD", "CAVE", "THE_PIT"}, {"Krillo", "Orbita2", "Ruzude"},
             {"Dazuvaz", "Falkonet", "Zada", "Dioscur", "The_Crow"}},
            {Single, Plain, Teaches("HEALTH_REGEN", "LOW_HEALTH"), {"CAVE", "SHIPYARD", "SHIPYARD"},
             {"Selenko", "Synthar_VV", "Ace55"}, {"Marshal", "Nokturn", "UNIT_K7R", "Krillo", "K41"}}}},
        {75, "Gravecaller", {
            {Single, "SPECIAL_8", GetsAngry, {"THE_PIT", "CAVE", "THE_PIT"}, {"Rustfiend", "Gravecaller", "Bulwark"},
             {"Selenko", "Synthar_VV", "Proclaim", "UNIT_K7R", "Wyrmcrest"}},
            {Three, Plain, HitsHarder, {"THE_PIT", "CAVE", "THE_PIT"}, {"Convulsor", "Dioscur", "Bulwark"},
             {"Karvanth", "Gravecaller", "Kolos90", "Rustfiend", "Wyrmcrest"}}}}}}};
// clang-format on

// How strong the opponents of a season are. For stronger players they grow: EpisodeDifficulty::GrowthAfterPlayer.
Ladder LadderOf(const Tour& tour, std::size_t season, int difficulty) {
    constexpr Ladder first[]{{eRarity::STAR_2, 200, 330, 22, 34},
                             {eRarity::STAR_3, 420, 700, 40, 54},
                             {eRarity::STAR_4, 800, 1300, 58, 72},
                             {eRarity::STAR_4, 1300, 2000, 74, 88}};
    Ladder ladder = first[difficulty];
    float later = 1 + 0.2f * float(tour.number - 1) + 0.05f * float(season);
    ladder.rating *= later, ladder.lastRating *= later;
    return ladder;
}

constexpr std::size_t Places = 7, Reward = 3;

// `share`: strength of each opponent compared with one that fights alone, so that the fight is as hard as others.
struct Outnumbered {
    const char* fight;
    std::size_t opponents;
    float share;
};
const Outnumbered* OutnumberedAt(const Tour& tour, const Rule& rule, std::size_t season, std::size_t episode,
                                 std::size_t place) {
    static constexpr Outnumbered OneToTwo{"FIGHT_HANDICAP", 2, 0.68f}, OneToThree{"FIGHT_1v3_HANDICAP", 3, 0.55f},
        TwoToThree{"FIGHT_2v3_HANDICAP", 3, 0.78f};
    if (tour.number < 2 || episode % 3 != 1 || place + 2 != Places || rule.fight == Three) return nullptr;
    return rule.fight == Pair ? &TwoToThree : season % 2 ? &OneToThree : &OneToTwo;
}

std::string Said(const std::string& who, const std::string& message) {
    return fmt::format(R"(, "m_narrationNodeList": [{{"m_speakerType": "{}", "m_messageType": "{}"}}])", who, message);
}

std::string Opening(const Tour& tour, std::size_t season, std::size_t episode) {
    std::size_t number = 3 * season + episode + 1;
    if (episode < 3 && number > 10)
        return Said(std::string(NameOf(tour.host.id)), fmt::format("GENERIC_{}", number - 10));
    if (episode < 3) return Said(std::string(NameOf(tour.host.id)), fmt::format("MESSAGE_{}", number));
    if (episode == 4) return Said("Bruno_Volt", fmt::format("MESSAGE_{}", season + 1));
    return Said("Vesper_Lux", fmt::format("MESSAGE_{}", 2 * season + (episode == 3 ? 1 : 2)));
}

const Rule& RuleOf(const Season& season, std::size_t episode) { return season.rules[episode / 3]; }

// Chooses the opponent for a place on the map. First come robots of the season, starting with another one in each
// episode. Then the boss of another episode follows, and the boss of this one.
Robot Waiting(const Rule& rule, std::size_t episode, std::size_t place) {
    if (place + 2 >= Places) return rule.bosses[(episode + Places - 1 - place) % rule.bosses.size()];
    return rule.others[(place + 2 * episode) % rule.others.size()];
}

std::string Place(const Tour& tour, std::size_t season, std::size_t episode, int difficulty, std::size_t place) {
    const Rule& rule = RuleOf(tour.seasons[season], episode);
    if (place == Reward)
        return R"({"m_nodeType": "REWARD_ONLY", "m_overridenTraversalCost": 0, "m_nodeFightList": []})";
    bool isLast = place + 1 == Places, isHost = Waiting(rule, episode, place).id == tour.host.id;
    Ladder ladder = LadderOf(tour, season, difficulty);
    Bout bout{.fight = rule.fight, .match = rule.match};
    if (isLast)
        bout.fight = rule.fight == Single ? "FIGHT_1v1_TITLE"
                     : rule.fight == Pair ? "FIGHT_TAG_TITLE"
                                          : "FIGHT_3v3_TAG_TITLE";
    std::size_t count = rule.fight == Single ? 1 : rule.fight == Pair ? 2 : 3;
    if (const Outnumbered* many = OutnumberedAt(tour, rule, season, episode, place)) {
        bout.fight = many->fight, bout.match = Plain, count = many->opponents;
        ladder.rating *= many->share, ladder.lastRating *= many->share;
    }
    for (std::size_t i = 0; i < count; ++i)
        bout.opponents.push_back(
            Opponent(i ? rule.others[(place + i + 2 * episode) % rule.others.size()] : Waiting(rule, episode, place),
                     ladder, float(place) / float(Places - 1)));
    if (rule.healthFactor > 1 && !isLast && count == 1) {
        OpponentData& giant = bout.opponents[0];
        giant.m_overrideType = eOpponentOverride::HEALTH;
        giant.m_overridenHealth = std::round(giant.m_characterDetails->m_Health * rule.healthFactor);
    }
    if (place == 0) bout.more = Opening(tour, season, episode);
    if (isLast) bout.more = Said("OPPONENT", !isHost ? "MESSAGE_1" : episode < 3 ? "GENERIC_3" : "GENERIC_4");
    if (place % 2 == 0) bout.special = rule.special;
    return Text(bout);
}

std::string NameOfMap(const Tour& tour, std::size_t season, std::size_t episode) {
    return fmt::format("{}{}_{}", tour.name, season + 1, episode + 1);
}

// Two branches lead to the end: one with a fight and a chest, and one with two fights.
void WriteEpisode(const Tour& tour, std::size_t season, std::size_t episode) {
    std::string name = NameOfMap(tour, season, episode);
    int side = episode % 2 ? -90 : 90;
    std::string links = Links({{1, 2}, {3}, {4}, {5}, {5}, {6}, {}},
                              {{0, 0}, {170, -side}, {170, side}, {340, -side}, {340, side}, {510, 0}, {680, 0}}, 4);
    std::vector<Difficulty> difficulties;
    for (int i = 0; i < 4; ++i) {
        if (isShown) fmt::print("{} {}\n", name, i);
        Difficulty& difficulty = difficulties.emplace_back();
        for (std::size_t place = 0; place < Places; ++place)
            difficulty.nodes.push_back(Place(tour, season, episode, i, place));
        difficulty.reward =
            Rewards({Gold(6 * (i + 1)), Item("CURRENCY", Number(eCurrency::Cash), -1, 1500 * (i + 1) * tour.number)});
        difficulty.completion = Rewards(
            {Gold(6 * (i + 1)), Item("OVERDRIVE_MATERIAL", Number(i < 3 ? eRarity(i + 1) : eRarity::STAR_5), 0, 1)});
    }
    Write({name.c_str(), RuleOf(tour.seasons[season], episode).arenas[episode % 3], Class::TRANSPERENT, {}}, 1, links,
          difficulties, fmt::format("  \"m_storyLine\": \"{}\",\n", tour.storyLine));
}

void WriteTour(const Tour& tour) {
    std::vector<std::string> seasons;
    for (std::size_t i = 0; i < tour.seasons.size(); ++i) {
        std::vector<std::string> maps;
        for (std::size_t episode = 0; episode < 6; ++episode) {
            WriteEpisode(tour, i, episode);
            maps.push_back("\"" + NameOfMap(tour, i, episode) + "\"");
        }
        seasons.push_back(
            fmt::format("    {{\"m_id\": {}, \"m_minXpLevel\": {}, \"m_name\": \"k_STORY_SEASON_EX_SEASON_{}_{}\", "
                        "\"m_episodes\": [{}],\n"
                        "     \"m_completionReward\": {},\n     \"m_completionReward100\": {}}}",
                        i, tour.seasons[i].level, tour.number, i, engine::Join(maps, ", "),
                        Rewards({Gold(40), Won(tour.seasons[i].rules[0].bosses[i % 3], eRarity::STAR_4)}),
                        Rewards({Gold(100), Won(tour.seasons[i].prize, eRarity::STAR_5)})));
    }
    std::string text = fmt::format(
        "{{\n  \"m_completionReward\": {},\n  \"m_completionReward100\": {},\n"
        "  \"m_seasons\": [\n{}\n  ]\n}}\n",
        Rewards({Gold(150)}), Rewards({Gold(300), tour.prize}), engine::Join(seasons, ",\n"));
    if (!isShown) (void)Files::WriteWhole(fmt::format("{}Stories/ExtendedStory_{}.json", Folder, tour.number), text);
}

}  // namespace

int main(int count, char** arguments) {
    isShown = count > 1 && !std::strcmp(arguments[1], "--show");
    for (const Tour& tour : Tours) WriteTour(tour);
}
