#pragma once
#include <array>
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

ENUM(ENVIRONMENT, SANDBOX, PRODUCTION)

struct TCPSettings {
    int retryCount = 3;
    int connectTimeout = 13;
};

class OBManager : public Component {
public:
    static Ref<OBManager> instance;

    std::string app_id, secret_key;  // both must be set before the first frame
    ENVIRONMENT env = ENVIRONMENT::SANDBOX;
    TCPSettings connectionSettings;

    static std::string BaseURL();  // address of the current environment, without a slash at the end
    // Scheme and host of BaseURL(), for reports: the rest of the address can hold a key.
    static std::string HostURL();
    static void SetBaseUrl(ENVIRONMENT env, const std::string& url);  // an empty address changes nothing

    void Created() override;
    void Start() override;
    void Update() override;

private:
    static std::array<std::string, 2> BASE_URL;
};
