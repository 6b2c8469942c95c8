#include "screens/alliance/AllianceActions.h"

#include <functional>
#include <type_traits>

#include "alliance/AllianceManager.h"
#include "alliance/AllianceMembership.h"
#include "alliance/AllianceSeason.h"
#include "alliance/AllianceTexts.h"
#include "alliance/economy/AllianceGifts.h"
#include "alliance/economy/AllianceWallet.h"
#include "config/ClanRulesData.h"
#include "config/GameSwitches.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/base/Dates.h"
#include "engine/widgets/UILabel.h"
#include "hub/AsyncGameManager.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/AsyncAlliance.h"
#include "online/clan/ClanActivityCalls.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/ClanMembership.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanInvites.h"
#include "online/clan/QV_ClanJoinRequests.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/items/PlayerWallet.h"
#include "progression/PlayerProfileData.h"
#include "progression/events/EventData.h"
#include "progression/events/Seasons.h"
#include "ui/PopUpBase.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelMenuAllianceTabEvents.h"
#include "ui/events/UIManagerEvents.h"

using S = QV_SignedIn;
using Tabs = PanelMenuAllianceTabEvents;
using Action = AllianceManager::RestrictedClanAction;

namespace {

AllianceManager& Hub() { return *AllianceManager::Instance; }
std::string Key(const char* end) { return std::string("k_POP_ALLIANCE_AL_") + end; }

void Say(const std::string& title, const std::string& text) {
    const bool isLate = text == Localize("k_ALLIANCE_INVITE_EXPIRED");
    if (!text.empty()) PopupManager::TellNow(isLate ? Localize("k_ALLIANCE_INVITE_EXPIRED_TITLE") : title, text);
}

// The text for an answer of the service that was lost. Empty if another popup reports the loss.
std::string LostText(const OBException& error) {
    const bool isSilent = error.err_code == OBException::ServerError && !GameSwitches::Now().m_TellsServerErrors;
    return isSilent || error.err_code == OBException::Unreadable || error.err_code == OBException::Full
               ? Localize("k_POP_ERROR_MISC")
               : "";
}

Ref<PopUpBase> Confirm(const std::string& title, const std::string& text, std::function<void()> then,
                       bool isSafe = false) {
    return PopupManager::Ask("PanelPopupYesNo", "Alliance",
                             {.title = title,
                              .body = text,
                              .closeButton = true,
                              .enterSaysYes = isSafe,
                              .isDangerous = !isSafe,
                              .inFront = true},
                             [=](const std::string&, PopupButtonClick button, PopUpBase* popup) {
                                 PopupManager::Instance->DeactivatePopup(popup);
                                 if (button == PopupButtonClick::RightButtonClick) then();
                             });
}

::ClanRole RoleOf(const std::string& userName) {
    Ptr<QV_User> member = S::Clan() ? S::Clan()->GetMember(userName) : nullptr;
    return member ? member->clanRole : ::ClanRole::none;
}

void CloseWithMember(PopUpBase& question, const std::string& userName) {
    ClanMembership::OnClanMembersEvent.Add(&question, [&question, userName] {
        if (S::Clan() && !S::Clan()->HasMember(userName)) question.ClosePopup(true);
    });
}

// Asks the player to confirm a change of the alliance's members. `member` is null if it only concerns the player.
void ConfirmInTurn(Action action, const Ptr<QV_User>& member, const std::string& title, const std::string& text,
                   std::function<void()> then) {
    bool isSafe = action == Action::Promote || action == Action::Demote;  // promoting and demoting undo each other
    auto isAsAsked = [=, role = RoleOf(S::userName)] {
        return RoleOf(S::userName) == role && (!member || RoleOf(member->userName) == member->clanRole);
    };
    auto lookAgain = [=] {
        PanelConnectingEvents::ShowWaiting();
        AskService(GetClanMembers{S::ClanId()},
                   {&Hub(), [=](auto& now) {
                        PanelConnectingEvents::OnHideConnectEvent();
                        if (now && isAsAsked()) return then();
                        Hub().ReleaseActionLock();
                        Say(title, now.IsLost() ? LostText(now.Error()) : Localize("k_ALLIANCE_CHANGED"));
                    }});
    };
    auto act = [=] {
        if (Hub().AcquireActionLock(action, lookAgain)) lookAgain();
    };
    auto question = Confirm(title, text, act, isSafe);
    if (!question) return;
    AllianceActions::CloseWithAlliance(*question);
    if (member) CloseWithMember(*question, member->userName);
}

std::string RefusedText(const engine::Json& details) {
    std::string attribute = details["attr"].Text();
    if (attribute.find("tag") != attribute.npos) return "TAG_IN";
    return attribute == "description" ? "DESC_IN" : attribute == "name" ? "NAME_IN" : "";
}

constexpr const char* NotAllowed = "E_GROUP_CLAN_PERMISSION_DENIED";
constexpr const char* WaitsAlready = "E_GROUP_CLAN_MEMBERSHIP_REQUEST_PENDING";

// An error code without a text of its own becomes a general text, because players can't read codes.
std::string RefusalText(const OBException& refusal, bool isOfRole, bool isOfJoining = false) {
    const engine::Json details = refusal.extra_data ? *refusal.extra_data : engine::Json();
    const std::string& error = refusal.err_str;
    // A member is told nothing: the game's copy of the alliance was out of date, and updates by itself.
    if (error == NotAllowed) return isOfJoining ? Localize("k_ALLIANCE_ONLY_INVITED") : "";
    if (error == "E_GROUP_NOT_FOUND") return Localize("k_ALLIANCE_GONE");
    if (error == "E_GROUP_CLAN_INVITE_EXPIRED") return Localize("k_ALLIANCE_INVITE_EXPIRED");
    if (error == "E_GROUP_CLAN_MEMBERSHIP_INVALID" && isOfJoining) return Localize("k_ALLIANCE_IS_MEMBER");
    std::string key;
    if (error == "E_GROUP_NAME_EXISTS") key = "NAME";
    else if (error == "E_GROUP_ATTR_VALIDATION_FAILED") key = RefusedText(details);
    else if (error == "E_GROUP_CLAN_MEMBERSHIP_INVALID") key = "INV";
    else if (error == WaitsAlready) key = "JOIN";
    else if (error == "E_GIFT_QUOTA_EXCEEDED") key = "REQUEST";
    else if (error == "E_GROUP_MEMBERSHIP_FULL") key = isOfRole ? "PROMOTE" : "FULL";
    if (key.empty()) return Localize("k_ALLIANCE_SERVER_ERROR");
    std::string text = Localize(Key("ERROR_") + key);
    std::int64_t wait = key == "REQUEST" ? details["remaining_time"].Long() : 0;
    if (wait < 1) return text;
    return text + " " + Localize(Key("ERROR_REQUEST_AGAIN")) + "\n\n[FFFF00]" + QVAsyncTimer::ToldTime(wait) + "[-]";
}

std::string FullText(const std::string& name) { return Localize(Key("JOIN_2"), "\"" + name + "\""); }

// Sends a call. A popup then shows the text that `done` returns, or why the call has failed; it doesn't appear for an
// empty text.
template <class Call>
void Send(const Call& call, const std::string& title, std::function<std::string(const typename Call::Reply&)> done,
          std::function<void(const OBException&)> refused = {}) {
    PanelConnectingEvents::ShowWaiting();
    AskService(call, {&Hub(), [=](auto& answer) {
                          PanelConnectingEvents::OnHideConnectEvent();
                          Hub().ReleaseActionLock();
                          if (answer.IsRefused() && refused) refused(answer.Error());
                          if (!answer && answer.Error().err_str == "E_GROUP_NOT_FOUND")
                              if constexpr (requires { call.clanId; }) Tabs::OnAllianceGone(call.clanId);
                          if (!answer && AllianceActions::TellIfLocked(answer.Error())) return;
                          std::string text = answer            ? done(*answer)
                                             : answer.IsLost() ? LostText(answer.Error())
                                                               : RefusalText(
                                                                     answer.Error(), requires { call.target_role; },
                                                                     std::is_same_v<Call, JoinClan>);
                          Say(Localize(title), text);
                      }});
}
template <class Call>
void Send(const Call& call, const char* title, const char* news, const std::string& about) {
    Send(call, Key(title), [=](auto&) { return Localize(Key(news), about); });
}

void ShowOwn() {
    using Screens = UIManagerEvents;
    if (Screens::StateMenu() != Screens::MenuState::ALLIANCE)
        Screens::OnMenuUITransitionEvent(Screens::MenuState::ALLIANCE);
    PopupManager::Instance->CloseSeen();
}

void SendJoin(Ptr<QV_Clan> clan, const std::string& inviteId) {
    auto learnt = [clan](auto& now) {
        if (now) clan->CopyFrom(**now), Tabs::OnAllianceLearnt(*clan);
    };
    auto lookAgain = [=] { AskService(GetClanInfo{clan->id}, {&Hub(), learnt}); };
    auto done = [=](const JoinClan::Reply& now) {
        if (!now.Waits()) return ShowOwn(), std::string();
        Hub().AttemptAddJoinRequest(clan->id);
        lookAgain();
        return Localize(Key("JOIN_SUC"), UILabel::Plain(clan->name));
    };
    auto refused = [=](const OBException& why) {
        // The player's earlier request still waits at the service, but this machine may not know it any more.
        if (why.err_str == WaitsAlready) Hub().AttemptAddJoinRequest(clan->id);
        // Asks for the invitations again, because the inbox may still show one that is no longer valid.
        if (!inviteId.empty()) AskService(GetPendingClanInvites{S::Me()});
        lookAgain();
    };
    Send(JoinClan::Own(*clan, inviteId), Key("JOIN_TITLE"), done, refused);
    if (inviteId.empty() && clan->privacy == ::ClanPrivacy::closed)
        Tabs::OnAllianceDeed(Tabs::Deed::AskedToJoin, *clan);
}

}  // namespace

std::string AllianceActions::TellWait(const QV_Clan& clan) {
    return AllianceMembership::MayReturnTo(clan)
               ? ""
               : Localize("k_ALLIANCE_ONLY_LATER",
                          QVAsyncTimer::ToldTime(AllianceMembership::SecondsUntilReturn(clan)));
}

static ClanMemberCall About(const QV_User& member) { return {ClanCall::Own(), {{"username", member.userName}}}; }

// Checks the invitation and the room in the new alliance before the player leaves the old one, because nobody can
// return there for some hours.
static void IfStillInvited(const std::string& inviteId, const std::string& name, std::function<void()> go) {
    PanelConnectingEvents::ShowWaiting();
    AskService(GetPendingClanInvites{S::Me()}, {&Hub(), [=](auto& now) {
                                                    PanelConnectingEvents::OnHideConnectEvent();
                                                    Ptr<QV_ClanInvite> invite;
                                                    if (now && S::Player())
                                                        invite = S::Player()->clanInvites->GetInvite(inviteId);
                                                    if (invite && !invite->clan->IsFull()) return go();
                                                    Hub().ReleaseActionLock();
                                                    Say(Localize(Key("JOIN_TITLE")),
                                                        !now     ? LostText(now.Error())
                                                        : invite ? FullText(name)
                                                                 : Localize("k_ALLIANCE_INVITE_EXPIRED"));
                                                }});
}

static std::string TimeOf(const EventData& duel) {
    return QVAsyncTimer::ToldTime(duel.league->endTimeStamp - GameClock::Seconds());
}

static bool IsHeldByDuel(const std::string& title) {
    const Ptr<EventData> duel = AllianceMembership::HoldingDuel();
    if (duel) Say(title, Localize(Key("LEAVE_1"), UILabel::Plain(S::Clan()->name), TimeOf(*duel)));
    return bool(duel);
}

// A warning for a player who wants to join an alliance during a duel. Empty without a duel.
static std::string HeldAfterJoining() {
    const Ptr<EventData> duel = Seasons::Active(eGameMode::ALLIANCE_RIVAL);
    return duel ? " " + Localize("k_ALLIANCE_JOIN_DUEL", TimeOf(*duel)) : "";
}

// Accepts an invitation while the player still has an alliance.
static void MoveTo(Ptr<QV_Clan> clan, const std::string& name, const std::string& inviteId) {
    if (IsHeldByDuel(Localize(Key("JOIN_TITLE")))) return;
    const QV_Clan& own = *S::Clan();
    std::string ownName = "[b]" + UILabel::Plain(own.name) + "[/b]";
    bool mustHandOver = S::Player()->bIsClanOwner && own.memberCount > 1;
    Ptr<QV_User> heir = mustHandOver ? AllianceMembership::Heir(own) : nullptr;
    if (mustHandOver && !heir) return Say(Localize("k_INVITE_ACCEPT_ERROR_TITLE"), Localize("k_INVITE_ACCEPT_ERROR"));
    std::string question = heir
                               ? Localize("k_ALLIANCE_INVITE_TRANSFER_WARNING", ownName, name, MachineSign::Name(*heir))
                           : own.memberCount > 1 ? Localize("k_ALLIANCE_INVITE_LEAVE_WARNING", ownName, name)
                                                 : Localize("k_ALLIANCE_INVITE_DISSOLVE_WARNING", ownName, name);
    auto leave = [=] {
        Send(LeaveClan{ClanCall::Own()}, Key("JOIN_TITLE"),
             [=](auto&) { return SendJoin(clan, inviteId), std::string(); });
        if (Ptr<QV_Clan> left = S::Clan()) Tabs::OnAllianceDeed(Tabs::Deed::Leaves, *left);
    };
    auto move = [=] {
        if (!heir) return leave();
        Send(TransferClanOwnership{About(*heir), std::string(NameOf(heir->clanRole))}, Key("JOIN_TITLE"),
             [=](auto&) { return leave(), std::string(); });
    };
    ConfirmInTurn(heir ? Action::TransferOwnership : Action::Leave, heir, Localize(Key("JOIN_TITLE")),
                  question + AllianceMembership::WhatIsLost(own.memberCount < 2) + HeldAfterJoining(),
                  [=] { IfStillInvited(inviteId, name, move); });
}

void AllianceActions::Join(Ptr<QV_Clan> clan, const std::string& inviteId) {
    std::string title = Localize(Key("JOIN_TITLE")), name = "[b]" + UILabel::Plain(clan->name) + "[/b]";
    if (std::int64_t wait = AllianceMembership::SecondsUntilReturn(*clan); wait > 0)
        return Say(Localize("k_POP_JOIN_LEFT_CLAN_TITLE"),
                   Localize(inviteId.empty() ? "k_POP_JOIN_LEFT_CLAN_DESC" : "k_POP_JOIN_LEFT_CLAN_INVITED",
                            QVAsyncTimer::ToldTime(wait), AllianceMembership::HoursAway()));
    if (clan->IsFull()) return Say(title, FullText(name));
    if (AllianceManager::IsInAlliance()) return MoveTo(clan, name, inviteId);
    bool mustAsk = clan->privacy == ::ClanPrivacy::closed && inviteId.empty();
    std::string question =
        mustAsk ? Localize("k_ALLIANCE_ASK_TO_JOIN", name) : Localize(Key("JOIN_1"), name) + HeldAfterJoining();
    auto join = [=] { SendJoin(clan, inviteId.empty() ? AllianceMembership::InvitationTo(*clan) : inviteId); };
    auto asked = Confirm(title, question, join, true);
    if (!asked) return;
    // Closes the question if the player becomes a member meanwhile, because an alliance has accepted an earlier
    // request.
    ClanMembership::OnPlayerJoinedClanEvent.Add(&*asked, [asked](auto&&...) { asked->ClosePopup(true); });
}

void AllianceActions::Leave() {
    Ptr<QV_Clan> clan = S::Clan();
    if (IsHeldByDuel(Localize(Key("LEAVE_TITLE")))) return;
    ConfirmInTurn(Action::Leave, nullptr, Localize("k_ALLIANCE_POP_CONFIRM_TITLE"),
                  Localize(Key("LEAVE_2"), UILabel::Plain(clan->name), AllianceMembership::HoursAway()) +
                      AllianceMembership::WhatIsLost(clan->memberCount < 2),
                  [clan] {
                      Send(LeaveClan{ClanCall::Own()}, "LEAVE_TITLE", "LEAVE_SUC", UILabel::Plain(clan->name));
                      Tabs::OnAllianceDeed(Tabs::Deed::Leaves, *clan);
                  });
}

// Names the other members, who would lose the alliance, too. Empty if the player is alone in it.
static std::string WhoElseLosesIt(const QV_Clan& clan) {
    std::string names;
    for (auto& member : clan.members)
        if (!member->IsMatched(S::userName)) names += (names.empty() ? "" : ", ") + MachineSign::Name(*member);
    return names.empty() ? "" : " " + Localize("k_ALLIANCE_DELETE_OTHERS", names);
}

// The number of members is checked again after the question, since other players may have joined.
void AllianceActions::Dissolve() {
    Ptr<QV_Clan> clan = S::Clan();
    std::string title = Localize(Key("DELETE_TITLE")), name = UILabel::Plain(clan->name);
    auto hasTooMany = [=] {
        if (clan->CanBeDissolved()) return false;
        Say(title, Localize("k_ALLIANCE_AL_DISSOLVE_INVALID", clan->memberMin));
        return true;
    };
    if (IsHeldByDuel(title) || hasTooMany()) return;
    auto question = Confirm(
        title,
        Localize(Key("DELETE_3"), "[b]" + name + "[/b]") + WhoElseLosesIt(*clan) + AllianceMembership::WhatIsLost(true),
        [=] {
            if (hasTooMany()) return;
            Send(DeleteClan{ClanCall::Own()}, "DELETE_TITLE", "DELETE_SUC", name);
            Tabs::OnAllianceDeed(Tabs::Deed::Dissolves, *clan);
        });
    if (question) CloseWithAlliance(*question);
}

static AllianceParcels& Post() { return AllianceWallet::Instance->parcels; }

// The text about the result of founding an alliance.
static std::string FoundingText(AllianceParcels::Outcome outcome) {
    if (outcome == AllianceParcels::OnItsWay) return Localize("k_ALLIANCE_CREATE_LATER");
    const OBException& why = Post().Refusal();
    // For the error NotAllowed, RefusalText would speak of a missing invitation.
    if (outcome == AllianceParcels::Refused)
        return why.err_str == NotAllowed ? Localize("k_ALLIANCE_SERVER_ERROR") : RefusalText(why, false, true);
    Ptr<QV_Clan> founded = S::Clan();
    if (!founded) return "";  // the player has left the new alliance already
    Tabs::OnAllianceDeed(Tabs::Deed::Founded, *founded);
    return Localize(Key("CREATE_SUC"), UILabel::Plain(founded->name));
}

void AllianceActions::Found(const TextMap& attributes) {
    const ClanRulesData& rules = ClanRulesData::Instance();
    PanelConnectingEvents::ShowWaiting();
    Post().Found(attributes, {rules.costType, double(rules.cost)}, {&Hub(), [](AllianceParcels::Outcome outcome) {
                                                                        PanelConnectingEvents::OnHideConnectEvent();
                                                                        Say(Localize(Key("CREATE_TITLE")),
                                                                            FoundingText(outcome));
                                                                    }});
}
static const bool hearsOfFounding = (AllianceParcels::OnLateEnd.Add([](const AllianceParcel& parcel, auto outcome) {
    if (!parcel.founds.empty()) Say(Localize(Key("CREATE_TITLE")), FoundingText(outcome));
}),
                                     true);
bool AllianceActions::IsFounding() { return Post().IsFounding(); }

void AllianceActions::Edit(const TextMap& attributes, Callback<> done) {
    Send(UpdateClan::Own(attributes), "k_NAV_ALLIANCE", [done](const Ptr<QV_Clan>& clan) {
        AsyncAlliance::OnAllianceChangedEvent();
        PlayerProfileData::Mine->Save();
        Tabs::OnAllianceDeed(Tabs::Deed::Edited, *clan);
        return done(), std::string();
    });
}

void AllianceActions::Kick(Ptr<QV_User> member) {
    if (const Ptr<EventData> duel = AllianceSeason::Duel())
        return Say(Localize(Key("REMOVE_TITLE")), Localize(Key("REMOVE_1"), TimeOf(*duel)));
    ConfirmInTurn(
        Action::Kick, member, Localize(Key("REMOVE_TITLE")),
        Localize(Key("REMOVE_2"), MachineSign::Name(*member), AllianceMembership::HoursAway()),
        [=] { Send(RemoveClanMember{About(*member)}, "REMOVE_TITLE", "REMOVE_OTHER", MachineSign::Name(*member)); });
}

// Opens only one popup, because several answers of the service may report the same locked profile.
void AllianceActions::TellLocked(const std::string& userName) {
    static Ref<PopUpBase> told;
    if (told) return;
    Ptr<QV_User> member = S::Clan() ? S::Clan()->GetMember(userName) : nullptr;
    PopupTexts texts{.title = Localize("k_POP_PROFILE_LOCKED_TITLE"),
                     .body = Localize("k_PLAYER_PROFILE_LOCKED_ERROR",
                                      member ? MachineSign::Name(*member) : UILabel::Plain(userName)),
                     .inFront = true};
    if (!member || !AllianceMembership::Leads() || member->clanRole <= S::Player()->clanRole)
        return void(told = PopupManager::Ask("PanelPopupOk", "Locked", texts));
    texts.left = Localize("k_BUTTON_OK"), texts.right = Localize("k_PLAYER_BUBBLE_BUTTON_KICK");
    texts.closeButton = true;
    told = PopupManager::Ask("PanelPopupYesNo", "Locked", texts, OnYes([member] { Kick(member); }));
    if (told) CloseWithMember(*told, userName);
}

bool AllianceActions::TellIfLocked(const OBException& error) {
    if (error.err_str != "E_PROFILE_LOCKED") return false;
    const std::string locked = AllianceManager::GetLockedProfileUsername(error.err_msg);
    if (locked.empty()) return false;
    if (!S::IsMatched(locked, S::userName)) TellLocked(locked);
    return true;
}

void AllianceActions::Transfer(Ptr<QV_User> member) {
    ConfirmInTurn(Action::TransferOwnership, member, Localize(Key("TRANSFER_TITLE")),
                  Localize(Key("TRANSFER"), MachineSign::Name(*member)), [=] {
                      Send(TransferClanOwnership{About(*member), "co_leader"}, Key("TRANSFER_TITLE"), [=](auto&) {
                          // Saves the profile again, because it shows the player's role.
                          PlayerProfileData::Mine->Save();
                          return Localize(Key("TRANSFER_SUC"), MachineSign::Name(*member));
                      });
                  });
}

void AllianceActions::Promote(Ptr<QV_User> member) {
    const ::ClanRole next = AllianceMembership::Above(member->clanRole);
    if (next == ::ClanRole::co_leader && S::Clan()->GetCount(next) >= QV_Clan::MAX_COLEADER)
        return Say(Localize(Key("PROMOTE_TITLE")), Localize(Key("ERROR_PROMOTE")));
    ConfirmInTurn(
        Action::Promote, member, Localize(Key("PROMOTE_TITLE")),
        Localize(Key("PROMOTE"), MachineSign::Name(*member), AllianceTexts::Role(next)), [=] {
            std::string role(engine::NameOf(next));
            Send(PromoteClanMember{About(*member), role}, "PROMOTE_TITLE", "PROMOTE_SUC", MachineSign::Name(*member));
        });
}

void AllianceActions::Demote(Ptr<QV_User> member) {
    const ::ClanRole next = AllianceMembership::Below(member->clanRole);
    ConfirmInTurn(
        Action::Demote, member, Localize(Key("DEMOTE_TITLE")),
        Localize(Key("DEMOTE"), MachineSign::Name(*member), AllianceTexts::Role(next)), [=] {
            std::string role(engine::NameOf(next));
            Send(DemoteClanMember{About(*member), role}, "DEMOTE_TITLE", "DEMOTE_SUC", MachineSign::Name(*member));
        });
}

// The text if the service couldn't carry out the player's answer to a request to join.
static std::string LateAnswerText(const QV_User& user, bool accepts) {
    const QV_Clan& clan = *S::Clan();
    if (accepts && clan.HasMember(user.userName)) return Localize(Key("ACCEPT"), MachineSign::Name(user));
    if (!accepts || !clan.IsFull()) return Localize(Key("FAILED"), MachineSign::Name(user));
    AskService(GetClanJoinRequests{ClanCall::Own()});  // lists the request again, since it is still open
    return Localize("k_ALLIANCE_NO_ROOM");
}
static void TellLate(Ptr<QV_User> user, bool accepts) {
    AskService(GetClanMembers{S::ClanId()}, {&Hub(), [=](auto& now) {
                                                 if (now && S::Clan())
                                                     Say(Localize(Key("JOIN_TITLE")), LateAnswerText(*user, accepts));
                                             }});
}

void AllianceActions::Answer(Ptr<QV_ClanJoinRequest> request, bool accepts) {
    auto send = [=] {
        if (accepts) Hub().AttemptRemoveInvite(request->userName());
        RespondClanJoinRequests call{ClanCall::Own(), {{accepts, {request->id}}}, accepts ? "member" : ""};
        Send(call, Key("JOIN_TITLE"), [=](auto&) {
            AsyncAlliance::OnAllianceChangedEvent();
            if (request->bFailed) return TellLate(request->user, accepts), std::string();
            return Localize(Key(accepts ? "ACCEPT" : "REJECT"), MachineSign::Name(*request->user));
        });
    };
    if (!accepts || Hub().AcquireActionLock(Action::AcceptJoinRequest, send)) send();
}

// Tells the player that the invitation was sent, and what may keep the invited player from coming.
static void TellInvited(const std::string& title, const QV_User& user) {
    int unlock = GameVariables::Instance().AllianceUnlockLevel;
    if (user.profileScores->level < unlock)
        return Say(title, Localize("k_ALLIANCE_INVITE_SENT_EARLY", MachineSign::Name(user), unlock));
    AskService(GetClanTrail{.about = {"username", user.userName}, .clan_id = S::ClanId(), .evt = "left", .limit = 1},
               {&Hub(), [title, name = MachineSign::Name(user)](auto& trail) {
                    auto left = trail && !trail->empty() ? DateTime::Parse(trail->front().evt_time) : std::nullopt;
                    std::int64_t wait = left ? AllianceMembership::SecondsUntilReturn(left->UnixSeconds()) : 0;
                    std::string full = S::Clan() && S::Clan()->IsFull() ? " " + Localize("k_ALLIANCE_NO_ROOM") : "";
                    Say(title, wait > 0 ? Localize("k_ALLIANCE_INVITE_SENT_WAITS", name, QVAsyncTimer::ToldTime(wait),
                                                   AllianceMembership::HoursAway())
                                        : Localize("k_ALLIANCE_INVITE_SENT_SUCCESS") + full);
                }});
}

void AllianceActions::Invite(Ptr<QV_User> user) {
    if (!AllianceMembership::MayInvite(*user)) return;
    std::string title = Localize("k_PLAYER_BUBBLE_BUTTON_INVITE"), name = user->userName;
    if (Ptr<QV_ClanJoinRequest> asked = S::Clan()->requests->OpenFrom(name)) return Answer(asked, true);
    int most = GameVariables::Instance().m_allianceData.m_MaxInviteLimitPerPlayer;
    // `x8` is the number of invitations that this user hasn't answered. For users who want no invitations, it is set to
    // the limit.
    if (user->profileScores->x8 >= most)
        return Say(Localize("k_ALLIANCE_INVITE_MAX_LIMIT_TITLE"),
                   Localize("k_ALLIANCE_INVITE_MAX_LIMIT", MachineSign::Name(*user)));
    if (AllianceMembership::HasInvited(name)) return Say(title, Localize("k_ALLIANCE_INVITE_EXIST_ERROR"));
    AskService(SendClanInvites{ClanCall::Own(), {{"username", name}}},
               {&Hub(), [=](auto& sent) {
                    if (sent) Hub().AttemptAddInvite(name), TellInvited(title, *user);
                    else Say(title, sent.IsLost() ? LostText(sent.Error()) : Localize("k_ALLIANCE_INVITE_SENT_FAILED"));
                }});
}

void AllianceActions::CloseWithAlliance(PopUpBase& popup) {
    ClanMembership::OnPlayerLeftClanEvent.Add(&popup, [&popup](const std::string&) { popup.ClosePopup(true); });
}

void AllianceActions::AskFor(const ItemRequest& wanted) {
    Send(AllianceGifts::RequestFor(wanted), "k_NAV_ALLIANCE", [](auto&) { return Localize("k_GIFT_ASKED"); });
}
