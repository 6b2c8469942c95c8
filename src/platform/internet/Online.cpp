#include "platform/internet/Online.h"

#include <ifaddrs.h>
#include <net/if.h>

#include "engine/net/Http.h"
#include "platform/manager/ProjectManager.h"

namespace {

bool servicesAnswer = true;
std::optional<bool> forTests;

bool HasNetwork() {
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return true;
    bool found = false;
    for (ifaddrs* at = all; at; at = at->ifa_next)
        found = found || (at->ifa_addr && (at->ifa_flags & IFF_RUNNING) && !(at->ifa_flags & IFF_LOOPBACK) &&
                          (at->ifa_addr->sa_family == AF_INET || at->ifa_addr->sa_family == AF_INET6));
    freeifaddrs(all);
    return found;
}

bool ServicesAreElsewhere() {
    std::string service = ProjectManager::ServiceAddress();
    return !service.empty() && !engine::Http::IsOnThisMachine(service);
}

}  // namespace

bool Online() {
    if (forTests) return *forTests;
    return !ServicesAreElsewhere() || (servicesAnswer && HasNetwork());
}

bool IsSharedServiceGone() { return ProjectManager::IsServiceShared() && !servicesAnswer; }

void SetServicesAnswer(bool answer) { servicesAnswer = answer; }
void SetOnlineForTests(std::optional<bool> online) { forTests = online; }
