#include "config/services/DataToSend.h"

#include "engine/base/Json.h"
#include "plugins/manager/ProjectManager.h"
#include "plugins/native/DeviceInfoManager.h"
#include "plugins/util/CryptoUtil.h"

DataToSend::DataToSend(Environment environment)
    : gameName(ProjectManager::GetInstance().gameName),
      buildVersion(DeviceInfoManager::GetBuildVersion()),
      gameId(ProjectManager::GetInstance().GameId()),
      deviceId(DeviceInfoManager::GetDeviceUniqueIdentifier()),
      env(NameOf(environment)) {}

std::string DataToSend::ToJson() const { return CryptoUtil::EncryptData(PrintJson(*this)); }
