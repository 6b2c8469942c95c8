#include "progression/quests/TaskDefinition.h"

#include <algorithm>
#include <optional>

#include "config/Localization.h"
#include "core/CardTypes.h"
#include "core/CharacterTypes.h"
#include "core/GachaTypes.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "core/MatchTypes.h"
#include "core/ShowTypes.h"
#include "fight/match/FightNames.h"
#include "player/PlayerData.h"
#include "player/PlayerTeamSystem.h"
#include "player/items/ItemLists.h"
#include "player/items/PrizeWorth.h"
#include "robots/CharacterDetails.h"
#include "robots/RobotTexts.h"

using Kind = eQuestTaskTypes;

namespace {

// What a condition is about, and the values that mean "any".
struct TaskCondition {
    TaskValue::Topic topic;
    int none, max;
    bool IsAny(int value) const { return value == none || value == max; }
};
constexpr TaskCondition OfClass{TaskValue::CLASS, 0, int(eCharacterColors::MAX)};
constexpr TaskCondition OfRarity{TaskValue::RARITY, -1, int(eRarity::MAX)};
constexpr TaskCondition OfName{TaskValue::NAME, -1, int(eCharacterNames::MAX)};
constexpr TaskCondition OfShow{TaskValue::SHOW, -1, int(eShowType::MAX)};
constexpr TaskCondition OfMode{TaskValue::MODE, 0, int(eGameMode::MAX)};
constexpr TaskCondition OfFight{TaskValue::FIGHT, -1, int(eFightType::FIGHT_2v2_MIX_TAG) + 1};
constexpr TaskCondition OfMatch{TaskValue::MATCH, -1, -1};
constexpr TaskCondition OfCase{TaskValue::CASE, int(GachaType::MAX), int(GachaType::MAX)};
constexpr TaskCondition OfItem{TaskValue::ITEM, 0, int(eItemCategory::MAX)};
constexpr TaskCondition OfTier{TaskValue::TIER, 0, int(eCardTier::MAX)};

struct TaskKind {
    Kind kind;
    bool inBatches;  // one action may complete the task several times
    std::vector<TaskCondition> conditions;
};

const TaskKind& KindOf(Kind kind) {
    static const std::vector<TaskKind> kinds{
        {Kind::FIGHT_WIN_AGAINST_OPP, false, {OfClass, OfRarity, OfMode, OfName, OfShow}},
        {Kind::FIGHT_WIN_FIGHT_TYPE, false, {OfFight, OfClass, OfRarity, OfMode, OfName, OfShow, OfMatch}},
        {Kind::CHAR_LVL_UP, true, {OfClass, OfRarity, OfName, OfShow}},
        {Kind::CHAR_RANK_UP, false, {OfClass, OfRarity, OfName, OfShow}},
        {Kind::OPEN_LOOTCASE, true, {OfCase}},
        {Kind::USE_ITEM, true, {OfItem}},
        {Kind::OVERDRIVE_CHAR, true, {OfClass, OfRarity, OfName, OfShow}},
        {Kind::EPISODE_COMPLETION, false, {OfMode}},
        {Kind::PERFORM_SPECIALS, false, {OfTier, OfMode, OfRarity, OfName}},
        {Kind::INFLICT_DAMAGE, false, {OfMode, OfRarity, OfName}},
        {Kind::COMPLETE_SP_STORY_EPISODE, false, {}}};
    static const TaskKind none{Kind::NONE, false, {}};
    auto found = std::ranges::find(kinds, kind, &TaskKind::kind);
    return found == kinds.end() ? none : *found;
}

// The value that the task asks for. The first show stands for the player's own show, if the player has chosen one.
int Wanted(const TaskDefinition& task, std::size_t condition) {
    const PlayerData* player = PlayerData::Instance;
    int wanted = task.m_EnumParam[condition];
    bool isFirstShow = KindOf(task.m_eTaskType).conditions[condition].topic == TaskValue::SHOW && wanted == 0;
    eShowType own = isFirstShow && player ? player->m_PlayerTeamSystem->GetMySelectedShowType() : eShowType::NONE;
    return own == eShowType::NONE ? wanted : Number(own);
}

template <std::size_t N>
void ReadTaskNumbers(const std::string& text, std::array<int, N>& numbers) {
    auto pieces = Split(text, '~');
    for (std::size_t i = 0; i < std::min(N, pieces.size()); ++i)
        if (std::string piece = Trim(pieces[i]); !piece.empty()) numbers[i] = ParseInt(piece, 0);
}

Reward ReadTaskRewards(const std::string& text, double minutes) {
    Reward reward;
    for (const std::string& item : Split(text, '~')) {
        auto fields = Split(Trim(item), '#');
        if (fields.size() < 4) continue;
        reward.AddRewardToList(GrownPrize(
            {eItemCategory(ParseInt(fields[0])), ParseInt(fields[1]), ParseInt(fields[2]), ParseInt(fields[3])}));
    }
    AddCashFor(reward.m_ItemList, minutes);
    return reward;
}

}  // namespace

TaskEvent TaskEvent::Of(eQuestTaskTypes kind, std::initializer_list<TaskValue> values, float amount) {
    TaskEvent event{.kind = kind, .amount = amount};
    for (std::size_t place = 0; const TaskCondition& condition : KindOf(kind).conditions)
        event.values[place++] = std::ranges::find(values, condition.topic, &TaskValue::topic)->value;
    return event;
}

TaskDefinition::TaskDefinition(std::string_view text, eQuestType quest) {
    auto fields = Split(Trim(text), '|');
    fields.resize(8);
    for (std::size_t single : {2, 4, 5}) fields[single] = Split(fields[single], '~')[0];
    if (!Trim(fields[0]).empty()) m_eTaskType = Kind(ParseInt(Trim(fields[0]), Number(Kind::NONE)));
    ReadTaskNumbers(fields[1], m_EnumParam);
    m_floatParam = ParseFloat(Trim(fields[2]));
    ReadTaskNumbers(fields[3], m_intParam);
    m_RwdPoints = ParseInt(Trim(fields[4]));
    m_BoolParam = ParseBool(Trim(fields[5]));
    if (quest == eQuestType::SINGLE_OBJ_QUEST) m_BasicRwds = ReadTaskRewards(fields[6], PrizeMinutes::Small);
    if (quest != eQuestType::SEASON_PASS_QUEST) return;
    m_BasicRwds = ReadTaskRewards(fields[6], PrizeMinutes::OfSession);
    m_BonusRwds = ReadTaskRewards(fields[7], PrizeMinutes::OfSession);
}

bool TaskDefinition::IsCounted() const { return KindOf(m_eTaskType).kind != Kind::NONE; }

float TaskDefinition::Target() const {
    if (m_eTaskType == Kind::INFLICT_DAMAGE) return m_floatParam;
    return m_eTaskType == Kind::COMPLETE_SP_STORY_EPISODE || !IsCounted() ? 1 : float(m_intParam[0]);
}

bool TaskDefinition::Counts(const TaskEvent& event) const {
    if (event.kind != m_eTaskType || event.amount <= 0) return false;
    if (m_eTaskType == Kind::COMPLETE_SP_STORY_EPISODE)
        return std::equal(m_intParam.begin(), m_intParam.end(), event.values.begin());
    if (m_eTaskType == Kind::PERFORM_SPECIALS && m_BoolParam && !event.isAnswer) return false;
    // Coins that are spent are reported as used items, too. They count only for tasks that ask for money.
    constexpr int Money = int(eItemCategory::CURRENCY);
    if (m_eTaskType == Kind::USE_ITEM && event.values[0] == Money && m_EnumParam[0] != Money) return false;
    const std::vector<TaskCondition>& conditions = KindOf(m_eTaskType).conditions;
    for (std::size_t i = 0; i < conditions.size(); ++i)
        if (!conditions[i].IsAny(m_EnumParam[i]) && Wanted(*this, i) != event.values[i]) return false;
    return true;
}

int TaskDefinition::Completions(float total) const {
    if (!KindOf(m_eTaskType).inBatches) return total >= Target();
    return Target() > 0 ? int(total / Target()) : 0;
}

static bool IsOfRobot(const TaskCondition& condition) {
    return condition.topic == TaskValue::CLASS || condition.topic == TaskValue::RARITY ||
           condition.topic == TaskValue::NAME || condition.topic == TaskValue::SHOW;
}
static int ValueOf(const CharacterDetails& robot, const TaskCondition& condition) {
    return condition.topic == TaskValue::CLASS    ? int(robot.m_characterColors)
           : condition.topic == TaskValue::RARITY ? int(robot.m_characterRarity)
           : condition.topic == TaskValue::NAME   ? int(robot.m_eNames)
                                                  : int(robot.m_ShowType);
}

bool TaskDefinition::TakesRobot(const CharacterDetails& robot) const {
    if (m_eTaskType == Kind::FIGHT_WIN_AGAINST_OPP) return true;  // such a task is about the opponent's robot
    const std::vector<TaskCondition>& conditions = KindOf(m_eTaskType).conditions;
    for (std::size_t i = 0; i < conditions.size(); ++i)
        if (IsOfRobot(conditions[i]) && !conditions[i].IsAny(m_EnumParam[i]) &&
            Wanted(*this, i) != ValueOf(robot, conditions[i]))
            return false;
    return true;
}

void TaskDefinition::MakeEasier() {
    if (IsUpgrade()) {
        m_eTaskType = Kind::FIGHT_WIN_FIGHT_TYPE;
        m_EnumParam = {-1, 0, -1, 0, -1, -1, -1};  // any kind of fight
        return;
    }
    const std::vector<TaskCondition>& conditions = KindOf(m_eTaskType).conditions;
    for (std::size_t i = 0; i < conditions.size(); ++i)
        if (IsOfRobot(conditions[i])) m_EnumParam[i] = conditions[i].none;
}

// The text of a task says how often something must be done, because otherwise the player would think that once is
// enough. So there are different texts for one and for several.

// The value that the task asks for; none if any value will do.
static std::optional<int> Asked(const TaskDefinition& task, TaskValue::Topic topic) {
    const std::vector<TaskCondition>& conditions = KindOf(task.m_eTaskType).conditions;
    for (std::size_t i = 0; i < conditions.size(); ++i)
        if (conditions[i].topic == topic && !conditions[i].IsAny(task.m_EnumParam[i])) return Wanted(task, i);
    return {};
}

static std::string SpecialsOfTier(int tier) {
    static constexpr const char* keys[] = {"k_QUEST_CHARGE_SPECIAL", "k_QUEST_SHARED_SPECIAL",
                                           "k_QUEST_SIGNATURE_SPECIAL", "k_QUEST_SUPER_SPECIAL"};
    auto index = std::size_t(tier - Number(eCardTier::SP_CHARGE));
    return index < std::size(keys) ? Localize(keys[index]) : "";
}

static std::string SpecialsInWords(const TaskDefinition& task) {
    const std::string tier = SpecialsOfTier(Asked(task, TaskValue::TIER).value_or(0));
    std::string key = task.m_BoolParam ? "k_QUEST_PERFORM_REVERSALS" : "k_QUEST_PERFORM_SPECIALS";
    if (!tier.empty()) key += "_TIER";
    if (task.m_intParam[0] == 1) key += "_ONE";
    return Localize(key, task.m_intParam[0], tier);
}

static std::string WinsInWords(const TaskDefinition& task) {
    auto fight = Asked(task, TaskValue::FIGHT), match = Asked(task, TaskValue::MATCH);
    int wins = task.m_intParam[0];
    std::string fightName = fight ? FightNames::GetFightTypeOnly(eFightType(*fight)) : "";
    std::string matchName = match ? FightNames::GetMatchTypeName(eMatchType(*match)) : "";
    const std::string one = wins == 1 ? "_ONE" : "";
    if (fight && match) return Localize("k_QUEST_FIGHT_MATCH_WIN_FIGHTTYPE" + one, wins, fightName, matchName);
    if (fight || match) return Localize("k_QUEST_FIGHT_WIN_FIGHTTYPE" + one, wins, fight ? fightName : matchName);
    return Localize("k_QUEST_FIGHT_WIN" + one, wins);
}

static std::string StoryEpisodeInWords(const std::array<int, 3>& place) {
    if (place[0] < 0) return Localize("k_QUEST_COMPLETE_EPISODE_ENDLESS_STORY", place[1] + 1, place[2] + 1);
    return Localize("k_QUEST_COMPLETE_EPISODE_EXTENDED_STORY", place[1] + 1, place[2] + 1,
                    Localize("k_STORY_SEASON_EX_" + std::to_string(place[0])));
}

static std::string CasesInWords(std::optional<int> lootCase, int count) {
    std::string key = count == 1 ? "k_QUEST_OPENLOOTCASE_" : "k_QUEST_OPENLOOTCASES_";
    if (!lootCase) return Localize(key + "2", count);
    return Localize(key + "1", Localize("k_LOOT_" + ToUpper(NameOf(GachaType(*lootCase)))), count);
}

static std::string ItemsInWords(std::optional<int> item, int count) {
    std::string key = count == 1 ? "k_QUEST_USE_ITEM_" : "k_QUEST_USE_ITEMS_";
    if (!item) return Localize(key + "2", count);
    return Localize(key + "1", ItemLists::GetItemCatName(eItemCategory(*item), -1, -1), count);
}

static std::string MapsInWords(std::optional<int> mode, int count) {
    std::string key = count == 1 ? "k_QUEST_COMPLETE_EPISODE_" : "k_QUEST_COMPLETE_EPISODES_";
    if (!mode) return Localize(key + "1", count);
    return Localize(key + "2", FightNames::GetModeName(eGameMode(*mode)), count);
}

static std::string HeadOf(const TaskDefinition& task) {
    auto mode = Asked(task, TaskValue::MODE), lootCase = Asked(task, TaskValue::CASE);
    switch (task.m_eTaskType) {
        case Kind::FIGHT_WIN_AGAINST_OPP:
        case Kind::FIGHT_WIN_FIGHT_TYPE:
            return WinsInWords(task);
        case Kind::CHAR_LVL_UP:
            return Localize("k_QUEST_LEVELUP");
        case Kind::CHAR_RANK_UP:
            return Localize("k_QUEST_RANKUP");
        case Kind::OVERDRIVE_CHAR:
            return Localize("k_QUEST_OVERDRIVE");
        case Kind::OPEN_LOOTCASE:
            return CasesInWords(lootCase, task.m_intParam[0]);
        case Kind::USE_ITEM:
            return ItemsInWords(Asked(task, TaskValue::ITEM), task.m_intParam[0]);
        case Kind::EPISODE_COMPLETION:
            return MapsInWords(mode, task.m_intParam[0]);
        case Kind::PERFORM_SPECIALS:
            return SpecialsInWords(task);
        case Kind::INFLICT_DAMAGE:
            return Localize("k_QUEST_INFLICT_DAMAGE_MAIN", task.m_floatParam);
        case Kind::COMPLETE_SP_STORY_EPISODE:
            return StoryEpisodeInWords(task.m_intParam);
        default:
            return "INVALID!";
    }
}

// Such as "Spotlight robots", or "3-Star robots of the Spotlight class". Empty if any robot will do.
static std::vector<std::string> RobotsInWords(const TaskDefinition& task) {
    auto rarity = Asked(task, TaskValue::RARITY), name = Asked(task, TaskValue::NAME),
         show = Asked(task, TaskValue::SHOW), robotClass = Asked(task, TaskValue::CLASS);
    std::vector<std::string> words;
    if (rarity) words.push_back(RobotTexts::GetRarityName(eRarity(*rarity)));
    if (show) words.push_back(RobotTexts::GetShowTypeName(eShowType(*show)));
    if (show || (rarity && !name)) words.push_back(Localize("k_QUEST_TEXT_HEADLINER"));
    if (name) words.push_back(RobotTexts::GetCharacterName(eCharacterNames(*name)));
    if (!robotClass) return words;
    std::string className = RobotTexts::GetClassName(eCharacterColors(*robotClass));
    if (words.empty()) return {className, Localize("k_QUEST_TEXT_HEADLINER")};
    words.push_back(Localize("k_QUEST_TEXT_OF"));
    words.push_back(Localize("k_QUEST_TEXT_CHARCLASS", className));
    return words;
}

std::string TaskDefinition::Description() const {
    std::vector<std::string> words{HeadOf(*this)}, robots = RobotsInWords(*this);
    if (auto mode = Asked(*this, TaskValue::MODE); mode && m_eTaskType != Kind::EPISODE_COMPLETION)
        words.push_back(Localize("k_QUEST_GAMEMODE", FightNames::GetModeName(eGameMode(*mode))));
    if (IsUpgrade() && robots.empty())
        robots.push_back(Localize(m_intParam[0] == 1 ? "k_QUEST_TEXT_ONE_HEADLINER" : "k_QUEST_TEXT_HEADLINER"));
    else if (!IsUpgrade() && !robots.empty())
        words.push_back(Localize(m_eTaskType == Kind::FIGHT_WIN_AGAINST_OPP  ? "k_QUEST_TEXT_AGAINST"
                                 : m_eTaskType == Kind::FIGHT_WIN_FIGHT_TYPE ? "k_QUEST_TEXT_WITH"
                                                                             : "k_QUEST_TEXT_USING"));
    words.insert(words.end(), robots.begin(), robots.end());
    if (IsUpgrade() && m_intParam[0] > 1) words.push_back(Localize("k_QUEST_NO_OF_TIMES", m_intParam[0]));
    return Join(words, " ");
}
