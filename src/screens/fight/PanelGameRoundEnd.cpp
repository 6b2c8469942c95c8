#include <algorithm>
#include <cmath>
#include <cstdint>

#include "config/Localization.h"
#include "core/BoostTypes.h"
#include "core/Currency.h"
#include "core/ItemCategory.h"
#include "engine/scene/Time.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightInfo.h"
#include "fight/match/InitBaseGame.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "fight/view/FightEye.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/Boosts.h"
#include "player/items/ItemInventory.h"
#include "player/items/PlayerWallet.h"
#include "progression/RepairKits.h"
#include "robots/CharacterDetails.h"
#include "screens/frame/UIManager.h"
#include "screens/squad/PanelPopupRepair.h"
#include "ui/PanelBase.h"
#include "ui/PopupManager.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuSquadInfoEvents.h"

class PanelGameRoundEnd : public PanelBase {
public:
    static constexpr float TIME_TALLY = 1;

    void AttemptBoostDamage();
    void AttemptBoostHealth();
    void AttemptNextRound(bool forceNext);
    HANDLER(OnButton_Health) { AttemptBoostHealth(); }
    HANDLER(OnButton_Boost) { AttemptBoostDamage(); }
    HANDLER(OnButton_Kits);
    HANDLER(OnButton_Back) { UIManager::OnMenuShowToastEvent(); }
    HANDLER(OnButton_Next) { AttemptNextRound(false); }

private:
    WIDGET(SceneObject, objCurrency);
    WIDGET(UILabel, labelCurrencySoft);
    WIDGET(UILabel, labelCurrencyHard);
    WIDGET(UIGrid, gridBoosts);
    WIDGET(SceneObject, objButtonBoostHealth);
    WIDGET(UILabel, labelBoostHealthCost);
    WIDGET(UISprite, spriteBoostHealthCost);
    WIDGET(SceneObject, objButtonKits);
    WIDGET(SceneObject, objButtonBoostDamage);
    WIDGET(UILabel, labelBoostDamageCost);
    WIDGET(UISprite, spriteBoostDamageCost);
    WIDGET(SceneObject, objRoundTimer);
    WIDGET(UILabel, labelRoundTimer);

    void RegisterListeners() override;
    void UnRegisterListeners() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

    struct Balance {
        double shown = 0;
        std::int64_t total = 0;
    };
    void LoadTimer();
    void LoadBoosts(bool init);
    void LoadCurrency(bool boostsValid);
    void ShowPrice(const Currency& price, UILabel& label, UISprite& icon);
    Routine DelayedTimer();
    void StartTally(bool soft, std::int64_t total);
    Routine DelayedTally(bool soft);
    void Pay(const Currency& price, const std::string& sink);
    static ZELTTagPlayer* ActiveRobot();
    static void ShowHealth();

    float timerToNextRound = 0;
    Balance soft, hard;
    bool _boostDamageActive = false, _boostHealthActive = false;
    Currency _costBoostDamage, _costBoostHealth;
};

LAYOUT_CLASS(PanelGameRoundEnd);

namespace {

PlayerData& Player() { return *PlayerData::Instance; }
std::string Grouped(double amount) { return FormatText("{0:n0}", std::floor(amount)); }

// The player's robots in this fight that still stand.
std::vector<Ptr<CharacterDetails>> Standing() {
    const ZELTTagTeam* team = Fight::Current().teams.PlayerTagTeam();
    auto robots = team ? team->PlayerDetails() : std::vector<Ptr<CharacterDetails>>();
    std::erase_if(robots, [](auto& robot) { return !robot || robot->CurrentHealth() <= 0; });
    return robots;
}

}  // namespace

// The robot that has ended this round also begins the next one, so the boosts for health and damage are offered for it.
ZELTTagPlayer* PanelGameRoundEnd::ActiveRobot() {
    ZELTTagTeam* team = Fight::Current().teams.PlayerTagTeam();
    return team ? team->GetActiveTagPlayer() : nullptr;
}

void PanelGameRoundEnd::RegisterListeners() {
    PlayerWallet::OnCurrencyChangeEvent.Add(this, [this](eCurrency currency, std::int64_t total, int) {
        if (currency == eCurrency::Cash || currency == eCurrency::Gold) StartTally(currency == eCurrency::Cash, total);
    });
    PanelMenuSquadInfoEvents::OnItemsRefreshEvent.Add(this, [this] {
        ShowHealth();
        LoadBoosts(false);
    });
}
void PanelGameRoundEnd::UnRegisterListeners() {
    PlayerWallet::OnCurrencyChangeEvent.RemoveAll(this);
    PanelMenuSquadInfoEvents::OnItemsRefreshEvent.RemoveAll(this);
}

void PanelGameRoundEnd::PrepareEnablePanel(bool) {
    if (auto* eye = FightEye::Current()) eye->LeaveRoomBelow(true);
    if (UIManager::StateGame() == UIManager::GameState::ROUNDEND) return;
    LoadTimer();
    LoadBoosts(true);
}
void PanelGameRoundEnd::PrepareDisablePanel(bool) {
    if (auto* eye = FightEye::Current()) eye->LeaveRoomBelow(false);
    StopAllRoutines();
}

void PanelGameRoundEnd::LoadTimer() {
    StopRoutine("DelayedTimer");
    timerToNextRound = float(FightDataCollection::Current()->m_RoundEndScreenWaitTime);
    objRoundTimer->SetActive(timerToNextRound > 0);
    if (timerToNextRound > 0) StartRoutine("DelayedTimer", DelayedTimer());
}

// Counts down the way people do: during the last second it shows 1.
Routine PanelGameRoundEnd::DelayedTimer() {
    while (timerToNextRound > 0) {
        labelRoundTimer->SetNumber(int(std::ceil(timerToNextRound)));
        co_await NextFrame();
        if (!PopupManager::Instance->PopupActive()) timerToNextRound -= Time::Delta();
    }
    labelRoundTimer->SetText("0");
    AttemptNextRound(true);
}

void PanelGameRoundEnd::ShowPrice(const Currency& price, UILabel& label, UISprite& icon) {
    label.SetText(Grouped(price.Amount));
    icon.SetSprite(price.Type == eCurrency::Cash ? "IconCashSmall" : "IconGoldSmall");
}

void PanelGameRoundEnd::LoadBoosts(bool init) {
    if (init) _boostDamageActive = _boostHealthActive = false;
    auto rules = FightDataCollection::Current();
    ZELTTagPlayer* robot = ActiveRobot();
    _costBoostDamage = rules->m_BoostCost;
    const RarityBasedCost* repair = nullptr;
    for (auto& cost : rules->m_HealthReviveCostRarityBased)
        if (!repair && robot && cost.m_CharRairty == robot->GetCharacterDetails()->m_characterRarity) repair = &cost;
    if (repair) _costBoostHealth = repair->m_Currency;
    bool bestOf = Fight::Current().rounds.info.IsBestOfNRoundMatch();
    PlayerWallet& wallet = *Player().m_wallet;
    bool damage = !_boostDamageActive && robot && wallet.isValidAmount(_costBoostDamage);
    bool isHurt = robot && robot->HealthMgr()->FactorHealth() < 1;
    bool health = !_boostHealthActive && !bestOf && repair && isHurt && wallet.isValidAmount(_costBoostHealth);
    ShowPrice(_costBoostDamage, *labelBoostDamageCost, *spriteBoostDamageCost);
    ShowPrice(_costBoostHealth, *labelBoostHealthCost, *spriteBoostHealthCost);
    objButtonBoostDamage->SetActive(damage);
    objButtonBoostHealth->SetActive(health);
    auto hasKit = [](const Ptr<CharacterDetails>& hurt) {
        return std::ranges::any_of(RepairKits::For(hurt), [](const ItemInfo& kit) { return kit.Quantity > 0; });
    };
    // Offers no repair kits in a best-of-N match, where all robots begin each round with full health.
    objButtonKits->SetActive(!bestOf && RepairKits::AreAllowedHere() && std::ranges::any_of(Standing(), hasKit));
    gridBoosts->Reposition();
    if (init) LoadCurrency(damage || health);
}

void PanelGameRoundEnd::Pay(const Currency& price, const std::string& sink) {
    Player().m_wallet->AttemptDebit(price.Type, int(price.Amount), sink);
}

void PanelGameRoundEnd::AttemptBoostDamage() {
    ZELTTagPlayer* robot = ActiveRobot();
    PlayerInventory& inventory = *Player().m_PlayerInventory;
    eBoostID id = FightDataCollection::Current()->m_BoostToPurchase;
    Thing bought(eItemCategory::BOOSTS, id);
    inventory.Add(bought);
    if (auto boost = robot ? inventory.m_ItemsInventory->Equip(bought) : Ptr<TimedBoost>()) {
        boost->Activate();
        robot->m_contender->ApplyBoostsOnStat_RoundBased(*boost.As<BoostBase>());
        Fight::Current().IsRoundBasedBoostEquipped = _boostDamageActive = true;
        Pay(_costBoostDamage, "Round_Boost_Equip");
    }
    LoadBoosts(false);
}

void PanelGameRoundEnd::AttemptBoostHealth() {
    ZELTTagPlayer* robot = ActiveRobot();
    if (!robot || !robot->HealthMgr()) return;
    auto details = robot->GetCharacterDetails();
    details->SetCurrentHealth(details->FullHealth());
    ShowHealth();
    Fight::Current().isHealEquipped = _boostHealthActive = true;
    Pay(_costBoostHealth, "Round_Health_Revive");
    LoadBoosts(false);
}

// There is no page with all of the player's items, because only repair kits help in a fight that has begun.
void PanelGameRoundEnd::OnButton_Kits() {
    const std::vector<Ptr<CharacterDetails>> standing = Standing();
    if (!standing.empty()) PopupManager::Open<PanelPopupRepair>().ShowPopup(standing, standing.front());
}

void PanelGameRoundEnd::ShowHealth() {
    for (auto& robot : Fight::Current().teams.PlayerTagTeam()->PlayerList()) {
        ZELTHealthManager& health = *robot->HealthMgr();
        health.InitHealth(robot->ControlScript());
        PanelGamePlayerEvents::OnHealthInitEvent(true, robot->GetCharacterDetails(), health.FactorHealth(),
                                                 health.CurrentHealth());
    }
}

void PanelGameRoundEnd::LoadCurrency(bool boostsValid) {
    soft.shown = double(Player().m_wallet->Cash());
    hard.shown = double(Player().m_wallet->Gold());
    labelCurrencySoft->SetText(Grouped(soft.shown));
    labelCurrencyHard->SetText(Grouped(hard.shown));
    objCurrency->SetActive(boostsValid);
}

void PanelGameRoundEnd::StartTally(bool isSoft, std::int64_t total) {
    (isSoft ? soft : hard).total = total;
    RestartRoutine(isSoft ? "Tally0" : "Tally1", DelayedTally(isSoft));
}

Routine PanelGameRoundEnd::DelayedTally(bool isSoft) {
    Balance& balance = isSoft ? soft : hard;
    UILabel& label = isSoft ? *labelCurrencySoft : *labelCurrencyHard;
    double step = double(balance.total) - balance.shown, left = TIME_TALLY;
    const CountingSound sound;
    for (; left > 0; left -= Time::UnscaledDelta()) {
        balance.shown = double(balance.total) - step * left / TIME_TALLY;
        label.SetText(Grouped(balance.shown));
        co_await NextFrame();
    }
    balance.shown = double(balance.total);
    label.SetText(Grouped(balance.shown));
}

void PanelGameRoundEnd::AttemptNextRound(bool forceNext) {
    Disable(false);
    if (auto* game = InitBaseGame::Instance()) game->RestartRound(forceNext);
}
