#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "core/GameVersion.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "hub/GameManager.h"
#include "online/backend/QV_SignedIn.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/items/InboxMessage.h"
#include "player/items/ItemInventory.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/SpecialCurrencyManager.h"
#include "progression/NightlyRepair.h"
#include "progression/PlayerProgressionData.h"
#include "progression/UnFinishedFightData.h"
#include "progression/quests/AchivementManager.h"
#include "progression/versus/PvPProgressionData.h"
#include "progression/versus/VersusResult.h"
#include "save/PlayerSaveData.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/UIManagerEvents.h"

void GameManager::InitializationComplete() {
    if (IsLocalProfile) OnInitializationCompleted();
}

void GameManager::OnInitializationCompleted() {
    if (UIManagerEvents::InitializationComplete) return;
    if (!m_bootDone) {
        m_completionWaiting = true;
        return;
    }
    if (m_saveData->AsksAboutLoss({this, &GameManager::OnInitializationCompleted})) return;
    m_waitingForProfileSelectionPopup = false;
    UIManagerEvents::InitializationComplete = true;
    if (QV_SignedIn::IsInitialized()) {
        IsLocalProfile = false;
        BeginOnlineSession();
    }
    SettleUnfinishedFights();  // before `SetDates`, whose nightly repair must also repair the robots of these fights
    SetDates();
    OnSessionBegins();
    if (!m_playerData->m_hasUpdatedSources) CheckAndUpdateCurrencySource();  // before an expired currency is converted
    m_progressionData->m_PvPProgressionData->m_EventSpecificDataHandler.UpdateEventSpecificDataList();
    m_playerData->m_SpecialCurrencyMgr->CheckAndUpdateCurrency();
    m_playerData->m_SpecialCurrencyMgr->CheckAndUpdateCurrency2();
    PlayerInventory& inventory = *m_playerData->m_PlayerInventory;
    inventory.ValidateFromSeasonPassCollection();
    if (m_PremiumConversionEnabled) inventory.m_ItemsInventory->ConvertGachaShardsToPremiuimShards();
    if (m_SharedConversionEnabled) inventory.m_ItemsInventory->ConvertGachaShardsToGachaSharedKeys();
    RewardAnalyser::HandOverLeftLoot();
    if (!inventory.GetSeasonPassOwned()) inventory.MoveAllExtraItemsToStash();
    InboxMessage::ForgetClaimed();
    OnGameInitializationCompleted();
    m_achivementManager->CheckForAchievementUnlockAtGameLaunch();
}

void GameManager::SetDates() {
    std::string now = std::to_string(GameClock::Seconds());
    // Keeps the date of installation if the player creates an account.
    if (m_playerData->m_intallDate.empty()) m_playerData->m_intallDate = now;
    m_playerData->m_prevLaunchDate = m_playerData->m_launchDate.empty() ? now : m_playerData->m_launchDate;
    NightlyRepair::Update();
    m_playerData->m_launchDate = now;
    m_saveData->SetDirty(PlayerSaveData::MY_PLAYER);
}

void GameManager::SettleUnfinishedFights() {
    auto& fights = *m_progressionData->m_unFinishedFightData;
    const int paid = fights.m_paidWarEnergy;
    // Saves at the end of the frame, and so all changes below together.
    if (!fights.m_squad.empty() || paid > 0) m_saveData->Save();
    if (paid > 0 && m_playerData->m_PlayerModeEnergy->GetModeSpecificEnergy(eGameMode::ALLIANCE_WAR)->GiveBack(paid))
        PanelNotificationEvents::AddReport(Localize("k_ENTRY_GIVEN_BACK_WAR", paid));
    VersusResult::LoseUnfinished(fights);
    const bool isHurt = EnableInjureCharacteronForceQuit && !fights.m_squad.empty() && !fights.IsVersus() &&
                        !fights.m_isBeforeFirstBlow;
    if (isHurt) fights.UpdateCharactersForUnFinishedFights();
    else fights.Reset();
    // Doesn't report damage that the nightly repair mends right after this.
    if (isHurt && NightlyRepair::IsDue()) fights.m_untold.clear();
    if (fights.m_untold.empty()) return;
    PanelNotificationEvents::AddFightReport(fights.m_untold, [] {
        PlayerProgressionData::Instance->m_unFinishedFightData->m_untold.clear();
        SaveChanges::Changed(SaveChanges::PROGRESSION, true);
    });
}

// Starts to count all earned and spent money, with the player's present amounts as the first entry. The developers can
// limit this to players who come from a certain version or a later one, and to versions of the game up to another one.
void GameManager::CheckAndUpdateCurrencySource() {
    PlayerData& player = *m_playerData;
    std::string before = player.m_prevBuildVersion.empty() ? GameVersion : player.m_prevBuildVersion;
    const std::string &from = GameSwitches::Now().m_SourcesFromVersion, &to = GameSwitches::Now().m_SourcesToVersion;
    for (const std::string& limit : {from, to})
        if (!limit.empty() && limit != "0" && !CompareVersions(limit, GameVersion))
            Log::Error("Versions", "SOURCE_SINK_CHECK names no version: {}", limit);
    auto isBelow = [](std::string_view a, std::string_view b) { return CompareVersions(a, b).value_or(0) < 0; };
    if (isBelow(before, from) || isBelow(to, GameVersion)) return;
    player.GoldCredit = player.m_wallet->Gold(), player.CashCredit = player.m_wallet->Cash();
    player.GoldDebit = player.CashDebit = 0;
    player.m_hasUpdatedSources = true;
    m_saveData->SetDirty(PlayerSaveData::MY_PLAYER);
    OnSourcesUpdated();
}
