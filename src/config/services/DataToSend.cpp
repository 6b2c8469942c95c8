#include "config/services/DataToSend.h"

#include "engine/base/Json.h"
#include "platform/manager/ProjectManager.h"
#include "platform/native/DeviceInfoManager.h"
#include "platform/util/CryptoUtil.h"

DataToSend::DataToSend(Environment environment)
    : gameName(ProjectManager::GetInstance().gameName),
      buildVersion(DeviceInfoManager::GetBuildVersion()),
      gameId(ProjectManager::GetInstance().GameId()),
      deviceId(DeviceInfoManager::GetDeviceUniqueIdentifier()),
      env(NameOf(environment)) {}

std::string DataToSend::ToJson() const { return CryptoUtil::EncryptData(PrintJson(*this)); }
