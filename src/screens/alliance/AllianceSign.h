#pragma once
#include "engine/widgets/Widgets.h"

class QV_Clan;
struct SquadInfo;

// The sign of an alliance: an emblem on a coloured ground.
class AllianceSign : public engine::UIView {
public:
    void Show(const QV_Clan& clan);
    void Show(int number);             // `number` starts at 1
    void Show(int emblem, int color);  // both numbers start at 1

protected:
    WIDGET(UISprite, spriteGround);
    WIDGET(UISprite, spriteEmblem);
};

SquadInfo BestRobotOf(const std::string& customData);
// `customData` is the short description that each player's game sends to other players.
void ShowBestRobot(engine::UITexture& picture, engine::UISprite& frame, const std::string& customData);
void ShowRobot(engine::UITexture& picture, engine::UISprite& frame, const SquadInfo& robot);
