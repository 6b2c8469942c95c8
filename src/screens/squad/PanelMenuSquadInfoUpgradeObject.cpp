#include "screens/squad/PanelMenuSquadInfoUpgradeObject.h"

#include "config/GameVariables.h"
#include "core/ItemCategory.h"
#include "engine/base/Text.h"
#include "player/items/UpgradeMaterials.h"
#include "screens/items/ItemLook.h"
#include "screens/squad/SquadLook.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuSquadInfoEvents.h"

LAYOUT_CLASS(PanelMenuSquadInfoUpgradeObject);

static constexpr auto Material = eItemCategory::CHAR_LEVELUP_MATERIAL;

void PanelMenuSquadInfoUpgradeObject::EnableUpgrade(int i, const Ptr<LevelUpMaterial>& material, int held,
                                                    eCharacterColors robotsClass) {
    const LevelUpMaterial& kind = *material;
    _index = i, _levelMat = material, _held = held;
    _xp = kind.GetXP(robotsClass);  // a chip of the robot's own class gives more experience, and costs less to use
    _tier = kind.m_tier, _color = kind.m_color;
    spriteIcon->SetSprite(ItemLook::GetIcon({Material, Number(_tier), Number(_color)}));
    spriteIconOverlay->SetSprite(ItemLook::GetIconOverlay({Material, Number(_tier), Number(_color)}));
    spriteType->SetSprite(SquadLook::GetTypeSprite(_color));
    labelAmount->SetText(FormatText("+{0}", _xp));
    Choose(0);
    Object().SetActive(true);
    EnableDisableUpgradeSelection(true);
}

void PanelMenuSquadInfoUpgradeObject::Choose(int count) {
    _chosen = count;
    spriteSelect->SetEnabled(count > 0);
    labelCount->SetText(count > 0 ? FormatText("{0}/{1}", count, _held) : FormatText("x{0}", _held));
}

void PanelMenuSquadInfoUpgradeObject::EnableDisableUpgradeSelection(bool selectable) {
    _selectable = selectable;
    Color tint = selectable ? Color::White : Color{0.3f, 0.3f, 0.3f, 1};
    for (UIWidget* widget : std::initializer_list<UIWidget*>{spriteInfo.Get(), spriteFrame.Get(), labelAmount.Get(),
                                                             spriteType.Get(), spriteIconOverlay.Get()})
        widget->SetColor(tint);
    Color icon = ItemLook::GetIconColor({Material, Number(_tier), Number(_color)});
    spriteIcon->SetColor(selectable ? icon : Color{icon.r / 2, icon.g / 2, icon.b / 2, 1});
}

void PanelMenuSquadInfoUpgradeObject::ClaimUpgrade(glm::vec3 target, float scale, float time, Callback<> landed) {
    _landed = std::move(landed);
    TweenPosition::Begin(&Object(), time, target, true)->With(Ease::Out);
    TweenScale::Begin(&Object(), time, scale)->With(Ease::Out);
    RestartRoutine("DelayedClaim", DelayedClaim(time));
}

Routine PanelMenuSquadInfoUpgradeObject::DelayedClaim(float time) {
    co_await Seconds(time);
    UISounds::Play("Upgrade_Level");
    _landed();
    DisableUpgrade();
}

void PanelMenuSquadInfoUpgradeObject::ResetUpgrade() {
    TweenScale::Begin(&Object(), 0, 1.0f);
    TweenPosition::Begin(&Object(), 0, {0, 0, 0});
}

void PanelMenuSquadInfoUpgradeObject::DisableUpgrade() {
    _index = -1, _xp = _held = 0, _levelMat = {};
    Choose(0);
    Object().SetActive(false);
}

int PanelMenuSquadInfoUpgradeObject::GetProjUpgradeCost(eCharacterColors robotClass) const {
    int xp = _levelMat ? _levelMat->m_xp : 0;
    return GameVariables::Instance().GetCharacterUpgradeCost(_tier, xp, robotClass == _color);
}

void PanelMenuSquadInfoUpgradeObject::OnButton_Select() { PanelMenuSquadInfoEvents::OnLevelUpItemSelectEvent(_index); }
