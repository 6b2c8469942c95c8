#pragma once
#include "engine/widgets/Widgets.h"

// The friends, on the home screen: the robot of who waits for the player, else how many are here.
class PanelMenuHomeFriends : public engine::UIView {
public:
    void EnableFriends();
    HANDLER(OnButton_Friends);

protected:
    WIDGET(UISprite, spriteFrame);
    WIDGET(UITexture, textureRobot);
    WIDGET(UILabel, labelFriends);
    WIDGET(SceneObject, objBadge);
    WIDGET(UILabel, labelBadge);
};
