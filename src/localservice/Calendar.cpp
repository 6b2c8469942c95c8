#include "localservice/Calendar.h"

#include <ctime>
#include <limits>

#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "localservice/Whereabouts.h"

namespace localservice {
namespace {

constexpr std::int64_t Turns = 10000;

std::int64_t FloorDiv(std::int64_t a, std::int64_t b) { return a / b - (a % b < 0); }

// Seconds by which this machine's time zone is ahead of UTC at that moment.
std::int64_t ZoneOffset(std::int64_t seconds) {
    std::time_t moment = std::time_t(seconds);
    std::tm local{};
    localtime_r(&moment, &local);
    return local.tm_gmtoff;
}
std::int64_t DayOf(std::int64_t seconds) { return FloorDiv(LocalSeconds(seconds), Day); }
std::int64_t BeginOf(std::int64_t day) {
    std::int64_t roughly = day * Day - ZoneOffset(day * Day);
    return day * Day - ZoneOffset(roughly);  // `roughly` is an hour off if summer time begins or ends just then
}

std::int64_t PeriodOf(const Json& plan) { return std::max<std::int64_t>(plan["every_days"].Long(7), 1); }

Json Joined(const Json& text) {
    if (!text.IsList()) return text;
    std::string whole;
    for (const Json& line : text.Items()) whole += line.Text();
    return whole;
}

// An event with a location takes place wherever the player is. Without a known city, it is open to everybody.
void BindToPlace(Json& custom) {
    const Json& rules = custom["modeData"]["eligibility"];
    if (!rules["location"].IsNumber()) return;
    Json mode = custom["modeData"], bound = rules;
    auto here = FindWhereabouts();
    if (here) bound.Set("location", Json::List({here->latitude, here->longitude, rules["location"], here->city}));
    else bound.Remove("location");
    mode.Set("eligibility", std::move(bound));
    custom.Set("modeData", std::move(mode));
}

// "turns" lists what changes from one turn of the event to the next; null: the event doesn't take place. "from" is the
// first turn that knows the entry, so that earlier turns stay as they were.
const Json& ChangesOf(const Json& plan, std::int64_t number) {
    static const Json none = Json::Object();
    const Json& turns = plan["turns"];
    const auto known = std::size_t(
        std::ranges::count_if(turns.Items(), [number](const Json& one) { return one["from"].Long() <= number; }));
    return known ? turns[std::size_t(number) % known] : none;
}

Json PlanOf(const Json& plan, const Json& changes) {
    Json full = Json::Object(), blocks = Json::List();
    for (auto& [name, value] : plan.Members())
        if (name != "turns" && name != "config") full.Set(name, value);
    for (auto& [name, value] : changes.Members())
        if (name != "custom") full.Set(name, value);
    for (Json block : plan["config"].Items()) {
        if (block["config_type"].Text() == "custom") {
            Json custom = block["config_data"][0];
            for (auto& [name, value] : changes["custom"].Members()) custom.Set(name, value);
            custom.Set("missionData", Joined(Json(custom["missionData"])));
            BindToPlace(custom);
            block.Set("config_data", Json::List({custom}));
        }
        blocks.Add(block);
    }
    full.Set("config", blocks);
    return full;
}

// The turn has no plan if the event doesn't take place, or not between `from` and `to`.
Turn Make(const Json& plan, std::int64_t number, std::int64_t from = 0,
          std::int64_t to = std::numeric_limits<std::int64_t>::max()) {
    const Json& changes = ChangesOf(plan, number);
    std::int64_t first = number * PeriodOf(plan) + plan["offset_days"].Long();
    std::int64_t days = std::max<std::int64_t>(changes["days"].Long(plan["days"].Long(7)), 1);
    Turn turn{{}, number, BeginOf(first), BeginOf(first + days)};
    if (changes && turn.end >= from && turn.start <= to) turn.plan = PlanOf(plan, changes);
    return turn;
}
std::int64_t NumberAt(const Json& plan, std::int64_t seconds) {
    return FloorDiv(DayOf(seconds) - plan["offset_days"].Long(), PeriodOf(plan));
}

std::string BoardId(const std::string& league, const std::string& board) {
    return fmt::format("{:0>32}", league + board);
}

Json Boards(const std::string& league, const Json& plans) {
    Json boards = Json::List();
    for (const Json& board : plans.Items()) {
        Json full = Json::Object({{"lb_id", BoardId(league, board["lb_id"].Text())}});
        for (auto& [name, value] : board.Members())
            if (name != "lb_id" && name != "bots") full.Set(name, value);
        boards.Add(full);
    }
    return boards;
}

// In plans, times whose names end with "_ts" are hours since the event's start.
Json Moments(const Json& plan, std::int64_t start) {
    Json moments = plan;
    for (auto& [name, hours] : plan.Members())
        if (name.ends_with("_ts")) moments.Set(name, start + std::int64_t(hours.Double() * 3600));
    return moments;
}

}  // namespace

std::int64_t LocalSeconds(std::int64_t seconds) { return seconds + ZoneOffset(seconds); }

std::string Turn::Id() const { return plan["type_id"].Text() + fmt::format("{:04}", number % Turns); }

Json Turn::League(const State& state) const {
    std::int64_t now = state.now(), left = now < start ? -2 : now < end ? end - now : -1;
    Json device = Json::Object({{"game_id", state.gameId.empty() ? "1" : state.gameId}, {"device", "none"}});
    Json config = Json::List({Json::Object({{"config_type", "platform"}, {"config_data", Json::List({device})}})});
    for (Json block : plan["config"].Items()) {
        if (block["config_type"].Text() == "leaderboards")
            block.Set("config_data", Boards(Id(), Json(block["config_data"])));
        if (block["config_type"].Text() == "extras")
            block.Set("config_data", Json::List({Moments(block["config_data"][0], start)}));
        config.Add(block);
    }
    return Json::Object({{"league_id", Id()},
                         {"type_id", plan["type_id"].Text()},
                         {"category", "ob"},
                         {"name", plan["name"]},
                         {"description", plan["description"]},
                         {"start_time", state.Date(start)},
                         {"start_time_timestamp", start},
                         {"end_time", state.Date(end)},
                         {"end_time_timestamp", end},
                         {"time_remaining", Json::Object({{"total_seconds", left}})},
                         {"config", config}});
}

std::string ModeOf(const Json& plan) { return plan["config"][0]["config_data"][0]["mode"].Text(); }
bool IsDuel(const Turn& turn) { return ModeOf(turn.plan) == "ALLIANCE_RIVAL"; }

std::vector<Turn> TurnsBetween(const State& state, std::int64_t from, std::int64_t to, std::string_view mode) {
    std::vector<Turn> found;
    for (const Json& plan : state.events.Items()) {
        if (!mode.empty() && ModeOf(plan) != mode) continue;
        for (std::int64_t number = NumberAt(plan, from) - 1; number <= NumberAt(plan, to); ++number)
            if (Turn turn = Make(plan, number, from, to); turn.plan) found.push_back(std::move(turn));
    }
    StableSort(found, [](const Turn& a, const Turn& b) { return a.start < b.start; });
    return found;
}

Turn FindTurn(const State& state, const std::string& leagueId) {
    std::size_t digits = leagueId.size() > 4 ? leagueId.size() - 4 : 0;
    for (const Json& plan : state.events.Items()) {
        if (!digits || plan["type_id"].Text() != leagueId.substr(0, digits)) continue;
        std::int64_t newest = NumberAt(plan, state.now() + AnnouncedBefore) + 1;
        std::int64_t wanted = ParseLong(leagueId.substr(digits), -1);
        Turn turn = Make(plan, newest - (newest - wanted + Turns) % Turns);
        if (wanted >= 0 && turn.plan) return turn;
    }
    throw Refusal{-60001, "E_NO_LEAGUE_DATA_FOUND", "there is no such event"};
}

bool CountsScores(const State& state, const std::string& leagueId) try {
    const Turn turn = FindTurn(state, leagueId);
    return turn.start <= state.now() && state.now() < turn.end + 7 * Day;
} catch (const Refusal&) {
    return false;
}

std::vector<BoardPlan> BoardsOf(const Turn& turn) {
    std::vector<BoardPlan> boards;
    for (const Json& block : turn.plan["config"].Items())
        if (block["config_type"].Text() == "leaderboards")
            for (const Json& board : block["config_data"].Items()) boards.push_back(FromJson<BoardPlan>(board).Or({}));
    return boards;
}

std::pair<Turn, BoardPlan> FindBoard(const State& state, const std::string& boardId) {
    std::string id = boardId.substr(std::min(boardId.find_first_not_of('0'), boardId.size()));
    Refusal unknown{-11002, "E_NO_LEADERBOARD", "there is no such board"};
    if (id.size() < 6) throw unknown;
    try {
        Turn turn = FindTurn(state, id.substr(0, id.size() - 1));
        for (const BoardPlan& board : BoardsOf(turn))
            if (BoardId(turn.Id(), board.lb_id) == boardId) return {turn, board};
    } catch (const Refusal&) {
        throw unknown;
    }
    throw unknown;
}

std::string BoardPlan::ScoreName() const {
    std::size_t from = lb_field.find('\''), to = lb_field.rfind('\'');
    return from < to ? lb_field.substr(from + 1, to - from - 1) : "";
}

// The season passes that are valid now or begin within four weeks.
MadeFile SeasonPasses(const State& state) {
    Json passes = Json::List();
    for (const Turn& turn : TurnsBetween(state, state.now() + 1, state.now() + 28 * Day))
        for (const Json& block : turn.plan["config"].Items())
            if (block["config_data"][0]["subMode"].Text() == "SEASON_PASS_QUEST")
                passes.Add(Json::Object({{"m_eSeasonPassCollectionType", 0},
                                         {"m_StartTime", turn.start},
                                         {"m_EndTime", turn.end},
                                         {"m_NameKey", fmt::format("k_SEASON_PASS_{}", turn.number % 8)},
                                         {"m_OfferId", "zelt2.season_pass.pass_1"},
                                         {"m_PassUniqueID", turn.number}}));
    return {"SeasonPass/SeasonPassCollection.txt", Json::Object({{"m_SeasonPassCollectionList", passes}}).Print()};
}

}  // namespace localservice
