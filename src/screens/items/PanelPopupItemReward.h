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

// Shows what the player has just been given: each new robot alone, then the items, which fly to where the player finds
// them later (RewardFlight). The popup gives nothing itself. If the caller has stopped the money bar
// (PanelMenuPlayerEvents::OnToggleTallyEvent), the bar counts up when the items arrive there.
class PanelPopupItemReward : public PopUpBase {
public:
    void ShowPopup(const std::string& title, const std::string& info, std::vector<ItemInfo> items);
    void ShowPopup(const std::string& title, const std::string& info, const std::vector<Ptr<GachaItem>>& items);
    void ShowPopup(const std::string& title, const std::string& info, const std::vector<RewardItem>& items);
    void SetTimeInfo(const std::string& text);

    HANDLER(OnButton_Skip);  // called for a press anywhere on the popup
    void OnButton_Center() override;
    void OnButton_Close() override { OnButton_Center(); }
    bool EscapeKeyHandler() override;

protected:
    MEMBER_ENUM(eStage, WAIT, ROBOTS, REVEAL, SHOWN, DONE)
    static constexpr int Rows = 5;  // maximum number of rows with items on one page
    bool _sorts = true;

    WIDGET(UIWidget, spriteBackground, Optional);
    WIDGET(UIWidget, widgetContent, Optional);
    WIDGET(UIWidget, spriteBand, Optional);
    WIDGET(SceneObject, objTitle, Optional);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelTime, Optional);
    WIDGET(UIGrid, gridItems);
    WIDGET(SceneObject, buttonContinue, Optional);
    WIDGET(UITexture, textureBest, Optional);  // the player's best robot; hidden if the items need its place
    WIDGET(ParticleSpawnner, vfxClaim, Optional);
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
    virtual void Continue();
    virtual bool HasMore() const { return _stage < eStage::SHOWN || !_items.empty(); }
    void LoadPage();
    void Reveal() { RestartRoutine("DelayedLoadItems", DelayedLoadItems()); }
    virtual void ForceLoadItems();
    void Finish();

    eStage _stage = eStage::WAIT;
    std::vector<ItemInfo> _items;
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

    // New robots to show; in the stage ROBOTS, the first one is on the screen.
    std::vector<Ptr<CharacterDetails>> _robots;
    bool _isOneRobot = false;  // the reward is a single new robot
    int rows = 0, columns = 0;
    glm::vec2 cell{0};
    float fullRows = 3;  // rows that fit at full scale; with more rows the tiles shrink
    float tileScale = 1;
    double _seenAt = 0;
};
