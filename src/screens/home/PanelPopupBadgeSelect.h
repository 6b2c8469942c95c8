#pragma once
#include <vector>

#include "core/ItemTypes.h"
#include "ui/PopUpBase.h"

std::string BadgeSprite(eBadgeType type);

// One badge in the list. It is dark if the player doesn't have it.
class PanelPopupBadgeSelectObject : public engine::UIView {
public:
    void EnableBadge(eBadgeType type, Callback<> select);
    void Highlight(bool on) { engine::SetActive(spriteSelected, on); }
    HANDLER(OnButton_Select) { _select(); }

private:
    WIDGET(UISprite, spriteSelected);
    WIDGET(UISprite, spriteIcon);
    WIDGET(UISprite, spriteWorn);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelTimer);

    Callback<> _select;
};

// Here the player chooses the badges that other players see.
class PanelPopupBadgeSelect : public PopUpBase {
public:
    static void Open();
    HANDLER(OnButton_Apply);

private:
    WIDGET(UIGrid, gridBadges);
    WIDGET(UISprite, spriteBadgeInfo);
    WIDGET(UILabel, labelBadgeName);
    WIDGET(UILabel, labelBadgeDesc);
    WIDGET(UILabel, labelInfoTimer);
    WIDGET(UIButton, buttonWear);
    WIDGET(UILabel, labelWear);

    void ShowPopup();
    void LoadInfo(eBadgeType type);
    void Appear() override;
    Routine UpdateTime();
    eBadgeType badgeInfo = eBadgeType::None;
    std::vector<Ref<PanelPopupBadgeSelectObject>> badgeObjects;
};
