#pragma once
#include "engine/widgets/Widgets.h"
#include "screens/fight/KeyCap.h"

class RingMatch;

// Teaches a new player the ring fights. It explains each move in a situation in which the move helps.
class PanelGameRingLesson : public engine::UIView {
public:
    void Update() override;
    void Destroyed() override { End(); }
    bool IsTellingRules() const { return lesson_ == Rules; }

private:
    WIDGET(SceneObject, objBox);
    WIDGET(UILabel, labelLesson);
    WIDGET(KeyCap, keyCap);
    WIDGET(UILabel, labelGoOn);

    void Open(RingMatch& match);
    void Teach(int index, RingMatch& match);
    void Begin(const std::string& text, const char* key);
    void End();
    bool IsDone(const RingMatch& match) const;

    bool isOpen_ = false;
    int lesson_ = None;
    // Special values of `lesson_`: no lesson, and the first text, which explains the rules. Other values are an index
    // into `lessons`.
    static constexpr int None = -2, Rules = -1;
    double since_ = 0;
};
