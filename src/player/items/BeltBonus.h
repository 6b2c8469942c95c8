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
    bool m_wasActive = true;  // whether the championship belt still gave its bonus at the last check

    bool IsActive() const;
    std::string GetBeltName() const { return GetBeltName(m_beltType); }
    static std::string GetBeltName(eBeltTypes type);
    std::string GetBeltInfo() const;
    std::string GetBeltEnd() const;
    void NoteTold() const;    // the player has seen the belt, so its end will be announced
    bool ForgetTold() const;  // true if the player had seen the belt
    static std::string GetBeltSprite(bool male);
    FIELDS_SOME(m_beltType, m_multiplier, m_beltTimer.m_TimeInSeconds)
};

// The player's belts, at most one of each type. A belt whose time is over stays in the list, because the clock may have
// been ahead.
class BeltBonusList {
public:
    std::vector<BeltBonus> m_beltBonusList;

    void AddBeltBonus(BeltBonus belt) { m_beltBonusList.push_back(std::move(belt)); }
    void Win(eGameMode mode, float multiplier, std::int64_t seconds);
    float GetMultiplier(eGameMode mode) const;
    BeltBonus* GetActiveBelt(eGameMode mode);
    const BeltBonus* GetActiveBelt(eGameMode mode) const {
        return const_cast<BeltBonusList*>(this)->GetActiveBelt(mode);
    }
    bool HasValidBelt(eGameMode mode) const { return GetActiveBelt(mode) != nullptr; }
    static eBeltTypes BeltOf(eGameMode mode);
    // If a belt has more than `seconds` and a day left, the clock was wrong: its time starts again with `seconds`.
    // Returns whether that has happened.
    bool LastAtMost(std::int64_t seconds);
    std::vector<BeltBonus> JustEnded();

    std::string Pack() const;
    void Load(std::string_view data);
};
