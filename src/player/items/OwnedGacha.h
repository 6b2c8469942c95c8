#pragma once
#include <cstdint>

#include "core/GachaTypes.h"
#include "core/ItemTypes.h"
#include "engine/base/Ptr.h"
#include "player/items/OwnedItem.h"

class Gacha;
class SeasonPass;

// The loot cases of one type that the player has. If the cases are made of shards, their number follows from the
// shards.
class OwnedGacha : public OwnedItem {
public:
    explicit OwnedGacha(GachaType type, int shards = 0);
    GachaType m_GachaType;
    Ptr<Gacha> m_GachaRef;
    int m_shardParts = 0;  // shards beyond the full cases
    int m_TotalShards = 0;

    int Shards() const { return m_shardParts; }
    int TotalShards() const { return m_TotalShards; }
    void AddShards(int shards);
    bool ConsumeShards();
    void CalculateQtyAndShards();
    void Saved(TextRecord::Fields& text) override;
};

// The player's rerolls of loot for one season. They expire with the season.
class OwnedGachaReRoll : public OwnedItem {
public:
    OwnedGachaReRoll();
    explicit OwnedGachaReRoll(const SeasonPass& pass);
    eSeasonPassType m_SeasonPassType = eSeasonPassType::NONE;
    std::int64_t m_EndTime = 0;
    int m_PassUniqueID = 0;

    bool GetValid(std::int64_t now) const { return now < m_EndTime; }
    void ValidateFromSeasonPassCollection(bool stash);  // moves the rerolls' end if the season's end has moved
    ItemInfo Info() const override;
    int MaxQuantity() const override;
    void Saved(TextRecord::Fields& text) override;
};

// A free case that becomes available again after some time.
class TimedGacha : public OwnedItem {
public:
    explicit TimedGacha(GachaType type);
    void StartClock();
    GachaType m_GachaType;
    Ptr<Gacha> m_GachaRef;
};
