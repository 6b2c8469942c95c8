#include "screens/squad/PanelPopupOutfitUse.h"

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "player/PlayerData.h"
#include "player/items/PlayerWallet.h"
#include "player/items/Wardrobe.h"
#include "robots/CharacterDetails.h"
#include "screens/items/ItemLook.h"
#include "screens/squad/SquadLook.h"
#include "shop/ItemShop.h"

LAYOUT_CLASS(PanelPopupOutfitUse);

void PanelPopupOutfitUse::Open(const CharacterDetails& robot, eCharOutFitIDs outfit, Dress dress) {
    auto& popup = PopupManager::Open<PanelPopupOutfitUse>();
    popup._outfit = outfit;
    popup._dress = std::move(dress);
    std::string key = Wardrobe::NameKey(outfit);
    popup.ShowPopup(Localize(key), Localize(key + "_desc"), robot.PictureIn(outfit), robot.m_eAppliedOutFit == outfit,
                    !Wardrobe::IsOwned(outfit));
}

void PanelPopupOutfitUse::ShowPopup(const std::string& title, const std::string& info, const std::string& icon,
                                    bool selected, bool locked) {
    labelTitle->SetText(ToUpper(title));
    std::string others = Wardrobe::WhoWears(_outfit);
    labelInfo->SetText(others.empty() ? info : info + "\n\n" + Localize("k_SQUAD_OUTFITS_FITS", others));
    textureRobot->SetPicture(SquadLook::Portrait(icon));
    labelStatus->SetText(Localize(selected ? "k_SQUAD_OUTFITS_SELECTED"
                                  : locked ? "k_SQUAD_OUTFITS_LOCKED"
                                           : "k_SQUAD_OUTFITS_UNLOCKED"));
    labelStatus->SetColor(selected ? colorSelected : locked ? colorLocked : colorUnlocked);
    buttonUse->SetActive(!selected && !locked);
    ShowPrice(locked);
    gridButtons->Reposition();
}

void PanelPopupOutfitUse::ShowPrice(bool locked) {
    Currency price = locked ? ItemShop::Price(Wardrobe::ItemOf(_outfit)) : Currency();
    buttonBuy->SetActive(price.Valid());
    labelCost->SetText(FormatText("{0:n0}", price.Amount));
    spriteCost->SetSprite(ItemLook::GetCurrencyIcon(price.Type, true));
}

void PanelPopupOutfitUse::Close(bool forGood) {
    auto dress = std::exchange(_dress, {});
    eCharOutFitIDs outfit = _outfit;
    OnButton_Close();
    dress(outfit, forGood);
}

// Outfits are expensive, so the game asks first. If the player can't pay, the wallet asks anyway.
void PanelPopupOutfitUse::OnButton_Buy() {
    const Currency price = ItemShop::Price(Wardrobe::ItemOf(_outfit));
    if (!PlayerData::Instance->m_wallet->isValidAmount(price)) return Buy();
    const std::string told = FormatText("{0:n0} {1}", price.Amount, ItemLook::GetTitle(price.Type));
    PopupManager::Ask("PanelPopupYesNo", "BuyOutfit",
                      {.title = labelTitle->Text(), .body = Localize("k_SQUAD_OUTFITS_ASK", told), .inFront = true},
                      OnYes({this, &PanelPopupOutfitUse::Buy}));
}

void PanelPopupOutfitUse::Buy() {
    ItemShop::Buy(Wardrobe::ItemOf(_outfit), {this, [this] { Close(true); }});
}
