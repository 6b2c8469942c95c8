#include <benchmark/benchmark.h>

#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/Warehouse.h"

namespace {

void Roll(benchmark::State& state) {
    ItemInventory items;
    Ptr<Gacha> gacha = Warehouse::Instance().MyGachaWarehouse->GetGachaReference(GachaType::PREMIUM);
    for (auto _ : state) benchmark::DoNotOptimize(items.ProcessGacha(*gacha, -1, {}));
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(Roll);

void RollAndGrant(benchmark::State& state) {
    PlayerData player;
    player.m_wallet->Initialize();
    ItemInventory& items = *player.m_PlayerInventory->m_ItemsInventory;
    items.AddGacha(GachaType::HOURLY, 1 << 30);
    for (auto _ : state) {
        LootRoll roll = items.ClaimGacha(items.GetGacha(GachaType::HOURLY));
        RewardAnalyser::DelayedClaimGacha({roll.item}, GachaType::HOURLY, false, false, 1);
    }
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(RollAndGrant);

}  // namespace
