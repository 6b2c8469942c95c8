#include "characters/PlayerTeamSystem.h"

// The configurations join with the rewards that they change; until then none runs.

Event<> PlayerTeamSystem::OnTeamSelectedEvent, PlayerTeamSystem::OnTeamDisolveEvent;

void PlayerTeamSystem::Initialize() {}
bool PlayerTeamSystem::SetValidActiveTeamConfig() { return false; }
const std::vector<eShowType>* PlayerTeamSystem::GetMyActiveShowTypeList() const { return nullptr; }
eShowType PlayerTeamSystem::GetMySelectedShowType(eShowType fallback) const { return fallback; }
void PlayerTeamSystem::SelectTeamShowType(eShowType, bool) {}
void PlayerTeamSystem::CheckForSavedActiveConfigExpiry() {}
void PlayerTeamSystem::UpdateTeamSystemTimer() {}
void PlayerTeamSystem::CheckForTeamSelectPopupAfterNetworkError() {}
GachaType PlayerTeamSystem::GetGachaTypeForMyShowType(GachaType fallback) const { return fallback; }
void PlayerTeamSystem::Override_RwdDataList(std::vector<Ptr<RewardItem>>&, GachaType) const {}
void PlayerTeamSystem::OverrideFightRewardsForPvP_Event(std::vector<Ptr<RewardItem>>&) const {}
void PlayerTeamSystem::OverrideRewardsForPvE_SelectEvent(const Ptr<EventData>&, GachaType) const {}
void PlayerTeamSystem::OverrideRewardsForAlliance_SelectEvent(const Ptr<EventData>&, GachaType) const {}
std::string PlayerTeamSystem::Pack() const { return {}; }
void PlayerTeamSystem::Load(std::string_view) {}
