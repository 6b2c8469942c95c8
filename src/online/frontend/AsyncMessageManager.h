#pragma once
#include <functional>
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_Login;

// Between the login and the screens and popups that show how it goes.
struct AsyncMessageManager {
    using Text = const std::string&;
    using Tag = const std::string&;

    // Asked of the host, which opens the popups.
    static inline Event<Callback<Text /*name*/>, bool /*without the social button*/> ShowLoginPopUpEvent;
    static inline Event<Text /*title*/, Text /*message*/> ShowLoginMessageEvent;
    static inline Event<Text, Text, Tag> ShowLoginMessageEventWithTag;
    static inline Event<const List<QV_Login>&> ShowProfileSelectionEvent;
    static inline Event<Ptr<QV_Login>> ShowUserChoiceSelectionEvent;
    static inline Event<QV_Login_Type, Ptr<QV_Login>> SyncSocialAccount;

    static inline Event<Text /*name*/> AsyncUserNameEvent;  // told to the screens
};
