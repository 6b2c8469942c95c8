#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/ItemTypes.h"
#include "core/Saved.h"
#include "robots/StoreItem.h"

// A paid pass that runs for a time.
class SeasonPass : public StoreItem {
public:
    eSeasonPassType m_eSeasonPassCollectionType = eSeasonPassType::NONE;
    std::int64_t m_StartTime = -1, m_EndTime = -1;
    std::string m_NameKey;
    std::string m_OfferId;   // id of the product in the store
    int m_PassUniqueID = 0;  // identifies the pass, even if its times or its name change
    FIELDS_SOME_OF(StoreItem, m_eSeasonPassCollectionType, m_StartTime, m_EndTime, m_NameKey, m_OfferId, m_PassUniqueID)

    void InitItem() override;
    bool GetValid(std::int64_t now) const { return m_StartTime < now && now < m_EndTime; }

    static bool IsOwned();
    // `count`, or more while the player owns the pass of the running season.
    static int GetInventoryMaxCount(int count);
};

class SeasonPassCollection {
public:
    std::vector<Ptr<SeasonPass>> m_SeasonPassCollectionList;
    FIELDS(m_SeasonPassCollectionList)
    void Init();
    Ptr<SeasonPass> GetSeasonPassReference(eSeasonPassType type) const;
    Ptr<SeasonPass> GetSeasonPassReference(int uniqueId) const;  // null if there is no such pass
    std::string GetSeasonPassName(eSeasonPassType type) const;
    std::int64_t GetSeasonPassEndTime(eSeasonPassType type) const;
    Ptr<SeasonPass> GetActiveSeasonPass() const;  // null without a running season, or before live events are unlocked
    bool GetSeasonPassActive() const { return bool(GetActiveSeasonPass()); }
    eSeasonPassType GetActiveSeasonPassType() const;
};

class OwnedSeasonPass {
public:
    static inline const OwnedSeasonPass* Instance = nullptr;

    eSeasonPassType m_eSeasonPassType = eSeasonPassType::NONE;
    std::int64_t m_StartTime = -1, m_EndTime = -1;
    std::string m_NameKey;
    int m_PassUniqueID = 0;

    void Follow(const SeasonPass& pass);
    void ValidateFromSeasonPassCollection();
    bool IsSeasonPassActive(std::int64_t time) const {
        return m_eSeasonPassType != eSeasonPassType::NONE && m_StartTime < time && time < m_EndTime;
    }
    bool IsRunning() const;  // also false while the catalogue has no running season
    std::string Pack() const;
    void LoadData(std::string_view text);
    void Saved(TextRecord::Fields& text);
};
