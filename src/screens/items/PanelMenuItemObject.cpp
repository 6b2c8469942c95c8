#include "screens/items/PanelMenuItemObject.h"

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/Boosts.h"
#include "player/items/Gacha.h"
#include "player/items/ItemLists.h"
#include "player/items/Reward.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/Warehouse.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/items/ItemKind.h"
#include "screens/squad/RobotHead.h"
#include "screens/squad/SquadLook.h"
#include "ui/events/PanelTooltipEvents.h"

LAYOUT_CLASS(PanelMenuItemObject);

using Category = eItemCategory;

namespace {

constexpr Color Gray{0.5f, 0.5f, 0.5f, 1};

Ptr<Gacha> CaseOf(const ItemInfo& info) {
    return Warehouse::Instance().MyGachaWarehouse->GetGachaReference(GachaType(info.Subtype1));
}

// The line below an item's picture. If boosts add to an amount, a large tile shows "500 + 100", but a small one has
// room for the sum only.
std::string TextOfRow(const ItemInfo& info, bool isSmall) {
    const int sum = RewardAnalyser::WithBoosts(info, info.Value);
    return isSmall && sum > info.Value ? FormatText("[00FF00]{0}", sum) : ItemLook::GetInfoRow(info).text;
}

}  // namespace

void PanelMenuItemObject::ShowRewards(UIGrid& grid, const std::vector<RewardItem>& rewards) {
    ShowItems(grid, ItemLists::Certain(rewards), "03_UI_Assets/Prefabs/Menu/PanelMenuItemObject");
}

void PanelMenuItemObject::ShowSmallRewards(UIGrid& grid, const std::vector<RewardItem>& rewards) {
    auto items = ItemLists::Certain(rewards);
    if (items.size() > 5) items.resize(5);  // smaller tiles would be hard to read
    ShowSmallItems(grid, items);
    SceneObject& holder = grid.Object();
    if (holder.ChildCount() == 0 || items.empty()) return;
    // If the tiles don't fit into the grid's width, they get smaller and move closer together. A grid without a width
    // has room for five.
    const float cell = grid.cellWidth / holder.Child(0)->transform.LocalScale().x;
    const auto* widget = holder.Get<UIWidget>();
    const float room = widget ? widget->Width() : 5 * cell, scale = std::min(1.0f, room / (cell * float(items.size())));
    grid.cellWidth = cell * scale;
    for (SceneObject* tile : holder.Children()) tile->transform.SetLocalScale(glm::vec3(scale));
    grid.Reposition();
}

void PanelMenuItemObject::ShowSmallItems(UIGrid& grid, const std::vector<ItemInfo>& items) {
    ShowItems(grid, items, "03_UI_Assets/Prefabs/Menu/PanelMenuItemSmallObject");
}

void PanelMenuItemObject::ShowItems(UIGrid& grid, const std::vector<ItemInfo>& items, const char* resource) {
    SceneObject& holder = grid.Object();
    while (holder.ChildCount() < items.size() && Layout::Create<PanelMenuItemObject>(resource, &holder)) {
    }
    for (std::size_t i = 0; i < holder.ChildCount(); ++i) {
        auto* tile = holder.Child(i)->Get<PanelMenuItemObject>();
        if (i < items.size()) tile->EnableItem(items[i]);
        else tile->DisableItem();
        tile->TellNamePointed();
    }
    grid.Reposition();
}

void PanelMenuItemObject::GrayOut(UIGrid& grid, bool isGray) {
    for (SceneObject* tile : grid.Object().Children()) tile->Get<PanelMenuItemObject>()->SetInactive(isGray);
}

void PanelMenuItemObject::Bound() {
    countWidth = spriteCount->Width();
    PlayerInventory::OnBoostsChangedEvent.Add(this, [this] {
        if (objInfo->IsActive()) labelInfo->SetText(TextOfRow(_info, IsSmall()));
    });
}

void PanelMenuItemObject::InitItem(bool disable) {
    if (disable) DisableItem();
}

void PanelMenuItemObject::EnableItem(const ItemInfo& info) {
    InitItemInfo(info);
    Object().SetActive(true);
}

void PanelMenuItemObject::InitItemInfo(const ItemInfo& info) {
    if (!info.Equals(_info)) PanelTooltipEvents::Forget(Object());
    _info = info;
    SetItem();
}

void PanelMenuItemObject::DisableItem() {
    _info = {};
    Object().SetActive(false);
}

void PanelMenuItemObject::PopIn(int place) { RestartRoutine("DelayedPopIn", DelayedPopIn(float(place) * 0.075f)); }
Routine PanelMenuItemObject::DelayedPopIn(float wait) {
    TweenScale::Begin(&Object(), 0, 0.2f);
    co_await Seconds(wait);
    TweenScale::Begin(&Object(), 0.125f, 1.2f);
    co_await Seconds(0.125f);
    TweenScale::Begin(&Object(), 0.125f, 1);
}

bool PanelMenuItemObject::IsSmall() const { return Get<UIWidget>()->Size().x < 120; }

void PanelMenuItemObject::SetItem() {
    InfoRow row = GetInfoRow(_info);
    float part = Get<UIWidget>()->Size().x / 200;
    if (IsSmall() && row.text == GetTitle(_info)) row.text.clear();
    bool withInfo = !row.text.empty();
    iconColor = frameColor = Color::White;
    _state = ItemKind::Of(_info.Item).tile;

    ShowCount();
    if (labelTitle) labelTitle->SetText(GetTitle(_info));
    if (_state == eItemState::CHARACTER) ShowCharacter();
    else if (_state == eItemState::LOOT) ShowLoot(withInfo);
    else ShowIcon(withInfo);
    objIcon->SetActive(_state == eItemState::MAIN);
    objCharacter->SetActive(_state == eItemState::CHARACTER);
    objLoot->SetActive(_state == eItemState::LOOT);

    objInfo->SetActive(withInfo);
    labelInfo->SetText(withInfo ? TextOfRow(_info, IsSmall()) : "");
    SetActive(spriteInfo, !row.icon.empty());
    spriteInfo->SetSprite(row.icon);
    labelInfo->SetPlace({row.icon.empty() ? 0.f : 22 * part, labelInfo->Place().y});
    labelInfo->SetWidth((row.icon.empty() ? 168.f : 125.f) * part);
    ShowBadge();
    Tint();
}

void PanelMenuItemObject::ShowPicture(const std::string& picture) {
    if (picture.empty()) return;
    objIcon->SetActive(true), objCharacter->SetActive(false), objLoot->SetActive(false);
    spriteIcon->SetSprite(picture);
    SetActive(spriteIconOverlay, false);
    iconColor = Color::White;
    Tint();
}

void PanelMenuItemObject::ShowCount() {
    objCount->SetActive(_info.Quantity > 1 || _info.QuantityMax > 0);
    if (_info.QuantityMax >= 1) labelCount->SetText(FormatText("{0}/{1}", _info.Quantity, _info.QuantityMax));
    else labelCount->SetText(_info.Quantity > 99999 ? "99999+" : FormatText("x{0}", _info.Quantity));
    // The badge fits its text, whose size the player can change.
    const glm::vec2 around = IsSmall() ? glm::vec2(18, 6) : glm::vec2(24, 10);
    float width = labelCount->PrintedSize().x + around.x;
    spriteCount->SetSize({width, labelCount->FittedLetterSize() + around.y});
    for (UIWidget* part : std::initializer_list<UIWidget*>{spriteCount.Get(), labelCount.Get()})
        part->SetPlace({std::min((countWidth - width) / 2, 0.0f), part->Place().y});
}

void PanelMenuItemObject::ShowIcon(bool withInfo) {
    SetActive(spriteFrame, _info.Item != Category::ITEM_BUNDLE);
    eRarity rarity = _info.Item == Category::SEASON_PASS ? eRarity::STAR_4 : eRarity::STAR_1;
    spriteFrame->SetSprite(SquadLook::GetCharacterFrame(rarity, false));
    frameColor = SquadLook::GetCharacterFrameColor(rarity, false);
    spriteIcon->SetSprite(GetIcon(_info));
    iconColor = GetIconColor(_info);
    std::string overlay = GetIconOverlay(_info);
    spriteIconOverlay->SetSprite(overlay);
    SetActive(spriteIconOverlay, !overlay.empty());
    glm::vec3 place(0, withInfo ? 18 : 0, 0);
    if (IsSmall() && withInfo) place = {objCount->IsActive() ? -8 : 0, 14, 0};
    objIcon->transform.SetLocalPosition(place);
}

void PanelMenuItemObject::ShowCharacter() {
    auto robot = _info.IsRobot() ? CharMasterCollection::Instance().GetCharacter(eCharacterNames(_info.Subtype1),
                                                                                 eRarity(_info.Subtype2))
                                 : Ptr<CharacterDetails>();
    eRarity rarity = robot ? robot->m_characterRarity : eRarity::STAR_1;
    textureCharacter->SetPicture(GetPortrait(_info));
    SetActive(spriteFrame, true);
    spriteFrame->SetSprite(SquadLook::GetCharacterFrame(rarity, false));
    frameColor = SquadLook::GetCharacterFrameColor(rarity, false);
    int stars = robot ? robot->GetCharacterStars() : 0;
    SetActive(spriteHero, stars < 0);
    if (stars < 0) spriteHero->SetSprite(SquadLook::GetRaritySprite(*robot));
    RobotHead::ShowStars(stars, *gridStars, spriteStars);
}

void PanelMenuItemObject::ShowLoot(bool withInfo) {
    auto& cases = *Warehouse::Instance().MyGachaWarehouse;
    auto* keys = _info.Item == Category::GACHA_SHARED_KEYS
                     ? cases.GetGachaSharedKeysReference(eGachaSharedKeysType(_info.Subtype1))
                     : nullptr;
    auto loot = _info.Item == Category::GACHA_SHARED_KEYS ? Ptr<Gacha>() : CaseOf(_info);
    bool whole = _info.Item == Category::GACHA;
    const LootPicture none{ItemLook::GetIcon(_info), ItemLook::GetIconOverlay(_info), "",
                           ItemLook::GetIconColor(_info)};
    lootPicture = keys ? keys->Picture() : !loot ? none : whole ? loot->Picture() : loot->ShardPicture();
    SetActive(spriteFrame, !whole);
    spriteFrame->SetSprite(SquadLook::GetCharacterFrame(eRarity::STAR_1, false));
    frameColor = SquadLook::GetCharacterFrameColor(eRarity::STAR_1, false);
    objLoot->transform.SetLocalPosition({0, withInfo ? 18 : 0, 0});
    SetLootItemScale(whole ? 1.45f : 1);
}

void PanelMenuItemObject::ShowBadge() {
    auto loot = _info.Item == Category::GACHA ? CaseOf(_info) : Ptr<Gacha>();
    const bool needsKeys = loot && loot->m_UsesOnlySharedKeys, rerolls = loot && loot->AvailableForReRoll;
    std::string name = needsKeys ? "ItemBadgeKey" : rerolls ? "ItemBadgeReroll" : ItemKind::Of(_info.Item).badge;
    // If a case needs keys and also allows a second draw, this badge stands for the keys, and another one for the
    // second draw.
    spriteBadge->SetSprite(name);
    SetActive(spriteBadge, !name.empty());
    SetActive(spriteRerollBadge, needsKeys && rerolls);
}

void PanelMenuItemObject::SetInactive(bool inactive) {
    _inactive = inactive;
    Tint();
}

void PanelMenuItemObject::Tint() {
    Color tint = _inactive ? Gray : Color::White;
    for (auto* sprite : {&spriteIconOverlay, &spriteBadge, &spriteInfo, &spriteCount, &spriteHero})
        (*sprite)->SetColor(tint);
    for (auto& star : spriteStars) star->SetColor(tint);
    for (auto* label : {&labelInfo, &labelCount}) (*label)->SetColor(tint);
    textureCharacter->SetColor(tint);
    spriteIcon->SetColor(iconColor * tint);
    ItemLook::ShowLoot(*spriteLoot, spriteLootOverlay.Get(), lootPicture, tint);
    spriteFrame->SetColor(_inactive ? SquadLook::GetCharacterFrameColor(eRarity::STAR_1, true) : frameColor);
}

void PanelMenuItemObject::SetFrame(eItemFrame frame) {
    if (frame == eItemFrame::DEFAULT) return SetItem();
    spriteFrame->SetSprite(frame == eItemFrame::TITLE ? "SquadFrame5StarBase"
                           : frame == eItemFrame::MDM ? "SquadFrame4StarBase"
                                                      : "SquadFrame3StarBase");
    SetActive(spriteFrame, true);
    frameColor = Color::White;
    Tint();
}

void PanelMenuItemObject::ToggleInput(bool toggle) {
    auto* touch = Get<engine::UICollider>();
    if (touch) touch->SetEnabled(toggle), touch->onlyPointed = false;
}

void PanelMenuItemObject::TellName() {
    TellNamePointed();
    onSelect = [this](const ItemInfo&) { return ShowName(), true; };
    ToggleInput(true);
}

void PanelMenuItemObject::TellNamePointed() {
    auto* touch = Object().GetOrAdd<engine::UICollider>();
    touch->OnPointed.RemoveAll(this);
    touch->OnPointed.Add(this, [this] { ShowName(); });
    touch->SetEnabled(true);
    touch->onlyPointed = true;
}

void PanelMenuItemObject::ShowName() {
    std::string text = GetTitle(_info), more = GetDesc(_info);
    if (!more.empty()) text += "\n" + more;
    float up = Get<UIWidget>()->Size().y / 2 + 2;
    PanelTooltipEvents::AttemptShowTooltip(&Object(), 2, text, up, 420, 0.6f, 3);
}

void PanelMenuItemObject::SetLootItemScale(float scale) { objLoot->transform.SetLocalScale(glm::vec3(scale)); }

std::string PanelMenuItemObject::GetBadgeText(const Gacha& loot) {
    std::string text = loot.AvailableForReRoll ? Localize("k_POP_REROLL_TOOLTIP") : "";
    if (!loot.m_UsesOnlySharedKeys) return text;
    if (!text.empty()) text += "\n";
    return text + Localize("k_SHARED_GACHA_desc") + " " +
           GetTitle({Category::GACHA_SHARED_KEYS, Number(loot.m_UsesSharedKeyType)});
}

void PanelMenuItemObject::OnButton_Select() {
    if (!onSelect || !onSelect(_info)) OnExplain(_info);
}
