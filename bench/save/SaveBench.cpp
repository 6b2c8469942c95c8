#include <benchmark/benchmark.h>

#include "core/ItemCategory.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/TeamSystem.h"
#include "progression/PlayerProgressionData.h"
#include "robots/CharMasterCollection.h"
#include "save/PlayerSaveData.h"

// The time that saving takes on the main thread, for a player with every robot of the catalogue and 2,000 items.
static void PackAndHandOver(benchmark::State& state) {
    PlayerData player;
    PlayerProgressionData progress;
    PlayerSaveData save;
    player.InitialiazeTeamSystem();
    for (const auto& robot : CharMasterCollection::Instance().m_CharCollection)
        player.AddedCharactersToOwnedList(robot->m_eNames, robot->m_characterRarity, 2);
    for (int i = 0; i < 2000; ++i)
        player.m_PlayerInventory->Add({eItemCategory::CHAR_LEVELUP_MATERIAL, 1 + i % 5, i / 5 % 7});
    for (auto _ : state) save.SetDirty(PlayerSaveData::ALL, true);
    PlayerSaveData::Flush();
    state.counters["robots"] = double(player.m_ownedCharacters.size());
}
BENCHMARK(PackAndHandOver)->Unit(benchmark::kMillisecond);
