/*
 * Lets players ask their friends for an item, answer such requests, and send presents without
 * being asked. A wish is one record in the store below its asker's account: WishFor creates it,
 * ListWishes shows it to friends, and AnswerWish looks it up by its id and counts the units in it.
 * Both ways of giving end in SendPresent and a notice to the receiver, but only presents that
 * nobody asked for go through the daily limits of CountPresent.
 */
#include "localservice/FriendGifts.h"
#include "localservice/Answers.h"
#include "localservice/ChatRooms.h"
#include "localservice/Friends.h"
#include "online/backend/WireText.h"
#include "online/clan/QV_ClanActivityItemRequested.h"
#include "online/records/GiftCalls.h"

namespace localservice {
namespace {

// The slash at the end keeps accounts apart when one number begins with another: "wish/12/" is no
// prefix of "wish/123/...". The rest of a key after this prefix is the id of the wish.
std::string WishesOf(const std::string& asker) { return "wish/" + asker + "/"; }
bool IsOpenWish(const State& state, const Json& wish) {
    // With a quantity of 3, the wish is open while `got` is 0, 1 or 2; the third unit closes it,
    // even if time is left.
    return wish["got"].Int() < wish["quantity"].Int() && !HasEnded(state, wish);
}

// `id` is that of the request, or of the gift itself.
void TellOfGift(State& state, const std::string& receiver, const std::string& from, const char* type,
                const std::string& id) {
    Json who = Json::Object({{"mode", "username"},
                             {"id", state.Record(from).UserName()},
                             {"is_bot", state.IsBot(from)},
                             {"attribs", state.Shown(from)}});
    // There are two levels named "event": the outer one carries the type, the inner one the sender
    // and the id.
    Json event = Json::Object({{"type", type}, {"event", Json::Object({{"from", who}, {"req_id", id}})}});
    state.Notify(receiver, Json::Object({{"event", event}}));
}

// Collects the open wishes of all friends first and cuts out the page afterwards, so `start`
// counts only wishes that the caller can still answer. A wish that the caller has refused is left
// out as well, because `answers` holds refusals too.
Json ListWishes(State& state, const GetPendingGiftRequests& call) {
    std::string self = state.Account(call.user);
    std::vector<Json> all;
    for (const std::string& other : FriendsOf(state, self))
        for (auto& [key, wish] : state.store.Below(WishesOf(other)))
            if (IsOpenWish(state, *wish) && !(*wish)["answers"].Has(self))
                all.push_back(Json::Object(
                    {{"id", key.substr(WishesOf(other).size())},
                     {"user", ProfileAsSeen(state, other)},
                     {"expiry_time", Json::Object({{"timestamp", (*wish)["expires"]}})},
                     {"extra", Json::List({Json::Object({{"item", Json::Object({{"item", (*wish)["item"]},
                                                                                {"quantity", (*wish)["quantity"]},
                                                                                {"recv_qty", (*wish)["got"]}})}})})}}));
    // The wishes are in the order of the friend list; "desc" turns that whole order round before
    // the page is cut.
    if (call.sort == "desc") std::ranges::reverse(all);
    Json page = Json::List();
    // A negative start counts as 0, and a limit of 0 or less gives an empty page. With start 20
    // and limit 10, the page has the entries 20 to 29.
    for (std::size_t i = std::size_t(std::max(call.start, 0)); i < all.size() && int(page.Size()) < call.limit; ++i)
        page.Add(all[i]);
    return Json::Object({{"requests", page}, {"wait", PauseOfWishes(state, self)}});
}

// Counts a present, or refuses it. How many a player can get in a day depends on who sends them:
// - Each friend can send 50, because the player has chosen that friend.
// - The members of the player's alliance can send 100 together, and all others 20 together. A cheat can create any
//   number of accounts, and let them join open alliances.
void CountPresent(State& state, const std::string& giver, const std::string& receiver) {
    const std::string alliance = AllianceOf(state, receiver), key = "presents/" + receiver;
    // Two players without an alliance both have an empty name here, so without the first test they
    // would count as members of the same one.
    const bool isMember = !alliance.empty() && AllianceOf(state, giver) == alliance;
    // Friendship is tested first, so a friend who is also in the alliance uses up only the
    // friend's own 50, not the 100 that the members share.
    const auto [givers, most] = AreFriends(state, giver, receiver) ? std::pair(giver, 50)
                                : isMember                         ? std::pair(std::string("members"), 100)
                                                                   : std::pair(std::string("strangers"), 20);
    const std::string today = state.Date(state.now()).substr(0, 10);
    Json book = state.store.Get(key);
    // The book holds the counts of a single day. The first present of a new day replaces it, which
    // sets the counts of all givers back to zero.
    if (book["day"].Text() != today) book = Json::Object({{"day", today}});
    // At a limit of 50, a count of 49 still passes and becomes 50; the next present is refused and
    // leaves the book as it is.
    if (book[givers].Int() >= most) throw Refusal{-140002, "E_ITEM_UNITS", "the player gets no more presents today"};
    book.Set(givers, book[givers].Int() + 1);
    state.store.Put(key, book);
}

Done SendPresents(State& state, const SendGifts& call) {
    constexpr std::size_t MostAtOnce = 50;
    constexpr std::int64_t MostWaiting = 99;  // of an item
    std::string self = state.Account(call.user);
    // The limit is on items times receivers: 5 items for 10 players make 50 and pass.
    if (call.items.size() * call.to.size() > MostAtOnce) throw Refusal{-40, "E_BAD_FIELD", "too many at once"};
    for (const ItemRequestCall::Gift& gift : call.items)
        for (const UserId& to : call.to) {
            Json item = state.store.Get("item/" + GuidDigits(gift.item.item));
            if (!item || gift.item.quantity != 1) throw Refusal{-140001, "E_NO_ITEM", "there is no such item"};
            std::string receiver = state.Other(to);
            // Looks at the units that the receiver holds of this very item, so a full stock of one
            // item doesn't block others.
            if (state.store.Get("held/" + receiver + "/" + GuidDigits(gift.item.item))["units"].Long() >= MostWaiting)
                throw Refusal{-140002, "E_ITEM_UNITS", "so many are waiting already"};
            // Has to come before SendPresent, because it throws when the day's limit is reached.
            CountPresent(state, self, receiver);
            SendPresent(state, receiver, item["name"].Text(), self);
            // No request stands behind this present, so the notice gets a new id; AnswerWish
            // passes the id of the wish instead.
            TellOfGift(state, receiver, self, "gift_received", NewGuidDigits());
        }
    return {};
}

}  // namespace

void GivePresent(State& state, const std::string& receiver, const std::string& item, const std::string& giver) {
    SendPresent(state, receiver, item, giver);
    if (state.IsBot(giver)) CountUp(state, giver, GiftsGiven);
}

std::int64_t PauseOfWishes(const State& state, const std::string& asker) {
    // Starting from 0 gives a pause of 0 to a player without wishes. If the latest `next` is 500
    // seconds ahead, the result is 500; if it has passed, the result is 0 and not negative.
    std::int64_t next = 0;
    for (auto& [key, wish] : state.store.Below(WishesOf(asker))) next = std::max(next, (*wish)["next"].Long());
    return std::max<std::int64_t>(next - state.now(), 0);
}

bool HasEnded(const State& state, const Json& request) {
    // The offset is added to the stored end, and a request counts as ended from that very second
    // on.
    return request["expires"].Long() + QV_ClanActivityItemRequested::TimeOffset <= state.now();
}

std::string WishFor(State& state, const std::string& asker, const std::string& item, int quantity,
                    std::int64_t seconds) {
    if (std::int64_t left = PauseOfWishes(state, asker); left > 0)
        throw Refusal{-170001, "E_GIFT_QUOTA_EXCEEDED", "has asked already", Json::Object({{"remaining_time", left}})};
    // The pause is over, so the older wishes make room for the new one. This keeps an asker at one
    // wish at a time, and an old id can't be answered any more.
    for (auto& [key, wish] : state.store.Below(WishesOf(asker))) state.store.Remove(key);
    std::string id = NewGuidDigits();
    // `next` equals `expires`, so the asker may ask again once the time is up, even if all units
    // arrived early. `answers` maps each giver to true for a gift or false for a refusal.
    state.store.Put(WishesOf(asker) + id, Json::Object({{"item", item},
                                                        {"quantity", quantity},
                                                        {"got", 0},
                                                        {"time", state.now()},
                                                        {"expires", state.now() + seconds},
                                                        {"next", state.now() + seconds},
                                                        {"answers", Json::Object()}}));
    for (const std::string& other : FriendsOf(state, asker)) TellOfGift(state, other, asker, "gift_requested", id);
    return id;
}

bool AnswerWish(State& state, const std::string& id, const std::string& giver, bool gives) {
    // The caller knows only the id, but the key also needs the asker, so this tries each friend of
    // the giver. It also means that only friends of the asker can answer.
    for (const std::string& asker : FriendsOf(state, giver)) {
        Json wish = state.store.Get(WishesOf(asker) + id), answers = wish["answers"];
        if (!wish) continue;
        if (!IsOpenWish(state, wish) || answers.Has(giver)) return false;
        // A refusal is stored as well, so each friend answers a wish once and can't change the
        // answer later.
        answers.Set(giver, gives), wish.Set("answers", answers);
        if (gives) {
            wish.Set("got", wish["got"].Int() + 1);
            // The wish holds the key digits of the item, while GivePresent takes its name, which
            // is looked up here.
            GivePresent(state, asker, state.store.Get("item/" + wish["item"].Text())["name"].Text(), giver);
            TellOfGift(state, asker, giver, "gift_received", id);
        }
        // Writes the answer and the new count back together; until here they are only in the local
        // `wish`.
        return state.store.Put(WishesOf(asker) + id, wish), true;
    }
    return false;
}

std::vector<Wish> WishesFrom(const State& state, const std::string& asker) {
    std::vector<Wish> all;
    for (auto& [key, wish] : state.store.Below(WishesOf(asker)))
        all.push_back({key.substr(WishesOf(asker).size()), (*wish)["time"].Long()});
    return all;
}

const std::vector<Route>& FriendGiftRoutes() {
    static const std::vector<Route> routes{On<ListWishes>(), On<SendPresents>()};
    return routes;
}

}  // namespace localservice
