#pragma once
#include <string>
#include <vector>

#include "screens/frame/TypingPanel.h"

class NodeFight;

// One line of a scene.
struct NarrationDataDisplay {
    std::string Icon;     // the speaker's portrait
    std::string Text;     // a key; "{0}" is the rival or the opponent
    std::string Speaker;  // his name
    bool IsHost() const { return Icon.starts_with("Host"); }
};

// What is said before a fight: a banner over the darkened screen, a face beside it, and one line after the other. An
// opponent who stands on the stage speaks there, in the light.
class PanelMenuNarration : public TypingPanel {
public:
    static constexpr float ALPHA_DARKEN = 0.15f;  // the hall stays in the light: they stand in it
    using NarrationCallback = Callback<>;

    // Nothing while the player is losing: he wants to fight, not to listen.
    static std::vector<NarrationDataDisplay> GetNarrationData(const NodeFight& fight);
    // Calls back once, when the last line has gone; at once without any.
    static void ShowNarration(const std::vector<NarrationDataDisplay>& lines, NarrationCallback callback);
    void EnableNarration(const std::vector<NarrationDataDisplay>& lines, NarrationCallback callback);

private:
    WIDGET(UISprite, spriteBackground);
    WIDGET(UIWidget, objText);
    WIDGET(UILabel, labelDialogue);
    WIDGET(UILabel, labelSpeaker);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UISprite, spriteHost);
    WIDGET(UIWidget, widgetDark);      // holds the background: gone while somebody speaks on the stage,
    WIDGET(UIWidget, spriteListener);  // and then only the player's side is dark

    UILabel& Spoken() override { return *labelDialogue; }
    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void CompleteEnablePanel() override { StartRoutine("DelayedUpdateNarration", DelayedUpdateNarration()); }
    void PrepareDisablePanel(bool instant) override;
    void CompleteDisablePanel() override;

    Routine DelayedUpdateNarration();
    void ShowSpeaker(const NarrationDataDisplay& line);

    std::vector<NarrationDataDisplay> _data;
    NarrationCallback _callback;
    glm::vec3 posTextOn{0}, posTextOff{0};
};
