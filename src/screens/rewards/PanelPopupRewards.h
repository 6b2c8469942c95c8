#pragma once
#include <string>
#include <vector>

#include "engine/base/Ptr.h"
#include "player/items/ItemInfo.h"
#include "ui/PopUpBase.h"

class RewardItem;
enum class eDifficulty : int;
enum class eGameMode : int;

// What can be won: one list, or two under titles of their own. Only what is certain is shown. It gives nothing. Where
// there is room the rewards are seen without it, as those of rivals and of the fights on a map.
//
// With arrows its opener turns pages: the callback gets LeftButtonClick or RightButtonClick, closes this popup and
// opens the next one.
class PanelPopupRewards : public PopUpBase {
public:
    using Rewards = std::vector<RewardItem>;

    void ShowPopup(const std::string& title, const Rewards& rewards, bool claimed);
    void ShowPopup(const std::string& title, const std::string& titleRewards, const Rewards& rewards, bool claimed,
                   const std::string& titleAltRewards, const Rewards& altRewards, bool altClaimed);
    // Of a fight, and what a belt adds.
    void ShowPopup(const std::string& title, eGameMode mode, const Rewards& rewards, const Rewards& beltRewards);
    // Beside either: there is another page to the left, to the right.
    void ShowArrows(bool left, bool right);

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(SceneObject, objEpisode);
    WIDGET(UIScrollView, panelEpisodes);
    WIDGET(UIGrid, gridEpisodeRewards);
    WIDGET(SceneObject, objFight);
    WIDGET(UILabel, labelFightRewards);
    WIDGET(UIScrollView, scrollFightRewards);
    WIDGET(UIGrid, gridFightRewards);
    WIDGET(UILabel, labelBeltRewards);
    WIDGET(UIScrollView, scrollBeltRewards);
    WIDGET(UIGrid, gridBeltRewards);
    WIDGET(SceneObject, buttonLeft);
    WIDGET(SceneObject, buttonRight);

    enum class Look { Plain, Claimed, Title };
    void Open(const std::string& title);
    void ShowOne(const std::vector<ItemInfo>& items, Look look);
    void ShowTwo(const std::vector<ItemInfo>& items, Look look, const std::vector<ItemInfo>& alt, Look altLook);
    static void Fill(UIGrid& grid, UIScrollView& scroll, const std::vector<ItemInfo>& items, Look look);
};
