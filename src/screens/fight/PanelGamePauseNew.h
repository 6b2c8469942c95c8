#pragma once
#include "engine/base/Ptr.h"
#include "ui/PanelBase.h"
#include "ui/PopupManager.h"

class CharacterDetails;
class Contender;
class ZELTTagTeam;

class PanelGamePauseTeamObject : public engine::UIView {
public:
    void EnableTeam(bool player, int index, const CharacterDetails& details);
    void HideFace();  // shows the robot as a dark figure with a "?"
    void DisableTeam() { Object().SetActive(false); }
    HANDLER(OnButton_Select);

private:
    WIDGET(UISprite, spriteFrame);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UISprite, spriteClass);
    WIDGET(SceneObject, objOverdrive);
    WIDGET(UILabel, labelName);

    bool _player = false;
    int _index = -1;
};

// The pause screen: both teams, what is special about this fight, sound switches, and the way out.
class PanelGamePauseNew : public PanelBase {
public:
    static Event<bool /*player*/, int /*index*/> OnTeamInfoEvent;
    HANDLER(OnButton_ToggleMusic);
    HANDLER(OnButton_ToggleCommentary);
    HANDLER(OnButton_ToggleSFX);
    HANDLER(OnButton_Menu);
    HANDLER(OnButton_Keys);
    HANDLER(OnButton_Resume);

private:
    WIDGET(UITable, tableInfo);
    WIDGET(UIScrollView, scrollInfo);
    WIDGET(SceneObject, objInfo);
    WIDGET(SceneObject, objSound);
    WIDGET(UIToggle, toggleMusic);
    WIDGET(UIToggle, toggleCommentary);
    WIDGET(UIToggle, toggleSFX);
    WIDGET(UIGrid, gridPlayers);
    WIDGET(UIGrid, gridOpponents);
    WIDGET(SceneObject, objFight);
    WIDGET(UILabel, labelFightTitle);
    WIDGET(UILabel, labelFightDesc);
    WIDGET(SceneObject, objMatch);
    WIDGET(UILabel, labelMatchTitle);
    WIDGET(UILabel, labelMatchDesc);
    WIDGET(SceneObject, objAbility);
    WIDGET(UISprite, spriteAbility);
    WIDGET(UILabel, labelAbilityTitle);
    WIDGET(UILabel, labelAbilityDesc);
    WIDGET(SceneObject, objEnhancement);
    WIDGET(UILabel, labelEnhanceTitle);
    WIDGET(UILabel, labelEnhanceDec);
    WIDGET(UILabel, labelPrice);
    WIDGET(UIGrid, gridButtons);
    WIDGET(SceneObject, buttonQuit);
    WIDGET(UILabel, labelQuit);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

    void InitTeam(bool player);
    void InitMatchFight();
    void InitMatchType();
    void InitAbility();
    void InitEnhancement();
    void LoadOptions();
    void OnTeamInfo(bool player, int index);
    void ShowRobot(const Ptr<Contender>& robot, bool player);
    template <class Popup>
    Popup& OpenOverCard(const char* layout, const Ptr<Contender>& robot, bool player);
    void TellMore(PopupButtonClick button, const Ptr<Contender>& robot, bool player);
    static ZELTTagTeam* TeamOf(bool player);
};
