#pragma once
#include "core/GachaTypes.h"
#include "engine/widgets/Widgets.h"

struct LootSelectData;

// A kind of case that can be opened now. A touch looks at it; pulled sideways it comes along, to be thrown into the
// vault; pulled up or down it scrolls the list.
class PanelMenuLootSelectObject : public engine::UIView {
public:
    void InitLoot(UIScrollView& scrollView);  // the list's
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
    Ref<UIScrollView> mScrollBase, mScroll;  // the list's; the same while this touch scrolls it
    bool mPressed = false, _drag = false;
    GachaType _id = GachaType::MAX;
    int _count = 0;
};
