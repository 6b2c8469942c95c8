#pragma once
#include <string>

#include "ui/PanelBase.h"

// A panel on which somebody speaks: the text is typed letter by letter. A tap, or Return, shows the rest at once, the
// next one goes on.
class TypingPanel : public PanelBase {
public:
    static constexpr int CHARS_PER_SECOND = 100;
    static constexpr float DELAY_PERIOD = 0.5f, DELAY_NEWLINE = 0.5f;  // seconds of rest behind a part of a sentence

    void Update() override;

protected:
    WIDGET(UILabel, labelContinue);
    WIDGET(SceneObject, objContinue, Optional);  // the button that it stands on
    HANDLER(OnButton_Skip);

    virtual UILabel& Spoken() = 0;  // where it is typed
    virtual void AnswerTouch() {}   // that skips nothing
    void ResetText(const std::string& text);
    Routine DelayedUpdateText(std::string text);
    Routine DelayedTextDelay();  // until the player goes on

    bool textContinue = true;  // tells the player that he can

private:
    void ShowContinue(bool shown);
    bool GoOn();  // false: there was nothing to skip
    float PauseBehind(std::size_t letter) const;

    std::u32string textFull;
    bool textActive = false, textWaits = false;
};
