#pragma once
#include <string>
#include <vector>

#include "screens/frame/TypingPanel.h"

class NodeFight;

struct NarrationDataDisplay {
    std::string Icon;
    std::string Text;  // a localisation key; "{0}" in the text is the rival or the opponent
    std::string Speaker;
    bool IsHost() const { return Icon.starts_with("Host"); }
};

// The dialogue before a fight, one line after the other.
class PanelMenuNarration : public TypingPanel {
public:
    static Event<bool /*begins*/> OnTalkEvent;
    // Opacity of the shade; low, because the speakers stand in the arena behind it.
    static constexpr float ALPHA_DARKEN = 0.15f;
    using NarrationCallback = Callback<>;

    // What is said before a fight. Empty in languages other than English, and after a defeat.
    static std::vector<NarrationDataDisplay> GetNarrationData(const NodeFight& fight);
    // `callback` is called after the last line, or at once if there are none.
    static void ShowNarration(const std::vector<NarrationDataDisplay>& lines, NarrationCallback callback);
    void EnableNarration(const std::vector<NarrationDataDisplay>& lines, NarrationCallback callback);

private:
    WIDGET(UISprite, spriteBackground);
    WIDGET(UIWidget, objText);
    WIDGET(UILabel, labelDialogue);
    WIDGET(UILabel, labelSpeaker);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UISprite, spriteHost);
    WIDGET(UIWidget, widgetDark);      // dark background; hidden if the speaker stands on the stage
    WIDGET(UIWidget, spriteListener);  // darkens the player's side if the speaker is on the stage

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
