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

class AllianceRating;
class QV_Clan;
class QV_ClanLock;
struct OBException;
class QV_User;

// Which alliances the player has asked to join, and whom the player has invited.
struct AllianceData {
    // When each request and each invitation runs out. Requests are listed by alliance id, and invitations by user name.
    OrderedMap<std::string, std::int64_t> requests, invites;
    bool ReceiveInvites = true;
    FIELDS(requests, invites, ReceiveInvites)
};

// Manages the player's alliance: asks the service for news, and tells the screens (AsyncAlliance.h) what has happened.
class AllianceManager : public engine::Tracked, public OneARun<AllianceManager> {
public:
    using Text = const std::string&;

    AllianceManager();
    ~AllianceManager();
    void Update(std::int64_t timeInSeconds);
    void Load(const std::string& saved);
    std::string Pack() const;

    static bool IsInAlliance();
    static bool HasViewedAlliance();  // the player has opened the alliance screen, or has been in an alliance
    // Text for the alliance's page about how the player lost the alliance. Once it is taken, no banner tells of it any
    // more.
    std::string TakeLoss() { return std::exchange(loss_, ""); }
    // The user name in the service's message about a profile that another device has locked; empty if it has none.
    static std::string GetLockedProfileUsername(std::string_view errorMsg);
    // The account is in use on another device, so this device saves nothing.
    static inline bool IsMultipleConnectionDetected = false;
    static inline Event<> OnMultipleConnectionDetected;
    // Call it before the game restarts: the player then continues here, although another device uses the account.
    static void GoOnHereAfterStart();
    // The pages that explain a season: their texts, and their pictures in the same order.
    static std::vector<std::string> GetSeasonInfoKeys();
    static std::vector<std::string> GetSeasonInfoTextures();
    static bool AllianceChatNotify();  // the player wants a sound for new chat messages
    static void SetAllianceChatNotify(bool heard);

    // The player has asked to join this alliance. The request may have expired.
    bool GetJoinRequestValid(Text clanId) const { return data_.requests.contains(clanId); }
    bool GetJoinRequestExpired(Text clanId) const;
    bool WaitsFor(const QV_Clan& clan) const;
    void AttemptAddJoinRequest(Text clanId);
    bool AttemptRemoveJoinRequest(Text clanId);  // returns whether there was a request
    void ResetRequestsInvites();

    bool GetAddInviteValid(Text userName) const;  // no invitation from the player to this user is still valid
    // Also true if the invitation has expired.
    bool RemembersInvite(Text userName) const { return data_.invites.contains(userName); }
    void AttemptAddInvite(Text userName);
    bool AttemptRemoveInvite(Text userName);

    // Whether the player accepts invitations. Other players see this. Online, it can be changed again only after a
    // while.
    bool ReceiveInvites() const { return data_.ReceiveInvites; }
    void SetReceiveInvites(bool receives);
    bool CanToggleReceiveInvites() const { return ReceiveInviteToggleRemainingTime() < 0; }
    // Seconds until the player can change ReceiveInvites() again; below 0: now.
    std::int64_t ReceiveInviteToggleRemainingTime() const;
    static inline Event<> OnUpdateReceiveInvitesToggleEvent;

    // Changes that only one member at a time may make. The caller writes
    //     if (alliance.AcquireActionLock(Kick, act)) act();
    // The action runs at once if the player holds the lock, and otherwise as soon as the lock is granted. If another
    // member holds it, the player is told.
    MEMBER_ENUM(RestrictedClanAction, None, AcceptJoinRequest, Promote, Demote, Kick, Leave, TransferOwnership, Max)
    using OnLockSuccess = std::function<void()>;
    // True: act at once, as the callback isn't called.
    bool AcquireActionLock(RestrictedClanAction action, OnLockSuccess successCallback);
    bool IsActionLockAcquired() const;
    void ReleaseActionLock();
    static inline bool IsRCAEnabled = true;

private:
    void ListenToMembership();
    void ListenToChanges();
    void AskForActionLock();
    void OnActionLock(const OBException* error);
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
    bool joinedBeforeEvents_ = false;  // the player joined the alliance before the events were loaded
    std::unique_ptr<AllianceRating> rating_;
    double updatedAt_ = 0;
    double goesOnAt_ = 0;  // when this device takes over from the other one, in Time::Unscaled(); 0: it doesn't
    bool asksOtherDevice_ = false;
    std::int64_t announcedAt_ = 0;  // when this device last told the other devices that the player continues here
    bool isPlayedElsewhereShown_ = false;
    std::int64_t nextInventory_ = 0, nextJoin_ = 0, nextBoosts_ = 0, nextInvite_ = 0, nextToggle_ = 0;

    RestrictedClanAction action_ = RestrictedClanAction::None;
    OnLockSuccess whenLocked_;
    Ptr<QV_ClanLock> lock_;
    std::int64_t askedForLock_ = 0;
    double asksAgainAt_ = 0;  // when to ask again for the lock of an action, in Time::Unscaled(); 0: not at all
};
