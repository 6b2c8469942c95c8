#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/OneARun.h"
#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

class AllianceNews;
class AllianceRating;
class QV_Clan;
class QV_ClanLock;
struct OBException;
class QV_User;

// What this device keeps of alliances: whom the player has asked or invited, and until when that counts. Of those that
// invite him it keeps nothing: the service lists them, and each stands in his inbox as long as it does there.
struct AllianceData {
    OrderedMap<std::string, std::int64_t> requests, invites;  // by alliance id, by user name: when it runs out
    bool ReceiveInvites = true;
    FIELDS(requests, invites, ReceiveInvites)
};

// The hub of the player's alliance: asks for news when it is time, remembers what the player has asked for, lets one
// member at a time change who belongs to it, and tells screens (AsyncAlliance.h) and the player what happened.
class AllianceManager : public engine::Tracked, public OneARun<AllianceManager> {
public:
    using Text = const std::string&;

    AllianceManager();
    ~AllianceManager();
    void Update(std::int64_t timeInSeconds);
    void Load(const std::string& saved);
    std::string Pack() const;

    static bool IsInAlliance();
    static bool HasViewedAlliance();                             // the player has opened the alliance screen once
    std::string TakeLoss() { return std::exchange(loss_, ""); }  // how he has lost his alliance: then no banner says so
    // From the service's message about a profile locked on another device; empty when it names none.
    static std::string GetLockedProfileUsername(std::string_view errorMsg);
    static inline bool IsMultipleConnectionDetected = false;  // the account plays on another device: nothing is saved
    static inline Event<> OnMultipleConnectionDetected;       // it has just turned out
    static void GoOnHereAfterStart();  // the player has just said so, and the game begins anew for it
    // The pages that explain a season: their texts, and their pictures in the same order.
    static std::vector<std::string> GetSeasonInfoKeys();
    static std::vector<std::string> GetSeasonInfoTextures();
    static bool AllianceChatNotify();  // new messages of the alliance's chat are heard
    static void SetAllianceChatNotify(bool heard);

    // --- alliances that the player has asked to take him in
    bool GetJoinRequestValid(Text clanId) const { return data_.requests.contains(clanId); }  // remembered at all
    bool GetJoinRequestExpired(Text clanId) const;
    bool WaitsFor(const QV_Clan& clan) const;  // for its answer; one that is open by now takes him in without
    void AttemptAddJoinRequest(Text clanId);
    bool AttemptRemoveJoinRequest(Text clanId);  // whether there was one
    void ResetRequestsInvites();                 // he has an alliance now

    // --- players whom he has invited
    bool GetAddInviteValid(Text userName) const;  // whether he may be invited (again) now
    bool RemembersInvite(Text userName) const { return data_.invites.contains(userName); }  // he hasn't come since
    void AttemptAddInvite(Text userName);
    bool AttemptRemoveInvite(Text userName);

    // --- whether he wants invitations; the service's other players see it. It may be changed again after a while.
    bool ReceiveInvites() const { return data_.ReceiveInvites; }
    void SetReceiveInvites(bool receives);
    bool CanToggleReceiveInvites() const { return ReceiveInviteToggleRemainingTime() < 0; }
    std::int64_t ReceiveInviteToggleRemainingTime() const;    // seconds
    static inline Event<> OnUpdateReceiveInvitesToggleEvent;  // it was changed, or could not be

    // --- what only one member at a time may do. Whoever has decided on it does
    //         if (alliance.AcquireActionLock(Kick, act)) act();
    //     and it is done now, or with the lock, or the player learns that somebody else is at it. The lock ends with
    //     the answer to the change; news of such a change may be about another one.
    MEMBER_ENUM(RestrictedClanAction, None, AcceptJoinRequest, Promote, Demote, Kick, Leave, TransferOwnership, Max)
    using OnLockSuccess = std::function<void()>;
    bool AcquireActionLock(RestrictedClanAction action, OnLockSuccess successCallback);  // true: go ahead now
    bool IsActionLockAcquired() const;
    void ReleaseActionLock();
    static inline bool IsRCAEnabled = true;

private:
    void ListenToMembership();
    void ListenToChanges();
    void AskForActionLock();
    void OnActionLock(const OBException* error);  // none: it is granted
    void OnDissolved(const QV_Clan& clan);
    void OnKicked(Text clanName, Text clanId, Ptr<QV_User> by);
    void TellLoss(Text onBanner, Text onPage);
    void TellIfJoinedElsewhere(Text userName);
    void ShowIllegalAccessPopUp();
    void AnnounceThisDevice();
    void GoOnHere();
    void RefreshWhatIsDue(std::int64_t now);
    void ResetRefreshInvite(std::int64_t now);
    void ForgetAction();

    AllianceData data_;
    std::string loss_;
    std::unique_ptr<AllianceNews> news_;
    std::unique_ptr<AllianceRating> rating_;
    double updatedAt_ = 0;  // running time
    double goesOnAt_ = 0;   // running time; 0: he is not about to take over from his other device
    bool asksOtherDevice_ = false;
    std::int64_t announcedAt_ = 0;  // when he has said last that he goes on on this device
    bool isPlayedElsewhereShown_ = false;
    std::int64_t nextInventory_ = 0, nextJoin_ = 0, nextBoosts_ = 0, nextInvite_ = 0, nextToggle_ = 0;

    RestrictedClanAction action_ = RestrictedClanAction::None;  // that the lock is asked or held for
    OnLockSuccess whenLocked_;
    Ptr<QV_ClanLock> lock_;
    std::int64_t askedForLock_ = 0;
    double asksAgainAt_ = 0;  // running time; 0: nobody else has it
};
