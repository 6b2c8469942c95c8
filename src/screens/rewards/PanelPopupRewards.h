#pragma once
#include <string>
#include <vector>

#include "engine/base/Ptr.h"
#include "player/items/ItemInfo.h"
#include "ui/PopUpBase.h"

class RewardItem;
enum class eGameMode : int;

// Lists rewards that can be won, in one group or in two with titles. It shows only those that are certain, and gives
// none of them.
class PanelPopupRewards : public PopUpBase {
public:
    using Rewards = std::vector<RewardItem>;

    void ShowPopup(const std::string& title, const Rewards& rewards, bool claimed);
    void ShowPopup(const std::string& title, const std::string& titleRewards, const Rewards& rewards, bool claimed,
                   const std::string& titleAltRewards, const Rewards& altRewards, bool altClaimed);
    void ShowPopup(const std::string& title, eGameMode mode, const Rewards& rewards, const Rewards& beltRewards);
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
