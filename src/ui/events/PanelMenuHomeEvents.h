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

// A "feed" is a news item.
struct PanelMenuHomeEvents {
    using Feed = Ptr<UIFeed>;
    // The robot that the news is about; None if there is none.
    static Event<eCharacterNames, eRarity, const Feed&> OnCharacterFeatureEvent;
    static Event<const Feed&> OnFeedSelectEvent;
    static Event<int /*direction*/, bool /*automatic*/> OnFeedNextEvent;
    static Event<const std::vector<Feed>&> OnFeedRefreshEvent;

    static inline Event<const Feed&> OnFeedOpened;
    static inline Event<int /*news*/, int /*times*/> OnFeedSeen;  // for news about which the developers want statistics
    static inline Event<const PlayerProfileData&, const std::string& /*id of another player, or empty*/> OnProfileShown;
    static inline Event<bool /*true: for following a page, false: for linking an account*/, int /*gold*/>
        OnFriendshipRewarded;
    static inline Event<> OnFreeLootPressed;
    static inline Event<const CharacterDetails&> OnRobotPressed;
    static inline Event<const StoreDataItem&> OnOfferPressed;

    // Set when the game starts anew to use changed balancing files: the player then doesn't get the opening messages
    // again.
    static inline bool sessionRelaunch = false;
};
