#pragma once
#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/GachaTypes.h"
#include "engine/base/Color.h"
#include "player/items/ItemInfo.h"
#include "player/items/LootPicture.h"
#include "robots/StoreItem.h"

enum class eDifficulty : int;
enum class eGameMode : int;
enum class eItemCategory : int;

struct VaultItem {
    eItemCategory Item{};
    std::string Texture;
    int Subtype = 0, Subtype2 = 0, Count = 0;
    bool operator==(const VaultItem&) const = default;
};

class GachaItem : public ItemBase {
public:
    GachaItem() = default;
    GachaItem(eItemCategory category, int subType1, int subType2, int quantity)
        : ItemBase(category), m_subType1(subType1), m_subType2(subType2), m_quantity(quantity) {}

    int m_subType1 = 0, m_subType2 = 0;
    int m_quantity = 0;
    int m_probability = 0;
    bool m_featured = false;
    int XpLevelRequired = 0;  // lowest account level at which the item can be drawn
    int XpLevelMaxCap = -1;   // highest account level; -1: no limit
    int m_Weight = 0;
    bool isRecursive = false;
    FIELDS_SOME(m_ItemCategory, m_subType1, m_subType2, m_quantity, m_probability, m_featured, XpLevelRequired,
                XpLevelMaxCap, m_Weight, isRecursive)

    explicit operator ItemInfo() const;
    bool ForLevel(int level) const;
    static std::vector<Ptr<GachaItem>> ForLevel(const std::vector<Ptr<GachaItem>>& items, int level);
    // Draws an item by weight. Returns the first one if all weights are 0, and null for an empty list.
    static Ptr<GachaItem> Pick(const std::vector<Ptr<GachaItem>>& items, int GachaItem::*weight);
    static VaultItem GetItemLogo(const GachaItem& item);
};
using GachaItems = std::vector<Ptr<GachaItem>>;

class GachaItemOption {
public:
    eGachaItemOptionType m_eGachaItemOptionType = eGachaItemOptionType::OPTION_ITEM;
    eItemCategory m_ItemCategory{};
    eGachaItemPoolType m_eGachaItemPoolType = eGachaItemPoolType::CHARACTER_POOL_STAR1;
    int m_probablity = 0;  // percent of all draws
    int m_priority = -1;   // order of the option's group in the table of chances
    // How valuable the option is; if a case is drawn again (reroll), the new option never has a lower value.
    int m_value = -1;
    bool m_probabilityShown = false;
    GachaItems m_GachaItem;
    FIELDS_SOME(m_eGachaItemOptionType, m_ItemCategory, m_eGachaItemPoolType, m_probablity, m_priority, m_value,
                m_probabilityShown, m_GachaItem)

    const GachaItems& Items() const;
    bool IsPool() const { return m_eGachaItemOptionType == eGachaItemOptionType::OPTION_POOL; }
};

class GachaPool {
public:
    eGachaItemPoolType m_eGachaPoolType = eGachaItemPoolType::CHARACTER_POOL_STAR1;
    eItemCategory m_ePoolItemCategoryType{};
    int m_probablity = 0;
    GachaItems m_GachaItem;
    FIELDS(m_eGachaPoolType, m_ePoolItemCategoryType, m_probablity, m_GachaItem)
};

// Keys that open several kinds of cases.
class GachaSharedKeys {
public:
    eGachaSharedKeysType m_eGachaSharedKeysType = eGachaSharedKeysType::STAR5_S_KEYS;
    std::vector<GachaType> CompatibleGachas;
    std::string m_PathShardBase, m_PathShardOverlay1, m_PathShardOverlay2;
    Color m_ColorBase = Color::White, m_ColorOverlay = Color::White;
    FIELDS_SOME(m_eGachaSharedKeysType, CompatibleGachas, m_PathShardBase, m_PathShardOverlay1, m_PathShardOverlay2,
                m_ColorBase, m_ColorOverlay)

    LootPicture Picture() const {
        return {m_PathShardBase, m_PathShardOverlay1, m_PathShardOverlay2, m_ColorBase, m_ColorOverlay};
    }
};

struct GachaItemInfo {
    ItemInfo Info;
    float Probability = 0;
};
struct GachaItemInfoGroup {
    eItemCategory Item{};
    int Subtype = 0;      // -2 if the items come from a shared pool
    int Index = 0;        // index of the option in the case; -1 for a pool
    int Probability = 0;  // in percent; 0 for the group of featured items
    int Priority = -1;
    bool Featured = false;
    bool ShowItemProbability = false;
    std::vector<GachaItemInfo> Info;

    int Subtype2Shared() const;
    static bool Before(const GachaItemInfoGroup& a, const GachaItemInfoGroup& b);
};

class Gacha : public StoreItem {
public:
    Gacha();

    std::vector<GachaItemOption> m_GachaOption;
    GachaType m_eGachaCollectionType = GachaType::MAX;
    eGachaCategory m_eGachaCategory = eGachaCategory::SPECIAL;
    eGachaTabType m_eGachaTab = eGachaTabType::MAIN;
    int m_MaxShardLimit = 1;  // shards that make one case, or keys that open one
    bool m_IsShardGacha = false;
    bool m_UsesOnlySharedKeys = false;
    eGachaSharedKeysType m_UsesSharedKeyType = eGachaSharedKeysType::NONE;
    std::int64_t m_TimeInSecond = 0;  // for free cases: seconds from one to the next
    int m_UpgradesLeft = 0;           // while this is above 0, the case doesn't count as ready to open
    bool HideInMenu = false;
    bool AvoidDuplicates = true;  // avoids robots that came from a case recently
    bool PityTimer = false;       // a strong robot is certain after a number of weak ones
    bool HideRates = false, HideItems = false;
    // Time from which the case can be opened, in seconds since 1970; 0: always, below 0: never.
    std::int64_t m_OpenEpocTime = 0;
    bool m_ShowTicker = false;
    bool m_ConvertToPremium = false;
    float m_ConvertPremiumValue = 1;
    bool AvailableForReRoll = false;
    bool m_ConvertToSharedKeys = false;
    eGachaSharedKeysType m_ConvertToSharedKeyType = eGachaSharedKeysType::NONE;
    float m_ConvertSharedKeyValue = 1;
    std::string m_Path2DBase, m_Path2DOverlay1, m_Path2DOverlay2, m_Path3D;
    std::string m_PathShardBase, m_PathShardOverlay1, m_PathShardOverlay2;
    Color m_ColorBase = Color::White, m_ColorOverlay = Color::White, m_Color3D = Color::White,
          m_Color3DOverlay = Color::White;
    eGachaContentType m_eGachaContentType = eGachaContentType::NOT_APPLICABLE;
    FIELDS_SOME_OF(StoreItem, m_GachaOption, m_eGachaCollectionType, m_eGachaCategory, m_eGachaTab, m_MaxShardLimit,
                   m_IsShardGacha, m_UsesOnlySharedKeys, m_UsesSharedKeyType, m_TimeInSecond, m_UpgradesLeft,
                   HideInMenu, AvoidDuplicates, PityTimer, HideRates, HideItems, m_OpenEpocTime, m_ShowTicker,
                   m_ConvertToPremium, m_ConvertPremiumValue, AvailableForReRoll, m_ConvertToSharedKeys,
                   m_ConvertToSharedKeyType, m_ConvertSharedKeyValue, m_Path2DBase, m_Path2DOverlay1, m_Path2DOverlay2,
                   m_Path3D, m_ColorBase, m_ColorOverlay, m_Color3D, m_Color3DOverlay, m_PathShardBase,
                   m_PathShardOverlay1, m_PathShardOverlay2, m_eGachaContentType)

    void InitItem() override;
    bool ValidTab(eGachaTabType tab) const;
    int ShardLimit() const { return m_MaxShardLimit < 1 ? 1 : m_MaxShardLimit; }
    bool IsOpenable() const;
    // True for cases with robots of one kind only. Their names say how many stars these robots have.
    bool SaysStars() const;
    LootPicture Picture() const {
        return {m_Path2DBase, m_Path2DOverlay1, m_Path2DOverlay2, m_ColorBase, m_ColorOverlay};
    }
    LootPicture ShardPicture() const {
        return {m_PathShardBase, m_PathShardOverlay1, m_PathShardOverlay2, m_ColorBase, m_ColorOverlay};
    }

    // What the case may contain at the player's account level. Six unknown items if the case hides its content.
    std::vector<ItemInfo> GetGachaInfo() const;
    GachaItems GetGacha3StarCharactersItems() const;
    std::vector<VaultItem> GetGachaLogos() const;
    std::vector<GachaItemInfoGroup> GetGachaProbabilityInfo() const;

    static std::string GetSprite(GachaType) { return "LootBasicBase"; }
    static std::string GetShardSprite(GachaType) { return "ShardBase"; }

    // The type of loot case whose shards belong to this mode. STORY_SHARDS for modes without one.
    static GachaType GetGachaType(eGameMode mode);
    static int GetMaxGachaShardLimit(eGameMode mode);
    static int GetFightRewardShards(eGameMode mode, eDifficulty difficulty);
};

// The catalogues of loot cases.
class GachaWarehouse {
public:
    void Initialize();
    Ptr<Gacha> GetGachaReference(GachaType type) const;
    const GachaPool* GetGachaPoolReference(eGachaItemPoolType type) const;
    const GachaSharedKeys* GetGachaSharedKeysReference(eGachaSharedKeysType type) const;

    std::vector<Ptr<Gacha>> m_GachaCollectionList;
    std::vector<GachaPool> m_GachaPoolCollectionList;
    std::vector<GachaSharedKeys> m_GachaSharedKeysCollectionList;
    FIELDS_SOME(m_GachaCollectionList, m_GachaPoolCollectionList, m_GachaSharedKeysCollectionList)

private:
    std::unordered_map<GachaType, Ptr<Gacha>> byType_;
    std::unordered_map<eGachaItemPoolType, const GachaPool*> poolByType_;
};
