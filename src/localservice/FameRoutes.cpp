#include <algorithm>
#include <map>
#include <mutex>
#include <tuple>

#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "localservice/Calendar.h"
#include "localservice/Groups.h"
#include "localservice/PlayerPages.h"
#include "localservice/ServiceRoutes.h"
#include "platform/util/CryptoUtil.h"

namespace localservice {
namespace {

constexpr std::int64_t FameDay = 86400;
constexpr int Spans = 3;  // daily, weekly, lifetime: the game uses the same numbers
constexpr const char* SpanNames[Spans] = {"daily", "weekly", "lifetime"};

// The day on which the span began. Weeks begin on Monday.
std::int64_t SpanBegin(int span, std::int64_t now) {
    std::int64_t today = LocalSeconds(now) / FameDay;
    return span == 0 ? today : span == 1 ? today - (today + 3) % 7 : 0;
}

// The game sends the player's total, from which the points at the start of each span are subtracted.
Json KeepScore(State& state, const Call& call) {
    constexpr std::size_t Largest = 10'000;  // the text may be packed, and could become very large
    if (call.body.size() > Largest) throw Refusal{-40, "E_BAD_FIELD", "too much for a score"};
    Json sent = Json::Parse(CryptoUtil::PlainText(call.body)).Or({});
    std::string id = sent["id"].Text();
    if (id.empty() || id.size() > 100) throw Refusal{-1, "E_ID", "whose score is it?"};
    const std::string number = state.FindAccount("username", id);
    if (state.isShared && (number.empty() || !state.IsCaller(number)))
        throw Refusal{-110009, "E_NOT_YOURS", "this score is another player's"};
    if (!number.empty()) id = state.Record(number).UserName();  // with the capitals of the account's name
    Json known = state.store.Get("fame/" + id),
         kept = Json::Object({{"userDetail", Json::Object({{"name", sent["userDetail"]["name"].Text()}})},
                              {"countryCode", sent["countryCode"].Text()}});
    std::int64_t points = ParseLong(sent["point"].Text());
    for (int span = 0; span < Spans - 1; ++span) {
        std::int64_t begin = SpanBegin(span, state.now());
        bool isSame = known[SpanNames[span]][0].Long(-1) == begin;
        kept.Set(SpanNames[span],
                 Json::List({begin, isSame ? known[SpanNames[span]][1].Long() : known["point"].Long(points)}));
    }
    kept.Set("point", points);
    state.store.Put("fame/" + id, std::move(kept));
    return Ok();
}

Json FameRow(const std::string& id, const std::string& name, const std::string& country, std::int64_t points,
             bool isBot) {
    return Json::Object({{"id", id},
                         {"point", points},
                         {"is_bot", isBot},
                         {"userDetail", Json::Object({{"name", name}, {"countryCode", country}})}});
}

int WonOnDay(const std::string& number, std::int64_t day, int most) {
    return ChanceOf(fmt::format("{}/{}", number, day)).Range(0, most);
}
// How many fights a bot wins from day `first` until the day before `last`. The sums are cached, because they can cover
// years.
std::int64_t WonInDays(const std::string& number, int most, std::int64_t first, std::int64_t last) {
    static std::mutex mutex;
    static std::map<std::tuple<std::string, int, std::int64_t>, std::vector<std::int32_t>> known;
    std::lock_guard lock(mutex);
    std::vector<std::int32_t>& sums = known[{number, most, first}];
    if (sums.empty()) sums.push_back(0);
    while (first + std::int64_t(sums.size()) <= last)
        sums.push_back(sums.back() + WonOnDay(number, first + std::int64_t(sums.size()) - 1, most));
    return sums[std::size_t(last - first)];
}

// A bot's wins in versus between two moments in local time.
std::int64_t Won(const State& state, const std::string& number, std::int64_t from, std::int64_t until) {
    // The bot has already played for a while when a player first sees it.
    constexpr std::int64_t KnownBefore = 7 * FameDay;
    const PlayerRecord record = state.Record(number);
    if (state.LevelOf(number) < VersusOpens) return 0;
    const std::int64_t began = std::max(LocalSeconds(record.joined) - KnownBefore, LocalSeconds(record.versus_since));
    from = std::max(from, began);
    if (from >= until) return 0;
    const int most = std::min(2 + VersusSkill(record) / 4, 12);
    auto upTo = [&](std::int64_t moment) {
        const std::int64_t day = moment / FameDay;
        return WonInDays(number, most, began / FameDay, day) +
               WonOnDay(number, day, most) * (moment % FameDay) / FameDay;
    };
    return upTo(until) - upTo(from);
}

std::int64_t WonByBot(const State& state, const std::string& number, int span) {
    if (span == 2) return VersusWinsOfBot(state, number);
    return Won(state, number, SpanBegin(span, state.now()) * FameDay, LocalSeconds(state.now()));
}

std::vector<Json> FameBoard(const State& state, int span, const std::vector<std::string>& bots) {
    std::vector<Json> rows;
    for (const std::string& number : bots) {
        const PlayerRecord bot = state.Record(number);
        rows.push_back(FameRow(bot.UserName(), bot.ShownName(), bot.attribs["country"].Text(),
                               WonByBot(state, number, span), true));
    }
    for (auto& [key, kept] : state.store.Below("fame/")) {
        const std::string id = key.substr(5), number = state.FindAccount("username", id);
        const PlayerRecord player = state.Record(number);
        // Leaves out repeated entries: in older versions, a player could be in the list several times.
        if (!number.empty() && player.UserName() != id) continue;
        const Json& own = (*kept)[SpanNames[span]];
        bool isSame = own[0].Long(-1) == SpanBegin(span, state.now());
        std::int64_t points = (*kept)["point"].Long();
        rows.push_back(FameRow(id, number.empty() ? (*kept)["userDetail"]["name"].Text() : player.ShownName(),
                               (*kept)["countryCode"].Text(),
                               span == 2 ? points
                               : isSame  ? points - own[1].Long()
                                         : 0,
                               false));
    }
    return rows;
}

std::vector<std::string> BotsAmong(const State& state, const std::vector<std::string>& names) {
    std::vector<std::string> bots;
    for (const std::string& name : names)
        if (std::string number = state.FindAccount("username", name); state.IsBot(number)) bots.push_back(number);
    return bots;
}

// If the player isn't among the first, the player's row and its neighbours replace the last rows.
std::vector<Json> Ranked(std::vector<Json> rows, std::size_t most, const Json& player) {
    StableSort(rows, std::greater(), [](const Json& row) { return row["point"].Long(); });
    for (std::size_t i = 0; i < rows.size(); ++i) rows[i].Set("rank", i + 1);
    const auto own = std::ranges::find(rows, player, [](const Json& row) { return row["id"]; }) - rows.begin();
    if (own >= std::ptrdiff_t(most) && own < std::ptrdiff_t(rows.size())) {
        const std::ptrdiff_t near = std::min<std::ptrdiff_t>(most, 9);
        const std::ptrdiff_t from = std::min(own - near / 2, std::ptrdiff_t(rows.size()) - near);
        std::copy_n(rows.begin() + from, near, rows.begin() + std::ptrdiff_t(most) - near);
    }
    rows.resize(std::min(rows.size(), most));
    return rows;
}

Json TellBoards(State& state, const Call& call) {
    constexpr const char* categories[] = {"global", "friends", "country"};
    Json request = Json::Parse(call.body).Or({}), boards = Json::Object();
    int category = std::clamp(request["lbCategory"].Int(), 0, 2);
    std::string country = request["countryCode"].Text();
    auto friends = Split(request["friendList"].Text(), ',');
    auto isMeant = [&](const Json& row) {
        if (category == 1) return row["id"] == request["id"] || std::ranges::count(friends, row["id"].Text()) > 0;
        return category == 0 || row["userDetail"]["countryCode"].Text() == country;
    };
    const std::vector<std::string> bots = category == 1 ? BotsAmong(state, friends) : Fighters(state);
    std::vector<Json> types = request["lbType"].Items();
    if (types.empty()) types.push_back(2);
    types.resize(std::min<std::size_t>(types.size(), Spans));
    auto most = std::size_t(std::clamp(request["count"].Int(20), 1, 100));
    for (const Json& type : types) {
        int span = std::clamp(type.Int(), 0, Spans - 1);
        std::vector<Json> rows = FameBoard(state, span, bots);
        std::erase_if(rows, [&](const Json& row) { return !isMeant(row); });
        boards.Set(SpanNames[span], Json::List(Ranked(std::move(rows), most, request["id"])));
    }
    return Json::Object({{categories[category], std::move(boards)}});
}

}  // namespace

void RenameInFame(State& state, const std::string& from, const std::string& to) {
    Json kept = state.store.Get("fame/" + from);
    if (!kept) return;
    state.store.Put("fame/" + to, std::move(kept));
    state.store.Remove("fame/" + from);
}

int VersusSkill(const PlayerRecord& account) { return account.versus_skill.value_or(account.Level()); }

std::int64_t VersusWinsOfBot(const State& state, const std::string& number) {
    const PlayerRecord record = state.Record(number);
    const std::int64_t before = ShownProfile(record).VersusWins() + record.profile_scores["passive_wins"].Long();
    return before + Won(state, number, 0, LocalSeconds(state.now()));
}
std::int64_t VersusWinsOfBot(const State& state, const std::string& number, std::int64_t from, std::int64_t until) {
    return Won(state, number, LocalSeconds(from), LocalSeconds(until));
}

const std::vector<Route>& FameRoutes() {
    static const std::vector<Route> routes{{"POST", "leaderboard/submitScoreQV", KeepScore},
                                           {"POST", "leaderboard/getLeaderboard", TellBoards}};
    return routes;
}

}  // namespace localservice
