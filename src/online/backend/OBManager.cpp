#include "online/backend/OBManager.h"

#include "engine/base/Log.h"
#include "online/backend/RequestRun.h"

Ref<OBManager> OBManager::instance;
std::array<std::string, 2> OBManager::BASE_URL;

std::string OBManager::BaseURL() { return instance ? BASE_URL[std::size_t(instance->env)] : ""; }
std::string OBManager::HostURL() {
    const std::string address = BaseURL();
    const std::size_t host = address.find("://");
    return host == address.npos ? "" : address.substr(0, address.find('/', host + 3));
}
void OBManager::SetBaseUrl(ENVIRONMENT env, const std::string& url) {
    if (!url.empty()) BASE_URL[std::size_t(env)] = url;
}

void OBManager::Created() {
    if (instance) return engine::Destroy(&Object());
    instance = this;
    Object().KeepAcrossScenes();
}

void OBManager::Start() {
    if (app_id.empty()) Log::Error("Online", "OBManager: app id not set");
    else if (secret_key.empty()) Log::Error("Online", "OBManager: secret key not set");
}

void OBManager::Update() { RequestRun::StartDueAttempts(); }
