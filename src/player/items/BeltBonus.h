#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/ItemTypes.h"
#include "platform/internet/QVAsyncTimer.h"

enum class eGameMode : int;

// A championship belt. While its time runs, it multiplies the rewards of its mode.
class BeltBonus {
public:
    BeltBonus() = default;
    BeltBonus(eBeltTypes type, float multiplier, std::int64_t seconds);

    eBeltTypes m_beltType = eBeltTypes::NONE;
    float m_multiplier = 0;
    QVAsyncTimer m_beltTimer;
    bool m_wasActive = true;  // the belt was still running when this was last checked

    bool IsActive() const;
    std::string GetBeltName() const { return GetBeltName(m_beltType); }
    static std::string GetBeltName(eBeltTypes type);
    std::string GetBeltInfo() const;  // text about the fights in which the belt counts
    std::string GetBeltEnd() const;   // text about what changes when the belt's time is over
    void NoteTold() const;            // the player has seen the belt, so its end will be announced
    bool ForgetTold() const;          // returns whether the player had seen the belt
    static std::string GetBeltSprite(bool male);
    FIELDS_SOME(m_beltType, m_multiplier, m_beltTimer.m_TimeInSeconds)
};

// The player's belts, at most one of each type. A belt whose time is over doesn't count. It stays in the list, because
// the clock may have been ahead.
class BeltBonusList {
public:
    std::vector<BeltBonus> m_beltBonusList;

    void AddBeltBonus(BeltBonus belt) { m_beltBonusList.push_back(std::move(belt)); }
    // Adds a belt, or replaces the one of the same type.
    void Win(eGameMode mode, float multiplier, std::int64_t seconds);
    float GetMultiplier(eGameMode mode) const;  // the product of all running belts for this mode
    BeltBonus* GetActiveBelt(eGameMode mode);   // null if none runs
    const BeltBonus* GetActiveBelt(eGameMode mode) const {
        return const_cast<BeltBonusList*>(this)->GetActiveBelt(mode);
    }
    bool HasValidBelt(eGameMode mode) const { return GetActiveBelt(mode) != nullptr; }
    static eBeltTypes BeltOf(eGameMode mode);
    bool LastAtMost(std::int64_t seconds);  // like QVAsyncTimer::LastAtMost, for all belts
    std::vector<BeltBonus> JustEnded();     // belts whose time has ended since the last call

    std::string Pack() const;
    void Load(std::string_view data);
};
