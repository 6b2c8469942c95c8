#pragma once
#include <string>
#include <vector>

#include "engine/base/Ptr.h"
#include "player/items/ItemInfo.h"
#include "ui/ParticleSpawnner.h"
#include "ui/PopUpBase.h"

class CharacterDetails;
class GachaItem;
class PanelMenuItemObject;
class RewardItem;

// Shows what the player has just been given. Each new robot appears alone first. Then the items appear one after the
// other, and at the next press they fly to where the player finds them later (RewardFlight). A press completes the
// running animation, so an impatient player is through quickly.
// The popup gives nothing itself: the caller does so before opening it. If the caller has stopped the money bar
// (PanelMenuPlayerEvents::OnToggleTallyEvent), the bar counts up when the items arrive there. The caller's callback is
// called when the popup closes.
class PanelPopupItemReward : public PopUpBase {
public:
    void ShowPopup(const std::string& title, const std::string& info, std::vector<ItemInfo> items);
    // Joins equal items into one tile.
    void ShowPopup(const std::string& title, const std::string& info, const std::vector<Ptr<GachaItem>>& items);
    void ShowPopup(const std::string& title, const std::string& info, const std::vector<RewardItem>& items);
    void SetTimeInfo(const std::string& text);  // adds a line, for example about when the next reward comes

    HANDLER(OnButton_Skip);  // a press anywhere
    void OnButton_Center() override;
    void OnButton_Close() override { OnButton_Center(); }
    bool EscapeKeyHandler() override;  // leaves the popup if nothing new would follow, else acts as a press

protected:
    MEMBER_ENUM(eStage, WAIT, ROBOTS, REVEAL, SHOWN, DONE)
    static constexpr int Rows = 5;  // most rows on a page; further items come on further pages
    bool _sorts = true;             // puts the best items first

    WIDGET(UIWidget, spriteBackground, Optional);
    WIDGET(UIWidget, widgetContent, Optional);  // everything except the items
    WIDGET(UIWidget, spriteBand, Optional);     // band behind the items
    WIDGET(SceneObject, objTitle, Optional);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelTime, Optional);
    WIDGET(UIGrid, gridItems);
    WIDGET(SceneObject, buttonContinue, Optional);
    WIDGET(UITexture, textureBest, Optional);  // the player's best robot, if there are few items
    WIDGET(ParticleSpawnner, vfxClaim, Optional);
    // A new robot, shown alone.
    WIDGET(UIWidget, widgetRobot, Optional);
    WIDGET(UITexture, textureRobot, Optional);
    WIDGET(UILabel, labelRobot, Optional);
    WIDGET(UILabel, labelRobotReason, Optional);  // why the player gets the robot
    WIDGET(UILabel, labelRobotClass, Optional);
    WIDGET(UISprite, spriteRobotClass, Optional);
    WIDGET(UILabel, labelRobotRating, Optional);
    WIDGET(UIGrid, gridRobotStars, Optional);
    WIDGETS(UISprite, spriteRobotStars, Optional);
    WIDGET(UISprite, spriteRobotHero, Optional);

    void Appear() override;
    void DestroyPanel() override;
    virtual void Continue();  // called for a press after everything is visible
    // Whether something is left that the player hasn't seen.
    virtual bool HasMore() const { return _stage < eStage::SHOWN || !_items.empty(); }
    void LoadPage();
    void Reveal() { RestartRoutine("DelayedLoadItems", DelayedLoadItems()); }
    virtual void ForceLoadItems();  // shows the whole page at once
    void Finish();

    eStage _stage = eStage::WAIT;
    std::vector<ItemInfo> _items;  // items that will be shown on the pages after this one
    std::vector<Ref<PanelMenuItemObject>> itemObjects;

private:
    void ShowInfo(const std::string& info);
    void NextRobot();
    void ShowRobot(const CharacterDetails& robot);
    void Arrange(int count);
    void PlaceAround();
    std::vector<Ref<PanelMenuItemObject>> Shown() const;
    void LetBarCount();
    bool IsMeantForPage();  // the press came so early that the player probably meant the page behind this popup
    Routine DelayedLoadItems();
    Routine DelayedLoadItem(Ref<PanelMenuItemObject> tile);

    std::vector<Ptr<CharacterDetails>> _robots;  // new robots to show; the first one is on the screen during ROBOTS
    bool _isOneRobot = false;                    // the reward is a single new robot
    int rows = 0, columns = 0;                   // rows on this page, and columns in the layout
    glm::vec2 cell{0};                           // size of a tile at full scale
    float fullRows = 3;                          // rows that fit at full scale; with more rows the tiles shrink
    float tileScale = 1;                         // a single item is shown larger
    double _seenAt = 0;
};
