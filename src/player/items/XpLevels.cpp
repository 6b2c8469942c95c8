#include "player/items/XpLevels.h"

#include "config/GameSwitches.h"
#include "config/GameVariables.h"
#include "config/iCDNZuvioJSON.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "core/SaveChanges.h"
#include "core/TextRecord.h"
#include "engine/base/Random.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/ScoreCalls.h"
#include "online/service/QV_AsyncLeagues.h"
#include "player/items/EconomyEvents.h"
#include "player/items/PrizeWorth.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/RewardTables.h"
#include "player/items/Warehouse.h"
#include "ui/events/UIManagerEvents.h"

void PlayerXpLevel::Load() { iCDNZuvioJSON::ReadInto("GameBalancing/PlayerXpLevelConfig.txt", *this); }

void XpLevels::Initialize() {
    PlayerXpLevel curve;
    curve.Load();
    XpCurveBaseData = std::move(curve.XpCurveBaseData);
    // Calculates the total, which older saves lack.
    if (m_CurrentTotalXp == 0) m_CurrentTotalXp = GetTotalXp(m_CurrentXpLevel, m_CurrentXp);
}

const XpValues* XpLevels::EntryOf(int level) const {
    auto entry = std::ranges::find(XpCurveBaseData, level, &XpValues::m_xpLevel);
    return entry == XpCurveBaseData.end() ? nullptr : &*entry;
}

void XpLevels::AddXp(int xpVal) {
    if (xpVal < 1) return;
    if (previousXpLevel < 0) CacheXpLevelUp();  // otherwise a level gained before the first fight would never be shown
    m_CurrentXp += xpVal;
    m_CurrentTotalXp += xpVal;
    SaveChanges::Changed(SaveChanges::XP_LEVEL);
    if (!EntryOf(m_CurrentXpLevel)) return;

    int before = m_CurrentXpLevel;
    std::vector<RewardItem> rewards = RaiseLevels();
    int gained = m_CurrentXpLevel - before;
    // The service gets every new level, but only some of the changes between levels.
    if (gained > 0 || Random::Show.Range(1, 100) <= 20) TellService();
    if (gained > 0) {
        SaveChanges::ProfileChanged();
        OpenModes(before);
        std::vector<RewardItem> given = RewardAnalyser::AsGivenNow(rewards);
        levelUpRewards.insert(levelUpRewards.end(), given.begin(), given.end());
        RewardAnalyser::ProcessRewardList(rewards);
        EconomyEvents::OnLevelReached(rewards);
        EconomyEvents::OnProgress(eItemCategory::MAX, 0, float(gained));
    }
    EconomyEvents::OnProgress(eItemCategory::XP, 0, float(xpVal));
    UIManagerEvents::OnExperienceChangeEvent(m_CurrentXpLevel);
}

void XpLevels::TellService() const {
    if (this != Instance || !QV_SignedIn::IsInitialized()) return;
    if (auto& scores = QV_SignedIn::Player()->profileScores) scores->level = m_CurrentXpLevel;
    SendProfileScores({{"xp", std::to_string(m_CurrentTotalXp)}, {"level", std::to_string(m_CurrentXpLevel)}});
}

std::vector<RewardItem> XpLevels::RaiseLevels() {
    std::vector<RewardItem> rewards;
    const XpValues* entry = EntryOf(m_CurrentXpLevel);
    while (entry && m_CurrentXp >= entry->m_xpValue) {
        m_CurrentXp -= entry->m_xpValue;
        ++m_CurrentXpLevel;
        auto more = Warehouse::Instance().My_XpLevelUp_RewardData->GetXpLevelUpRewards(m_CurrentXpLevel, 3);
        AddCashFor(more, PrizeMinutes::Small);
        rewards.insert(rewards.end(), more.begin(), more.end());
        entry = EntryOf(m_CurrentXpLevel);
    }
    return rewards;
}

void XpLevels::OpenModes(int levelBefore) {
    std::size_t known = levelUpModes.size();
    auto open = [&](eGameMode mode) {
        int unlockLevel = UnlockLevel(mode);
        if (unlockLevel <= levelBefore || unlockLevel > m_CurrentXpLevel) return;
        levelUpModes.push_back(mode);
        Open(mode);
    };
    open(eGameMode::PVP_EVENT), open(eGameMode::PVE_EVENT);
    if (GameSwitches::Now().AllianceModeValid()) open(eGameMode::ALLIANCE_EVENT);
    if (levelUpModes.size() == known) return;
    if (QV_AsyncLeagues::Instance) QV_AsyncLeagues::Instance->Refresh();
}

void XpLevels::CacheXpLevelUp() {
    // The save must no longer contain the level-up that the player has seen.
    if (GetXpLevelUp()) SaveChanges::Changed(SaveChanges::XP_LEVEL);
    previousXpLevel = m_CurrentXpLevel;
    previousXp = m_CurrentXp;
    levelUpRewards.clear();
}

std::int64_t XpLevels::GetTotalXp(int level, std::int64_t xp) const {
    for (const XpValues& entry : XpCurveBaseData)
        if (entry.m_xpLevel < level) xp += entry.m_xpValue;
    return xp;
}

std::int64_t XpLevels::GetNextXpLevel() const {
    const XpValues* entry = EntryOf(m_CurrentXpLevel);
    return entry ? entry->m_xpValue : m_CurrentXp;
}

float XpLevels::GetCurrentXpFactor() const {
    std::int64_t needed = GetNextXpLevel();
    return needed > 0 ? float(m_CurrentXp) / float(needed) : 1;
}

std::int64_t XpLevels::GetXpRequired(int levelFrom, int levelTo) const {
    std::int64_t sum = 0;
    for (int level = levelFrom; level < levelTo; ++level) sum += GetXpLimit(level);
    return sum;
}

std::int64_t XpLevels::GetXpLimit(int level) const {
    const XpValues* entry = EntryOf(level);
    return entry ? entry->m_xpValue : 0;
}

int XpLevels::GetXpLevelMax() const { return XpCurveBaseData.empty() ? 100 : int(XpCurveBaseData.size()) + 1; }

std::string XpLevels::Pack() const { return TextRecord::Pack(*this, "|"); }

void XpLevels::LoadData(std::string_view data) {
    TextRecord::Load(data, *this, "|");
    m_CurrentXpLevel = std::max(1, m_CurrentXpLevel);
}
