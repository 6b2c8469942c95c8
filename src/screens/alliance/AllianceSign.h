#pragma once
#include "engine/widgets/Widgets.h"

class QV_Clan;
struct SquadInfo;

// The sign of an alliance: one of the emblems on one of the colours, by its number.
class AllianceSign : public engine::UIView {
public:
    void Show(const QV_Clan& clan);
    void Show(int number);             // from 1
    void Show(int emblem, int color);  // likewise

protected:
    WIDGET(UISprite, spriteGround);
    WIDGET(UISprite, spriteEmblem);
};

SquadInfo BestRobotOf(const std::string& customData);
// The best robot of a player, from what his game tells others at a glance.
void ShowBestRobot(engine::UITexture& picture, engine::UISprite& frame, const std::string& customData);
void ShowRobot(engine::UITexture& picture, engine::UISprite& frame, const SquadInfo& robot);
