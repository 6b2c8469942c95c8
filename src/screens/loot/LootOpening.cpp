#include "screens/loot/LootOpening.h"

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "engine/base/Random.h"
#include "engine/base/Sort.h"
#include "engine/scene/Time.h"
#include "engine/widgets/Theme.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"
#include "fight/menu/LootController.h"
#include "fight/menu/MenuCharacterController.h"
#include "fight/menu/MenuManager.h"
#include "fight/menu/VaultController.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/QuestCallbackManager.h"
#include "player/items/OwnedGacha.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/Warehouse.h"
#include "robots/CharacterDetails.h"
#include "robots/SquadInfo.h"
#include "save/PlayerSaveData.h"
#include "screens/home/PanelPopupLevelUp.h"
#include "screens/items/ItemLook.h"
#include "screens/items/PanelPopupItemReward.h"
#include "screens/loot/LootMeaning.h"
#include "screens/loot/PanelMenuLootEvents.h"
#include "screens/loot/PanelMenuLootOpen.h"
#include "screens/loot/Shelf.h"
#include "screens/loot/VaultMonitor.h"
#include "screens/squad/SquadLook.h"
#include "screens/store/StoreOffers.h"
#include "ui/PopupManager.h"
#include "ui/events/FightSoundEvents.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/TutorialEvents.h"

using Events = PanelMenuLootEvents;
using Stage = MenuManagerEvents;

namespace {

bool PopupActive() { return PopupManager::Instance && PopupManager::Instance->PopupActive(); }
void Play(eAudioSource source, const char* key) { FightSoundEvents::OnPlayAudio(source, key, false, 0); }
void Changed() { PlayerSaveData::Changed(PlayerSaveData::MY_PLAYER); }

template <class F>
void OnVault(F call) {
    if (auto* vault = VaultController::Instance()) call(*vault);
}
void Arms(const char* anim) {
    OnVault([&](VaultController& vault) { vault.PlayArmsAnim(anim); });
}

// True in the first tutorial about loot cases. In it, no pictures of possible prizes run over the wall above the case.
bool InLesson() { return TutorialEvents::Active() && TutorialEvents::Tutorial() == eTutorial::LOOT_1; }

// Plays an introduction and then the robot's name, as the announcer calls it.
void SayName(const CharacterDetails& robot, const std::string& first) {
    std::string name(NameOf(robot.m_eNames));
    FightSoundEvents::OnLoadAudioGroups("VO/Robot_Specific/" + name);
    FightSoundEvents::OnPlayVO(first, 1);
    FightSoundEvents::OnPlayNextVO(name, 1.1f);
}

void ShowWholeRobot() {
    auto* stage = MenuManager::Instance();
    auto* body = stage && stage->UnitPlayer() ? stage->UnitPlayer()->Get<RobotBody>() : nullptr;
    if (!body) return;
    float height = body->Look().Top();
    Stage::OnCameraZoomEvent({height * 0.56f, height * 0.52f, -height * 2.3f}, {0, 0, 0}, 0.15f);
}

}  // namespace

void LootOpening::Init(PanelMenuLootOpen& overlay) {
    overlay_ = &overlay;
    overlay.Monitor().onTick = {this, [] {
                                    OnVault([](VaultController& vault) {
                                        if (vault.Loot()) vault.Loot()->JoltLoot(3);
                                    });
                                }};
    Events::OnLootSkipEvent.Add(this, [this] { lootSkip = true; });
    Events::OnLootSkipAllEvent.Add(this, [this] { lootSkip = skipAll = true; });
}

void LootOpening::Open(const std::vector<GachaType>& cases, bool all) {
    if (lootActive || cases.empty()) return;
    Begin();
    if (InLesson() || (cases.size() == 1 && !all)) StartRoutine("DelayedLootOpen", DelayedLootOpen(cases.front()));
    else StartRoutine("DelayedLootOpen", DelayedLootOpenAll(cases));
}

void LootOpening::Begin() {
    lootActive = true;
    lootSkip = skipAll = false;
    sameGachaOpenCnt = 1;
    Events::OnLootOpenedToggleEvent(true, false);
    Stage::OnCameraTransitionEvent(eMenuView::LOOT_OUTER);
}

void LootOpening::Close() {
    Items().TellOfFinds();
    OnVault([](VaultController& vault) { vault.HideLoot(); });
    PanelMenuPlayerEvents::OnToggleTallyEvent(true);
    StableSort(robots_, std::greater(), &GachaItem::m_subType2);
    for (const auto& robot : std::exchange(robots_, {})) StoreOffers::SuggestFor(*robot);
    lootActive = false;
}

void LootOpening::BreakOff() {
    StopRoutine("DelayedLootOpen");
    overlay_->Monitor().ResetMonitor();
    Stage::OnUnitPlayerPreviewEvent(SquadInfo::Default(), eMenuView::LOOT, {});
    Close();
}

void LootOpening::End() {
    Close();
    Events::OnLootOpenedToggleEvent(false, false);
}

// Waits for some seconds, unless the player skips the animation.
Routine LootOpening::Beat(float seconds) {
    for (float left = seconds; left > 0 && !Hurried(); left -= Time::UnscaledDelta()) co_await NextFrame();
}

Routine LootOpening::DelayedLootSkip(const char* hint) {
    lootSkip = false;
    overlay_->ShowHint(hint);
    while (!Hurried()) co_await NextFrame();
    overlay_->ShowHint(nullptr);
    lootSkip = false;
}

Routine LootOpening::DelayedLootOpen(GachaType id) {
    NotificationPause quiet;
    co_await DelayedLootEnter(id);
    if (InLesson()) {
        co_await Beat(0.5f);
        roll = Claim(id, false);
    } else {
        co_await DelayedLootDraw(id);
    }
    if (!roll) {  // nothing was drawn, so the player still has the case
        End();
        co_return;
    }
    bool character = roll.item->IsRobot();
    if (character) co_await DelayedLootCharacter(id, roll.item);
    else co_await DelayedLootItem(roll.item);
    co_await DelayedPopups();
    Stage::OnCameraTransitionEvent(eMenuView::LOOT);
    Arms(character ? "Close" : "CloseFast");
    if (character) {
        FightSoundEvents::OnStopAudio(eAudioSource::PLAYER);
        Stage::OnUnitPlayerPreviewEvent(SquadInfo::Default(), eMenuView::LOOT, {});
    } else {
        co_await Beat(0.5f);
    }
    End();
}

Routine LootOpening::DelayedLootDraw(GachaType id) {
    auto gacha = CaseOf(id);
    VaultMonitor& monitor = overlay_->Monitor();
    monitor.LoadMonitor(gacha ? gacha->GetGachaLogos() : std::vector<VaultItem>());
    Stage::OnCameraTransitionEvent(eMenuView::LOOT_SCREEN);
    co_await Beat(0.5f);
    monitor.SpinScreen();
    co_await Beat(0.5f);
    co_await DelayedLootSkip("k_LOOT_TAP_STOP");
    roll = Claim(id, false);
    if (roll) {
        co_await DelayedMonitorStop();
        co_await DelayedLootReroll(id);
    }
    monitor.ResetMonitor();
}

Routine LootOpening::DelayedMonitorStop() {
    lootSkip = false;
    overlay_->Monitor().StopScreen(GachaItem::GetItemLogo(*roll.item));
    while (overlay_->Monitor().SpinActive() && !Hurried()) co_await NextFrame();
    lootSkip = false;
}

Routine LootOpening::DelayedLootEnter(GachaType id) {
    auto gacha = CaseOf(id);
    Play(eAudioSource::UI_STATE, "Vault_Transition");
    Arms("OpenFast");
    OnVault([&](VaultController& vault) {
        bool isThere = vault.Loot() && vault.Loot()->Type() == id;
        if (!isThere && gacha) vault.ShowLoot(*gacha);
        auto turn = [] { return Random::Show.Range(-360.0f, 360.0f); };
        if (vault.Loot()) vault.Loot()->MoveLoot(vault.LootTarget(), {turn(), turn(), turn()}, 1, 0.5f);
    });
    co_await Beat(0.25f);
    Arms("CloseSparks");
    co_await Beat(0.25f);
    OnVault([](VaultController& vault) {
        if (vault.Loot()) vault.Loot()->ResetLoot(vault.LootTarget());
    });
    co_await Beat(0.75f);
}

LootRoll LootOpening::Claim(GachaType id, bool all) {
    PanelMenuPlayerEvents::OnToggleTallyEvent(false);
    LootRoll drawn;
    if (auto timed = Items().GetTimedGacha(id); timed && timed->Quantity() > 0) {
        drawn = Items().ClaimTimedGacha(timed);
        if (drawn) RewardAnalyser::DelayClaimTimedGacha({drawn.item}, id, all);
    } else {
        drawn = Items().ClaimGacha(Items().GetGacha(id));
        if (drawn) RewardAnalyser::DelayedClaimGacha({drawn.item}, id, all, false, sameGachaOpenCnt);
    }
    if (drawn) {
        QuestCallbackManager::Instance().m_OnUseItem(eItemCategory::GACHA, 1);
        QuestCallbackManager::Instance().m_OnGachaOpen({id});
    }
    Changed();
    return drawn;
}

Routine LootOpening::DelayedLootReroll(GachaType id) {
    auto gacha = CaseOf(id);
    VaultMonitor& monitor = overlay_->Monitor();
    while (gacha && gacha->AvailableForReRoll && Items().GetGachaRerollCountTotal() > 0) {
        rerollSelected = rerollActive = false;
        PanelMenuPlayerEvents::OnToggleTallyEvent(true);
        monitor.Hurry();
        while (monitor.SpinActive()) co_await NextFrame();
        Events::OnAttemptLootRerollEvent({this, [this](bool again) { rerollSelected = true, rerollActive = again; }});
        while (!rerollSelected) co_await NextFrame();
        if (!rerollActive) co_return;
        Reroll(id);
        monitor.LoadMonitor(gacha->GetGachaLogos());
        monitor.SpinScreen();
        co_await Beat(1);
        co_await DelayedMonitorStop();
    }
}

// If the second draw fails, the player keeps the first result.
void LootOpening::Reroll(GachaType id) {
    PanelMenuPlayerEvents::OnToggleTallyEvent(false);
    LootRoll next = Items().RerollGacha(*CaseOf(id), roll);
    if (!next) return;
    ++sameGachaOpenCnt;
    RewardAnalyser::RerollRewardList(std::vector<Ptr<GachaItem>>{roll.item});
    Inventory().RemoveGachaReroll(eSeasonPassType::NONE);
    roll = next;
    RewardAnalyser::DelayedClaimGacha({roll.item}, id, false, true, sameGachaOpenCnt);
    Changed();
}

Routine LootOpening::DelayedLootCharacter(GachaType id, Ptr<GachaItem> item) {
    SquadInfo robot(eCharacterNames(item->m_subType1), eRarity(item->m_subType2));
    SayCharacter(id, item);
    OnVault([](VaultController& vault) {
        vault.HideLoot();
        vault.SetParticles(eVaultParticleType::CHARACTER);
        vault.PlaySetParticle();
    });
    Arms("Open");
    Stage::OnCameraTransitionEvent(eMenuView::LOOT_INNER);
    Stage::OnUnitPlayerPreviewEvent(robot, eMenuView::LOOT, [](auto&&...) { ShowWholeRobot(); });
    lootSkip = skipAll = false;  // forgets earlier presses, so that nobody skips the result unseen
    co_await Beat(0.1f);
    OnVault([&](VaultController& vault) {
        vault.Celebrate(Theme::GetColor(fmt::format("rarity{}", std::max(1, SquadLook::GetStars(robot.Rarity)))));
    });
    co_await Beat(0.4f);
    auto details = PlayerData::Instance->GetOwnedCharacterDetails(robot.ID, robot.Rarity);
    if (details) Stage::OnUnitAnimEvent(eMenuUnitAnim::OnUnlock, details->m_characterColors);
    Play(eAudioSource::UI_STATE, "Vault_Reward");
    Events::OnLootOpenedEvent(item), robots_ = {item};
    PanelMenuPlayerEvents::OnToggleTallyEvent(true);
    co_await Beat(0.6f);
    skipAll = false;  // forgets a second press on the skip button, so that it doesn't skip the result
    co_await DelayedLootSkip("k_TAP_TO_GO_ON");
    Events::OnLootOpenedResetEvent();
}

Routine LootOpening::DelayedLootItem(Ptr<GachaItem> item) {
    Arms("Open");  // the arms let go of the case, which stays in the air
    co_await Beat(0.5f);
    Stage::OnCameraTransitionEvent(eMenuView::LOOT_OUTER);
    co_await Beat(0.25f);
    Stage::OnCameraTransitionEvent(eMenuView::LOOT_INNER);
    co_await Beat(0.25f);
    OnVault([](VaultController& vault) {
        if (vault.Loot()) vault.Loot()->AnimLoot("Open_Vault");
    });
    Play(eAudioSource::UI_STATE, "Vault_Reward");
    co_await Beat(0.3f);
    OnVault([&](VaultController& vault) {
        vault.SetParticles(item->IsMoney() ? eVaultParticleType::CASH : eVaultParticleType::ITEMS);
        vault.PlaySetParticle();
    });
    co_await Beat(0.2f);
    ShowRewards({item});
    FightSoundEvents::OnPlayVO("Misc_VO_Item", 1);
}

void LootOpening::SayCharacter(GachaType id, const Ptr<GachaItem>& item) {
    auto robot =
        PlayerData::Instance->GetOwnedCharacterDetails(eCharacterNames(item->m_subType1), eRarity(item->m_subType2));
    if (InLesson() && robot) return SayName(*robot, id == GachaType::FTUE1 ? "FTUE_First_Robot" : robot->m_nameLast);
    GachaVO_Options kind = GameVariables::Instance().m_GameVOData.GetGachaVOType();
    if (kind == GachaVO_Options::Robot_Rarity_VO)
        FightSoundEvents::OnPlayVO("Robot_" + std::string(NameOf(eRarity(item->m_subType2))), 1);
    else if (kind == GachaVO_Options::Robot_Class_VO && robot)
        FightSoundEvents::OnPlayVO("Robot_" + std::string(NameOf(robot->m_characterColors)), 1);
    else if (kind == GachaVO_Options::RobotName_VO && robot) SayName(*robot, robot->m_nameLast);
    else if (kind == GachaVO_Options::Misc_VO) FightSoundEvents::OnPlayVO("Misc_VO_Robot", 1);
}

// For a single item, the title is its name, and the text says what it means for the squad.
void LootOpening::ShowRewards(const std::vector<Ptr<GachaItem>>& items) {
    auto& popup = PopupManager::Open<PanelPopupItemReward>();
    ItemInfo first(*items.front());
    bool single = items.size() == 1;
    popup.ShowPopup(single ? ItemLook::GetTitle(first) : Localize("k_REWARDS"), single ? LootMeaning::Of(first) : "",
                    items);
}

Routine LootOpening::DelayedPopups() {
    do {
        while (PopupActive()) co_await NextFrame();
    } while (RewardAnalyser::DisplayOverdriveRewards({}) ||
             RewardAnalyser::DisplayCachedRewards(eGameMode::QUEST, {}) || PanelPopupLevelUp::ShowLevelUp({}));
    co_await EndOfFrame();
}

// Opens all of these cases with one animation, which shows only the first.
Routine LootOpening::DelayedLootOpenAll(std::vector<GachaType> ids) {
    NotificationPause quiet;
    co_await DelayedLootEnter(ids.front());
    Arms("Open");
    co_await Beat(0.3f);
    OnVault([](VaultController& vault) {
        if (vault.Loot()) vault.Loot()->AnimLoot("Open_Vault");
        vault.SetParticles(eVaultParticleType::ITEMS);
        vault.PlaySetParticle();
    });
    std::vector<Ptr<GachaItem>> collected;
    for (GachaType id : ids)
        if (LootRoll drawn = Claim(id, true)) collected.push_back(drawn.item);
    co_await Beat(0.8f);
    if (!collected.empty()) ShowRewards(collected);
    robots_ = collected;
    std::erase_if(robots_, [](auto& item) { return !item->IsRobot(); });
    FightSoundEvents::OnPlayVO("Multiple_Items", 0.2f);
    co_await DelayedPopups();
    Stage::OnCameraTransitionEvent(eMenuView::LOOT);
    Arms("CloseFast");
    co_await Beat(0.3f);
    End();
}
