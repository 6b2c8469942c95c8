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

// What the player has just been given. Each robot gets the stage to itself; then the things appear one after the other,
// and at the next press they fly to where he finds them again (RewardFlight). A press hurries whatever is going on, so
// that the impatient is through in no time.
//
// It only tells. Whoever opens it has given the things before; if he has told the bar to stand still
// (PanelMenuPlayerEvents::OnToggleTallyEvent), it counts on as they arrive. The opener's callback comes when it closes.
class PanelPopupItemReward : public PopUpBase {
public:
    void ShowPopup(const std::string& title, const std::string& info, std::vector<ItemInfo> items);
    // The same thing twice is one tile.
    void ShowPopup(const std::string& title, const std::string& info, const std::vector<Ptr<GachaItem>>& items);
    void ShowPopup(const std::string& title, const std::string& info, const std::vector<RewardItem>& items);
    void SetTimeInfo(const std::string& text);  // a further line, such as when more comes

    HANDLER(OnButton_Skip);  // anywhere
    void OnButton_Center() override;
    void OnButton_Close() override { OnButton_Center(); }
    bool EscapeKeyHandler() override;  // the last page: all at once

protected:
    MEMBER_ENUM(eStage, WAIT, ROBOTS, REVEAL, SHOWN, DONE)
    static constexpr int Rows = 5;  // of a page; more things come as further pages
    bool _sorts = true;             // the best first

    WIDGET(UIWidget, spriteBackground, Optional);
    WIDGET(UIWidget, widgetContent, Optional);  // all but the things
    WIDGET(UIWidget, spriteBand, Optional);     // behind them
    WIDGET(SceneObject, objTitle, Optional);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelTime, Optional);
    WIDGET(UIGrid, gridItems);
    WIDGET(SceneObject, buttonContinue, Optional);
    WIDGET(UITexture, textureBest, Optional);  // the player's best robot, beside few things
    WIDGET(ParticleSpawnner, vfxClaim, Optional);
    // A new robot on its stage.
    WIDGET(UIWidget, widgetRobot, Optional);
    WIDGET(UITexture, textureRobot, Optional);
    WIDGET(UILabel, labelRobot, Optional);
    WIDGET(UILabel, labelRobotReason, Optional);  // what he comes for
    WIDGET(UILabel, labelRobotClass, Optional);
    WIDGET(UISprite, spriteRobotClass, Optional);
    WIDGET(UILabel, labelRobotRating, Optional);
    WIDGET(UIGrid, gridRobotStars, Optional);
    WIDGETS(UISprite, spriteRobotStars, Optional);
    WIDGET(UISprite, spriteRobotHero, Optional);

    void Appear() override;
    void DestroyPanel() override;
    virtual void Continue();                                                            // a press when all is shown
    virtual bool HasMore() const { return _stage < eStage::SHOWN || !_items.empty(); }  // that nobody has seen yet
    void LoadPage();
    void Reveal() { RestartRoutine("DelayedLoadItems", DelayedLoadItems()); }
    virtual void ForceLoadItems();  // all of the page at once
    void Finish();

    eStage _stage = eStage::WAIT;
    std::vector<ItemInfo> _items;  // of later pages
    std::vector<Ref<PanelMenuItemObject>> itemObjects;

private:
    void ShowInfo(const std::string& info);
    void NextRobot();
    void ShowRobot(const CharacterDetails& robot);
    void Arrange(int count);
    void PlaceAround();
    std::vector<Ref<PanelMenuItemObject>> Shown() const;
    void LetBarCount();
    bool IsMeantForPage();  // this press
    Routine DelayedLoadItems();
    Routine DelayedLoadItem(Ref<PanelMenuItemObject> tile);

    std::vector<Ptr<CharacterDetails>> _robots;  // that wait for their stage
    bool _isOneRobot = false;                    // and nothing else
    int rows = 0, columns = 0;                   // of the page, and how many the layout has side by side
    glm::vec2 cell{0};                           // of a tile at its own size
    float fullRows = 3;                          // that have room at that size; more are smaller
    float tileScale = 1;                         // a single thing is shown larger
    double _seenAt = 0;
};
