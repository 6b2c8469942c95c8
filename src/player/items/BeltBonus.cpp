#include "player/items/BeltBonus.h"

#include "config/Localization.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "core/TextRecord.h"
#include "engine/resources/Settings.h"

BeltBonus::BeltBonus(eBeltTypes type, float multiplier, std::int64_t seconds)
    : m_beltType(type), m_multiplier(multiplier) {
    m_beltTimer.SetTimeInSeconds(GameClock::Seconds() + seconds);
}

bool BeltBonus::IsActive() const { return m_beltTimer.TimeInSeconds() > GameClock::Seconds(); }

std::string BeltBonus::GetBeltName(eBeltTypes type) {
    switch (type) {
        case eBeltTypes::WC_Belt:
            return Localize("k_TITLE_WORLD_CHAMPIONSHIP");
        case eBeltTypes::Tag_Belt:
            return Localize("k_TITLE_TAG_CHAMPIONSHIP");
        case eBeltTypes::Show_Belt:
            return Localize("k_TITLE_SHOW_CHAMPIONSHIP");
        case eBeltTypes::Event_Belt:
            return Localize("k_TITLE_EVENT_CHAMPIONSHIP");
        default:
            return {};
    }
}

std::string BeltBonus::GetBeltInfo() const {
    return Localize(m_beltType == eBeltTypes::Event_Belt ? "k_BELT_INFO_EVENTS" : "k_BELT_INFO_STORY", m_multiplier);
}

std::string BeltBonus::GetBeltEnd() const {
    return Localize(m_beltType == eBeltTypes::Event_Belt ? "k_BELT_OVER_EVENTS" : "k_BELT_OVER_STORY");
}

static std::string ToldKey(eBeltTypes type) { return "ToldOfBelt_" + std::to_string(Number(type)); }
void BeltBonus::NoteTold() const { Settings::SetInt(ToldKey(m_beltType), 1); }
bool BeltBonus::ForgetTold() const {
    const bool wasTold = Settings::Has(ToldKey(m_beltType));
    Settings::Delete(ToldKey(m_beltType));
    return wasTold;
}

std::string BeltBonus::GetBeltSprite(bool male) { return male ? "BeltChampion" : "BeltChampion_f"; }

// Alliance events and wars are live events, too, so the event belt counts in all of them.
eBeltTypes BeltBonusList::BeltOf(eGameMode mode) {
    switch (mode) {
        case eGameMode::STORY_MODE:
            return eBeltTypes::WC_Belt;
        case eGameMode::PVE_EVENT:
        case eGameMode::ALLIANCE_EVENT:
        case eGameMode::ALLIANCE_WAR:
            return eBeltTypes::Event_Belt;
        default:
            return eBeltTypes::NONE;
    }
}

bool BeltBonusList::LastAtMost(std::int64_t seconds) {
    return std::ranges::count_if(m_beltBonusList, [seconds](BeltBonus& belt) {
               return belt.m_beltTimer.LastAtMost(seconds, QVAsyncTimer::WrongZone);
           }) > 0;
}

void BeltBonusList::Win(eGameMode mode, float multiplier, std::int64_t seconds) {
    BeltBonus belt(BeltOf(mode), multiplier, seconds);
    // Also replaces a belt whose time has ended during this fight, so that its end isn't announced.
    auto held = std::ranges::find(m_beltBonusList, belt.m_beltType, &BeltBonus::m_beltType);
    if (held == m_beltBonusList.end()) AddBeltBonus(belt);
    else *held = belt;
}

float BeltBonusList::GetMultiplier(eGameMode mode) const {
    float product = 1;
    for (const BeltBonus& belt : m_beltBonusList)
        if (belt.IsActive() && belt.m_beltType == BeltOf(mode)) product *= belt.m_multiplier;
    return product;
}

BeltBonus* BeltBonusList::GetActiveBelt(eGameMode mode) {
    eBeltTypes type = BeltOf(mode);
    for (BeltBonus& belt : m_beltBonusList)
        if (type != eBeltTypes::NONE && belt.m_beltType == type && belt.IsActive()) return &belt;
    return nullptr;
}

std::vector<BeltBonus> BeltBonusList::JustEnded() {
    std::vector<BeltBonus> ended;
    for (BeltBonus& belt : m_beltBonusList)
        if (std::exchange(belt.m_wasActive, belt.IsActive()) && !belt.m_wasActive) ended.push_back(belt);
    return ended;
}

std::string BeltBonusList::Pack() const { return TextRecord::PackList(m_beltBonusList, ";", "|"); }

void BeltBonusList::Load(std::string_view data) { TextRecord::LoadList(data, m_beltBonusList, ";", "|"); }
