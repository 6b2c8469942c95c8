#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/ItemTypes.h"
#include "core/Saved.h"
#include "platform/internet/QVAsyncTimer.h"

enum class eGameMode : int;

// A championship belt: while its time runs, the rewards of its mode are multiplied.
class BeltBonus {
public:
    BeltBonus() = default;
    BeltBonus(eBeltTypes type, float multiplier, std::int64_t seconds);

    eBeltTypes m_beltType = eBeltTypes::NONE;
    float m_multiplier = 0;
    QVAsyncTimer m_beltTimer;

    bool IsActive() const;
    std::string GetBeltName() const { return GetBeltName(m_beltType); }
    static std::string GetBeltName(eBeltTypes type);
    std::string GetBeltInfo() const;  // which fights it is good for
    std::string GetBeltEnd() const;   // what has changed, once its time is over
    void NoteTold() const;            // the player has seen that he holds it: else he hears nothing of its end
    bool ForgetTold() const;          // whether he had
    static std::string GetBeltSprite(bool male);
    SAVED(m_beltType, m_multiplier, m_beltTimer.m_TimeInSeconds)
    std::string Pack() const;
    void Load(std::string_view data);
};

// The player's belts. One whose time is over counts for nothing and is not saved; it stays until he hears of it.
class BeltBonusList {
public:
    std::vector<BeltBonus> m_beltBonusList;

    void AddBeltBonus(BeltBonus belt) { m_beltBonusList.push_back(std::move(belt)); }
    void Win(eGameMode mode, float multiplier, std::int64_t seconds);  // a new belt, or a new time for the one held
    float GetMultiplier(eGameMode mode) const;                         // a belt for other fights adds nothing
    BeltBonus* GetActiveBelt(eGameMode mode);                          // null when none runs
    const BeltBonus* GetActiveBelt(eGameMode mode) const {
        return const_cast<BeltBonusList*>(this)->GetActiveBelt(mode);
    }
    bool HasValidBelt(eGameMode mode) const { return GetActiveBelt(mode) != nullptr; }
    static eBeltTypes BeltOf(eGameMode mode);
    bool LastAtMost(std::int64_t seconds);  // as their timers do
    std::vector<BeltBonus> DropEnded();     // those whose time is over

    std::string Pack() const;
    void Load(std::string_view data);  // adds to what is there
};
