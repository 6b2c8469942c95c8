#include "config/GameVariables.h"
#include "core/AbilityTypes.h"
#include "core/ItemCategory.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/resources/Resources.h"
#include "fight/match/FightForm.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "player/items/PrizeWorth.h"
#include "player/items/RewardTables.h"
#include "player/items/Warehouse.h"
#include "player/items/XpLevels.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeTemplates.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharMasterCollection.h"

// After the written seasons, the story goes on without end. Each episode is generated from one of a few templates.

namespace {

float PlayerRating() { return PlayerData::Instance ? PlayerData::Instance->m_averageRatingTopChars : 0; }

const STORY_MODE_CONFIG& Rules() { return GameVariables::Instance().StoryModeConfig; }

template <class List>
void AddCertain(Reward& reward, const List& items) {
    for (RewardItem item : items) {
        item.m_probability = 1;
        if (item.m_ItemCategory != eItemCategory::XP) reward.AddRewardToList(item);
    }
}

// Draws a fight by the chances in the list. They may add up to less than 100 percent: then it may be null.
const TemplateNodeFight* PickFight(const std::vector<TemplateNodeFight>& fights) {
    float draw = float(Random::Game.Range(0, 100)), sum = 0;
    auto found = std::ranges::find_if(
        fights, [&](const TemplateNodeFight& fight) { return (sum += fight.m_probability) > draw; });
    return found == fights.end() ? nullptr : &*found;
}

// The target rating of a team. It never exceeds the rating of the strongest robot in the game, times the number of
// robots in a team.
int GetTargetRatingStory(eDifficulty difficulty) {
    if (!PlayerData::Instance) return 0;
    const TEAM_CONSTANTS& rules = GameVariables::Instance().TeamConstants;
    const Team* team = PlayerData::Instance->m_teamSystem->GetTeam(eGameMode::STORY_MODE);
    float places = float(team ? team->GetUnlockedSlotCount() : 1), rating = StoryModeProgressionData::GetRatingToMeet();
    constexpr float Step = 0.05f;  // by how much the highest possible target grows with each difficulty
    const int easier = std::max(0, Number(eDifficulty::INSANE) - Number(difficulty));
    const float strongest = CharMasterCollection::Instance().StrongestRating() * (1 - Step * float(easier));
    auto times = [&](float min, float max) {
        return int(std::nearbyint(std::min(rating * Random::Game.Range(min, max), strongest) * places));
    };
    switch (difficulty) {
        case eDifficulty::EASY:
            return times(rules.tRatingStoryEasyMultiplierMin, rules.tRatingStoryEasyMultiplierMax);
        case eDifficulty::MEDIUM:
            return times(rules.tRatingStoryMediumMultiplierMin, rules.tRatingStoryMediumMultiplierMax);
        case eDifficulty::HARD:
        case eDifficulty::INSANE:
            return times(rules.tRatingStoryHardMultiplierMin, rules.tRatingStoryHardMultiplierMax);
        default:
            return times(1, 1);
    }
}

class MapMaker {
public:
    MapMaker(EpisodeDifficulty& map, eDifficulty difficulty, float bossRating, bool isLast, bool isFirst)
        : map_(map),
          bossRating_(bossRating),
          maxRarity_(std::min(StoryModeProgressionData::GetMaxRarityForOpponent(difficulty),
                              CharMasterCollection::Instance().GetMaxRarityForWhichCharEnabled(true))),
          isLast_(isLast),
          isFirst_(isFirst) {
        const XPLevelRewardData& table = Warehouse::Instance().MyStoryModeRewardData->ForCurrentLevel();
        rewards_ = table.Of(std::min(Number(difficulty), int(table.m_difficulty.size()) - 1));
    }

    // `luck` decides the episode's random reward. All difficulties have the same luck.
    void Make(const TemplateEpisodeDifficulty& plan, float luck) {
        map_.m_traversalCost_Override = plan.m_traversalCost_Override;
        map_.Nodes.clear();
        int level = PlayerData::Instance ? PlayerData::Instance->m_XpLevels->m_CurrentXpLevel : 0;
        for (const TemplateEpisodeNode& node : plan.Nodes)
            for (const TemplateNodeFight& fight : node.m_nodeFightList)
                if (fight.m_opponent.m_opponentType == eOpponentType::SPECIFIC)
                    awaited_.push_back(fight.m_opponent.m_opponentName);
        std::vector<const TemplateEpisodeNode*> nodes;
        for (const TemplateEpisodeNode& node : plan.Nodes)
            if (node.m_minXpLevel <= level) nodes.push_back(&node);
        for (const TemplateEpisodeNode* node : nodes) {
            isEnd_ = node == nodes.back();
            AddNode(*node, isLast_ && isEnd_);
        }
        AddRewards(map_.m_difficultyReward, eRewardTypes::EPISODE_REWARD, luck);
    }

private:
    EpisodeDifficulty& map_;
    float bossRating_, strongest_ = 0;
    eRarity baseRarity_ = eRarity::STAR_1, maxRarity_;
    bool isLast_, isFirst_, isEnd_ = false;
    const RewardDifficulty* rewards_;
    std::vector<eCharacterNames> known_;  // the latest opponents, which shouldn't come again so soon
    // Robots that the template names for certain fights, which other fights leave out.
    std::vector<eCharacterNames> awaited_;
    std::vector<std::string> said_;

    void AddRewards(Reward& reward, eRewardTypes type, std::optional<float> luck = {}) const {
        if (rewards_) AddCertain(reward, rewards_->Of(type).GetRewardItemList(luck));
        ReplaceSpareDrops(reward.m_ItemList);
    }

    void AddNode(const TemplateEpisodeNode& plan, bool isTitle) {
        auto node = engine::Make<EpisodeNode>();
        node->m_id = int(map_.Nodes.size());
        node->m_nodeType = plan.m_nodeType;
        node->m_overridenTraversalCost = plan.m_overridenTraversalCost;
        node->m_dynamicAbility = plan.m_dynamicAbility;
        node->m_enhancement = plan.m_enhancement;
        node->m_EnhancementChoices = plan.m_EnhancementChoices;
        node->m_nodeFightList.clear();
        if (plan.m_nodeType == eNodeType::REWARD_ONLY) {
            AddRewards(node->m_nodeReward, eRewardTypes::QUEST_NODE_REWARD);
            AddCashFor(node->m_nodeReward.m_ItemList, PrizeMinutes::Small);
        }
        if (plan.m_nodeType == eNodeType::FIGHT_REWARD) {
            if (const TemplateNodeFight* fight = PickFight(plan.m_nodeFightList)) AddFight(*node, *fight, isTitle);
            else node->m_nodeFightList.push_back(engine::Make<NodeFight>());
        }
        if (plan.m_nodeType == eNodeType::CHOICE_NODE) {
            std::vector<TemplateNodeFight> candidates = plan.m_nodeFightList;
            Random::Game.Shuffle(candidates);
            const eRarity before = baseRarity_;
            eRarity most = before;
            for (std::size_t i = 0; i < std::min<std::size_t>(2, candidates.size()); ++i) {
                baseRarity_ = before, AddFight(*node, candidates[i], isTitle);
                most = std::max(most, baseRarity_);
            }
            baseRarity_ = most;
            RewardHarderChoice(*node);
        }
        map_.Nodes.push_back(node);
    }

    void AddFight(EpisodeNode& node, const TemplateNodeFight& plan, bool isTitle) {
        auto fight = engine::Make<NodeFight>();
        fight->m_fightType = isTitle ? eFightType::FIGHT_1v1_TITLE : plan.m_fightType;
        fight->m_matchType = plan.m_matchType;
        fight->m_aiDiffPercentageMin = plan.m_aiDiffPercentageMin;
        fight->m_aiDiffPercentageMax = plan.m_aiDiffPercentageMax;
        if (fight->m_fightType == eFightType::FIGHT_SURPRISE) LendRobot(*fight, plan.m_surpriseID);
        AddOpponents(*fight, plan, isTitle);
        StoryModeProgressionData::AssignNarrationData(*fight, node.m_id, isLast_, isFirst_, said_);
        AddRewards(fight->m_reward, eRewardTypes::FIGHT_REWARD);
        AddRewards(fight->m_beltBonusReward, eRewardTypes::BELT_BONUS_REWARD);
        node.m_nodeFightList.push_back(fight);
    }

    // Lends the player a robot in the highest rarity that opponents have here. If the robot doesn't have that one, the
    // next lower one is used.
    void LendRobot(NodeFight& fight, eCharacterNames robot) const {
        const CharMasterCollection& robots = CharMasterCollection::Instance();
        eRarity lowest = robots.GetLowestRarityForID(robot);
        fight.m_surpriseID = robot;
        fight.m_surpriseRarity = std::max(lowest, maxRarity_);
        while (fight.m_surpriseRarity > lowest && !robots.GetCharacterValid(robot, fight.m_surpriseRarity))
            fight.m_surpriseRarity = eRarity(Number(fight.m_surpriseRarity) - 1);
    }

    void AddOpponents(NodeFight& fight, const TemplateNodeFight& plan, bool isTitle) {
        auto lent = fight.MakeLentRobot();
        float strength = lent ? lent->m_CharRating : bossRating_;
        float rating =
            Random::Game.Range(plan.m_fightDiffPercentageMin, plan.m_fightDiffPercentageMax) * strength / 100;
        float spread = rating * float(Rules().RatingDiffPercentageForTagFight) / 100;
        for (int i = 0; i < FightForm::OpponentsIn(fight.m_fightType); ++i) {
            float wanted = i == 0 ? rating : rating + Random::Game.Range(-1.0f, 1.0f) * spread;
            auto opponent = OpponentDataGenerator::ClosestTo(wanted, plan.m_opponent, baseRarity_, maxRarity_, isTitle,
                                                             Excluded(plan.m_opponent), true);
            if (!opponent) return Log::Error("Story", "there is no robot for a fight");
            StrengthenIfWeak(*opponent, wanted);
            if (plan.m_healthFactor > 1 && !isTitle) {
                opponent->m_overrideType = eOpponentOverride::HEALTH;
                opponent->m_overridenHealth = std::round(opponent->m_characterDetails->m_Health * plan.m_healthFactor /
                                                         CharacterDetails::StatFactor(opponent->m_statMultiplier));
            }
            fight.m_opponentList.push_back(opponent);
            Remember(*opponent);
        }
        // The oldest robot is forgotten only now, so that the opponents of one fight all differ.
        if (known_.size() >= 4) known_.erase(known_.begin());
        baseRarity_ = std::min(fight.m_opponentList.back()->m_eRarityType, maxRarity_);
    }

    // Strengthens a robot that is weaker than wanted and than one before it. The last opponent becomes nearly as strong
    // as the strongest one before it, or stronger.
    void StrengthenIfWeak(OpponentData& opponent, float wanted) {
        const float own = opponent.m_characterDetails->m_CharRating;
        const float least = std::max(std::min(wanted, strongest_), isEnd_ ? 0.95f * strongest_ : 0);
        if (own < least) {
            opponent.m_statMultiplier = opponent.m_scaledStatMultiplier = least / own;
            opponent.InitDetails();
        }
        strongest_ = std::max(strongest_, own);
    }

    std::vector<eCharacterNames> Excluded(const TemplateOpponent& wanted) const {
        std::vector<eCharacterNames> names = known_;
        if (wanted.m_opponentType != eOpponentType::SPECIFIC)
            names.insert(names.end(), awaited_.begin(), awaited_.end());
        return names;
    }

    void Remember(const OpponentData& opponent) {
        known_.push_back(
            CharMasterCollection::Instance().GetActualCharacterNameEnum(opponent.m_eName, opponent.m_eRarityType));
    }

    static void RewardHarderChoice(EpisodeNode& node) {
        auto rating = [&node](int fight) {
            const auto& opponents = node.m_nodeFightList[std::size_t(fight)]->m_opponentList;
            return opponents.empty() ? 0 : opponents.back()->m_characterDetails->m_CharRating;
        };
        if (node.m_nodeFightList.size() < 2 || rating(0) == rating(1)) return;
        node.m_nodeFightList[rating(0) > rating(1) ? 0 : 1]->m_reward.ApplyChoiceNodeMultiplier();
    }
};

constexpr int RestingSeasons = 4;  // a template rests for so many seasons, as long as others are left

// Removes the templates of this season and of the few seasons before it, as long as others are left.
std::vector<std::string> WithoutRecent(std::vector<std::string> templates, const SeasonDataList& story, int current) {
    for (int season = current; season >= current - RestingSeasons; --season) {
        auto of = story.GetSeason(season);
        std::vector<std::string> others = templates;
        std::erase_if(others, [&](auto& name) { return of && std::ranges::count(of->m_templates, name) > 0; });
        if (others.empty()) break;
        templates = std::move(others);
    }
    return templates;
}

}  // namespace

void StoryModeProgressionData::GenerateNewSeason() {
    auto season = Make<SeasonData>();
    season->m_id = m_currentSeasonIndex;
    std::size_t index = std::size_t(m_currentSeasonIndex);
    auto story = StoryModeManager::Instance().GetStory(story_);
    auto& seasons = story->m_seasons;
    while (seasons.size() < index) seasons.push_back(Make<SeasonData>());
    seasons.resize(index);
    seasons.push_back(season);
    if (auto old = story->GetSeason(m_currentSeasonIndex - RestingSeasons - 1)) old->m_templates.clear();
    m_seasonProgressionData.resize(index + 1);
    m_seasonProgressionData[index] = {};
    m_seasonProgressionData[index].m_id = m_currentSeasonIndex;
    m_seasonProgressionData[index].m_status = eStatus::ACTIVE;
    ShowSeason();
    m_currentSeasonLength = Random::Game.Range(Rules().MinEpisodesInASeason, Rules().MaxEpisodesInASeason + 1);
    if (PlayerData* player = PlayerData::Instance) player->CalculateTopCharactersAverage();
    GenerateRivalsForNewSeason();
    LoadNewEpisode(false, true);
}

void StoryModeProgressionData::LoadNewEpisode(bool isLastOfSeason, bool isFirstOfSeason) {
    auto season = GetSeason();
    auto episode = GenerateEpisodeUsingTemplate(isLastOfSeason, isFirstOfSeason);
    episode->m_id = m_currentEpisodeIndex;
    episode->Init();
    // Removes what an older season may have left at this index and behind it.
    season->m_episodeData.resize(std::size_t(m_currentEpisodeIndex));
    season->m_episodeData.push_back(episode);
    season->m_templates.resize(std::size_t(m_currentEpisodeIndex));
    season->m_templates.push_back(episode->m_episodeName);
    auto& episodes = GetSeasonData(-1)->m_episodes;
    episodes.resize(std::size_t(m_currentEpisodeIndex));
    EpisodeProgressionData& progress = episodes.emplace_back();
    progress.m_id = m_currentEpisodeIndex;
    progress.m_status = eStatus::ACTIVE;
    progress.InitFromSO(*episode, eGameMode::STORY_MODE, story_);
}

// The first episode of a season uses the leading template that the player's level has opened last, or an older one if
// that was used lately.
std::string StoryModeProgressionData::ChooseTemplate(bool isFirstOfSeason) const {
    auto list = FromJson<TemplateList>(Resources::Text(TemplateList::AssetPath));
    if (!list) return Log::Error("Story", "{}", list.Error()), "Template_01";
    int level = PlayerData::Instance ? PlayerData::Instance->m_XpLevels->m_CurrentXpLevel : 0;
    std::vector<std::string> leaders, others;
    for (const TemplateEntry& entry : list->m_templates)
        if (entry.m_minXpLevel <= level) (entry.m_leadsSeason ? leaders : others).push_back(entry.m_name);
    const SeasonDataList& story = *StoryModeManager::Instance().GetStory(story_);
    const std::string newest = leaders.empty() ? "" : leaders.back();
    if (isFirstOfSeason && !leaders.empty()) {
        auto before = story.GetSeason(m_currentSeasonIndex - 1);
        if (leaders.size() > 1 && before && !before->m_templates.empty()) std::erase(leaders, before->m_templates[0]);
        leaders = WithoutRecent(leaders, story, m_currentSeasonIndex);
        return std::ranges::count(leaders, newest) ? newest : Random::Game.Pick(leaders);
    }
    others.insert(others.end(), leaders.begin(), leaders.end());
    std::erase(others, newest);
    others = WithoutRecent(others, story, m_currentSeasonIndex);
    return others.empty() ? "Template_01" : Random::Game.Pick(others);
}

Ptr<EpisodeData> StoryModeProgressionData::GenerateEpisodeUsingTemplate(bool isLastOfSeason, bool isFirstOfSeason) {
    auto episode = Make<EpisodeData>();
    std::string name = ChooseTemplate(isFirstOfSeason);
    auto plan = FromJson<TemplateEpisodeData>(Resources::Text("12_ProgressionData/" + name));
    if (!plan) {
        Log::Error("Story", "{}: {}", name, plan.Error());
        TemplateEpisodeData plain;  // used if the file can't be read: an episode with three fights
        plain.m_difficulty = {{std::vector<TemplateEpisodeNode>(3, {eNodeType::FIGHT_REWARD, {{}}})}};
        plan = std::move(plain);
    }
    episode->name = episode->m_episodeName = name;
    episode->m_traversalCost = plan->m_traversalCost;
    episode->m_storyLine = plan->m_storyLine;
    episode->m_arenaType = plan->m_arenaType > eArenaType::NONE
                               ? plan->m_arenaType
                               : eArenaType(Random::Game.Range(0, Number(eArenaType::MAX)));
    if (isLastOfSeason) AssignRivalForNewSeason(0);  // for a player who hasn't chosen a rival
    const Reward* rival = isLastOfSeason ? m_currentRivalData.GetReward(m_currentRivalCharacter) : nullptr;
    const float luck = Random::Game.Range(0.0f, 1.0f);
    for (std::size_t i = 0; !plan->m_difficulty.empty() && i < episode->m_difficulty.size(); ++i) {
        EpisodeDifficulty& map = episode->GetDifficulty(int(i));
        eDifficulty difficulty{int(i)};
        float bossRating = GetRatingToMeet() + CalculateDifficultyMultiplier(difficulty);
        Log::Debug("Story", "{}, {}: opponents up to {}", name, NameOf(difficulty), bossRating);
        MapMaker(map, difficulty, bossRating, isLastOfSeason, isFirstOfSeason)
            .Make(plan->m_difficulty[std::min(i, plan->m_difficulty.size() - 1)], luck);
        map.m_targetRating = GetTargetRatingStory(difficulty);
        if (int& easier = episode->GetDifficulty(std::max(0, int(i) - 1)).m_targetRating; easier > map.m_targetRating)
            // Puts the ratings in order, because they are random.
            std::swap(easier, map.m_targetRating);
        if (rival) map.m_difficultyReward.AddRewardToReward(*rival);
    }
    return episode;
}

float StoryModeProgressionData::CalculateDifficultyPercentage() const {
    const EPISODE_GENERATION_CONFIG& rules = Rules().EpisodeConfig;
    float least = 5000, most = 0;
    for (const auto& robot : CharMasterCollection::Instance().m_CharCollection) {
        least = std::min(least, robot->m_MinCharRating);
        most = std::max(most, robot->m_MaxCharRating);
    }
    const PlayerData* player = PlayerData::Instance;
    int levels = player ? int(player->m_XpLevels->XpCurveBaseData.size()) : 0;
    float byLevel = levels > 1 ? float(player->m_XpLevels->m_CurrentXpLevel - 1) / float(levels - 1) : 0;
    float byRating = most > least ? (PlayerRating() - least) / (most - least) : 0;
    return byLevel * rules.XpLevelWeight + byRating * rules.AvgRatingWeight +
           rules.EpCompWeight * float(m_totalEpisodesPlayed) * 0.01f;
}

float StoryModeProgressionData::CalculateDifficultyMultiplier(eDifficulty difficulty) const {
    const auto& rows = Rules().EpisodeConfig.DifficultyConfig;
    if (std::size_t(Number(difficulty)) >= rows.size()) return 0;
    const OPPONENT_GENERATION_CONFIG& row = rows[std::size_t(Number(difficulty))];
    Team* team = PlayerData::Instance ? PlayerData::Instance->m_teamSystem->GetTeam(eGameMode::STORY_MODE) : nullptr;
    int slots = team ? team->GetUnlockedSlotCount() : 0;
    float min = slots <= 3   ? row.DiffMinMultiplier
                : slots == 4 ? row.DiffMinMultiplier_4Slot
                             : row.DiffMinMultiplier_5Slot;
    float max = slots <= 3   ? row.DiffMaxMultiplier
                : slots == 4 ? row.DiffMaxMultiplier_4Slot
                             : row.DiffMaxMultiplier_5Slot;
    return min + (max - min) * CalculateDifficultyPercentage();
}
