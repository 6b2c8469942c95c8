#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/SquadLook.h"

enum class eCharacterColors : int;

// How many opponents of one class wait in the episode.
class PanelMenuSquadSelectOpponentObject : public engine::UIView {
public:
    void SetOpponent(eCharacterColors type, int count) {
        spriteType->SetSprite(SquadLook::GetTypeSprite(type));
        spriteType->SetAlpha(count < 1 ? 0.2f : 1);
        labelCount->SetText(count > 1 ? "x" + std::to_string(count) : "");
    }

protected:
    WIDGET(UISprite, spriteType);
    WIDGET(UILabel, labelCount);
};
