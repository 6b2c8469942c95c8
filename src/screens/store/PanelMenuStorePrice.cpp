#include "screens/store/PanelMenuStorePrice.h"

#include <algorithm>

#include "screens/store/StoreLook.h"

LAYOUT_CLASS(PanelMenuStorePrice);
LAYOUT_CLASS(PanelMenuStoreQuantity);

void PanelMenuStorePrice::Show(const StoreLook& look) {
    constexpr float Gap = 12;
    const bool slashed = !look.priceBefore.empty();
    labelPrice->SetText(look.price);
    labelPriceBefore->SetText(look.priceBefore);
    SetActive(labelPriceBefore, slashed);
    SetActive(spriteSlash, slashed);
    SetActive(spritePrice, !look.priceIcon.empty());
    if (!look.priceIcon.empty()) spritePrice->SetSprite(look.priceIcon);

    float icon = look.priceIcon.empty() ? 0 : spritePrice->Width() + Gap;
    float before = slashed ? labelPriceBefore->PrintedSize().x + Gap : 0;
    float price = std::min(labelPrice->PrintedSize().x, space - icon - before), x = -(icon + before + price) / 2;
    float y = labelPrice->Place().y;
    spritePrice->SetPlace({x + spritePrice->Width() / 2, spritePrice->Place().y});
    labelPriceBefore->SetPlace({x + icon + (before - Gap) / 2, y});
    spriteSlash->SetPlace({x + icon + (before - Gap) / 2, y});
    spriteSlash->SetWidth(before);
    labelPrice->SetPlace({x + icon + before + price / 2, y});
}

void PanelMenuStoreQuantity::Show(const StoreLook& look) {
    Object().SetActive(!look.countBefore.empty());
    labelQuantityDiscount->SetText(look.countBefore);
    spriteQuantityDiscountSlash->SetWidth(labelQuantityDiscount->PrintedSize().x + 12);
}
