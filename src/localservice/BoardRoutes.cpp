#include <algorithm>
#include <cmath>
#include <iterator>
#include <optional>

#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "localservice/Calendar.h"
#include "localservice/ChatRooms.h"
#include "localservice/ClanDuels.h"
#include "localservice/ClanGroups.h"
#include "localservice/ClanLife.h"
#include "localservice/ClanPoints.h"
#include "localservice/Clans.h"
#include "localservice/Friends.h"
#include "localservice/Groups.h"
#include "localservice/ServiceRoutes.h"

namespace localservice {
namespace {

struct Row {
    std::string number;  // number of an account, or id of an alliance
    double score;
};
struct Board {
    std::string key;
    std::vector<Row> rows;  // the best first
    std::string asker;      // the account or alliance whose row is "you"
    bool ofAlliances = false;
    double total = 0;
    // Both alliances of a duel with equal points share this rank: 1 while the duel runs, 2 after it. 0: this is no
    // duel.
    int sharedPlace = 0;

    const Row* You() const {
        for (const Row& row : rows)
            if (row.number == asker) return &row;
        return nullptr;
    }
    std::int64_t Rank(const Row* row) const {
        bool isDraw = sharedPlace > 0 && rows.size() > 1 && rows.front().score == rows.back().score;
        return isDraw ? sharedPlace : row - rows.data() + 1;
    }
};

bool IsInPart(const PlayerRecord& record, const Call& call) {
    for (auto& [name, value] : call.WithPrefix("user.attrib."))
        if (record.attribs[name].Text() != value) return false;
    return true;
}

double FightsScore(const Json& fights, bool adds) {
    double sum = 0, last = 0;
    for (const Json& score : fights.Items()) sum += last = score.Double();
    return adds ? sum : last;
}

std::optional<double> ScoreOf(const State& state, const Turn& turn, const BoardPlan& plan, const std::string& number) {
    if (plan.lb_field.starts_with("session.data")) {
        const Json* fights = state.store.Find("fights/" + turn.Id() + "/" + number);
        return fights ? std::optional(FightsScore(*fights, plan.Adds())) : std::nullopt;
    }
    bool ofLeague = plan.lb_field.starts_with("league_scores");
    Json scores =
        ofLeague ? state.store.Get("league/" + turn.Id() + "/" + number) : state.Record(number).profile_scores;
    const Json& score = scores[plan.ScoreName()];
    return score ? std::optional(score.Double()) : std::nullopt;
}

// In some events, players choose a show. If the call asks for one of these shows, keeps only the bots that fight for
// it.
void TakeSides(std::vector<std::string>& bots, const Turn& turn, const std::string& asked) {
    std::vector<std::string> sides;
    for (const Json& block : turn.plan["config"].Items())
        if (std::string groups = block["config_data"][0]["groups"].Text(); !groups.empty())
            sides = engine::Split(groups, ';');
    auto side = std::size_t(std::ranges::find(sides, asked) - sides.begin());
    if (side < sides.size())
        std::erase_if(bots, [&](auto& number) { return std::size_t(ParseLong(number)) % sides.size() != side; });
}

// The players and bots on a leaderboard. If it has groups, those of the requested group, or of the player's own.
Group Competitors(const State& state, const Turn& turn, const BoardPlan& plan, const Call& call,
                  const std::string& asker) {
    constexpr const char* ByGroup = "user.segment.segment_id";
    if (plan.IsSplitBy(ByGroup))
        return call.Find(ByGroup) ? FindGroup(state, turn, call.Field(ByGroup)) : GroupOf(state, turn, asker);
    Group all;
    for (const std::string& number : state.Accounts())
        if (const PlayerRecord record = state.Record(number); !record.is_bot && IsInPart(record, call))
            all.players.push_back(number);
    all.bots = Bots(state);
    for (const std::string& player : all.players)
        for (const std::string& other : FriendsIn(state, turn, player))
            if (!std::ranges::count(all.bots, other)) all.bots.push_back(other);
    TakeSides(all.bots, turn, call.Field("user.attrib.event_group_id"));
    all.bots.resize(std::min(all.bots.size(), std::size_t(plan.bots.count.value_or(int(all.bots.size())))));
    return all;
}

// Simulates alliances up to now, but only some of those that new players lead: a cheat can found any number of them.
// The others are simulated when their own members look.
void CatchUpAll(State& state, const std::vector<std::string>& clans, const std::string& own) {
    int mostOfNew = 50;
    for (const std::string& id : clans) {
        const std::string leader = Clan::Find(state, id).Owner();
        const bool isOfNew = id != own && !state.IsBot(leader) && IsNew(state, leader);
        if (!isOfNew || mostOfNew-- > 0) CatchUp(state, id);
    }
}

Board ReadAlliances(State& state, const std::string& asker) {
    Board board{"hp", {}, AllianceOf(state, asker), true};
    const std::vector<std::string> clans = Clan::All(state);
    CatchUpAll(state, clans, board.asker);
    for (const std::string& id : clans) {
        if (double score = state.store.Get("clan/" + id)["scores"]["hp"].Double(); score > 0)
            board.rows.push_back({id, score});
    }
    return board;
}

// The alliances of the requested group. If none is requested, those of the group of `alliance`.
std::vector<std::string> ClansOfGroup(const State& state, const Turn& turn, const Call& call,
                                      const std::string& alliance) {
    const std::string* asked = call.Find(ByClanGroup);
    return ClansIn(state, turn, asked ? *asked : ClanGroupOf(state, turn, alliance));
}

Board ReadSeason(State& state, const Turn& turn, const BoardPlan& plan, const Call& call, const std::string& asker) {
    Board board{plan.lb_field, {}, AllianceIn(state, turn.end, asker), true};
    bool isDuel = IsDuel(turn);
    if (isDuel) board.sharedPlace = state.now() < turn.end ? 1 : 2;
    const std::vector<std::string> clans = isDuel                        ? DuelOf(state, turn, board.asker)
                                           : plan.IsSplitBy(ByClanGroup) ? ClansOfGroup(state, turn, call, board.asker)
                                                                         : Clan::All(state);
    CatchUpAll(state, clans, board.asker);  // decides which bots have left and win no more points for their alliance
    if (isDuel) AddDuelBonus(state, turn, clans);
    for (const std::string& id : clans) {
        double score = AllianceScore(state, turn, plan, id);
        if (score > 0 || isDuel) board.rows.push_back({id, score});
    }
    return board;
}

// Includes former members who have won points for the alliance in this event.
Board ReadMembers(State& state, const Turn& turn, const BoardPlan& plan, const Call& call, const std::string& asker) {
    Board board{plan.lb_field, {}, asker};
    std::string alliance = AllianceIn(state, turn.end, asker);
    if (alliance.empty() && state.now() < turn.end)
        throw Refusal{-11003, "E_LB_PARAM_MISSING", "this player is in no alliance"};
    if (alliance.empty()) return board;
    const std::vector<std::string> clans =
        plan.IsSplitBy(ByClanGroup) ? ClansOfGroup(state, turn, call, alliance) : std::vector{alliance};
    for (const std::string& clan : clans) CatchUp(state, clan);
    if (IsDuel(turn)) AddDuelBonus(state, turn, DuelOf(state, turn, alliance));
    for (const std::string& clan : clans)
        for (auto& [number, score] : MemberScores(state, turn, plan, clan)) {
            // A member who was in two of these alliances during the event has the points of both.
            auto known = std::ranges::find(board.rows, number, &Row::number);
            if (known == board.rows.end()) board.rows.push_back({number, score});
            else known->score += score;
        }
    return board;
}

// The bots of a group begin no earlier than two days before its first player joined the game, so that this player can
// still catch up.
Turn SinceFirstPlayer(const State& state, Turn turn, const Group& group) {
    constexpr std::int64_t Lead = 2 * 24 * 3600;
    std::int64_t first = group.players.empty() ? turn.start : turn.end;
    for (const std::string& player : group.players) first = std::min(first, state.Record(player).joined);
    turn.start = std::max(BeginsTogether(state, turn, group.id), first - Lead);
    return turn;
}

// Better bots get more points for a win.
double VersusScore(const State& state, const Turn& played, const BoardPlan& plan, const std::string& bot) {
    const double perWin = plan.bots.per_hour * (2.5 + 0.15 * VersusSkill(state.Record(bot)));
    return perWin * double(VersusWinsOfBot(state, bot, played.start, std::min(state.now(), played.end)));
}

// Except in versus events, bots of a higher level tend to get more points.
std::vector<Row> BotRows(const State& state, const Turn& turn, const BoardPlan& plan, const Group& group) {
    constexpr float Luck = 12;  // levels by which a bot may seem better or worse than it is
    std::vector<std::pair<float, std::string>> order;
    for (const std::string& bot : group.bots) {
        float level = state.Record(bot).profile_scores["level"].Float();
        order.emplace_back(level + ChanceOf(turn.Id() + "/form/" + bot).Range(-Luck, Luck), bot);
    }
    std::ranges::sort(order);
    const Turn played = SinceFirstPlayer(state, turn, group);
    const bool isVersus = ModeOf(turn.plan).starts_with("PVP");
    std::vector<Row> rows;
    for (std::size_t i = 0; i < order.size(); ++i) {
        float skill = 2 * (float(i) + 0.5f) / float(order.size()) - 1;
        const std::string& bot = order[i].second;
        double score =
            isVersus ? VersusScore(state, played, plan, bot) : BotScore(plan.bots, played, bot, state.now(), skill);
        if (score = std::round(score * group.pace / 5) * 5; score > 0) rows.push_back({bot, score});
    }
    return rows;
}

Board ReadEventBoard(State& state, const Turn& turn, const BoardPlan& plan, const Call& call,
                     const std::string& asker) {
    if (plan.RanksAlliances()) return ReadSeason(state, turn, plan, call, asker);
    if (plan.IsSplitBy("user.groups.clan.id") || plan.IsSplitBy(ByClanGroup))
        return ReadMembers(state, turn, plan, call, asker);
    Board board{plan.lb_field, {}, asker};
    Group group = Competitors(state, turn, plan, call, asker);
    for (const std::string& number : group.players)
        if (auto score = ScoreOf(state, turn, plan, number)) board.rows.push_back({number, *score});
    std::ranges::move(BotRows(state, turn, plan, group), std::back_inserter(board.rows));
    return board;
}

Board ReadBoard(State& state, const std::string& id, const Call& call, const std::string& asker) {
    Board board;
    bool ascending = false;
    if (id == AllianceBoard) {
        board = ReadAlliances(state, asker);
    } else {
        auto [turn, plan] = FindBoard(state, id);
        board = ReadEventBoard(state, turn, plan, call, asker);
        ascending = plan.lb_ordering == "asc";
    }
    StableSort(board.rows,
               [&](const Row& a, const Row& b) { return ascending ? a.score < b.score : a.score > b.score; });
    for (const Row& row : board.rows) board.total += row.score;
    return board;
}

Json Whose(const State& state, const Board& board, const std::string& number) {
    if (board.ofAlliances) {
        Json record = state.store.Get("clan/" + number), attributes = record["attributes"];
        attributes.Set("name", record["name"]), attributes.Set("id", number);
        if (!attributes.Has("tag")) attributes.Set("tag", "");
        return Json::Object({{"attribs", attributes}, {"profile_scores", record["scores"]}});
    }
    Json profile = state.Profile(number), user = Json::Object();
    for (const char* name : {"attribs", "is_bot", "deleted", "locked", "profile_scores"}) user.Set(name, profile[name]);
    std::string alliance = profile["is_bot"].Bool() ? AllianceOf(state, number) : "";
    if (alliance.empty()) return user;  // players' games write the alliance's tag themselves
    Json attributes = user["attribs"], tag = state.store.Get("clan/" + alliance)["attributes"]["tag"];
    attributes.Set("extras", attributes["extras"].Text() + fmt::format("`{}`", tag.Text()));
    user.Set("attribs", attributes);
    return user;
}

Json RowAt(const State& state, const Board& board, const Row& row, std::int64_t rank) {
    return Json::Object({{"rank", rank},
                         {board.key, row.score},
                         {"user", Whose(state, board, row.number)},
                         {"delta", 0},
                         {"global_delta", 0}});
}
Json Rows(const State& state, const Board& board, std::int64_t from, std::int64_t to) {
    Json rows = Json::List();
    for (std::int64_t i = std::max<std::int64_t>(from, 0);
         i < std::min<std::int64_t>(to, std::int64_t(board.rows.size())); ++i)
        rows.Add(RowAt(state, board, board.rows[std::size_t(i)], board.Rank(&board.rows[std::size_t(i)])));
    return rows;
}

bool IsAmongFriends(const State& state, const Board& board, const Row& row) {
    return row.number == board.asker || AreFriends(state, board.asker, row.number);
}
Json FriendRows(const State& state, const Board& board) {
    Json rows = Json::List();
    for (std::size_t i = 0; i < board.rows.size() && !board.ofAlliances; ++i)
        if (IsAmongFriends(state, board, board.rows[i]))
            rows.Add(RowAt(state, board, board.rows[i], std::int64_t(i) + 1));
    return rows;
}

// The row of the player, or of the player's alliance. Empty if it isn't on the leaderboard.
Json You(const State& state, const Board& board) {
    const Row* row = board.You();
    if (!row) return Json::Object();
    auto among =
        std::count_if(board.rows.data(), row, [&](auto& other) { return IsAmongFriends(state, board, other); });
    Json you = Json::Object(
        {{"rank_global", board.Rank(row)}, {"rank_friends", among + 1}, {board.key, row->score}, {"global_delta", 0}});
    // Names the alliance, because the player may be in another one by now.
    if (board.ofAlliances) you.Set("user", Whose(state, board, board.asker));
    return you;
}

Json BoardPage(const Board& board, Json members) {
    members.Set("total_entries", board.rows.size());
    members.Set("total_score", board.total);
    return Json::Object({{"leaderboards", Json::Object({{board.key, members}})}});
}

// The rows around the player's own row (or the last rows), the rows of friends, and the first rows.
Json Nearby(State& state, const Call& call) {
    state.RequireCaller({call.parts.at(0), call.parts.at(1)});
    std::string number = state.Account(call);
    Board board = ReadBoard(state, call.parts[2], call, number);
    const Row* row = board.You();
    std::int64_t size = std::int64_t(board.rows.size()), place = row ? board.Rank(row) : size;
    std::int64_t limit = call.Number("limit", 5, 100);
    std::int64_t from = std::max<std::int64_t>(std::min(place - 1 - limit / 2, size - limit), 0), to = from + limit;
    if (call.Find("higher")) from = place - 1 - call.Number("higher", 0, 50);
    if (call.Find("lower")) to = place + call.Number("lower", 0, 50);
    return BoardPage(board, Json::Object({{"you", You(state, board)},
                                          {"global", Rows(state, board, from, to)},
                                          {"friends", FriendRows(state, board)},
                                          {"top", Rows(state, board, 0, call.Number("top", 10, 100))}}));
}
Json OfUser(State& state, const Call& call) {
    state.RequireCaller({call.parts.at(0), call.parts.at(1)});
    std::string number = state.Account(call);
    Board board = ReadBoard(state, call.Field("lb_id"), call, number);
    std::int64_t start = call.Number("start", 0, 1 << 30);
    return BoardPage(board, Json::Object({{"you", You(state, board)},
                                          {"global", Rows(state, board, start, start + call.Number("limit", 20, 100))},
                                          {"friends", FriendRows(state, board)}}));
}

// Doesn't change the scores of bots, because these are calculated.
Json ClearBoard(State& state, const Call& call) {
    if (state.isShared) throw Refusal{-110009, "E_NOT_YOURS", "others stand on this board, too"};
    auto [turn, plan] = FindBoard(state, call.Field("lb_id"));
    std::string score = plan.ScoreName(), id = turn.Id();
    Json anew;
    if (call.Field("action") == "reset") anew = ChangedScore(0, call.Field("reset_score"));
    auto change = [&](Json scores) {
        if (anew) scores.Set(score, anew);
        else scores.Remove(score);
        return scores;
    };
    for (const std::string& number : state.Accounts()) {
        PlayerRecord record = state.Record(number);
        std::string ofFights = "fights/" + id + "/" + number, ofLeague = "league/" + id + "/" + number;
        if (record.is_bot || !IsInPart(record, call)) continue;
        if (plan.lb_field.starts_with("session.data")) {
            if (state.store.Find(ofFights)) state.store.Put(ofFights, anew ? Json::List({anew}) : Json());
        } else if (plan.lb_field.starts_with("league_scores")) {
            if (const Json* scores = state.store.Find(ofLeague)) state.store.Put(ofLeague, change(*scores));
        } else if (record.profile_scores.Has(score)) {
            record.profile_scores = change(record.profile_scores);
            state.Keep(number, record);
        }
    }
    return Ok();
}

}  // namespace

const std::vector<Route>& BoardRoutes() {
    static const std::vector<Route> routes{
        {"POST", "leaderboards/clear", ClearBoard},
        {"GET", "leaderboards/user/*/*", OfUser},
        {"GET", "leaderboards/user/*/*/*/nearby", Nearby},
    };
    return routes;
}

}  // namespace localservice
