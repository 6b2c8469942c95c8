#pragma once
#include <array>
#include <cstdint>
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

ENUM(ENVIRONMENT, SANDBOX, PRODUCTION)

struct TCPSettings {
    int retryCount = 3;       // attempts of a request
    int connectTimeout = 13;  // seconds until a silent attempt gets company
};

// The way to the game's service: where it is and who we are. There is one; requests wait on it. What can be asked is no
// matter of its own: each call is a struct (ServiceCall.h), and there are only those that the game makes. One without a
// value that its path needs isn't sent; the other fields the service checks, which can't trust any client.
class OBManager : public Component {
public:
    static Ref<OBManager> instance;
    static constexpr const char* DEFAULT_DATE_FORMAT = "yyyy-MM-dd HH:mm:ss zzz";

    std::string app_id, secret_key;  // both needed before the first frame
    ENVIRONMENT env = ENVIRONMENT::SANDBOX;
    TCPSettings connectionSettings;

    static std::string BaseURL();  // of the current environment; ends without a slash
    static std::string HostURL();  // for others to read: behind it this machine's own services have their key
    static void SetBaseUrl(ENVIRONMENT env, const std::string& url);  // an empty address changes nothing

    void Created() override;
    void Start() override;
    void Update() override;  // starts another attempt beside one that keeps silent

private:
    static std::array<std::string, 2> BASE_URL;
};
