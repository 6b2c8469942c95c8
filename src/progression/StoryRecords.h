#pragma once
#include <vector>

#include "engine/base/Ptr.h"

class StoryModeProgressionData;

struct StoryRecords {
    static inline StoryRecords* Instance = nullptr;

    Ptr<StoryModeProgressionData> m_storyMode;                  // the default story
    std::vector<Ptr<StoryModeProgressionData>> m_storyModeExt;  // the extended stories, called tours

    Ptr<StoryModeProgressionData> GetStoryModeData(int index) const {  // below 0: the default story
        return index < 0 ? m_storyMode : m_storyModeExt.at(std::size_t(index));
    }
    bool GetStoryModeDataValid(int index) const { return index >= 0 && index < GetExtStoryCount(); }
    int GetExtStoryCount() const { return int(m_storyModeExt.size()); }
    void AddExtendedStory(Ptr<StoryModeProgressionData> story) { m_storyModeExt.push_back(std::move(story)); }
};
