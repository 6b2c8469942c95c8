#pragma once
#include <cstdint>
#include <string>

#include "core/GachaTypes.h"
#include "core/ItemTypes.h"
#include "engine/base/Ptr.h"
#include "player/items/OwnedItem.h"

class Gacha;
class SeasonPass;

// Loot cases that the player holds. Of a shard case the shards are kept, and the whole cases follow from them.
class OwnedGacha : public OwnedItem {
public:
    explicit OwnedGacha(GachaType type, int shards = 0);
    GachaType m_GachaType;
    Ptr<Gacha> m_GachaRef;
    int m_shardParts = 0;  // beyond the whole cases
    int m_TotalShards = 0;

    int Shards() const { return m_shardParts; }
    int TotalShards() const { return m_TotalShards; }
    void AddShards(int shards);
    bool ConsumeShards();  // one case worth of them
    void CalculateQtyAndShards();
    std::string Pack() const override;
    void LoadData(std::string_view text) override;
};

// Second tries, from one season pass and for its time.
class OwnedGachaReRoll : public OwnedItem {
public:
    OwnedGachaReRoll();
    explicit OwnedGachaReRoll(const SeasonPass& pass);
    eSeasonPassType m_SeasonPassType = eSeasonPassType::NONE;
    std::int64_t m_EndTime = 0;
    int m_PassUniqueID = 0;

    bool GetValid(std::int64_t now) const { return now < m_EndTime; }
    void ValidateFromSeasonPassCollection(bool stash);  // follows a moved end of the season
    ItemInfo Info() const override;
    int MaxQuantity() const override;
    std::string Pack() const override;
    void LoadData(std::string_view text) override;
};

// A free case that comes again by itself.
class TimedGacha : public OwnedItem {
public:
    explicit TimedGacha(GachaType type);
    GachaType m_GachaType;
    Ptr<Gacha> m_GachaRef;
};
