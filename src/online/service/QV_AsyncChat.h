#pragma once
#include <memory>
#include <string>
#include <vector>

#include "online/chat/QV_ChatHandler.h"
#include "online/service/QV_AsyncTopic.h"

class QV_League;

// The chat. After joining, it reconnects by itself when the connection breaks or the player's alliance changes.
class QV_AsyncChat : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncChat> Instance;

    // Joins these rooms besides the player's own. "<clan_id>" in a name stands for the player's alliance.
    void JoinChatServer(const std::vector<std::string>& channels);
    void DisconnectChatServer();
    static void Hurry();
    // Null until the service has told the chat's address, also after a sign-in or a change of the player's name or
    // alliance.
    QV_ChatHandler* ChatHandler() const { return handler_.get(); }
    static bool IsConnected();
    template <class Say>
    static void TellOthers(Say say) {
        if (IsConnected()) say(*Instance->ChatHandler());
    }
    static void Ring(Text userName);
    bool SendChatMessage(const Ptr<QV_ChatChannel>& channel, Text message);
    bool SendChatMessage(Text userName, Text displayName, Text message);

    static inline Event<const List<QV_ChatChannel>&> OnJoinChatServerSuccessEvent;
    static inline Event<Ptr<QV_ChatChannel>> OnChatMessageReceivedEvent;  // also raised for the player's own messages
    // The users online in these rooms may have changed.
    static inline Event<const List<QV_ChatChannel>&> OnChatChannelsRefreshedEvent;
    // The user is offline, and the message couldn't be left on the service.
    static inline Event<Text /*user*/> OnChatMessageSentFailureEvent;
    static inline Event<Text /*before*/, Text /*now*/> OnNewNameEvent;
    static inline Event<> OnChatMultipleConnectionFound;  // the player's account is in use on another device
    static inline Event<> OnChatOtherDeviceAsked;
    // Another device of the player has saved its progress on the service.
    static inline Event<> OnChatOtherDeviceSaved;
    static inline Event<> OnChatServerFull;

    void FollowNewName(Text before, Text now);

    static inline Event<Ptr<QV_League>> OnRefreshLeagueLeaderboard;

    void Created() override;
    void Update() override;
    void Paused(bool paused) override;
    void Destroyed() override { handler_.reset(); }

private:
    void SignedOut() override;
    std::vector<std::string> Rooms(const std::vector<std::string>& wanted) const;
    void Ask();
    void OnJoined(ChatConnectionInfo info);

    std::unique_ptr<QV_ChatHandler> handler_;
    std::vector<std::string> wantedChannels_, toRing_;
    std::vector<std::pair<std::string, std::string>> newNames_;
    bool isWanted_ = false, isJoining_ = false, isFull_ = false;
    double nextStep_ = 0, nextTry_ = 0;
    int tries_ = 0;
};
