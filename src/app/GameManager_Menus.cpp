#include "app/GameManager.h"
#include "config/GameVariables.h"
#include "engine/render/Texture.h"
#include "online/records/QV_User.h"
#include "plugins/internet/Online.h"
#include "plugins/util/QVImageUtil.h"
#include "save/PlayerProfileData.h"

void StreamMenuImages::Load() {
    m_texture2D = {};
    if (imageName.find("http") == imageName.npos || !Online()) return;
    auto hub = GameManager::Instance;
    QVImageUtil::GetImageFromUrl(imageName, [this, hub](const Ptr<engine::Texture>& picture) {
        if (hub) m_texture2D = picture;  // it holds this one
    });
}

void GameManager::LoadPVPImages() {
    m_pvpSingleBG.imageName = GameVariables::Instance().m_PvPSingleModeBGName;
    m_pvpRivalsBG.imageName = GameVariables::Instance().m_PvPRivalModeBGName;
    m_pvpSingleBG.Load();
    m_pvpRivalsBG.Load();
}

bool GameManager::IsSeasonPassValidForUser(const QV_User& user, std::int64_t timeCurrent) {
    if (user.extras.empty()) return false;
    PlayerProfileData profile;
    profile.Load(user.extras);
    return timeCurrent < profile.seasonPassEndTime;
}
