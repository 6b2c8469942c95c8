#include "config/QVCountryUtil.h"

#include "config/GameVariableAPI.h"
#include "core/GameClock.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/net/Http.h"
#include "engine/scene/Loop.h"
#include "platform/manager/ProjectManager.h"
#include "platform/prefs/QVPlayerPref.h"

namespace {
constexpr const char *nameKey = "QV_PLUGINS_COUNTRY_NAME", *codeKey = "QV_PLUGINS_COUNTRY_CODE",
                     *lastHitKey = "QV_COUNTRY_LAST_SERVER_HIT",
                     // set if the service has answered that it doesn't know the country
                         *nowhereKey = "QV_PLUGINS_COUNTRY_NONE";
}  // namespace

QVCountryUtil& QVCountryUtil::Instance() {
    static QVCountryUtil util;
    return util;
}
QVCountryUtil::QVCountryUtil() {
    GameVariableAPI::OnInitialized.Add(this, &QVCountryUtil::Initialize);
    engine::OnReset([this] { isRequestInProgress_ = false; });  // a reset drops the answer to a running request
}

void QVCountryUtil::Initialize() {
    bool known = !QVPlayerPref::GetString(nameKey).empty() && !QVPlayerPref::GetString(codeKey).empty();
    const bool asks = !known || CanRefreshUserCountryFromServer();
    Log::Debug("Country", "{} ({}), told {}; {}", QVPlayerPref::GetString(nameKey), QVPlayerPref::GetString(codeKey),
               QVPlayerPref::GetLong(lastHitKey) / 1000, asks ? "it is asked for" : "it still holds");
    if (asks) UpdateUserLocation();
}

std::string QVCountryUtil::CountryName() {
    std::string name = QVPlayerPref::GetString(nameKey);
    if (name.empty()) UpdateUserLocation();
    return name;
}
std::string QVCountryUtil::CountryCode() {
    std::string code = QVPlayerPref::GetString(codeKey);
    if (code.empty()) UpdateUserLocation();
    return code;
}

bool QVCountryUtil::CanRefreshUserCountryFromServer() const {
    const std::string period = GameVariableAPI::GetVariableValue("QV_COUNTRY_SERVER_REFRESH_DAYS");
    const std::optional<double> days = engine::ReadDouble(period);
    if (!days && !period.empty()) Log::Info("Country", "{} is no number of days", period);
    std::int64_t last = QVPlayerPref::GetLong(lastHitKey) / 1000;  // stored in milliseconds
    return days && *days > 0 && *days * 86400 < double(GameClock::Seconds() - GameClock::Past(last));
}

void QVCountryUtil::UpdateUserLocation() {
    if (std::exchange(isRequestInProgress_, true)) return;
    std::string url = ProjectManager::Full(ProjectManager::GetInstance().countryUrl);
    Http::Send(HttpRequest::Head(url, 20), {this, [this](const HttpReply& reply) {
                                                isRequestInProgress_ = false;
                                                std::string name = ToUpper(reply.Header("country_name"));
                                                std::string code = ToUpper(reply.Header("country_code"));
                                                Log::Debug("Country", "{} ({}) after {:.1f} s {}", name, code,
                                                           reply.seconds, reply.error);
                                                if (reply.Ok())
                                                    QVPlayerPref::SetString(nowhereKey, code.empty() ? "yes" : "");
                                                if (!name.empty()) QVPlayerPref::SetString(nameKey, name);
                                                if (!code.empty()) QVPlayerPref::SetString(codeKey, code);
                                                if (!name.empty() && !code.empty())
                                                    QVPlayerPref::SetLong(lastHitKey, GameClock::Seconds() * 1000);
                                            }});
}
