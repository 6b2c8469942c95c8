#include "engine/base/Dates.h"
#include "engine/base/Text.h"
#include "localservice/Answers.h"
#include "localservice/Calendar.h"
#include "online/records/PageCalls.h"

namespace localservice {
namespace {

constexpr const char* Style =
    "body{background:#10141c;color:#e6edf6;font:18px/1.5 sans-serif;max-width:34em;margin:3em auto;padding:0 1em}"
    "h1{color:#ffc533}button{font:inherit;padding:.5em 1.5em;background:#ffc533;border:0;border-radius:6px}"
    "textarea{width:100%;font:inherit}label{font-size:1.6em;margin-right:.4em}";

std::string Plain(std::string text) {
    for (auto& [sign, safe] : {std::pair("&", "&amp;"), {"<", "&lt;"}, {">", "&gt;"}})
        text = engine::Replace(text, sign, safe);
    return text;
}

std::string Whole(const std::string& title, const std::string& body) {
    return fmt::format("<!doctype html><meta charset=utf-8><title>{0}</title><style>{1}</style><h1>{0}</h1>{2}", title,
                       Style, body);
}

std::string Rate(State& state, const std::string& player, const Call& sent) {
    constexpr std::size_t Longest = 1000;
    std::int64_t stars = sent.Number("stars", 0, 5);
    if (stars > 0) {
        state.store.Put(
            "rating/" + player,
            Json::Object({{"stars", stars}, {"text", sent.Field("text").substr(0, Longest)}, {"time", state.now()}}));
        return Whole("Thank you!", "<p>Your robots are proud of you. You can close this page.</p>");
    }
    std::string choice;
    for (int i = 1; i <= 5; ++i)
        choice += fmt::format("<label><input type=radio name=stars value={0} required> {0}&#9733;</label>", i);
    return Whole(
        "How do you like the game?",
        "<form method=post><p>" + choice +
            "<p>What should we change?<br><textarea name=text rows=4></textarea><p><button>Send</button></form>"
            "<p><small>It stays on this machine.</small>");
}

std::string Follow(State& state, const std::string& player, const Call& sent) {
    if (!sent.Field("follow").empty()) state.store.Put("follows/" + player, true);
    bool follows = bool(state.store.Find("follows/" + player));
    std::string list;
    for (const Turn& turn : TurnsBetween(state, state.now(), state.now() + 7 * 86400))
        if (turn.start > state.now())
            list += fmt::format("<li>{}: <b>{}</b>", DateTime::FromUnixSeconds(turn.start).Text("dddd, HH:mm"),
                                Plain(turn.plan["name"].Text()));
    return Whole("Coming to the arenas", "<ul>" + list + "</ul>" +
                                             (follows ? "<p>You follow us. Good to have you here!</p>"
                                                      : "<form method=post><button name=follow value=1>Follow</button>"
                                                        "</form>"));
}

Json Open(State& state, const OpenServicePage& call) {
    if (call.page != "rate" && call.page != "follow") throw Refusal{-160001, "E_NO_PAGE", "there is no such page"};
    return state.openPage({call.page, state.Mark()});
}
bool Follows(State& state, const IsFollowing&) { return bool(state.store.Find("follows/" + state.Mark())); }

}  // namespace

std::string WritePage(State& state, const Page& page, const Call& sent) {
    std::string text = page.name == "rate" ? Rate(state, page.player, sent) : Follow(state, page.player, sent);
    state.store.Commit();
    return text;
}

const std::vector<Route>& PageRoutes() {
    static const std::vector<Route> routes{On<Open>(), On<Follows>()};
    return routes;
}

}  // namespace localservice
