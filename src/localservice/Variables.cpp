#include <algorithm>

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "localservice/ServiceRoutes.h"

namespace localservice {

namespace {

std::string SumOf(const std::string& content) { return Crypto::Hex(Crypto::Md5(content)); }

Json FileToFetch(const std::string& name, const std::string& content) {
    return Json::Object({{"name", name},
                         {"cdnUrl", "/files/" + name},
                         {"md5", SumOf(content)},
                         {"isContentInBytes", true},
                         {"isRequiredOnLaunch", "1"}});
}

bool IsAnsweredElsewhere(const std::string& name) {
    return name == "prices.json" || name == "news.json" || name == "inbox.json" || name == "events.json";
}

Result<Json> ReadOffered(const std::string& offered, const std::string& name) {
    if (offered.empty() || !Files::Exists(offered + "/" + name)) return Json();
    Result<Json> json = Json::Parse(Files::Read(offered + "/" + name).Or({}));
    if (!json) Log::Warn("LocalService", "{}/{}: {}", offered, name, json.Error());
    return json;
}

}  // namespace

Json OwnContent(std::string_view name) {
    std::string path = fmt::format("{}/localservice/{}.json", Files::ContentFolder(), name);
    Result<std::string> text = Files::Read(path);
    Result<Json> file = text ? Json::Parse(*text) : engine::Fail("{}", text.Error());
    if (!file) Log::Error("LocalService", "{}: {}", path, file.Error());
    return file.Or({});
}

Json EventPlans(const std::string& offered) {
    if (Json changed = ReadOffered(offered, "events.json").Or({})) return changed["events"];
    return OwnContent("events")["events"];
}

Json GameFile(const State& state, const std::string& name) {
    if (Json changed = ReadOffered(state.offered, name + ".txt").Or({})) return changed;
    return OwnContent("../QuorvelGamesData/game_variable_api_files/cdn_files/" + name);
}

Json Variables(const Json& shipped, const std::string& offered, const MadeFile& made) {
    Json answer = shipped, variables = shipped["gameVariables"], files = Json::List();
    std::vector<std::string> names = offered.empty() ? std::vector<std::string>() : Files::List(offered, true);
    bool isReplaced = std::find(names.begin(), names.end(), made.name) != names.end();
    if (!made.name.empty() && !isReplaced) files.Add(FileToFetch(made.name, made.content));
    for (const std::string& name : names) {
        if (IsAnsweredElsewhere(name)) continue;
        if (name != "variables.json") {
            files.Add(FileToFetch(name, Files::Read(offered + "/" + name).Or({})));
            continue;
        }
        Json changed = ReadOffered(offered, name).Or({});
        for (const auto& [key, value] : changed.Members()) variables.Set(key, value);
    }
    constexpr const char* AlliancesBy = "OB_AL_GLOBAL_LB_PRODUCTION";
    if (variables[AlliancesBy].Text().empty()) variables.Set(AlliancesBy, AllianceBoard);
    std::string sum = Crypto::Md5(variables.Print() + files.Print());
    int version = 0;  // changes with the content; small enough for a float
    for (int i = 0; i < 3; ++i) version = version << 8 | std::uint8_t(sum[std::size_t(i)]);
    answer.Set("gameVariableVersion", version);
    answer.Set("gameVariables", std::move(variables));
    answer.Set("files", std::move(files));
    return answer;
}

// Only contains news that the game doesn't have yet, and the ids of those that it must delete.
std::string News(const std::string& offered, const std::string& known) {
    Json news = ReadOffered(offered, "news.json").Or({});
    if (!news) return "";
    Json gone = Json::List(), request = Json::Parse(known).Or({});
    for (auto& [id, version] : request["newsFeedsOnDevice"].Members()) {
        bool stays = false;
        for (const Json& feed : news["newsFeeds"].Items()) stays = stays || feed["feedId"].Text() == id;
        if (!stays) gone.Add(ParseInt(id));
    }
    news.Set("deletedNewsFeed", gone);
    Json fresh = Json::List();
    for (const Json& feed : news["newsFeeds"].Items())
        if (const Json& known = request["newsFeedsOnDevice"][feed["feedId"].Text()];
            !known || known.Text() != feed["feedVersion"].Text())
            fresh.Add(feed);
    news.Set("newsFeeds", fresh);
    return news.Print();
}

std::string InboxOfAll(const std::string& offered, std::int64_t now) {
    Json inbox = ReadOffered(offered, "inbox.json").Or({});
    if (!inbox) return "";
    inbox.Set("rewardVersion", SumOf(inbox.Print()).substr(0, 8));
    inbox.Set("status", "ok");
    inbox.Set("serverTime", now * 1000);
    return inbox.Print();
}

}  // namespace localservice
