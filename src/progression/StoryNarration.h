#pragma once
#include <string>
#include <vector>

#include "core/ProgressionTypes.h"
#include "engine/base/Ptr.h"
#include "robots/CharacterNarrationData.h"

enum class eFightType : int;
enum class eMatchType : int;

// Lines of dialogue for a story, by speaker.
struct StoryLineData {
    eStoryLineTypes m_storyLineType = eStoryLineTypes::STORY_1;
    std::vector<CharacterNarrationData> m_characterList;
    FIELDS(m_storyLineType, m_characterList)
};
class NarrationData {
public:
    std::vector<StoryLineData> m_storyLineDataList;
    FIELDS(m_storyLineDataList)

    static Ptr<const NarrationData> Shipped();
    const StoryLineData* GetStoryLineData(eStoryLineTypes type) const;  // null when there is none
};

struct EpisodeNarrationAttributes {
    eFightType m_FightType{};
    eMatchType m_MatchType{};
    float m_Probability = 100;  // percent
    std::vector<std::string> m_MessageList;
    FIELDS(m_FightType, m_MatchType, m_Probability, m_MessageList)
};
struct EpisodeSpeakerDetails {
    eSpeakerType m_SpeakerType = eSpeakerType::NONE;
    std::vector<EpisodeNarrationAttributes> m_Attributes;
    FIELDS(m_SpeakerType, m_Attributes)
};
struct StoryEpisodeDetails {
    eStoryLineTypes m_storyLineType = eStoryLineTypes::STORY_1;
    std::vector<EpisodeSpeakerDetails> m_Details;
    FIELDS(m_storyLineType, m_Details)
};
// Lines of dialogue for all nodes of an episode but the first.
class EpisodeNarrationData {
public:
    std::vector<StoryEpisodeDetails> m_Stories;
    FIELDS(m_Stories)

    static Ptr<const EpisodeNarrationData> Shipped();
};

struct SeasonNarrationAttributes {
    NarrationCategory m_Category = NarrationCategory::Season_Generic;
    float m_Probability = 100;
    std::vector<std::string> m_MessageList;
    FIELDS(m_Category, m_Probability, m_MessageList)
};
struct SeasonSpeakerDetails {
    eSpeakerType m_SpeakerType = eSpeakerType::NONE;
    std::vector<SeasonNarrationAttributes> m_Attributes;
    FIELDS(m_SpeakerType, m_Attributes)
};
struct StorySeasonDetails {
    eStoryLineTypes m_storyLineType = eStoryLineTypes::STORY_1;
    std::vector<SeasonSpeakerDetails> m_Details;
    FIELDS(m_storyLineType, m_Details)
};
// Lines of dialogue for the first node of an episode.
class SeasonNarrationData {
public:
    std::vector<StorySeasonDetails> m_Stories;
    FIELDS(m_Stories)

    static Ptr<const SeasonNarrationData> Shipped();
};
