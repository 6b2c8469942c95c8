#pragma once
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class UIFeed;
enum class eCharacterNames : int;
enum class eRarity : int;

// What the parts of the home screen tell it.
struct PanelMenuHomeEvents {
    using Feed = Ptr<UIFeed>;
    static Event<eCharacterNames, eRarity, const Feed&> OnCharacterFeatureEvent;  // this robot is in the news
    static Event<const Feed&> OnFeedSelectEvent;
    static Event<int /*direction*/, bool /*by itself*/> OnFeedNextEvent;
    static Event<const std::vector<Feed>&> OnFeedRefreshEvent;
};
