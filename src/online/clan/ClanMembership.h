#pragma once
#include <cstdint>

#include "engine/base/JsonForward.h"
#include "online/service/QV_AsyncTopic.h"

class QV_Clan;
class QV_ClanJoinRequest;
class QV_User;
struct OBNotificationMessage;

// Notices when the player's membership in an alliance changes, updates the player's record and profile, and starts or
// stops the alliance's feed.
class ClanMembership : public QV_AsyncTopic {
public:
    static inline Ref<ClanMembership> Instance;

    static inline Event<Ptr<QV_Clan>, bool /*the player has founded it*/> OnPlayerJoinedClanEvent;
    static inline Event<Text /*its name*/> OnPlayerLeftClanEvent;
    static inline Event<const QV_Clan&> OnClanResetEvent;
    static inline Event<> OnClanMembersEvent;
    static inline Event<> OnClanInfoEvent;
    static inline Event<const List<QV_ClanJoinRequest>& /*new ones*/, const List<QV_ClanJoinRequest>& /*settled ones*/>
        OnClanJoinRequestsEvent;

    static inline Event<Ptr<QV_Clan>> OnClanJoinRequestRejected;
    static inline Event<const QV_Clan&> OnClanDissolvedEvent;
    static inline Event<Text /*its name*/, Text /*its id*/, Ptr<QV_User> /*the member who removed the player*/>
        OnPlayerKickedEvent;

    // Finds out whether the player has joined or left an alliance since the last call, and reports it.
    void Follow(bool isFounder = false);
    void End(Text clanId);  // ends the membership, because the service says that the player is no member any more
    void Left(Text clanId, std::int64_t when);
    // Fetches the player's profile, because the members' list lacks the player.
    void CheckMembership();
    // Ends all doubts about the membership, because the members' list has the player.
    void ConfirmMembership() { doubted_.clear(); }
    void NoteMembership();
    void LookUp();  // fetches the player's profile, which names the alliance that has accepted the player

    void Created() override;

private:
    void SignedOut() override;
    void Begin(bool isFounder);
    void OnNotice(const OBNotificationMessage& message);
    void OnLeft(const engine::Json& notice);
    void OnRemoved(const engine::Json& notice);
    void SaveLeft();

    std::string knownId_, knownName_;
    std::string doubted_;  // the alliance whose members' list lacks the player
    std::string noted_;
};
