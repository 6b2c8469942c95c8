// Live events and their boards. The events stand in content/, with days before and after today in place of dates.
#include "engine/base/Text.h"
#include "localservice/ServiceRoutes.h"
#include "online/backend/WireText.h"

namespace localservice {
namespace {

constexpr std::int64_t Day = 86400, KeptAfterEnd = 14 * Day;

// ---- Which events there are ----

// An event of the content file returns every "every_days" days, each time under a number of its own.
Json Occurrence(const State& state, const Json& plan, std::int64_t shift) {
    std::int64_t period = std::max<std::int64_t>(plan["every_days"].Long(7), 1) * Day;
    std::int64_t length = std::max<std::int64_t>(plan["days"].Long(7), 1) * Day;
    std::int64_t turn = (state.now() - plan["offset_days"].Long() * Day) / period + shift;
    std::int64_t start = turn * period + plan["offset_days"].Long() * Day, end = start + length;
    std::string type = plan["type_id"].Text(), id = type + fmt::format("{:04}", turn % 10000);
    Json league = Json::Object({{"league_id", id},
                                {"type_id", type},
                                {"category", "ob"},
                                {"name", plan["name"]},
                                {"description", plan["description"]},
                                {"start_time", state.Date(start)},
                                {"start_time_timestamp", start},
                                {"end_time", state.Date(end)},
                                {"end_time_timestamp", end}});
    std::int64_t left = state.now() < start ? -2 : state.now() < end ? end - state.now() : -1;
    league.Set("time_remaining", Json::Object({{"total_seconds", left}}));
    Json config = Json::List({Json::Object(
        {{"config_type", "platform"},
         {"config_data",
          Json::List({Json::Object({{"game_id", state.gameId.empty() ? "1" : state.gameId}, {"device", "none"}})})}})});
    for (Json block : plan["config"].Items()) {
        if (block["config_type"].Text() == "leaderboards") {
            Json boards = Json::List();
            for (const Json& board : block["config_data"].Items()) {
                Json full = Json::Object({{"lb_id", fmt::format("{:0>32}", id + board["lb_id"].Text())}});
                for (auto& [name, value] : board.Members())
                    if (name != "lb_id") full.Set(name, value);
                boards.Add(full);
            }
            block.Set("config_data", boards);
        }
        config.Add(block);
    }
    league.Set("config", config);
    return league;
}

std::vector<Json> Leagues(const State& state, std::int64_t shift) {
    std::vector<Json> leagues;
    for (const Json& plan : state.events.Items()) leagues.push_back(Occurrence(state, plan, shift));
    return leagues;
}
std::vector<Json> AllLeagues(const State& state) {
    std::vector<Json> all;
    for (std::int64_t shift : {0, 1, -1, -2})
        for (Json& league : Leagues(state, shift)) all.push_back(std::move(league));
    return all;
}

Json Answer(const std::vector<Json>& leagues) {
    if (leagues.empty()) throw Refusal{-60001, "E_NO_LEAGUE_DATA_FOUND", "no event"};
    return Json::Object({{"count", leagues.size()}, {"leagues", Json::List(leagues)}});
}
Json Of(const State& state, bool (*fits)(std::int64_t now, std::int64_t start, std::int64_t end)) {
    std::vector<Json> found;
    for (Json& league : AllLeagues(state))
        if (fits(state.now(), league["start_time_timestamp"].Long(), league["end_time_timestamp"].Long()))
            found.push_back(std::move(league));
    return Answer(found);
}
Json Running(State& state, const Call&) {
    return Of(state, [](auto now, auto start, auto end) { return now >= start && now < end; });
}
Json Upcoming(State& state, const Call&) {
    return Of(state, [](auto now, auto start, auto) { return now < start; });
}
Json Over(State& state, const Call&) {
    return Of(state, [](auto now, auto, auto end) { return now >= end && now < end + KeptAfterEnd; });
}

Json Notice(const char* type, Json league) {
    Json event = Json::Object({{"type", type}, {"event", Json::Object({{"league", std::move(league)}})}});
    return Json::Object({{"event", event}});
}

Json FindLeague(const State& state, const std::string& id) {
    for (Json& league : AllLeagues(state))
        if (league["league_id"].Text() == id) return std::move(league);
    throw Refusal{-60001, "E_NO_LEAGUE_DATA_FOUND", "there is no such event"};
}
Json Details(State& state, const Call& call) {
    return Json::Object({{"league", FindLeague(state, call.parts.back())}});
}

Json Join(State& state, const Call& call) {
    std::string number = state.FindAccount(call.Field("mode"), call.Field("id"));
    if (number.empty()) throw Refusal{-110001, "E_NO_PROFILE", "there is no such profile"};
    Json league = FindLeague(state, call.parts[0]);
    return Json::Object({{"segment", Json::Object({{"segment_id", fmt::format("{:0>32}", league["league_id"].Text())},
                                                   {"evt_id", league["league_id"]},
                                                   {"segment_hint", nullptr},
                                                   {"is_full", false},
                                                   {"created_at", league["start_time"]},
                                                   {"member_type", "user"},
                                                   {"members", Json::List({state.Profile(number)})}})}});
}

// ---- Boards ----

struct Row {
    std::string number;
    double score;
};
struct Board {
    std::string key;
    std::vector<Row> rows;  // the best first
    double total = 0;

    const Row* Find(const std::string& number) const {
        for (const Row& row : rows)
            if (row.number == number) return &row;
        return nullptr;
    }
    std::int64_t Rank(const Row* row) const { return row - rows.data() + 1; }
};

// "league_scores['pts']" -> "pts"
std::string Parameter(const std::string& field) {
    std::size_t from = field.find('\''), to = field.rfind('\'');
    return from < to ? field.substr(from + 1, to - from - 1) : "";
}

// "user.attrib.event_group_id" splits a board: only who has that very value stands in this part of it.
bool IsInPart(const Json& record, const Call& call) {
    for (auto& [name, value] : call.WithPrefix("user.attrib."))
        if (record["attribs"][name].Text() != value) return false;
    return true;
}

double FightsScore(const Json& fights, bool adds) {
    double sum = 0, last = 0;
    for (const Json& score : fights.Items()) sum += last = score.Double();
    return adds ? sum : last;
}

// The service's own players score a little every hour, so that there is somebody to overtake.
double BotScore(const State& state, const Json& league, const std::string& number) {
    std::int64_t hours = std::max<std::int64_t>(state.now() - league["start_time_timestamp"].Long(), 0) / 3600;
    return double((hours + 1) * (5 + ParseInt(number) * 7 % 40));
}

void Fill(const State& state, const Json& league, const Json& config, const Call& call, Board& board) {
    std::string field = board.key = config["lb_field"].Text("score"), id = league["league_id"].Text();
    bool ofLeague = field.starts_with("league_scores"), ofFights = field.starts_with("session.data");
    for (const std::string& number : state.Accounts()) {
        Json record = state.Record(number);
        if (record["is_bot"].Bool()) {  // these stand in every part
            if (ParseInt(number) <= 20) board.rows.push_back({number, BotScore(state, league, number)});
        } else if (!IsInPart(record, call)) {
            continue;
        } else if (ofFights) {
            const Json* fights = state.store.Find("fights/" + id + "/" + number);
            if (fights) board.rows.push_back({number, FightsScore(*fights, config["lb_save_order"].Text() == "add")});
        } else {
            Json scores = ofLeague ? state.store.Get("league/" + id + "/" + number) : record["profile_scores"];
            if (const Json& score = scores[Parameter(field)]) board.rows.push_back({number, score.Double()});
        }
    }
    bool ascending = config["lb_ordering"].Text() == "asc";
    std::stable_sort(board.rows.begin(), board.rows.end(),
                     [&](const Row& a, const Row& b) { return ascending ? a.score < b.score : a.score > b.score; });
    for (const Row& row : board.rows) board.total += row.score;
}

// The board of that id: its league and its entry there.
std::pair<Json, Json> FindConfig(const State& state, const std::string& id) {
    for (const Json& league : AllLeagues(state))
        for (const Json& block : league["config"].Items())
            for (const Json& config : block["config_data"].Items())
                if (config["lb_id"].Text() == id && !id.empty()) return {league, config};
    throw Refusal{-11002, "E_NO_LEADERBOARD", "there is no such board"};
}
Board FindBoard(const State& state, const std::string& id, const Call& call) {
    Board board;
    auto [league, config] = FindConfig(state, id);
    Fill(state, league, config, call, board);
    return board;
}

Json Rows(const State& state, const Board& board, std::int64_t from, std::int64_t to) {
    Json rows = Json::List();
    for (std::int64_t i = std::max<std::int64_t>(from, 0);
         i < std::min<std::int64_t>(to, std::int64_t(board.rows.size())); ++i) {
        const Row& row = board.rows[std::size_t(i)];
        Json profile = state.Profile(row.number), user = Json::Object();
        for (const char* name : {"attribs", "is_bot", "deleted", "locked", "profile_scores"})
            user.Set(name, profile[name]);
        rows.Add(
            Json::Object({{"rank", i + 1}, {board.key, row.score}, {"user", user}, {"delta", 0}, {"global_delta", 0}}));
    }
    return rows;
}

// A change of place is told only to who took part.
Json You(const Board& board, const std::string& number) {
    const Row* row = board.Find(number);
    if (!row) return Json::Object();
    return Json::Object(
        {{"rank_global", board.Rank(row)}, {"rank_friends", 1}, {board.key, row->score}, {"global_delta", 0}});
}

Json Page(const Board& board, Json members) {
    members.Set("total_entries", board.rows.size());
    members.Set("total_score", board.total);
    return Json::Object({{"leaderboards", Json::Object({{board.key, members}})}});
}

// The player's row in the middle, as far as there are enough on both sides.
Json Nearby(State& state, const Call& call) {
    std::string number = state.Account(call);
    Board board = FindBoard(state, call.parts[2], call);
    const Row* row = board.Find(number);
    std::int64_t size = std::int64_t(board.rows.size()), place = row ? board.Rank(row) : size;
    std::int64_t limit = call.Number("limit", 5, 100);
    std::int64_t from = std::max<std::int64_t>(std::min(place - 1 - limit / 2, size - limit), 0), to = from + limit;
    if (call.Find("higher")) from = place - 1 - call.Number("higher", 0, 50);
    if (call.Find("lower")) to = place + call.Number("lower", 0, 50);
    return Page(board, Json::Object({{"you", You(board, number)},
                                     {"global", Rows(state, board, from, to)},
                                     {"top", Rows(state, board, 0, call.Number("top", 10, 100))}}));
}
Json OfUser(State& state, const Call& call) {
    Board board = FindBoard(state, call.Field("lb_id"), call);
    std::int64_t start = call.Number("start", 0, 1 << 30);
    return Page(board, Json::Object({{"you", You(board, state.Account(call))},
                                     {"global", Rows(state, board, start, start + call.Number("limit", 20, 100))},
                                     {"friends", Json::List()}}));
}
Json Everybody(State& state, const Call& call) {
    Board board = FindBoard(state, call.Field("lb_id"), call);
    std::int64_t start = call.Number("start", 0, 1 << 30);
    return Page(board, Json::Object({{"all", Rows(state, board, start, start + call.Number("limit", 20, 100))}}));
}
Json OwnEntry(State& state, const Call& call) {
    std::string number = state.Account(call);
    Board board = FindBoard(state, call.parts[2], call);
    const Row* row = board.Find(number);
    Json you = You(board, number);
    if (row) you.Set("score", row->score);
    return Json::Object({{"you", you}, {"total_entries", board.rows.size()}, {"total_score", board.total}});
}

// Takes everybody's score off a board, or sets it anew; the service's own players go on as before.
Json ClearBoard(State& state, const Call& call) {
    auto [league, config] = FindConfig(state, call.Field("lb_id"));
    std::string field = config["lb_field"].Text(), score = Parameter(field), id = league["league_id"].Text();
    Json anew;
    if (call.Field("action") == "reset") anew = ChangedScore(0, call.Field("reset_score", "0"));
    auto change = [&](Json scores) {
        if (anew) scores.Set(score, anew);
        else scores.Remove(score);
        return scores;
    };
    for (const std::string& number : state.Accounts()) {
        Json record = state.Record(number);
        std::string ofFights = "fights/" + id + "/" + number, ofLeague = "league/" + id + "/" + number;
        if (record["is_bot"].Bool() || !IsInPart(record, call)) continue;
        if (field.starts_with("session.data")) {
            if (state.store.Find(ofFights)) state.store.Put(ofFights, anew ? Json::List({anew}) : Json());
        } else if (field.starts_with("league_scores")) {
            if (const Json* scores = state.store.Find(ofLeague)) state.store.Put(ofLeague, change(*scores));
        } else if (record["profile_scores"].Has(score)) {
            record.Set("profile_scores", change(record["profile_scores"]));
            state.Keep(number, record);
        }
    }
    return Ok();
}

}  // namespace

std::vector<Json> LeagueNews(const State& state, std::int64_t since) {
    std::vector<Json> news;
    for (Json& league : AllLeagues(state)) {
        std::int64_t start = league["start_time_timestamp"].Long(), end = league["end_time_timestamp"].Long();
        if (start > since && start <= state.now() && end > state.now())
            news.push_back(Notice("league_started", std::move(league)));
        else if (end > since && end <= state.now() && end > state.now() - Day)
            news.push_back(Notice("league_completed", std::move(league)));
    }
    return news;
}

const std::vector<Route>& LeagueRoutes() {
    static const std::vector<Route> routes{
        {"POST", "qvgamesapi/fetchRunningLeague2.0", Running},
        {"POST", "qvgamesapi/fetchUpcomingLeague2.0", Upcoming},
        {"POST", "qvgamesapi/fetchExpiredLeague2.0", Over},
        {"GET", "qvgamesapi/getLeagueInfo/*/*", Details},
        {"GET", "leagues/*/*/running", Running},
        {"GET", "leagues/*/*/future", Upcoming},
        {"GET", "leagues/*", Details},
        {"POST", "leagues/*/join", Join},
        {"GET", "leaderboards", Everybody},
        {"POST", "leaderboards/clear", ClearBoard},
        {"GET", "leaderboards/user/*/*", OfUser},
        {"GET", "leaderboards/user/*/*/*/nearby", Nearby},
        {"GET", "leaderboards/user/*/*/*/entry", OwnEntry},
    };
    return routes;
}

}  // namespace localservice
