#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "core/ItemTypes.h"
#include "player/items/OwnedItem.h"
#include "robots/StoreItem.h"

// Items that expire: badges, points of honour, alliance multipliers and the season pass. Ends are in seconds since
// 1970; -1 means no end.

struct BadgeData {
    std::string name;
    eBadgeType type = eBadgeType::None;
    std::int64_t expiryTimeSeconds = 30 * 86400;  // below 1: no end
    FIELDS(name, type, expiryTimeSeconds)
};

class BadgeDataCollection {
public:
    std::vector<BadgeData> m_BadgeList;
    FIELDS(m_BadgeList)
    void Initialize();
    const BadgeData* GetBadgeData(eBadgeType type) const;  // null for a type without a badge
};

// An item that expires when its timer ends.
class ExpiringItem : public OwnedItem {
public:
    using OwnedItem::OwnedItem;
    std::int64_t ExpiresAt() const { return m_Timer.TimeInSeconds(); }
    bool HasExpiry() const { return ExpiresAt() >= 0; }
    bool IsExpired() const { return m_Timer.IsExpired(); }
    virtual bool IsValid() const = 0;
};

class OwnedBadgeItem : public ExpiringItem {
public:
    explicit OwnedBadgeItem(eBadgeType type);
    const BadgeData* dataRef = nullptr;  // the badge in the catalogue, which outlives the inventory
    eBadgeType Type = eBadgeType::None;

    void ResetExpiryTime();
    bool IsValid() const override;
    ItemInfo Info() const override;
    void Saved(TextRecord::Fields& text) override;
};

class OwnedIconicPoints : public ExpiringItem {
public:
    explicit OwnedIconicPoints(std::string_view text);
    OwnedIconicPoints(ePointSource source, int quantity, std::int64_t expiryTime, std::string extra);
    ePointSource Source = ePointSource::None;
    std::string Extra;
    std::string Key;  // made of source and end

    void TopUp(int quantity, std::int64_t expiryTime);
    bool IsValid() const override;
    ItemInfo Info() const override { return {}; }
    void Saved(TextRecord::Fields& text) override;
    static std::string KeyOf(ePointSource source, std::int64_t end);
};

// Multiplies the points that the player's alliance gets.
class AlliancePointMultiplierItem : public StoreItem {
public:
    eAlliancePointMultiplierItemType m_eAlliancePointMultiplierItemType =
        eAlliancePointMultiplierItemType::MULTIPLIER_1;
    std::int64_t m_InventoryExpiryTimeValue = 0;  // seconds for which the multiplier can be kept unused
    std::int64_t m_ValidActiveTimeValue = 0;      // seconds for which the multiplier works
    float m_MultiplierValue = 0;
    int m_maxQty = 0;
    FIELDS_SOME_OF(StoreItem, m_eAlliancePointMultiplierItemType, m_InventoryExpiryTimeValue, m_ValidActiveTimeValue,
                   m_MultiplierValue, m_maxQty)
    void InitItem() override;
};

class AlliancePointMultiplierCollection {
public:
    std::vector<Ptr<AlliancePointMultiplierItem>> m_ListAlliancePointMultiplierItems;
    FIELDS(m_ListAlliancePointMultiplierItems)
    void Initialize();
    Ptr<AlliancePointMultiplierItem> GetAlliancePointMultiplierItemsRef(eAlliancePointMultiplierItemType type) const;
};

class OwnedAlliancePointMultiplierItem : public OwnedItem {
public:
    explicit OwnedAlliancePointMultiplierItem(eAlliancePointMultiplierItemType type);
    eAlliancePointMultiplierItemType m_eAlliancePointMultiplierItemType;
    Ptr<AlliancePointMultiplierItem> m_AlliancePointMultiplierItem;
    QVAsyncTimer m_InventoryTimer;  // ends when the multiplier was kept unused for too long
    std::string m_ID;               // identifies this unit

    ItemInfo Info() const override;
    int MaxQuantity() const override;
    void Saved(TextRecord::Fields& text) override;
};

// A paid pass that runs for a time.
class SeasonPass : public StoreItem {
public:
    eSeasonPassType m_eSeasonPassCollectionType = eSeasonPassType::NONE;
    std::int64_t m_StartTime = -1, m_EndTime = -1;
    std::string m_NameKey;
    std::string m_OfferId;   // id of the store item that sells the pass
    int m_PassUniqueID = 0;  // positive; identifies the pass even if its data changes
    FIELDS_SOME_OF(StoreItem, m_eSeasonPassCollectionType, m_StartTime, m_EndTime, m_NameKey, m_OfferId, m_PassUniqueID)

    void InitItem() override;
    bool GetValid(std::int64_t now) const { return m_StartTime < now && now < m_EndTime; }
};

class SeasonPassCollection {
public:
    std::vector<Ptr<SeasonPass>> m_SeasonPassCollectionList;
    FIELDS(m_SeasonPassCollectionList)
    void Init();
    Ptr<SeasonPass> GetSeasonPassReference(eSeasonPassType type) const;
    Ptr<SeasonPass> GetSeasonPassReference(int uniqueId) const;  // null for 0
    std::string GetSeasonPassName(eSeasonPassType type) const;
    std::int64_t GetSeasonPassEndTime(eSeasonPassType type) const;
    Ptr<SeasonPass> GetActiveSeasonPass() const;  // null without a running season, or before live events are unlocked
    bool GetSeasonPassActive() const { return bool(GetActiveSeasonPass()); }
    eSeasonPassType GetActiveSeasonPassType() const;
};

// The player's season pass.
class OwnedSeasonPass : public OwnedItem {
public:
    OwnedSeasonPass();
    eSeasonPassType m_eSeasonPassType = eSeasonPassType::NONE;
    std::int64_t m_StartTime = -1, m_EndTime = -1;
    std::string m_NameKey;
    int m_PassUniqueID = 0;

    void AllotSeasonPass(eSeasonPassType type);
    void ValidateSeasonPass();  // drops the pass if it is over, or restores one that was dropped too soon
    void ValidateFromSeasonPassCollection();
    bool IsSeasonPassActive(std::int64_t time) const {
        return m_eSeasonPassType != eSeasonPassType::NONE && m_StartTime < time && time < m_EndTime;
    }
    ItemInfo Info() const override { return {}; }
    void Saved(TextRecord::Fields& text) override;

private:
    void Follow(const SeasonPass& pass);
};
