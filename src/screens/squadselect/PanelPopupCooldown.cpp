#include "screens/squadselect/PanelPopupCooldown.h"

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "engine/widgets/Layout.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/items/EconomyEvents.h"
#include "player/items/PlayerWallet.h"
#include "player/items/SeasonPass.h"
#include "save/PlayerSaveData.h"
#include "screens/films/FilmReward.h"
#include "screens/items/ItemLook.h"
#include "screens/squad/PanelMenuSquadListObject.h"
#include "shop/adverts/Adverts.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupCooldown);

void PanelPopupCooldown::Open(Ptr<COwnedCharacter> robot, Callback<> rested) {
    auto& popup = PopupManager::Open<PanelPopupCooldown>();
    popup.character = std::move(robot);
    popup._rested = std::move(rested);
    popup.ShowPopup();
}

void PanelPopupCooldown::ShowPopup() {
    const CharacterDetails& details = *character->m_character;
    auto& card = Layout::Make<PanelMenuSquadListObject>(*objCharacter);
    card.InitSquad(details.m_eNames, details.m_characterRarity, true);
    card.EnableSquadAll();
    labelCharacter->SetText(details.GetNameDisplay());
    spriteCost->SetSprite(ItemLook::GetCurrencyIcon(character->GetCooldownCurrency(), true));
    float faster = (1 - GameVariables::Instance().m_PvPConfig.SeasonPassCoolDownFactor) * 100;
    labelSeasonPass->SetText(SeasonPass::IsOwned() ? Localize("k_ENERGY_SEASON_PASS", FormatText("{0:0.##}", faster))
                                                   : "");
    // If another save is loaded, the popup closes, because that save has other robots.
    PlayerSaveData::OnAdoptedEvent.Add(this, [this] { ClosePopup(true); });
    Filled();
}

void PanelPopupCooldown::Appear() { RestartRoutine("DelayedUpdateCooldown", DelayedUpdateCooldown()); }

Routine PanelPopupCooldown::DelayedUpdateCooldown() {
    while (character->OnCoolDown()) {
        labelTimer->SetText(QVAsyncTimer::FormattedTime(character->m_PVPCoolDownTimer.UpdateTime()));
        labelCost->SetText(FormatText("{0:n0}", character->CalculateCoolDownCost()));
        LoadButtons();
        co_await Seconds(0.25f);
    }
    End();  // waiting has the same result as paying
}

void PanelPopupCooldown::LoadButtons() {
    std::int64_t seconds = std::min<std::int64_t>(Adverts::OfferTime(Adverts::PLACEMENT_SPEEDUP_VERSUS),
                                                  character->m_PVPCoolDownTimer.UpdateTime());
    buttonSpeedUp->SetActive(seconds > 0);
    labelSpeedUpTime->SetText(FormatText(seconds % 60 ? "-{0}m {1}s" : "-{0}m", seconds / 60, seconds % 60));
    gridButtons->Reposition();
}

void PanelPopupCooldown::OnButton_SpeedUp() {
    int seconds = Adverts::OfferTime(Adverts::PLACEMENT_SPEEDUP_VERSUS);
    Adverts::ShowVideoRewardAd(Adverts::PLACEMENT_SPEEDUP_VERSUS, {this, [this, seconds](bool seen) {
                                                                       if (seen) Shorten(seconds);
                                                                   }});
}

void PanelPopupCooldown::Shorten(int seconds) {
    const std::int64_t saved = character->m_PVPCoolDownTimer.Shorten(seconds);
    const CharacterDetails& robot = *character->m_character;
    FilmReward::GivenTime({robot.m_eNames, robot.m_characterRarity, seconds}, saved);
    UISounds::Play("Upgrade_Level");
}

// Calculates the price again, because it falls while the popup is open.
void PanelPopupCooldown::OnButton_Pay() {
    eCurrency currency = character->GetCooldownCurrency();
    int price = character->CalculateCoolDownCost();
    PlayerData::Instance->m_wallet->AttemptDebit(currency, price, "PVPCooldown", {this, [=, this](bool paid) {
                                                                                      if (!paid) return;
                                                                                      EconomyEvents::OnRestPaid(
                                                                                          *character, currency, price);
                                                                                      End();
                                                                                  }});
}

void PanelPopupCooldown::End() {
    character->ResetPVPCoolDownTimer();
    PlayerSaveData::Changed(PlayerSaveData::MY_CHARACTERS);
    Callback<> rested = std::exchange(_rested, {});
    ClosePopup(true);
    rested();
}
