#include "screens/home/PanelMenuHomeFriends.h"

#include <algorithm>

#include "config/Localization.h"
#include "engine/widgets/Layout.h"
#include "screens/events/PanelMenuSocialEvents.h"
#include "screens/social/FriendCard.h"
#include "ui/SquadLook.h"
#include "ui/UIManager.h"

LAYOUT_CLASS(PanelMenuHomeFriends);

void PanelMenuHomeFriends::EnableFriends() {
    const std::vector<FriendCard> friends = FriendCard::All();
    Object().SetActive(!friends.empty());
    if (friends.empty()) return;
    int waiting = FriendCard::Waiting(), here = int(std::ranges::count(friends, true, &FriendCard::isOnline));
    spriteFrame->SetSprite(SquadLook::GetCharacterFrame(friends[0].robot.Rarity, false));
    textureRobot->SetPicture(FriendCard::Face(friends[0].robot));
    labelFriends->SetText(waiting ? Localize("k_HOME_FRIENDS_TURN")
                          : here  ? Localize("k_HOME_FRIENDS_HERE", here)
                          : friends.size() == 1 ? Localize("k_HOME_FRIENDS_ONE")
                                                : Localize("k_HOME_FRIENDS_COUNT", int(friends.size())));
    objBadge->SetActive(waiting > 0);
    labelBadge->SetNumber(waiting);
}

void PanelMenuHomeFriends::OnButton_Friends() { UIManager::Instance->ShowSocial(eSocialState::FRIENDS); }
