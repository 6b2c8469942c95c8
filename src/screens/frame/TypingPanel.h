#pragma once
#include <string>

#include "ui/PanelBase.h"

// A panel on which somebody speaks.
class TypingPanel : public PanelBase {
public:
    static constexpr int CHARS_PER_SECOND = 100;
    // Seconds of pause after a punctuation mark, and after a line break.
    static constexpr float DELAY_PERIOD = 0.5f, DELAY_NEWLINE = 0.5f;

    void Update() override;

protected:
    WIDGET(UILabel, labelContinue);
    WIDGET(SceneObject, objContinue, Optional);
    HANDLER(OnButton_Skip);

    virtual UILabel& Spoken() = 0;
    virtual void AnswerTouch() {}  // called for a press that skips nothing
    void ResetText(const std::string& text);
    Routine DelayedUpdateText(std::string text);
    Routine DelayedTextDelay();

    bool textContinue = true;

private:
    void ShowContinue(bool shown);
    bool GoOn();  // shows the rest of the text, or goes on; false if a press has another meaning now
    float PauseBehind(std::size_t letter) const;

    std::u32string textFull;
    bool textActive = false, textWaits = false;
};
