#pragma once
#include <functional>
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_Item;
class QV_Login;
class QV_Session;
class QV_User;
class QV_UserInventory;
struct QV_ProfileScores;

ENUM(eInventoryAPI, None, GlobalInventoryFetched, UserInventoryFetched, UserInventoryUpdated, UserItemCredited,
     UserItemDebited, UserItemDataUpdated)

// Between those who learn of an online outcome and the screens that react to it.
struct AsyncMessageManager {
    using Text = const std::string&;
    using Tag = const std::string&;

    // --- asked of the host, which opens the popups
    static Event<Callback<Text /*name*/>, bool /*without the social button*/> ShowLoginPopUpEvent;
    static Event<Text /*title*/, Text /*message*/> ShowLoginMessageEvent, ShowDisplayNameChoiceEvent;
    static Event<Text, Text, Tag> ShowLoginMessageEventWithTag;
    static Event<const List<QV_Login>&> ShowProfileSelectionEvent;
    static Event<Ptr<QV_Login>> ShowUserChoiceSelectionEvent;
    static Event<QV_Login_Type, Ptr<QV_Login>> SyncSocialAccount;

    // --- told to the screens
    static Event<QV_Login_Type, Tag, bool /*success*/> LinkingSocialAccount;
    static Event<Text /*name*/> AsyncUserNameEvent;
    static Event<> AsyncLoginCreatedEvent;
    static Event<Text, Tag> MatchMakingFailureEvent, GetMatchLogsFailureEvent, SendsessionFailureEvent;
    static Event<Ptr<QV_User>, Tag> MatchMakingSuccessEvent;
    static Event<const List<QV_Session>&, Tag> GetMatchLogsSuccessEvent;
    static Event<bool, Tag> SendsessionSuccessEvent;
    static Event<Ptr<QV_Session>> SelectOpponentEvent;
    static Event<Ptr<QV_User>, const TextMap&, Text /*version*/, Tag> GetUserSaveDataSuccessEvent;
    static Event<Text, Tag> GetUserSaveDataFailureEvent, UpdateUserSaveDataFailureEvent;
    static Event<Text /*user*/, Tag> UpdateUserSaveDataSuccessEvent;
    static Event<bool, Tag> UpdateProfileScoresSuccessEvent;
    static Event<Ptr<QV_ProfileScores>, Tag> GetProfileScoresSuccessEvent;
    static Event<Text, Tag> UpdateProfileScoresFailureEvent, GetProfileScoresFailureEvent;
    static Event<eInventoryAPI, bool /*success*/, Ptr<QV_UserInventory>, Ptr<QV_Item>> AsyncUserInventoryEvent;
};
