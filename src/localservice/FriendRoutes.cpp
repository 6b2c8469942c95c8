/*
 * Keeps friendships, friend requests, invitations and the counts of fights between two players,
 * and answers the calls about them. A friendship is two records, one below each player, which
 * MakeFriends writes and PartFriends removes together. A request is stored below the player who
 * was asked; AskToBeFriends creates it, and EndFriendRequest removes it and, if accepted, passes
 * on to MakeFriends. An invitation code skips the request and leads straight to MakeFriends.
 * FriendRoutes joins these calls with the routes of gifts, challenges and other social features.
 */
#include <algorithm>

#include "engine/base/Crypto.h"
#include "engine/base/Text.h"
#include "localservice/Answers.h"
#include "localservice/ChatRooms.h"
#include "localservice/Clans.h"
#include "localservice/Friends.h"
#include "online/backend/WireText.h"
#include "online/records/FriendCalls.h"

namespace localservice {
namespace {

// In seconds: 604800. The end isn't stored but worked out from the time of the request, so a new
// value here also changes requests that are already waiting.
constexpr std::int64_t AskingFriendLasts = 7 * 86400;
constexpr std::size_t MostFriends = 200;

std::string FriendsKey(const std::string& number) { return "friend/" + number + "/"; }
// All requests share the first part of the key, so FriendRequests can read those to one player or
// those to everybody.
std::string AskedKey(const std::string& asked) { return "friendasked/" + asked + "/"; }

void TellOfAction(State& state, const std::string& receiver, const std::string& from, const char* action,
                  const std::string& before = "") {
    Json custom = Json::Object({{"from", Opponent(state, from)}, {"action", action}});
    // The earlier name goes along only when there is one, as in the "renamed" notice.
    if (!before.empty()) custom.Set("before", before);
    state.Notify(receiver, Json::Object({{"msg", "user_action"}, {"custom", custom}}));
}

Json ListFriends(State& state, const GetFriendList& call) {
    std::string self = state.Account(call.user);
    // Friends are accounts of this service, so a call for "unregistered" ones gets an empty list.
    std::vector<std::string> all = call.show == "unregistered" ? std::vector<std::string>() : FriendsOf(state, self);
    Json page = Json::List();
    // Negative values become 0, and a page has at most 100 friends. With 120 friends, start 100
    // and limit 500, the page has the entries 100 to 119.
    std::size_t start = std::size_t(std::max(call.start, 0)), limit = std::size_t(std::clamp(call.limit, 0, 100));
    for (std::size_t i = start; i < std::min(all.size(), start + limit); ++i)
        page.Add(DescribeFriend(state, self, all[i]));
    return Json::Object({{"friends", page}});
}

SendFriendRequests::Reply AskForFriends(State& state, const SendFriendRequests& call) {
    std::string self = state.Account(call.user);
    SendFriendRequests::Reply reply;
    for (const UserId& other : call.friends)
        if (std::string number = state.FindOther(other); !number.empty())
            if (AskToBeFriends(state, self, number)) ++reply.found, reply.agreed += AreFriends(state, self, number);
    return reply;
}

Json ListFriendRequests(State& state, const GetPendingFriendRequests& call) {
    std::string self = state.Account(call.user);
    Json requests = Json::List();
    for (const FriendRequest& request : FriendRequests(state, self)) {
        // Starts from the won and lost counts against the asker and adds the request's own fields
        // to them.
        Json told = Between(state, self, request.asker);
        told.Set("id", request.id), told.Set("expiry", state.Date(request.end));
        told.Set("sender", ProfileAsSeen(state, request.asker));
        requests.Add(told);
    }
    Json asked = Json::List();
    // Requests are filed by the player who was asked, so finding the caller's own means going
    // through everybody's.
    for (const FriendRequest& request : FriendRequests(state))
        if (request.asker == self) asked.Add(ProfileAsSeen(state, request.asked));
    return Json::Object({{"count", requests.Size()}, {"requests", requests}, {"asked", asked}});
}

Done AnswerFriendRequest(State& state, const ReplyFriendRequest& call) {
    // Searches only the requests to the caller, so nobody can answer a request that was sent to
    // someone else. Expired ones aren't found either and lead to the refusal below. Any reply
    // other than "accept" declines.
    for (const FriendRequest& request : FriendRequests(state, state.Account(call.user)))
        if (request.id == call.req_id) return EndFriendRequest(state, request, call.reply == "accept"), Done();
    throw Refusal{-180001, "E_NO_FRIEND_REQUEST", "there is no such request any more"};
}

Done EndFriendship(State& state, const Unfriend& call) {
    std::string self = state.Account(call.user), other = state.Other(call.sender);
    // Without `confirm`, nothing changes and the call still succeeds.
    if (call.confirm) PartFriends(state, self, other), TellOfAction(state, other, self, "friend_left");
    return {};
}

// The code has no characters that look alike, such as 0 and O.
std::string FriendCode(State& state, const std::string& number) {
    constexpr std::string_view signs = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
    // A player keeps the same code for good, so codes that were sent out earlier go on working.
    std::string known = "codeof/" + number, code = state.store.Get(known).Text();
    if (!code.empty()) return code;
    code = "F-";
    // There are 32 signs, which divides 256 evenly, so the remainder favours none of them. A byte
    // of 200 gives index 8, the letter J. The cast to an unsigned byte keeps the index from being
    // negative.
    for (char random : Crypto::RandomBytes(8)) code += signs[std::size_t(std::uint8_t(random)) % signs.size()];
    state.store.Put(known, code);
    // The second record leads from the code back to the player; ComeByCode needs it to find the
    // owner.
    state.store.Put("friendcode/" + code, number);
    return code;
}

// Users who already play get a friend request. For other people, the reply has a code that the player can send them.
InviteUsers::Reply InviteThem(State& state, const InviteUsers& call) {
    std::string self = state.Account(call.user), folder = "invited/" + self + "/";
    using People = std::vector<UserId>;
    // The three lists start out empty rather than absent, because the loop below adds to them
    // directly.
    InviteUsers::Reply reply{FriendCode(state, self), People(), People(), People()};
    constexpr std::size_t MostInvited = 1000;
    // Adds the whole length of the call to the stored invitations: with 990 stored, 10 more pass
    // and 11 are refused. The test comes before the loop, so a refusal here stores nothing.
    if (state.store.Below(folder).size() + call.to.size() > MostInvited)
        throw Refusal{-40, "E_BAD_FIELD", "too many invitations"};
    for (const UserId& one : call.to) {
        // Mode and id become part of a key, so their length is limited first.
        if (one.mode.size() + one.id.size() > LongestName) throw Refusal{-40, "E_BAD_FIELD", "nobody is called so"};
        std::string number = state.FindAccount(one.mode, one.id), key = folder + one.mode + "/" + one.id;
        // Must be read before the Put below, which would make every new invitation look like an
        // old one.
        bool isKnown = state.store.Find(key);
        (!number.empty() ? reply.existing_users : isKnown ? reply.already_invited : reply.new_invites)->push_back(one);
        // Inviting the same person again writes the same key, so it renews the time and doesn't
        // add to the count.
        if (number.empty()) state.store.Put(key, state.now());
        else AskToBeFriends(state, self, number);
    }
    return reply;
}

TrackInvite::Reply ComeByCode(State& state, const TrackInvite& call) {
    std::string self = state.Account(call.user), owner = state.store.Get("friendcode/" + call.tracking_code).Text();
    if (owner.empty()) throw Refusal{-180003, "E_NO_INVITE", "there is no such code"};
    if (owner == self) throw Refusal{-180004, "E_OWN_INVITE", "this is the player's own code"};
    // Without this test, MakeFriends would overwrite the time since when the two have been
    // friends.
    if (AreFriends(state, self, owner)) throw Refusal{-180005, "E_FRIENDS_ALREADY", "the two are friends already"};
    // The owner takes the place of the asker, since handing out the code stands for the request.
    // So it is the owner who gets the notice.
    MakeFriends(state, owner, self);
    return {state.Record(owner).UserName()};
}

}  // namespace

// Takes the profile and adds the fields of a friend entry: the username as id, the picture address
// in a nested object, and the counts of fights as `self` sees them.
Json DescribeFriend(State& state, const std::string& self, const std::string& other) {
    Json shown = ProfileAsSeen(state, other);
    shown.Set("mode", "username"), shown.Set("id", shown["attribs"]["username"]), shown.Set("status", "registered");
    shown.Set("picture", Json::Object({{"data", Json::Object({{"url", shown["attribs"]["picture_url"]}})}}));
    const Json fights = Between(state, self, other);
    for (auto& [name, count] : fights.Members()) shown.Set(name, count);
    return shown;
}

std::string DisplayNameOf(const State& state, const std::string& number) { return state.Record(number).ShownName(); }

std::vector<std::string> FriendsOf(const State& state, const std::string& number) {
    std::vector<std::string> friends;
    // The friend's number is the end of the key; the record itself holds only the time.
    for (auto& [key, bond] : state.store.Below(FriendsKey(number)))
        friends.push_back(key.substr(FriendsKey(number).size()));
    return friends;
}
// Bots can have any number of friends.
bool HasAllFriends(const State& state, const std::string& number) {
    return !state.IsBot(number) && FriendsOf(state, number).size() >= MostFriends;
}
bool AreFriends(const State& state, const std::string& one, const std::string& other) {
    // One direction is enough, because both records are written and removed together.
    return state.store.Find(FriendsKey(one) + other);
}

std::int64_t FriendsSince(const State& state, const std::string& one, const std::string& other) {
    return state.store.Get(FriendsKey(one) + other)["since"].Long();
}

void MakeFriends(State& state, const std::string& asker, const std::string& other) {
    // Clears the open requests in both directions, so that none is left to answer between two
    // friends. This comes before the test for full lists, so a request is used up even if the
    // friendship is then refused.
    for (auto& request : FriendRequests(state))
        if ((request.asker == asker && request.asked == other) || (request.asker == other && request.asked == asker))
            state.store.Remove(AskedKey(request.asked) + request.id);
    if (HasAllFriends(state, asker) || HasAllFriends(state, other))
        throw Refusal{-180002, "E_FRIENDS_FULL", "nobody can have more friends"};
    Json since = Json::Object({{"since", state.now()}});
    // Both records get the same time, so FriendsSince gives the same result whichever player comes
    // first.
    state.store.Put(FriendsKey(asker) + other, since);
    state.store.Put(FriendsKey(other) + asker, since);
    // Only the asker is told, as the other player is the one whose action completed the
    // friendship.
    TellOfAction(state, asker, other, "friend_accepted");
}
void TellOfNewName(State& state, const std::string& number, const std::string& before) {
    std::vector<std::string> known = FriendsOf(state, number);
    if (std::string alliance = AllianceOf(state, number); !alliance.empty()) {
        const Json members = Clan::Find(state, alliance).Members();
        // Adds alliance members who aren't friends already; otherwise a friend in the same
        // alliance would get the notice twice.
        for (auto& [member, role] : members.Members())
            if (member != number && !std::ranges::count(known, member)) known.push_back(member);
    }
    for (const std::string& one : known)
        if (!state.IsBot(one)) TellOfAction(state, one, number, "renamed", before);
}
void PartFriends(State& state, const std::string& one, const std::string& other) {
    // Both directions have to go, or AreFriends would answer differently depending on the order of
    // the players. The counts of fights stay.
    state.store.Remove(FriendsKey(one) + other);
    state.store.Remove(FriendsKey(other) + one);
}

std::vector<FriendRequest> FriendRequests(const State& state, const std::string& asked, bool alsoOver) {
    std::vector<FriendRequest> found;
    for (auto& [key, request] : state.store.Below(asked.empty() ? "friendasked/" : AskedKey(asked))) {
        const std::int64_t time = (*request)["time"].Long(), end = time + AskingFriendLasts;
        // A request is over from the second of its end on. The key "friendasked/42/ab" gives the
        // id "ab" and the asked player "42"; the latter has to come from the key, because `asked`
        // is empty when all requests are read.
        if (alsoOver || state.now() < end)
            found.push_back({key.substr(key.rfind('/') + 1), (*request)["from"].Text(), Split(key, '/')[1], time, end});
    }
    return found;
}

bool AskToBeFriends(State& state, const std::string& asker, const std::string& other) {
    if (asker == other || AreFriends(state, asker, other)) return false;
    // Builds a test for requests from one account. It holds only a reference to that account,
    // which lasts because each test is used up within its own statement.
    auto isOf = [](const std::string& from) { return [&](const FriendRequest& open) { return open.asker == from; }; };
    // The other player asked first, so that player is passed as the asker and gets the notice.
    // This has to come before a new request is stored, or the two would have requests waiting for
    // each other.
    if (std::ranges::any_of(FriendRequests(state, asker), isOf(other))) return MakeFriends(state, other, asker), true;
    // An open request isn't repeated or renewed; only once it has expired can the same player ask
    // again.
    if (std::ranges::any_of(FriendRequests(state, other), isOf(asker))) return false;
    // Expired requests to this player, from whomever, are removed when a new one is about to be
    // stored.
    for (auto& [key, request] : state.store.Below(AskedKey(other)))
        if ((*request)["time"].Long() + AskingFriendLasts <= state.now()) state.store.Remove(key);
    std::string id = NewGuidDigits();
    state.store.Put(AskedKey(other) + id, Json::Object({{"from", asker}, {"time", state.now()}}));
    LimitLeft(state, state.store.Below(AskedKey(other)), "from");
    Json custom = Json::Object({{"from", Opponent(state, asker)}, {"req_id", id}});
    // The notice carries the id that AnswerFriendRequest later compares with `req_id`.
    state.Notify(other, Json::Object({{"msg", "friend_request"}, {"custom", custom}}));
    return true;
}

void EndFriendRequest(State& state, const FriendRequest& request, bool accept) {
    // Removes the request by its own key, which also works for an expired one that MakeFriends
    // would pass over. A declined request ends here, without a notice to the asker.
    state.store.Remove(AskedKey(request.asked) + request.id);
    if (accept) MakeFriends(state, request.asker, request.asked);
}

static void CountFor(State& state, const std::string& one, const std::string& other, const char* how) {
    // Between gives zeros for a pair without a record, so the first fight needs no special case.
    Json counts = Between(state, one, other);
    counts.Set(how, counts[how].Int() + 1);
    state.store.Put("between/" + one + "/" + other, counts);
}
void CountFight(State& state, const std::string& one, const std::string& other, const std::string& result) {
    // Results other than "win" and "loss" leave the counts alone, as does a fight without another
    // player.
    if (other.empty() || one == other || (result != "win" && result != "loss")) return;
    // Each fight is written twice, once from each side: a "win" adds to `won` of `one` and to
    // `lost` of `other`.
    CountFor(state, one, other, result == "win" ? "won" : "lost");
    CountFor(state, other, one, result == "win" ? "lost" : "won");
}
Json Between(const State& state, const std::string& one, const std::string& other) {
    Json counts = state.store.Get("between/" + one + "/" + other);
    return counts ? counts : Json::Object({{"won", 0}, {"lost", 0}});
}

const std::vector<Route>& FriendRoutes() {
    static const std::vector<Route> own{On<ListFriends>(),         On<AskForFriends>(), On<ListFriendRequests>(),
                                        On<AnswerFriendRequest>(), On<EndFriendship>(), On<InviteThem>(),
                                        On<ComeByCode>()};
    // Built once, on the first call. The function's own routes come first, followed by those of
    // the five other groups.
    static const std::vector<Route> routes = [] {
        std::vector<Route> all = own;
        for (auto* more : {&FriendGiftRoutes(), &ChallengeRoutes(), &SocialRoutes(), &GoalRoutes(), &FactionRoutes()})
            all.insert(all.end(), more->begin(), more->end());
        return all;
    }();
    return routes;
}

}  // namespace localservice
