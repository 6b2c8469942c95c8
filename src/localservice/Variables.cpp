#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "localservice/ServiceRoutes.h"

namespace localservice {

Json Variables(const Json& shipped, const std::string& offered) {
    Json answer = shipped, variables = shipped["gameVariables"], files = Json::List();
    for (const std::string& name : offered.empty() ? std::vector<std::string>() : Files::List(offered, true)) {
        std::string content = Files::Read(offered + "/" + name).Or({});
        if (name == "prices.json") continue;  // not fetched as a file
        if (name == "variables.json") {
            Result<Json> changed = Json::Parse(content);
            if (!changed) Log::Warn("LocalService", "{}/{}: {}", offered, name, changed.Error());
            else
                for (const auto& [key, value] : changed->Members()) variables.Set(key, value);
            continue;
        }
        files.Add(Json::Object({{"name", name},
                                {"cdnUrl", "/files/" + name},
                                {"md5", Crypto::Hex(Crypto::Md5(content))},
                                {"isContentInBytes", true},
                                {"isRequiredOnLaunch", "1"}}));
    }
    std::string sum = Crypto::Md5(variables.Print() + files.Print());
    int version = 0;  // another content, another version; small enough for a float
    for (int i = 0; i < 3; ++i) version = version << 8 | std::uint8_t(sum[std::size_t(i)]);
    answer.Set("gameVariableVersion", version);
    answer.Set("gameVariables", std::move(variables));
    answer.Set("files", std::move(files));
    return answer;
}

}  // namespace localservice
