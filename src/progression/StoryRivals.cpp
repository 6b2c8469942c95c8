#include "config/GameVariables.h"
#include "core/MatchTypes.h"
#include "core/TextRecord.h"
#include "engine/base/Random.h"
#include "engine/base/Sort.h"
#include "player/PlayerData.h"
#include "player/items/Gacha.h"
#include "player/items/PrizeWorth.h"
#include "player/items/RewardTables.h"
#include "player/items/RwdData.h"
#include "player/items/Warehouse.h"
#include "player/items/XpLevels.h"
#include "progression/EpisodeData.h"
#include "progression/MapEvents.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharMasterCollection.h"
#include "robots/ItemBase.h"

// Each season of the default story but the first has a rival. The player chooses one of three robots, each with its own
// reward, and meets it in the season's last fight.

void StoryModeRivalCacheData::Init(const std::vector<eCharacterNames>& ids, eRarity rarity) {
    Choices.clear();
    Rewards.clear();
    auto& robots = CharMasterCollection::Instance();
    for (eCharacterNames id : ids) {
        eRarity own = rarity;  // lowered below, because not every robot exists in each rarity
        while (own > eRarity::STAR_1 && !robots.GetCharacterValid(id, own)) own = eRarity(Number(own) - 1);
        Choices.emplace_back(id, own);
        Rewards.push_back(InitReward(id));
    }
}

Reward StoryModeRivalCacheData::InitReward(eCharacterNames id) {
    auto items = Warehouse::Instance().MyStoryModeRewardData->GetStoryRivalRewards(3);
    eRarity lowest = CharMasterCollection::Instance().GetLowestRarityForID(id);
    if (lowest != eRarity::NONE) items.emplace_back(id, lowest);
    for (RewardItem& item : items) item.m_probability = 1;
    ReplaceSpareDrops(items);
    StableSort(items, {}, [](auto& item) { return ItemBase::GetItemOrder(item.m_ItemCategory); });
    return Reward(std::move(items));
}

bool StoryModeRivalCacheData::Find(eCharacterNames id) const {
    return std::ranges::count(Choices, id, &SquadInfo::ID) > 0;
}

const Reward* StoryModeRivalCacheData::GetReward(eCharacterNames id) const {
    auto choice = std::ranges::find(Choices, id, &SquadInfo::ID);
    return choice == Choices.end() ? nullptr : GetReward(int(choice - Choices.begin()));
}

const Reward* StoryModeRivalCacheData::GetReward(int index) const {
    return index >= 0 && std::size_t(index) < Rewards.size() ? &Rewards[std::size_t(index)] : nullptr;
}

std::string StoryModeRivalCacheData::Pack(int storyIndex) const {
    if (storyIndex >= 0) return {};
    std::vector<std::string> rewards;
    for (const Reward& reward : Rewards) rewards.push_back(RwdData::PackRewards(reward.m_ItemList));
    return TextRecord::PackList(Choices, "$", "#") + "!" + engine::Join(rewards, "$");
}

StoryModeRivalCacheData StoryModeRivalCacheData::Load(std::string_view data) {
    StoryModeRivalCacheData rivals;
    std::size_t end = data.find('!');
    TextRecord::LoadList(data.substr(0, end), rivals.Choices, "$", "#");
    if (end == data.npos) return rivals;
    TextRecord::ForEachPiece(data.substr(end + 1), "$", [&](std::string_view piece) {
        rivals.Rewards.emplace_back(RwdData::UnPackRewards(piece));
    });
    return rivals;
}

namespace {

// Draws a robot that is available and isn't a candidate yet. If 999 tries give none, returns the robot that was drawn
// last.
eCharacterNames DrawRival(const std::vector<eCharacterNames>& known) {
    eCharacterNames drawn = eCharacterNames::None;
    for (int tries = 0; tries < 999; ++tries) {
        auto item = RewardItemOption::GetGachaItemForReward(eGachaItemPoolType::STORY_RIVAL_POOL);
        if (!item) return drawn;
        drawn = eCharacterNames(item->m_subType1);
        bool valid = CharMasterCollection::Instance().GetCharacterValid(drawn, eRarity(item->m_subType2));
        if (valid && std::ranges::count(known, drawn) == 0) return drawn;
    }
    return drawn;
}

}  // namespace

void StoryModeProgressionData::GenerateRivalsForNewSeason() {
    if (story_ >= 0) return;
    m_currentRivalCharacter = eCharacterNames::None;
    m_currentRivalRarity = eRarity::NONE;
    std::vector<eCharacterNames> rivals;
    for (int i = 0; i < 3; ++i)
        if (eCharacterNames rival = DrawRival(rivals); rival != eCharacterNames::None) rivals.push_back(rival);
    eRarity rarity = std::min(std::max(eRarity::STAR_2, GetMaxRarityForOpponent(eDifficulty::EASY)),
                              CharMasterCollection::Instance().GetMaxRarityForWhichCharEnabled(true));
    m_currentRivalData.Init(rivals, rarity);
}

void StoryModeProgressionData::AssignRivalForNewSeason(int index, bool isChosen) {
    if (CurrentRivalCharacterValid()) return;
    SquadInfo rival = GetRivalChoice(index);
    if (!rival.Valid()) rival = {eCharacterNames::UNIT_K7R, eRarity::STAR_1};
    m_currentRivalCharacter = rival.ID;
    m_currentRivalRarity = rival.Rarity;
    if (!IsDynamicEpisodeGenerationStarted()) PlaceRival(GetRivalRewardForID(rival.ID));
    if (isChosen) MapEvents::OnRivalChosen(*this);
}

// Replaces an opponent by another robot of similar strength.
void StoryModeProgressionData::ReplaceOpponent(int episode, int difficulty, int node, SquadInfo robot, int fight,
                                               int index) {
    auto opponent = GetSeason()->GetEpisode(episode)->GetNode(difficulty, node)->GetOpponent(fight, index);
    // The rating without the factor that applies to all opponents on this map, because the new robot gets that, too.
    float rating = opponent->MakeDetails()->m_CharRating;
    opponent->Replace(robot.ID, robot.Rarity);
    opponent->MatchRating(rating);
    DifficultyProgressionData* saved = GetDifficultyData(m_currentSeasonIndex, episode, difficulty);
    NodeProgressionData* at = saved ? saved->GetNode(node) : nullptr;
    if (!at || fight >= std::ssize(at->m_fightDataList)) return;
    auto& opponents = at->m_fightDataList[std::size_t(fight)].m_opponentDataList;
    if (index < std::ssize(opponents)) opponents[std::size_t(index)].SetOpponent(*opponent);
}

// A robot that isn't on this map yet: `other`, or else a random one of the same rarity. If there is none, `other` comes
// twice.
static SquadInfo Replacement(const EpisodeDifficulty& map, SquadInfo other) {
    std::vector<eCharacterNames> there;
    for (const auto& node : map.Nodes)
        for (const auto& opponent : node->GetAllOpponentsList()) there.push_back(opponent->m_eName);
    if (std::ranges::count(there, other.ID) == 0) return other;
    auto robot = CharMasterCollection::Instance().GetRandomCharacterByRarity(other.Rarity, there);
    return robot ? robot->Info() : other;
}

static SquadInfo WithFewStars(SquadInfo robot, float rating) {
    for (int rarity = 0; rarity < Number(robot.Rarity); ++rarity)
        if (auto known = CharMasterCollection::Instance().GetCharacter(robot.ID, eRarity(rarity));
            known && known->m_MaxCharRating >= rating)
            return known->Info();
    return robot;
}

static void RemoveLinesAboutRival(const EpisodeNode& node, NodeFight& his, eCharacterNames rival) {
    std::erase_if(his.m_narrationNodeList, [rival](const NarrationNode& line) {
        return line.m_speakerType == eSpeakerType::OPPONENT || NameOf(line.m_speakerType) == NameOf(rival);
    });
    if (node.GetAllOpponentsList().size() < 2) return;
    for (const auto& fight : node.m_nodeFightList)
        std::erase_if(fight->m_narrationNodeList, [](const NarrationNode& line) {
            return line.m_speakerType == eSpeakerType::Vesper_Lux || line.m_speakerType == eSpeakerType::Bruno_Volt;
        });
}

// The player is to meet the rival only in the season's last fight. So this replaces the same robot in all other fights
// of the season on this difficulty.
void StoryModeProgressionData::TakeAwayRival(int difficulty, SquadInfo other) {
    auto season = GetSeason();
    for (int episode = 0; episode < int(season->m_episodeData.size()); ++episode)
        for (int i = 0; EpisodeNode* node = season->GetEpisode(episode)->GetNode(difficulty, i); ++i)
            for (int fight = 0; fight < std::ssize(node->m_nodeFightList); ++fight)
                for (int k = 0; auto opponent = node->GetOpponent(fight, k); ++k) {
                    if (opponent->m_eName != m_currentRivalCharacter) continue;
                    SquadInfo robot = Replacement(season->GetEpisode(episode)->GetDifficulty(difficulty), other);
                    ReplaceOpponent(episode, difficulty, i, WithFewStars(robot, opponent->MakeDetails()->m_CharRating),
                                    fight, k);
                    RemoveLinesAboutRival(*node, *node->m_nodeFightList[std::size_t(fight)], m_currentRivalCharacter);
                }
}

void StoryModeProgressionData::PlaceRival(const Reward* reward) {
    auto season = GetSeason();
    int last = int(season->m_episodeData.size()) - 1;
    auto episode = season->GetEpisode(last);
    for (int d = 0; episode && d < episode->GetValidDifficultyCount(); ++d) {
        EpisodeDifficulty& map = episode->GetDifficulty(d);
        if (reward) map.m_difficultyReward.AddRewardToReward(*reward);
        auto opponent = map.Nodes.back()->GetOpponent(0, 0);
        if (!opponent) continue;
        if (opponent->m_eName != m_currentRivalCharacter)
            TakeAwayRival(d, {opponent->m_eName, opponent->m_eRarityType});
        ReplaceOpponent(last, d, int(map.Nodes.size()) - 1, {m_currentRivalCharacter, m_currentRivalRarity});
    }
}

void StoryModeProgressionData::AssignRandomRivalForNewSeason() {
    AssignRivalForNewSeason(Random::Game.Range(0, int(m_currentRivalData.Choices.size())));
}

SquadInfo StoryModeProgressionData::GetRivalChoice(int index) const {
    bool there = index >= 0 && std::size_t(index) < m_currentRivalData.Choices.size();
    return there ? m_currentRivalData.Choices[std::size_t(index)] : SquadInfo();
}

bool StoryModeProgressionData::GetIsRivalID(eCharacterNames id) const {
    if (m_currentRivalCharacter != eCharacterNames::None) return id == m_currentRivalCharacter;
    return m_currentRivalData.Find(id);
}

float StoryModeProgressionData::GetRatingToMeet() {
    const PlayerData* player = PlayerData::Instance;
    if (!player) return 0;
    constexpr int Beginner = 4;  // up to this account level, the rating follows only from the player's robots
    float aLevel = GameVariables::Instance().StoryModeConfig.EpisodeConfig.LeastRatingByLevel;
    // The highest rating that a level can ask for.
    float most = CharMasterCollection::Instance().StrongestRating() /
                 GameVariables::Instance().TeamConstants.tRatingStoryHardMultiplierMax;
    return std::max(player->m_averageRatingTopChars,
                    std::min(aLevel * float(player->m_XpLevels->m_CurrentXpLevel - Beginner), most));
}

eRarity StoryModeProgressionData::GetMaxRarityForOpponent(eDifficulty difficulty) {
    const auto& rows = GameVariables::Instance().StoryModeConfig.EpisodeConfig.DifficultyConfig;
    if (std::size_t(Number(difficulty)) >= rows.size()) return eRarity::STAR_1;
    const std::vector<float>& starts = rows[std::size_t(Number(difficulty))].StarRatingStartSeason;
    for (int i = std::min(int(starts.size()), Number(eRarity::MAX)) - 1; i >= 0; --i) {
        float start = starts[std::size_t(i)];
        if (start != -1 && start <= GetRatingToMeet()) return eRarity(i);
    }
    return eRarity::STAR_1;
}
