#include "online/frontend/AsyncProfileScores.h"

#include "app/GameManager.h"
#include "engine/base/Text.h"
#include "online/frontend/AsyncMessageManager.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "save/PlayerData.h"

using S = QV_AsyncMultiplayer;
using Hub = AsyncMessageManager;

AsyncProfileScores::AsyncProfileScores() {
    S::OnUpdateProfileScoresSuccessEvent.Add(
        this, [](Ptr<QV_ProfileScores>, S::Tag tag) { Hub::UpdateProfileScoresSuccessEvent(true, tag); });
    S::OnGetProfileScoresSuccessEvent.Add(
        this, [](Ptr<QV_ProfileScores> scores, S::Tag tag) { Hub::GetProfileScoresSuccessEvent(scores, tag); });
    S::OnUpdateProfileScoresFailureEvent.Add(
        this, [](int, S::Text error, S::Tag tag) { Hub::UpdateProfileScoresFailureEvent(error, tag); });
    S::OnGetProfileScoresFailureEvent.Add(
        this, [](int, S::Text error, S::Tag tag) { Hub::GetProfileScoresFailureEvent(error, tag); });
}

void AsyncProfileScores::UpdatePlayerProfileScores(const std::string& leagueId, int level, std::int64_t xp,
                                                   std::int64_t trophies, const std::string& tag) {
    if (S::IsInitialized()) {
        const QV_ProfileScores& known = *S::Instance->player->profileScores;
        TextMap changed;
        if (level != known.level) changed["level"] = NumberText(level);
        if (double(xp) != known.xp) changed["xp"] = NumberText(xp);
        if (trophies >= 1) changed["rank"] = NumberText(trophies);
        S::Instance->UpdateProfileScores(S::Instance->player->userName, changed, leagueId, tag);
    }
    if (!GameManager::IsLocalProfile || !GameManager::Instance) return;
    Ptr<QV_ProfileScores>& local = GameManager::Instance->MyPlayerData().profileScores;
    if (!local) local = Make<QV_ProfileScores>();
    local->level = std::max(level, 1), local->xp = double(std::max<std::int64_t>(xp, 0));
}

void AsyncProfileScores::GetProfileScores(const std::string& userName, const std::string& tag) {
    if (S::Instance) S::Instance->GetProfileScores(userName, tag);
}
