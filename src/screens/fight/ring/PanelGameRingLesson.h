#pragma once
#include "engine/widgets/Widgets.h"
#include "screens/fight/KeyCap.h"

class RingMatch;

// Tells a new player what he can do at the moment when it matters, each thing once. Until he does it, time hardly
// moves, and what he tries then succeeds.
class PanelGameRingLesson : public engine::UIView {
public:
    void Update() override;
    void Destroyed() override { End(); }
    bool IsTellingRules() const { return lesson_ == Rules; }

private:
    WIDGET(SceneObject, objBox);
    WIDGET(UILabel, labelLesson);
    WIDGET(KeyCap, keyCap);
    WIDGET(UILabel, labelGoOn);  // the key only puts the text away

    void Open(RingMatch& match);
    void Teach(int index, RingMatch& match);
    void Begin(const std::string& text, const char* key);
    void End();
    bool IsDone(const RingMatch& match) const;

    bool isOpen_ = false;
    int lesson_ = None;
    static constexpr int None = -2, Rules = -1;  // else one of the table
    double since_ = 0;
};
