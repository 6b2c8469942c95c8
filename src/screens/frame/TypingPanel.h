#pragma once
#include <string>

#include "ui/PanelBase.h"

// A panel on which somebody speaks. The text appears letter by letter. A press, or Return, shows the rest at once, and
// the next press goes on.
class TypingPanel : public PanelBase {
public:
    static constexpr int CHARS_PER_SECOND = 100;
    static constexpr float DELAY_PERIOD = 0.5f, DELAY_NEWLINE = 0.5f;  // seconds of pause after a part of a sentence

    void Update() override;

protected:
    WIDGET(UILabel, labelContinue);
    WIDGET(SceneObject, objContinue, Optional);  // the button behind `labelContinue`
    HANDLER(OnButton_Skip);

    virtual UILabel& Spoken() = 0;  // the label that shows the text
    virtual void AnswerTouch() {}   // called for a press that skips nothing
    void ResetText(const std::string& text);
    Routine DelayedUpdateText(std::string text);
    Routine DelayedTextDelay();  // waits until the player goes on

    bool textContinue = true;  // shows how to go on while the text waits

private:
    void ShowContinue(bool shown);
    bool GoOn();  // shows the rest of the text, or goes on; false if a press has another meaning now
    float PauseBehind(std::size_t letter) const;

    std::u32string textFull;
    bool textActive = false, textWaits = false;
};
