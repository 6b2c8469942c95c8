#include <utility>

#include "config/Localization.h"
#include "player/items/EconomyEvents.h"
#include "player/items/Gacha.h"
#include "player/items/InboxMessage.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/ShardCompletionManager.h"

static std::string CaseName(GachaType type) { return Localize("k_LOOT_" + std::string(NameOf(type))); }

// Fills up partly filled cases that are being phased out.
void ItemInventory::CompleteShards(ShardCompletionManager& completion) {
    for (auto& [type, done] : completion.m_ShardCompletionInfo) {
        Ptr<OwnedGacha> held = done < completion.m_MaxShardCompletionCount ? GetGacha(type) : nullptr;
        if (!held || held->Shards() < 1) continue;
        held->AddShards(held->m_GachaRef->ShardLimit() - held->Shards());
        ++done;
    }
}

void ItemInventory::ConvertGachaShardsToPremiuimShards() {
    int premiumInAll = 0;
    for (auto& [type, owned] : m_OwnedGachaInventory) {
        const Gacha& loot = *owned->m_GachaRef;
        if (!loot.m_IsShardGacha || !loot.m_ConvertToPremium) continue;
        int kept = loot.m_MaxShardLimit < 1 ? 0 : owned->m_TotalShards / loot.m_MaxShardLimit * loot.m_MaxShardLimit;
        int extra = owned->m_TotalShards - kept;
        if (extra < 1) continue;
        owned->m_TotalShards -= extra, owned->CalculateQtyAndShards();
        int premium = int(loot.m_ConvertPremiumValue * float(extra));
        premiumInAll += premium;
        EconomyEvents::OnShardsConverted({type, extra, std::string(NameOf(GachaType::PREMIUM_SHARDS)), premium});
        InboxMessage::Push(Localize("k_LOOT_KEYS_CONVERSION_TITLE"),
                           Localize("k_LOOT_KEYS_CONVERSION_MSG", extra, CaseName(type), premium,
                                    CaseName(GachaType::PREMIUM_SHARDS)));
    }
    if (premiumInAll > 0) AddGachaShards(GachaType::PREMIUM_SHARDS, premiumInAll);
}

void ItemInventory::ConvertGachaShardsToGachaSharedKeys() {
    for (auto& [type, owned] : m_OwnedGachaInventory) {
        const Gacha& loot = *owned->m_GachaRef;
        int total = loot.m_IsShardGacha && loot.m_ConvertToSharedKeys ? std::exchange(owned->m_TotalShards, 0) : 0;
        if (total < 1) continue;
        owned->CalculateQtyAndShards();
        int keys = int(loot.m_ConvertSharedKeyValue * float(total));
        AddGachaSharedKeys(loot.m_ConvertToSharedKeyType, keys);
        EconomyEvents::OnShardsConverted({type, total, std::string(NameOf(loot.m_ConvertToSharedKeyType)), keys, true});
        std::string keyName = Localize("k_SHARED_KEYS_" + std::string(NameOf(loot.m_ConvertToSharedKeyType)));
        InboxMessage::Push(Localize("k_LOOT_KEYS_TO_SHARED_KEYS_CONV_TITLE"),
                           Localize("k_LOOT_KEYS_TO_SHARED_KEYS_CONV_MSG", total, CaseName(type), keys, keyName));
    }
}
