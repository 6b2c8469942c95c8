#include "config/services/AccountInfo.h"

#include "config/services/DataToSend.h"
#include "engine/base/Text.h"
#include "engine/net/Http.h"
#include "engine/render/Window.h"
#include "plugins/manager/PluginsManager.h"
#include "plugins/manager/ProjectManager.h"

namespace {

std::string Page() { return ProjectManager::Full(ProjectManager::GetInstance().deactivateAccountUrl); }

}  // namespace

bool AccountInfo::IsEnabled() {
    std::string value = PluginsManager::GetVariableValue("ENABLE_DELETE_ACCOUNT");
    return !Page().empty() && (value == "1" || engine::EqualsIgnoreCase(value, "true"));
}

void AccountInfo::SendData(const DataToSend& data) {
    if (data.IsValid() && !Page().empty())
        Window::OpenAddress(Page() + "?data=" + engine::Http::EscapePart(data.ToJson()));
}
