#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "core/ItemTypes.h"
#include "player/items/OwnedItem.h"
#include "robots/StoreItem.h"

// In this file, times at which something ends are in seconds since 1970; -1 means that it never ends.

struct BadgeData {
    std::string name;
    eBadgeType type = eBadgeType::None;
    std::int64_t expiryTimeSeconds = 30 * 86400;  // for how long a player has the badge; below 1: for ever
    FIELDS(name, type, expiryTimeSeconds)
};

class BadgeDataCollection {
public:
    std::vector<BadgeData> m_BadgeList;
    FIELDS(m_BadgeList)
    void Initialize();
    const BadgeData* GetBadgeData(eBadgeType type) const;
};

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
    std::string Key;

    void TopUp(int quantity, std::int64_t expiryTime);
    bool IsValid() const override;
    ItemInfo Info() const override { return {}; }
    void Saved(TextRecord::Fields& text) override;
    static std::string KeyOf(ePointSource source, std::int64_t end);
};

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
    std::string m_ID;

    ItemInfo Info() const override;
    int MaxQuantity() const override;
    void Saved(TextRecord::Fields& text) override;
};
