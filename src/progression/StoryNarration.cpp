#include "progression/StoryNarration.h"

#include <algorithm>

#include "core/MatchTypes.h"
#include "engine/base/Random.h"
#include "engine/resources/RecordAsset.h"
#include "fight/match/MatchKinds.h"
#include "progression/NodeFight.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/MessageTypes.h"

RECORD_ASSET(NarrationData)
RECORD_ASSET(EpisodeNarrationData)
RECORD_ASSET(SeasonNarrationData)

namespace {

template <class T>
Ptr<const T> Load(const char* path) {
    auto shipped = Resources::Load<T>(path);
    return shipped ? shipped : Make<const T>();
}

// Each speaker says one line at most. The first kind of lines that fits the fight and passes its chance gives a random
// line that the episode hasn't used yet.
template <class Speakers, class Test>
void Say(NodeFight& fight, const Speakers& speakers, std::vector<std::string>& said, Test fits) {
    for (const auto& speaker : speakers)
        for (const auto& lines : speaker.m_Attributes) {
            if (!fits(lines) || lines.m_MessageList.empty() || lines.m_Probability <= Random::Game.Range(0, 100))
                continue;
            std::vector<int> fresh;
            for (int i = 0; i < int(lines.m_MessageList.size()); ++i)
                if (std::ranges::count(said, lines.m_MessageList[std::size_t(i)]) == 0) fresh.push_back(i);
            if (fresh.empty()) break;
            int line = Random::Game.Pick(fresh);
            said.push_back(lines.m_MessageList[std::size_t(line)]);
            fight.m_narrationNodeList.push_back({speaker.m_SpeakerType, eMessageType(line)});
            break;
        }
}

}  // namespace

Ptr<const NarrationData> NarrationData::Shipped() { return Load<NarrationData>("20_Narration/NarrationData"); }
Ptr<const EpisodeNarrationData> EpisodeNarrationData::Shipped() {
    return Load<EpisodeNarrationData>("20_Narration/EpisodeNarrationData_TEST");
}
Ptr<const SeasonNarrationData> SeasonNarrationData::Shipped() {
    return Load<SeasonNarrationData>("20_Narration/SeasonNarrationData_TEST");
}

const StoryLineData* NarrationData::GetStoryLineData(eStoryLineTypes type) const {
    auto found = std::ranges::find(m_storyLineDataList, type, &StoryLineData::m_storyLineType);
    return found == m_storyLineDataList.end() ? nullptr : &*found;
}

void StoryModeProgressionData::AssignNarrationData(NodeFight& fight, int node, bool isLastOfSeason,
                                                   bool isFirstOfSeason, std::vector<std::string>& said) {
    if (node > 0) {
        auto data = EpisodeNarrationData::Shipped();
        if (data->m_Stories.empty()) return;
        auto speakers = data->m_Stories[0].m_Details;
        speakers.resize(std::min<std::size_t>(3, speakers.size()));
        return Say(fight, speakers, said, [&](const EpisodeNarrationAttributes& lines) {
            return lines.m_FightType == fight.m_fightType && lines.m_MatchType == fight.m_matchType;
        });
    }
    auto data = SeasonNarrationData::Shipped();
    if (data->m_Stories.empty()) return;
    Say(fight, data->m_Stories[0].m_Details, said, [&](const SeasonNarrationAttributes& lines) {
        return (isFirstOfSeason && lines.m_Category == NarrationCategory::Season_Intro) ||
               (isLastOfSeason && lines.m_Category == NarrationCategory::Season_Outro) ||
               (!isFirstOfSeason && !isLastOfSeason && lines.m_Category == NarrationCategory::Season_Generic);
    });
}
