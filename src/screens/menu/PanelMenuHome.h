#pragma once
#include "characters/SquadInfo.h"
#include "engine/widgets/Widgets.h"
#include "ui/PanelBase.h"
#include "ui/PopupManager.h"

class CharacterDetails;
class PanelGamePauseTeamObject;
class PanelMenuItemObject;

// Where the player comes in: his best robot on one side, the next fight of the story on the other, and one press that
// starts it.
class PanelMenuHome : public PanelBase {
public:
    static void ResetSessionInitFlag() { sessionInit = false; }  // the next visit counts as a new session
    static void SessionRelaunch() { sessionRelaunch = true; }

    HANDLER(OnButton_Fight);
    HANDLER(OnButton_Character);
    HANDLER(OnButton_Story);
    HANDLER(OnButton_Rival);
    HANDLER(OnButton_Difficulty);

protected:
    WIDGET(UIWidget, widgetCharacter);
    WIDGET(UIWidget, areaRobot);
    WIDGET(SceneObject, objPicture);  // where there is no stage
    WIDGET(UITexture, textureCharacter);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelRating);
    WIDGET(UISprite, spriteClass);
    WIDGET(UIGrid, gridStars);
    WIDGETS(UISprite, spriteStars);
    WIDGET(UISprite, spriteHero);
    WIDGET(SceneObject, panelRight);
    WIDGET(UILabel, labelSeason);
    WIDGET(UILabel, labelEpisode);
    WIDGET(UILabel, labelNode);
    WIDGET(SceneObject, buttonDifficulty);
    WIDGET(UILabel, labelDifficulty);
    WIDGET(SceneObject, buttonRival);
    WIDGET(UITexture, textureRival);
    WIDGET(UIProgressBar, barNode);
    WIDGET(UIGrid, gridOpponents);
    WIDGET(UILabel, labelNothing);
    WIDGET(UIGrid, gridRewards);
    WIDGET(SceneObject, buttonFight);
    WIDGET(UILabel, labelFight);
    WIDGET(SceneObject, objCost);
    WIDGET(UILabel, labelCost);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

private:
    void TurnRobot(glm::vec2 way);
    void PlaceBlocks(bool shown, bool instant);
    void ShowCharacter();
    void ShowNextFight();
    void PrepareFight(int fight);  // among those that the story offers here
    Routine EnterFight();
    static bool sessionInit, sessionRelaunch;

    glm::vec3 posLeftOn{0}, posRightOn{0};
    std::vector<Ref<PanelGamePauseTeamObject>> opponents;
    std::vector<Ref<PanelMenuItemObject>> rewards;
};
