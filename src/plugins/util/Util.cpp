#include "plugins/util/Util.h"

#include <ifaddrs.h>
#include <net/if.h>

#include "plugins/manager/ProjectManager.h"

static std::optional<bool> networkForTests;

bool Util::IsNetworkAvailable() {
    if (networkForTests) return *networkForTests;
    std::string service = ProjectManager::ServiceAddress();
    if (service.find("//127.") != service.npos || service.find("//localhost") != service.npos) return true;
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return true;
    bool found = false;
    for (ifaddrs* at = all; at; at = at->ifa_next)
        found = found || (at->ifa_addr && (at->ifa_flags & IFF_RUNNING) && !(at->ifa_flags & IFF_LOOPBACK) &&
                          (at->ifa_addr->sa_family == AF_INET || at->ifa_addr->sa_family == AF_INET6));
    freeifaddrs(all);
    return found;
}
void Util::SetNetworkAvailable(std::optional<bool> available) { networkForTests = available; }
