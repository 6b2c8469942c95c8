#pragma once
#include "core/GachaTypes.h"
#include "engine/widgets/Widgets.h"

struct LootSelectData;

// The tile of a kind of case that can be opened now. A tap selects the case, dragging it sideways pulls it out to be
// thrown into the vault, and dragging up or down scrolls the list.
class PanelMenuLootSelectObject : public engine::UIView {
public:
    void InitLoot(UIScrollView& scrollView);
    void EnableLoot(const LootSelectData& data);
    void DisableLoot();
    void SetSelected(bool selected) { objSelected->SetActive(selected); }
    GachaType ID() const { return _id; }
    int Count() const { return _count; }

    HANDLER(OnButton_Select);
    void Disabled() override { OnPress(false); }

private:
    WIDGET(SceneObject, objSelected);
    WIDGET(UISprite, spriteCase);
    WIDGET(UISprite, spriteCaseMark);
    WIDGET(UILabel, labelName);
    WIDGET(SceneObject, objCount);
    WIDGET(UILabel, labelCount);
    WIDGET(UISprite, spriteCount);

    void OnPress(bool pressed);
    void OnDrag(glm::vec2 delta);
    Ref<UIScrollView> mScrollBase, mScroll;  // mScroll: null unless this touch scrolls the list
    bool mPressed = false, _drag = false;
    GachaType _id = GachaType::MAX;
    int _count = 0;
};
