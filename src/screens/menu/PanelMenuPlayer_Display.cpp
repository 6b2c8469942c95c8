#include <algorithm>

#include "alliance/AllianceManager.h"
#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "core/GameTypes.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "player/PlayerData.h"
#include "player/PlayerModeEnergy.h"
#include "player/items/SpecialCurrencyManager.h"
#include "player/items/XpLevels.h"
#include "progression/MapPosition.h"
#include "screens/items/ItemLook.h"
#include "screens/menu/PanelMenuPlayer.h"

void PanelMenuPlayer::ToggleDisplay(eCurrency currency, float time) {
    inSlotBefore = std::exchange(inSlot, currency);
    StopRoutine("DelayedToggleDisplay");
    if (time > 0) {
        RestartRoutine("DelayedToggleDisplay", DelayedToggleDisplay(time / 2));
        return;
    }
    for (auto* part : {&widgetEnergy, &widgetCurrencySoft}) TweenAlpha::Begin(&(*part)->Object(), 0, 1);
    SetEnergy(currency);
    SetCurrency(currency);
}

Routine PanelMenuPlayer::DelayedToggleDisplay(float half) {
    if (EnergyOf(inSlotBefore) != EnergyOf(inSlot)) TweenAlpha::Begin(&widgetEnergy->Object(), half, 0);
    TweenAlpha::Begin(&widgetCurrencySoft->Object(), half, 0);
    co_await Seconds(half);
    SetEnergy(inSlot);
    SetCurrency(inSlot);
    for (auto* part : {&widgetEnergy, &widgetCurrencySoft}) TweenAlpha::Begin(&(*part)->Object(), half, 1);
}

void PanelMenuPlayer::SetCurrency(eCurrency currency) {
    spriteCurrencySoft->SetSprite(ItemLook::GetCurrencyIcon(currency, true));
    const bool isCash = currency == eCurrency::Cash;
    labelCurrencyName->SetText(isCash ? "" : Localize("k_CURRENCY_" + ToUpper(NameOf(currency))));
    labelCurrencySoft->SetPlace({24, isCash ? 0 : 12});
    ShowPurse(currency);
}

static bool IsOfAlliances(eCurrency currency) {
    return currency == eCurrency::MatchChips || currency == eCurrency::Mettle;
}

// The kind of energy that the bar shows beside this currency.
eEnergyMode PanelMenuPlayer::EnergyOf(eCurrency currency) {
    const bool isOnTheirPages =
        UIManager::StateMenu() == UIManager::MenuState::ALLIANCE && AllianceManager::IsInAlliance();
    const eGameMode mode = isOnTheirPages ? MapPosition::Mode() : eGameMode::NONE;
    if (mode == eGameMode::ALLIANCE_WAR || mode == eGameMode::ALLIANCE_DEFENSE) return eEnergyMode::ALLIANCE_WAR;
    const bool isTheirs = isOnTheirPages || IsOfAlliances(currency);
    return isTheirs ? eEnergyMode::ALLIANCE_EVENTS : eEnergyMode::DEFAULT;
}

void PanelMenuPlayer::SetEnergy(eCurrency currency) {
    const eEnergyMode shown = EnergyOf(currency);
    auto* energy = PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(shown);
    for (auto* icon : {&spriteEnergy, &spriteEnergyTween}) (*icon)->SetSprite(ItemLook::GetEnergyIcon(shown));
    const Color& color = shown == eEnergyMode::ALLIANCE_WAR      ? colorEnergyWar
                         : shown == eEnergyMode::ALLIANCE_EVENTS ? colorEnergyAlliance
                                                                 : colorEnergyDefault;
    barEnergy->Foreground()->SetColor(color);
    labelEnergyTimer->SetColor(color);
    if (energy) OnEnergyChange(energy->m_eModeType, energy->EnergyLevel(), energy->GetMaxEnergy());
}

void PanelMenuPlayer::OnEnergyChange(eEnergyMode type, int energy, int max) {
    if (type != EnergyOf(inSlot)) return;
    int& room = energyRoom[std::size_t(type)];
    // After a rise to a new level, the higher maximum is only shown together with that level.
    if (displayTally || room == 0) room = max;
    labelEnergy->SetText(FormatText("{0}/{1}", std::min(energy, room), room));
    barEnergy->SetValue(room > 0 ? std::min(float(energy) / float(room), 1.f) : 0);
    ValidateEnergyTimer();
}

void PanelMenuPlayer::ValidateEnergyTimer() {
    eEnergyMode mode = EnergyOf(inSlot);
    auto* energy = PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(mode);
    bool refills = energy && energy->EnergyFactor() < 1;
    if (refills && Object().IsActiveInScene()) RestartRoutine("DelayedUpdateEnergy", DelayedUpdateEnergy(mode));
    SetActive(spriteTimerBg, refills);
}

Routine PanelMenuPlayer::DelayedUpdateEnergy(eEnergyMode energyMode) {
    auto* energy = PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(energyMode);
    while (energy->EnergyFactor() < 1) {
        int seconds = energy->m_waitSec < 1 ? energy->EnergyFillingSecs() : energy->m_waitSec;
        labelEnergyTimer->SetText(FormatText("{0:00}:{1:00}", seconds / 60, seconds % 60));
        co_await Seconds(0.25f);
    }
}

void PanelMenuPlayer::ShowEnergyOf(eEnergyMode energy) {
    auto wanted = energy == eEnergyMode::ALLIANCE_EVENTS ? eCurrency::MatchChips : eCurrency::Cash;
    if (inSlot != wanted) ToggleDisplay(wanted, 0);
    else SetEnergy(wanted);  // the same currency may go with another kind of energy on this page
}

void PanelMenuPlayer::OnEnergyEffect(eEnergyMode energy) {
    ShowEnergyOf(energy);
    vfxEnergy->PlayParticle();
}

void PanelMenuPlayer::OnEnergyConsume(int cost, eEnergyMode energy) {
    ShowEnergyOf(energy);
    togglePaused = true;
    labelEnergyTween->SetText("-" + std::to_string(cost));
    TweenScale::Begin(&objEnergyTween->Object(), 0, 1);
    RestartRoutine("DelayedEnergyConsume", Fly(objEnergyTween, 1.625f, 1.625f));
}

Routine PanelMenuPlayer::Fly(Ref<UIWidget> flyer, float rises, float fades) {
    SceneObject* object = &flyer->Object();
    object->SetActive(true);
    flyer->SetPlace({flyer->Place().x, -60});
    flyer->SetAlpha(1);
    co_await NextFrame();
    TweenPosition::Begin(object, rises, {flyer->Place().x, 20, 0})->With(Ease::In);
    TweenAlpha::Begin(object, fades, 0);
    co_await Seconds(fades);
    SetActive(flyer, false);
    togglePaused = false;
}

// Whether the player may see this currency of alliances: as a member of an alliance, or with some of the currency left.
static bool MayHave(eCurrency ofAlliances) {
    return GameSwitches::Now().AllianceModeValid() &&
           (AllianceManager::IsInAlliance() || PlayerData::Instance->m_wallet->Balance(ofAlliances) > 0);
}

bool PanelMenuPlayer::IsInPlay(eCurrency currency) {
    auto& special = PlayerData::Instance->m_SpecialCurrencyMgr;
    switch (currency) {
        case eCurrency::Respect:  // hidden until the player has respect or can fight other players
            return PlayerData::Instance->m_wallet->Respect() > 0 || XpLevels::IsModeOpen(eGameMode::PVP_EVENT);
        case eCurrency::Special:
            return special && special->IsActive();
        case eCurrency::Special2:
            return special && special->IsActive2();
        default:  // players without an alliance can have its currencies, too: versus fights give match chips
            return IsOfAlliances(currency) ? MayHave(currency) : PlayerData::Instance->m_wallet->Balance(currency) > 0;
    }
}

// Whether the page may show a price: the first page of versus, and every page on which the player chooses a team.
bool PanelMenuPlayer::NamesPrice() const {
    const UIManager* ui = UIManager::Instance.Get();
    const bool isChoosing = ui && ui->_pnlMenuSquadSelectTeam && ui->_pnlMenuSquadSelectTeam->Object().IsActive();
    return isChoosing || (UIManager::StateMenu() == UIManager::MenuState::VERSUS && settingButton->IsActive());
}

bool PanelMenuPlayer::IsWorthATurn(eCurrency currency) const {
    using Page = UIManager::MenuState;
    const Page page = UIManager::StateMenu();
    if (currency == eCurrency::Cash) return true;
    if (currency == eCurrency::Gold) return false;
    const bool isUsedHere = currency == eCurrency::Respect ? page == Page::VERSUS && !NamesPrice()
                            : IsOfAlliances(currency)      ? page == Page::ALLIANCE
                                                           : page == Page::EVENTS || page == Page::STORE;
    return isUsedHere && IsInPlay(currency);
}

Routine PanelMenuPlayer::DelayedToggleUpdate() {
    auto next = priced == eCurrency::None ? eCurrency::Cash : priced;
    ToggleDisplay(next, 0);
    float timer = TIME_TOGGLE_UPDATE;
    auto here = [this] { return std::pair(UIManager::StateMenu(), NamesPrice()); };
    for (auto page = here();; co_await NextFrame()) {
        bool isElsewhere = std::exchange(page, here()) != here();
        if (isElsewhere) SetEnergy(inSlot);
        if (isElsewhere && !IsWorthATurn(inSlot)) timer = 0;
        if (togglePaused) {  // while its number moves, a currency stays in the bar; the next one is shown later
            timer = std::max(timer, TIME_TOGGLE_UPDATE);
            next = inSlot;
            continue;
        }
        timer -= Time::Delta();
        if (timer > 0) continue;
        do next = eCurrency((Number(next) + 1) % Number(eCurrency::Max));
        while (!Currencies::Has(next) || !IsWorthATurn(next));
        if (priced != eCurrency::None) next = priced;
        if (next != inSlot) ToggleDisplay(next, TIME_TOGGLE);
        timer = TIME_TOGGLE_UPDATE;
    }
}
