#pragma once
#include <string>
#include <vector>

#include "engine/base/Fields.h"
#include "progression/ProgressionTypes.h"

// Who may say what around the story's fights, and how often.

struct EpisodeNarrationAttributes {
    eFightType m_FightType = eFightType::FIGHT_1v1;
    eMatchType m_MatchType = eMatchType::STANDARD;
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
class EpisodeNarrationData {  // of the fights within an episode
public:
    std::vector<StoryEpisodeDetails> m_Stories;
    FIELDS(m_Stories)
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
class SeasonNarrationData {  // of an episode's first fight
public:
    std::vector<StorySeasonDetails> m_Stories;
    FIELDS(m_Stories)
};
