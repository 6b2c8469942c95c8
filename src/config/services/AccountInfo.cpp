#include "config/services/AccountInfo.h"

#include "config/GameSwitches.h"
#include "config/services/DataToSend.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/net/Http.h"
#include "engine/render/Window.h"
#include "platform/manager/ProjectManager.h"

namespace {

std::string Page() { return ProjectManager::Full(ProjectManager::GetInstance().deactivateAccountUrl); }

}  // namespace

bool AccountInfo::IsEnabled() {
    const bool isAllowed = GameSwitches::Now().m_DeletesAccounts;
    Log::Debug("Plugins", "ENABLE_DELETE_ACCOUNT {}", isAllowed);
    return !Page().empty() && isAllowed;
}

void AccountInfo::SendData(const DataToSend& data) {
    if (data.IsValid() && !Page().empty())
        Window::OpenAddress(Page() + "?data=" + engine::Http::EscapePart(data.ToJson()));
}
