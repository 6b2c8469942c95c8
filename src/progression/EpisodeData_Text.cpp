#include "core/TextRecord.h"
#include "progression/EpisodeData.h"

// Maps as text. Each kind of record has a separator of its own.

namespace {

constexpr std::string_view Version = "~v2";
constexpr int OldDifficulties = 3;  // number of maps in a text without a version
constexpr int MostNodes = 1000;
constexpr int MostGroupMaps = 13;

Result<void> ReadMap(EpisodeDifficulty& map, int index, TextRecord::Fields& text) {
    TRY(map.Load(text.Next()));
    if (map.m_targetRating < 1) map.m_targetRating = map.GetTargetRating(eDifficulty(index));
    return {};
}
Result<void> ReadGroupMap(EpisodeDifficulty& map, int index, TextRecord::Fields& text) {
    TRY(ReadMap(map, index, text));
    text(map.m_RecommendedUserCount);
    map.m_EntryEligibilty.LoadEntryData(text.Next());
    text(map.m_DiffBG, map.m_diffMultiplier);
    return {};
}

}  // namespace

std::string EpisodeData::Pack() const {
    int count = GetValidDifficultyCount();
    std::string text = fmt::format("{}{}2;", Version, count);
    for (int i = 0; i < count; ++i) text += GetDifficulty(i).Pack() + "2;";
    return text + TextRecord::Pack(*this, "2;");
}
void EpisodeData::Saved(TextRecord::Fields& text) {
    text(m_traversalCost, m_episodeShards, m_storyLine, m_episodeName, m_arenaType, m_showType, m_costDebitFrequencey);
}

Result<void> EpisodeData::Load(std::string_view data) {
    if (data.empty()) return {};
    TextRecord::Fields text(data, "2;");
    int count = OldDifficulties;
    if (std::string_view first = data.substr(0, data.find("2;")); first.find(Version) != first.npos) {
        count = ParseInt(first.substr(first.find(Version) + Version.size()), OldDifficulties);
        text.Next();
    }
    if (count < 0 || std::size_t(count) > m_difficulty.size()) return Fail("the map has {} difficulties", count);

    std::vector<EpisodeDifficulty> read(m_difficulty.size());
    for (int i = 0; i < count && text.HasMore(); ++i) TRY(ReadMap(read[std::size_t(i)], i, text));
    if (std::ranges::none_of(read, &EpisodeDifficulty::IsValid)) return Fail("the map has no nodes");
    m_difficulty = std::move(read);
    Saved(text);
    m_episodeName = engine::Replace(m_episodeName, "(Clone)", "");
    ReplaceDisabledOpponents();
    return {};
}

Result<void> EpisodeData::LoadBattleGroups(std::string_view data) {
    TextRecord::Fields text(data, "2;");
    int count = 0;
    text(count);
    if (count < 1 || count > MostGroupMaps) return Fail("the groups have {} maps", count);
    std::vector<EpisodeDifficulty> read(std::max(m_difficulty.size(), std::size_t(count)));
    for (int i = 0; i < count && text.HasMore(); ++i) TRY(ReadGroupMap(read[std::size_t(i)], i, text));
    if (std::ranges::none_of(read, &EpisodeDifficulty::IsValid)) return Fail("the groups' maps have no nodes");
    m_difficulty = std::move(read);
    text(m_traversalCost, m_arenaType, m_battleGroupCount, m_usersPerBattleGroup);
    text.Next();  // skips the length of the event's sets, in hours
    text(m_restrictionPercentage, m_battleGroupCompletionPoint);
    text.Next();  // skips the points for a fight
    for (int i = 0; i < count; ++i)
        text(GetDifficulty(i).m_conquerorReward.m_ItemList, GetDifficulty(i).m_percentageCompletionReward.m_ItemList);
    ReplaceDisabledOpponents();
    return {};
}

std::string EpisodeDifficulty::Pack() const { return TextRecord::Pack(*this, "3;"); }
void EpisodeDifficulty::Saved(TextRecord::Fields& text) {
    text(Nodes, m_difficultyReward.m_ItemList, m_targetRating, m_traversalCost_Override, m_completionReward.m_ItemList);
    text.With(m_dynamicAbility, &DynamicAbility::PackData, &DynamicAbility::LoadData);
    text(m_ScorePointData.MatchPoints, m_ScorePointData.CompletionPoints, m_warningType, m_targetDifficulty,
         m_entyCost_Override);
}
Result<void> EpisodeDifficulty::Load(std::string_view data) {
    if (int count = ParseInt(data.substr(0, data.find("3;"))); count < 0 || count > MostNodes)
        return Fail("a difficulty has {} nodes", count);
    TextRecord::Load(data, *this, "3;");
    for (std::size_t i = 0; i < Nodes.size(); ++i) Nodes[i]->m_id = int(i);
    return {};
}

std::string EpisodeData::Pack_ExtendedStory() const {
    std::string text;
    for (int i = 0; i < GetValidDifficultyCount(); ++i) text += GetDifficulty(i).Pack_ExtendedStory() + "2;";
    return text;
}

void EpisodeData::Load_ExtendedStory(std::string_view data) {
    TextRecord::Fields text(data, "2;");
    for (int i = 0; i < GetValidDifficultyCount() && text.HasMore(); ++i) {
        EpisodeDifficulty& difficulty = GetDifficulty(i);
        difficulty.Load_ExtendedStory(text.Next());
        if (difficulty.m_targetRating < 1) difficulty.m_targetRating = difficulty.GetTargetRating(eDifficulty(i));
    }
}

std::string EpisodeDifficulty::Pack_ExtendedStory() const {
    return TextRecord::Pack(*this, "3;", &EpisodeDifficulty::Changes);
}
void EpisodeDifficulty::Load_ExtendedStory(std::string_view data) {
    std::size_t places = 0;  // number of nodes in the text; if the map has another number, it stays as in its file
    TextRecord::ForEachPiece(data, "3;", [&](std::string_view piece) { places += piece.find("4;") != piece.npos; });
    if (places == Nodes.size()) TextRecord::Load(data, *this, "3;", &EpisodeDifficulty::Changes);
}
void EpisodeDifficulty::Changes(TextRecord::Fields& text) {
    for (const auto& node : Nodes) text.With(*node, &EpisodeNode::Pack_ExtendedStory, &EpisodeNode::Load_ExtendedStory);
    text(m_difficultyReward.m_ItemList, m_completionReward.m_ItemList, m_warningType);
}
