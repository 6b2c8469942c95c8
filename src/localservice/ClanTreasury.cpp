#include "localservice/ClanTreasury.h"

#include <algorithm>
#include <array>

#include "alliance/AllianceMessage.h"
#include "alliance/economy/AllianceBoostItem.h"
#include "core/BoostTypes.h"
#include "engine/base/Text.h"
#include "localservice/Answers.h"
#include "localservice/ChatRooms.h"
#include "localservice/ClanLife.h"
#include "localservice/FriendGifts.h"
#include "online/clan/ClanWalletCalls.h"

namespace localservice {
namespace {

constexpr std::int64_t DayLong = 86400;

// How bots give a currency: `least` to `most` for each level, until there is `full` for each member and level.
struct Kind {
    const char* currency;
    float share;
    int least, most;
    double full;
};
constexpr std::array Kinds{Kind{"currency_2", 0.7f, 20, 60, 400}, Kind{"currency_3", 0.2f, 4, 12, 40},
                           Kind{"currency_4", 0.1f, 4, 12, 40}};

std::string BookOf(const Clan& clan) { return "clanbook/" + clan.id + "/"; }
std::int64_t FirstKept(const State& state) {
    const Json rules = GameFile(state, "GameBalancing/_GameVariables")["Treasury"];
    return state.now() - DayLong - std::max(7 * DayLong, rules["AllianceDonationEndDurationInSecs"].Long());
}

void Enter(State& state, Clan& clan, const std::string& member, std::int64_t time, const Json& currencies) {
    std::int64_t number = clan.record["booked"].Long() + 1;
    clan.record.Set("booked", number);
    state.store.Put(BookOf(clan) + fmt::format("{:012}", number),
                    Json::Object({{"member", member}, {"time", time}, {"currencies", currencies}}));
}

struct Gift {
    std::int64_t time = 0;
    const Kind* kind = nullptr;  // null: the bot gives nothing on that day
    double amount = 0;
};

Gift GiftOf(const State& state, const std::string& member, std::int64_t day) {
    Random chance = ChanceOf(fmt::format("gift {} {}", member, day));
    if (!chance.Chance(0.6f)) return {};
    Gift gift{day * DayLong + chance.Range(0, int(DayLong))};
    float pick = chance.Value();
    for (const Kind& kind : Kinds)
        if (!gift.kind && (pick -= kind.share) <= 0) gift.kind = &kind;
    if (!gift.kind) gift.kind = &Kinds[0];
    int level = std::max(1, state.LevelOf(member));
    gift.amount = double(level * chance.Range(gift.kind->least, gift.kind->most));
    return gift;
}

template <class Take>
void GiftsOfBots(const State& state, const Clan& clan, std::int64_t from, std::int64_t to, Take take) {
    for (auto& [number, member] : clan.Members().Members()) {
        if (!state.IsBot(number)) continue;
        std::int64_t since = std::max(from, member["since"].Long());
        for (std::int64_t day = since / DayLong; day <= to / DayLong; ++day)
            if (Gift gift = GiftOf(state, number, day); gift.kind && gift.time > since && gift.time <= to)
                take(number, gift);
    }
}

void GivePresents(State& state, const Clan& clan, std::int64_t from) {
    static const Json things = OwnContent("items");
    for (auto& [number, member] : clan.Members().Members()) {
        if (state.IsBot(number)) continue;
        std::int64_t since = std::max(from, member["since"].Long());
        for (std::int64_t day = since / DayLong; day <= state.now() / DayLong; ++day) {
            Random chance = ChanceOf(fmt::format("present {} {}", number, day));
            std::int64_t time = day * DayLong + chance.Range(0, int(DayLong));
            if (!chance.Chance(0.4f) || time <= since || time > state.now()) continue;
            const std::vector<std::string> senders = BotsIn(state, clan.id, time);
            if (senders.empty()) continue;
            const std::string thing = things[chance.Range(0, 3)].Text();
            GivePresent(state, number, thing, chance.Pick(senders));
        }
    }
}

// Whether a boost with the same effect is active, as ALLIANCE_ATK_BOOST_1 and ALLIANCE_ATK_BOOST_XL_1 have.
bool HasSuchBoost(const std::vector<AllianceBoostItem>& items, const std::string& id, std::int64_t time) {
    std::string kind = id.substr(0, id.find("_BOOST"));
    return std::ranges::any_of(items, [&](auto& item) {
        return item.m_EndTimeStamp > time && engine::NameOf(item.m_Boost).starts_with(kind);
    });
}

// False if the treasury lacks the money, or if a boost with the same effect is active.
bool PayBoost(State& state, Clan& clan, const Json& boost, const std::vector<AllianceBoostItem>& items,
              std::int64_t time) {
    double price = boost["mettle"].Double();
    if (clan.record["wallet"]["currency_3"].Double() < price || HasSuchBoost(items, boost["id"].Text(), time))
        return false;
    BookTreasury(state, clan, clan.Owner(), {{"currency_3", price}}, -1);
    return true;
}

AllianceMessage StartOf(const AllianceBoostItem& item, std::int64_t time) {
    using enum eAllianceActivityCustomMessageState;
    std::string minutes = std::to_string((item.m_EndTimeStamp - time) / 60);
    if (item.m_Boost == eAllianceBoostID::NONE) return {MULTIPLIER_STARTED, "", {minutes}};
    return {BOOST_STARTED, "", {std::to_string(Number(item.m_Boost)), minutes}};
}

// If a bot leads the alliance, it buys a boost or starts a multiplier every few hours.
void LetThemChoose(State& state, Clan& clan, std::int64_t from) {
    static const Json boosts = OwnContent("boosts");
    constexpr std::int64_t Pause = 3 * 3600;
    std::string owner = clan.Owner(), key = "clandata/" + clan.id + "/BoostItems";
    if (!state.IsBot(owner)) return;
    auto items = engine::FromJson<std::vector<AllianceBoostItem>>(state.store.Get(key)["value"].Text()).Or({});
    std::size_t before = items.size();
    for (std::int64_t turn = from / Pause; turn <= state.now() / Pause; ++turn) {
        Random chance = ChanceOf(fmt::format("chooses {} {}", clan.id, turn));
        std::int64_t time = turn * Pause + chance.Range(0, int(Pause));
        const Json& boost = boosts[chance.Range(0, int(boosts.Size()))];
        bool isBoost = chance.Chance(0.5f);
        if (time <= from || time > state.now() || !chance.Chance(0.7f)) continue;
        if (isBoost && !PayBoost(state, clan, boost, items, time)) continue;
        AllianceBoostItem item{.m_ID = fmt::format("{} {}", clan.id, turn),
                               .m_UserName = state.Record(owner).UserName(),
                               .m_DisplayName = state.Record(owner).ShownName(),
                               .m_EndTimeStamp = time + (isBoost ? boost["seconds"].Long() : 4 * 3600)};
        if (isBoost) item.m_Boost = ParseEnum(boost["id"].Text(), eAllianceBoostID::NONE);
        items.push_back(item);
        clan.moment = time;
        clan.Tell(owner, StartOf(item, time));
    }
    clan.moment = 0;
    if (items.size() == before) return;
    std::erase_if(items, [&](auto& item) { return item.m_EndTimeStamp <= state.now(); });
    clan.Share("BoostItems", engine::PrintJson(items));
}

// Only shows the wallet to members. The call doesn't name the caller, but its key does.
QV_ClanWallet Show(State& state, const GetClanWallet& call) {
    CatchUp(state, call.clanId);
    const Clan clan = Clan::Find(state, call.clanId);
    if (!std::ranges::any_of(clan.Members().Members(), [&](auto& member) { return state.IsCaller(member.first); }))
        throw Refusal{-150005, "E_GROUP_CLAN_PERMISSION_DENIED", "only members may do this"};
    return DescribeTreasury(state, clan);
}
QV_ClanWallet TakeDonation(State& state, const CreditClanWallet& call) {
    CatchUp(state, call.clanId);
    Clan clan = Clan::Find(state, call.clanId);
    std::string giver = state.FindAccount(call.user.mode, call.user.id);
    constexpr double Largest = 1e8;  // more than players own; a full treasury would take no gifts
    for (auto& [currency, amount] : call.amounts)
        if (amount > Largest) throw Refusal{-120001, "E_WALLET_AMOUNT", "nobody has so much"};
    BookTreasury(state, clan, giver, call.amounts, 1);
    Remark(state, clan.id, {"TREASURY", giver, Json::Object(), state.now()});
    return DescribeTreasury(state, clan);
}

}  // namespace

static void TakeGifts(State& state, Clan& clan, std::int64_t from) {
    double members = double(clan.Members().Size()), level = std::max(5.0, clan.record["level"].Double(1));
    Json wallet = KnownCurrencies(clan.record["wallet"]);
    GiftsOfBots(state, clan, from, state.now(), [&](const std::string& member, const Gift& gift) {
        double before = wallet[gift.kind->currency].Double(), full = gift.kind->full * members * level;
        double given = std::min(gift.amount, full - before);
        if (given <= 0) return;
        wallet.Set(gift.kind->currency, before + given);
        Enter(state, clan, member, gift.time, Json::Object({{gift.kind->currency, given}}));
    });
    clan.record.Set("wallet", wallet), clan.record.Set("filled", state.now());
    clan.Keep();
}
static void ForgetOldBookings(State& state, const Clan& clan, std::int64_t first) {
    for (auto& [key, booking] : state.store.Below(BookOf(clan)))
        if ((*booking)["time"].Long() < first) state.store.Remove(key);
}
void FillTreasury(State& state, Clan& clan) {
    const std::int64_t first = FirstKept(state),
                       from = std::max(clan.record["filled"].Long(clan.record["created"].Long()), first);
    TakeGifts(state, clan, from);
    ForgetOldBookings(state, clan, first);
    clan.moment = 0;
    GivePresents(state, clan, from);
    HelpEachOther(state, clan, from);
    FillStore(state, clan, from);
    LetThemChoose(state, clan, from);
}

void BookTreasury(State& state, Clan& clan, const std::string& member, const Amounts& amounts, double sign) {
    if (!clan.May(member, sign > 0 ? "donate" : "inventory_debit"))
        throw Refusal{-150005, "E_GROUP_CLAN_PERMISSION_DENIED", "the role does not allow it"};
    clan.record.Set("wallet", Booked(clan.record["wallet"], amounts, sign));
    Json booked = Json::Object();
    for (auto& [currency, amount] : amounts) booked.Set(currency, sign * amount);
    Enter(state, clan, member, state.now(), booked);
    clan.Keep();
}

QV_ClanWallet DescribeTreasury(State& state, const Clan& clan) {
    QV_ClanWallet wallet{engine::FromJson<Amounts>(clan.record["wallet"]).Or({})};
    for (auto& [key, booking] : state.store.Below(BookOf(clan)))
        wallet.bookings.push_back({state.Record((*booking)["member"].Text()).UserName(), (*booking)["time"].Long(),
                                   engine::FromJson<Amounts>((*booking)["currencies"]).Or({})});
    return wallet;
}

const std::vector<Route>& ClanTreasuryRoutes() {
    static const std::vector<Route> routes{On<Show>(), On<TakeDonation>()};
    return routes;
}

}  // namespace localservice
