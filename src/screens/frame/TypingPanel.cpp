#include "screens/frame/TypingPanel.h"

#include <cmath>
#include <utility>

#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "engine/widgets/TextLayout.h"
#include "screens/frame/MainButton.h"
#include "ui/settings/ControlText.h"

void TypingPanel::Update() {
    if (MainButton::GoOnPressed()) GoOn();
}

void TypingPanel::OnButton_Skip() {
    if (!GoOn()) AnswerTouch();
}

bool TypingPanel::GoOn() {
    return std::exchange(textActive, false) || (std::exchange(textWaits, false) && textContinue);
}

// Lays out the whole text at once, so that its letters don't move while they appear.
void TypingPanel::ResetText(const std::string& text) {
    textActive = false;
    textFull = Utf8::Decode(engine::MarkedText::Read(text).text);
    ShowContinue(false);
    Spoken().SetText(text);
    Spoken().SetVisibleLetters(0);
}

Routine TypingPanel::DelayedUpdateText(std::string text) {
    ResetText(text);
    textActive = true;
    int rate = int(std::ceil(1 / std::max(Time::UnscaledDelta(), 0.001f)));
    std::size_t step = std::size_t(std::max(CHARS_PER_SECOND / rate, 1)), shown = 0;
    while (textActive) {
        float pause = PauseBehind(shown);
        shown += pause > 0 ? 1 : step;
        if (shown >= textFull.size()) break;
        Spoken().SetVisibleLetters(int(shown));
        if (pause > 0) co_await RealSeconds(pause);
        else co_await NextFrame();
    }
    Spoken().SetVisibleLetters(-1);
    textActive = false;
}

float TypingPanel::PauseBehind(std::size_t letter) const {
    if (letter >= textFull.size()) return 0;
    if (textFull[letter] == U'\n') return DELAY_NEWLINE;
    bool ends = letter + 1 == textFull.size() || textFull[letter + 1] <= U' ';
    return ends && std::u32string_view(U"!,?.").find(textFull[letter]) != std::u32string_view::npos ? DELAY_PERIOD : 0;
}

void TypingPanel::ShowContinue(bool shown) {
    SetActive(labelContinue, shown);
    if (objContinue) objContinue->SetActive(shown);
}

Routine TypingPanel::DelayedTextDelay() {
    labelContinue->SetText(ControlText("k_TUTORIAL_CONTINUE"));
    ShowContinue(textContinue);
    textWaits = true;
    while (textWaits) co_await NextFrame();
    ShowContinue(false);
}
