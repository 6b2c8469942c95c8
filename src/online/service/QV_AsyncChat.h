#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "online/chat/QV_ChatHandler.h"
#include "online/service/QV_AsyncTopic.h"

class QV_League;

// The chat. Once joined, the service keeps the connection: it makes a broken one anew, and follows the player into and
// out of an alliance.
class QV_AsyncChat : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncChat> Instance;

    // Rooms besides the player's own; "<clan_id>" in a name stands for his alliance, without which he does not go
    // there.
    void JoinChatServer(const std::vector<std::string>& channels);
    void DisconnectChatServer();
    static void Hurry();  // somebody looks at the chat: the next try to get in is near
    QV_ChatHandler* ChatHandler() const { return handler_.get(); }  // none before the first connection
    static bool IsConnected();
    // Calls `say` with the chat, if there is one, to tell other players' games what they should ask the service for.
    template <class Say>
    static void TellOthers(Say say) {
        if (IsConnected()) say(*Instance->ChatHandler());
    }
    static void Ring(Text userName);  // the player has left him something: his game looks into its mailbox now
    bool SendChatMessage(const Ptr<QV_ChatChannel>& channel, Text message);
    bool SendChatMessage(Text userName, Text displayName, Text message);  // to one player

    static inline Event<const List<QV_ChatChannel>&> OnJoinChatServerSuccessEvent;
    static inline Event<Ptr<QV_ChatChannel>> OnChatMessageReceivedEvent;            // also the player's own
    static inline Event<const List<QV_ChatChannel>&> OnChatChannelsRefreshedEvent;  // who is there has changed
    static inline Event<Text /*user*/> OnChatMessageSentFailureEvent;   // who is not there has enough to read already
    static inline Event<Text /*before*/, Text /*now*/> OnNewNameEvent;  // of somebody to whom the player may speak
    static inline Event<> OnChatMultipleConnectionFound;  // the player's account is in use on another device
    static inline Event<> OnChatOtherDeviceAsked;         // one was here before: it says whether he plays there
    static inline Event<> OnChatOtherDeviceSaved;         // it has stopped, and the service has what was done there
    static inline Event<> OnChatServerFull;               // it lets nobody in for some time

    void FollowNewName(Text before, Text now);  // what was said with him goes on under it

    // Another member's device says that the places in this league have changed: who shows them asks for them again.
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
    std::vector<std::pair<std::string, std::string>> newNames_;  // that the chat has not followed yet
    bool isWanted_ = false, isJoining_ = false, isFull_ = false;
    double nextStep_ = 0, nextTry_ = 0;  // running time
    int tries_ = 0;
};
