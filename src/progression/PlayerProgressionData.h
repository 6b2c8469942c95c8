#pragma once
#include <memory>

#include "engine/base/JsonForward.h"
#include "engine/base/Ptr.h"
#include "player/store/StoreRecords.h"
#include "progression/StoryRecords.h"
#include "progression/UnFinishedFightData.h"
#include "progression/events/EventRecords.h"
#include "progression/versus/PvPRecords.h"

class TutorialProgressionData;

class PlayerProgressionData : public StoreRecords, public StoryRecords, public EventRecords, public PvPRecords {
public:
    PlayerProgressionData();
    ~PlayerProgressionData();
    static PlayerProgressionData* Instance;

    Ptr<TutorialProgressionData> m_tutorial;
    Ptr<UnFinishedFightData> m_unFinishedFightData;

    void InitializeStoryMode();
    void InitializeStoryMode_Ext();

    engine::Json Pack() const;
    void Load(const engine::Json& saved);

private:
    void PackStories(engine::Json& saved) const;
    void LoadStories(const engine::Json& saved);
    template <class Visit>
    void ForEachText(Visit visit) const;
    // The save as it was read, to write back the fields that this version doesn't know.
    std::unique_ptr<engine::Json> kept_;
};
