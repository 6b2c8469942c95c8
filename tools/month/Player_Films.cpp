#include "core/ItemCategory.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "month/Player.h"
#include "player/PlayerModeEnergy.h"
#include "player/items/Gacha.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/RewardAnalyser.h"
#include "progression/NodeFight.h"
#include "progression/PlayedMap.h"
#include "shop/adverts/AdMediationManager.h"
#include "shop/adverts/Adverts.h"

namespace {

using I = eItemCategory;

struct AtOnce : QVAdSDK {
    bool IsAdAvailable(AdType, const std::string&) const override { return true; }
    void ShowAd(AdType, const std::string&, Callback<End> answer) override { answer(End::Seen); }
};

}  // namespace

// Watches a sponsor's film if there is one. Returns its reward as a number, such as an amount or minutes, or 0.
int Player::Watch(const std::string& placement) {
    static AtOnce source;
    if (!options_.films) return 0;
    AdMediationManager::RegisterAdSDK("SPONSORS", source);
    int number = Adverts::Offer(placement);
    if (number < 1) return 0;
    AdMediationManager::ShowAd(AdType::AD_REWARD_VIDEO, placement, [&](bool seen) { number *= seen; });
    Wait(15);
    return number;
}

void Player::WatchFilms() {
    std::string mode = std::exchange(mode_, "films");
    const std::pair<const char*, RewardItem> presents[] = {
        {Adverts::PLACEMENT_FREE_GOLD, {I::CURRENCY, Number(eCurrency::Gold), -1, 1}},
        {Adverts::PLACEMENT_FREE_HEALTH_KIT, {I::HEAL_REVIVE_KIT, 0, 0, 1}},
        {Adverts::PLACEMENT_FREE_REVIVE_KIT, {I::HEAL_REVIVE_KIT, 4, 0, 1}},
        {Adverts::PLACEMENT_FREE_BOOST, {I::BOOSTS, 7, -1, 1}},
        {Adverts::PLACEMENT_FREE_UPGRADE, {I::CHAR_LEVELUP_MATERIAL, 1, 0, 1}},
    };
    for (auto [placement, present] : presents)
        while (int number = Watch(placement)) {
            present.m_quantity = number;
            RewardAnalyser::ProcessRewardList({present});
        }
    for (auto& [type, timed] : hands_->Items().m_TimedGachaInventory)
        while (timed->Quantity() < 1 && timed->m_Timer.TimeInSeconds() > now_) {
            int minutes = Watch(Adverts::PLACEMENT_SPEEDUP + std::string(NameOf(type)));
            if (minutes < 1) break;
            timed->m_Timer.SetTimeInSeconds(timed->m_Timer.TimeInSeconds() - minutes * 60);
        }
    while (options_.films && Adverts::IsOfferwallEnabled())
        Adverts::ShowOfferWall([this, gold = Adverts::ThisWeek().gold](bool isLast) {
            Wait(15);
            if (isLast) RewardAnalyser::ProcessRewardList({{I::CURRENCY, Number(eCurrency::Gold), -1, gold}});
        });
    mode_ = mode;
}

void Player::Charge(ModeSpecificEnergy& energy, int needed) {
    while (energy.m_eModeType == eEnergyMode::DEFAULT && energy.m_EnergyLevel < needed) {
        int refills = Watch(Adverts::PLACEMENT_FREE_ENERGY);
        if (refills < 1) return;
        energy.SetEnergyLevel(energy.EnergyLevel() + refills * ItemFamily::Unit({I::ENERGY_REFILLS, 0}).Value);
    }
}

// The rewards of the coming fight that a film would double afterwards.
std::vector<RewardItem> Player::SecondHelping() const {
    const FightSetup& fight = ::Fight::Current().setup;
    const NodeFight* node = fight.mode == eGameMode::PVP_EVENT ? nullptr : PlayedMap::NodesFight();
    std::vector<RewardItem> rewards = node ? node->m_reward.CertainItems() : std::vector<RewardItem>();
    if (fight.mode != eGameMode::PVP_EVENT)
        rewards.emplace_back(I::GACHA_SHARDS, Number(Gacha::GetGachaType(fight.mode)), -1,
                             Gacha::GetFightRewardShards(fight.mode, eDifficulty(std::max(fight.nodeDifficulty, 0))));
    return rewards;
}

void Player::TakeSecondHelping(const std::vector<RewardItem>& rewards) {
    int every = Adverts::Offer(Adverts::PLACEMENT_FIGHT_REWARDS);
    if (every < 1 || ++victories_ % every || !Watch(Adverts::PLACEMENT_FIGHT_REWARDS)) return;
    RewardAnalyser::ProcessRewardList(rewards);
}
