#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class CharacterDetails;
class PlayerProfileData;
class StoreDataItem;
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

    // What the player does there.
    static inline Event<const Feed&> OnFeedOpened;
    static inline Event<int /*news*/, int /*times*/> OnFeedSeen;  // that the makers want to know about
    static inline Event<const PlayerProfileData&, const std::string& /*whose, if not his own*/> OnProfileShown;
    static inline Event<bool /*for following, else for his account*/, int /*gold*/> OnFriendshipRewarded;
    static inline Event<> OnFreeLootPressed;
    static inline Event<const CharacterDetails&> OnRobotPressed;
    static inline Event<const StoreDataItem&> OnOfferPressed;

    // The program starts over for new rules alone: the session goes on, and what he has heard he needn't hear again.
    static inline bool sessionRelaunch = false;
};
