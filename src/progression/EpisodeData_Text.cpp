#include "core/TextRecord.h"
#include "progression/EpisodeData.h"
#include "progression/PieceReader.h"

// Maps as text. Nothing in it is escaped: each kind of record has a separator of its own.

namespace {

constexpr std::string_view Version = "~v2";
constexpr int OldDifficulties = 3;  // in a text without a version
constexpr int MostNodes = 1000;
constexpr int MostGroupMaps = 13;

void PackItems(std::string& text, const Reward& reward) {
    text += TextRecord::JoinEnded("3;", reward.m_ItemList.size());
    for (const RewardItem& item : reward.m_ItemList) text += item.Pack() + "3;";
}

Result<void> ReadMap(EpisodeDifficulty& map, int index, PieceReader& pieces) {
    TRY(map.Load(pieces.Next()));
    if (map.m_targetRating < 1) map.m_targetRating = map.GetTargetRating(eDifficulty(index));
    return {};
}
Result<void> ReadGroupMap(EpisodeDifficulty& map, int index, PieceReader& pieces) {
    TRY(ReadMap(map, index, pieces));
    pieces.Read(map.m_RecommendedUserCount);
    map.m_EntryEligibilty.LoadEntryData(pieces.Next());
    pieces.Read(map.m_DiffBG);
    pieces.Read(map.m_diffMultiplier);
    return {};
}

}  // namespace

std::string EpisodeData::Pack() const {
    int count = GetValidDifficultyCount();
    std::string text = fmt::format("{}{}2;", Version, count);
    for (int i = 0; i < count; ++i) text += GetDifficulty(i).Pack() + "2;";
    return text + TextRecord::JoinEnded("2;", m_traversalCost, m_episodeShards, m_storyLine, m_episodeName, m_arenaType,
                                        m_showType, m_costDebitFrequencey);
}

Result<void> EpisodeData::Load(std::string_view data) {
    if (data.empty()) return {};
    PieceReader pieces(data, "2;");
    int count = OldDifficulties;
    if (std::string_view first = data.substr(0, data.find("2;")); first.find(Version) != first.npos) {
        count = ParseInt(first.substr(first.find(Version) + Version.size()), OldDifficulties);
        pieces.Next();
    }
    if (count < 0 || std::size_t(count) > m_difficulty.size()) return Fail("the map has {} difficulties", count);

    std::vector<EpisodeDifficulty> read(m_difficulty.size());
    for (int i = 0; i < count && pieces.HasMore(); ++i) TRY(ReadMap(read[std::size_t(i)], i, pieces));
    if (std::ranges::none_of(read, &EpisodeDifficulty::IsValid)) return Fail("the map has no nodes");
    m_difficulty = std::move(read);
    pieces.Read(m_traversalCost);
    pieces.Read(m_episodeShards);
    pieces.Read(m_storyLine);
    pieces.Read(m_episodeName);
    m_episodeName = engine::Replace(m_episodeName, "(Clone)", "");  // older saves have this at the end
    pieces.Read(m_arenaType);
    pieces.Read(m_showType);
    pieces.Read(m_costDebitFrequencey);
    ReplaceDisabledOpponents();
    return {};
}

Result<void> EpisodeData::LoadBattleGroups(std::string_view data) {
    PieceReader pieces(data, "2;");
    int count = 0;
    pieces.Read(count);
    if (count < 1 || count > MostGroupMaps) return Fail("the groups have {} maps", count);
    std::vector<EpisodeDifficulty> read(std::max(m_difficulty.size(), std::size_t(count)));
    for (int i = 0; i < count && pieces.HasMore(); ++i) TRY(ReadGroupMap(read[std::size_t(i)], i, pieces));
    if (std::ranges::none_of(read, &EpisodeDifficulty::IsValid)) return Fail("the groups' maps have no nodes");
    m_difficulty = std::move(read);
    pieces.Read(m_traversalCost);
    pieces.Read(m_arenaType);
    pieces.Read(m_battleGroupCount);
    pieces.Read(m_usersPerBattleGroup);
    pieces.Next();  // skips the hours of a set, which come from the balancing values
    pieces.Read(m_restrictionPercentage);
    pieces.Read(m_battleGroupCompletionPoint);
    pieces.Next();  // skips the points for a fight, which depend on the damage
    for (int i = 0; i < count; ++i) {
        pieces.ReadItems(GetDifficulty(i).m_conquerorReward);
        pieces.ReadItems(GetDifficulty(i).m_percentageCompletionReward);
    }
    ReplaceDisabledOpponents();
    return {};
}

std::string EpisodeDifficulty::Pack() const {
    std::string text = TextRecord::JoinEnded("3;", Nodes.size());
    for (const auto& node : Nodes) text += node->Pack() + "3;";
    PackItems(text, m_difficultyReward);
    text += TextRecord::JoinEnded("3;", m_targetRating, m_traversalCost_Override);
    PackItems(text, m_completionReward);
    return text + TextRecord::JoinEnded("3;", m_dynamicAbility.PackData(), m_ScorePointData.MatchPoints,
                                        m_ScorePointData.CompletionPoints, m_warningType, m_targetDifficulty,
                                        m_entyCost_Override);
}

Result<void> EpisodeDifficulty::Load(std::string_view data) {
    if (data.empty()) return {};
    if (int count = ParseInt(data.substr(0, data.find("3;"))); count < 0 || count > MostNodes)
        return Fail("a difficulty has {} nodes", count);
    PieceReader pieces(data, "3;");
    Nodes.clear();
    pieces.ReadList([this](std::string_view piece) {
        if (piece.empty()) return;
        auto node = Nodes.emplace_back(Make<EpisodeNode>());
        node->Load(piece);
        node->m_id = int(Nodes.size()) - 1;
    });
    pieces.ReadItems(m_difficultyReward);
    pieces.Read(m_targetRating);
    pieces.Read(m_traversalCost_Override);
    pieces.ReadItems(m_completionReward);
    m_dynamicAbility.LoadData(pieces.Next());
    pieces.Read(m_ScorePointData.MatchPoints);
    pieces.Read(m_ScorePointData.CompletionPoints);
    pieces.Read(m_warningType);
    pieces.Read(m_targetDifficulty);
    pieces.Read(m_entyCost_Override);
    return {};
}

// ---- What an extended story changes on its maps ----

std::string EpisodeData::Pack_ExtendedStory() const {
    std::string text;
    for (int i = 0; i < GetValidDifficultyCount(); ++i) text += GetDifficulty(i).Pack_ExtendedStory() + "2;";
    return text;
}

void EpisodeData::Load_ExtendedStory(std::string_view data) {
    PieceReader pieces(data, "2;");
    for (int i = 0; i < GetValidDifficultyCount() && pieces.HasMore(); ++i) {
        EpisodeDifficulty& difficulty = GetDifficulty(i);
        difficulty.Load_ExtendedStory(pieces.Next());
        if (difficulty.m_targetRating < 1) difficulty.m_targetRating = difficulty.GetTargetRating(eDifficulty(i));
    }
}

std::string EpisodeDifficulty::Pack_ExtendedStory() const {
    std::string text;
    for (const auto& node : Nodes) text += node->Pack_ExtendedStory() + "3;";
    PackItems(text, m_difficultyReward);
    PackItems(text, m_completionReward);
    return text + TextRecord::JoinEnded("3;", m_warningType);
}

void EpisodeDifficulty::Load_ExtendedStory(std::string_view data) {
    std::size_t places = 0;  // if an update has changed the number of nodes, the map's file holds
    TextRecord::ForEachPiece(data, "3;", [&](std::string_view piece) { places += piece.find("4;") != piece.npos; });
    if (data.empty() || places != Nodes.size()) return;
    PieceReader pieces(data, "3;");
    for (const auto& node : Nodes) node->Load_ExtendedStory(pieces.Next());
    m_difficultyReward.m_ItemList.clear();
    m_completionReward.m_ItemList.clear();
    pieces.ReadItems(m_difficultyReward);
    pieces.ReadItems(m_completionReward);
    pieces.Read(m_warningType);
}
