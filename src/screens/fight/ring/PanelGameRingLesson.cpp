#include "screens/fight/ring/PanelGameRingLesson.h"

#include "engine/input/Input.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/match/Fight.h"
#include "fight/match/FightNames.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/MatchKinds.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/RingTuning.h"
#include "screens/fight/ring/PanelGameInput.h"
#include "ui/settings/ControlText.h"
#include "ui/settings/PlayerControls.h"

LAYOUT_CLASS(PanelGameRingLesson);

namespace {

constexpr float Slow = 0.1f;
constexpr float Dazed = 3;  // seconds for which the opponent can't act
constexpr double Glance = 0.4, ReadingTime = 1, LongestTime = 12, Pause = 5;  // in seconds of real time

// Whether the opponent has no health left, in a match that the player must then end by a certain move.
bool IsDeciding(const RingMatch& match) { return match.Kind().goal && match.Opponent().IsBeaten(); }

struct Lesson {
    const char* text;
    eButton asked;
    bool (*isDue)(const RingMatch&);
    bool (*isDone)(const RingMatch&);
};
constexpr Lesson lessons[] = {
    {"k_RING_LEARN_ANSWER", eButton::MOVE_3,
     [](const RingMatch& m) { return m.Exchange().IsAsking() && m.Exchange().Held() == &m.Player(); },
     [](const RingMatch& m) { return m.Player().tally.answered > 0; }},
    {"k_RING_LEARN_PIN", eButton::MOVE_3,
     [](const RingMatch& m) { return m.Kind().hasPins && m.Opponent().IsWeak() && m.CanGrab(eButton::MOVE_3); },
     [](const RingMatch& m) { return m.Player().tally.pins > 0; }},
    {"k_RING_LEARN_SUBMIT", eButton::MOVE_3,
     [](const RingMatch& m) {
         return m.Kind().hasSubmissions && m.Opponent().IsBeaten() && m.CanGrab(eButton::MOVE_3);
     },
     [](const RingMatch& m) { return m.Player().Role() == eRingRole::Pinning && m.Opponent().IsBeaten(); }},
    {"k_RING_LEARN_THROW", eButton::MOVE_2,
     [](const RingMatch& m) { return m.Kind().clock && m.Opponent().IsBeaten() && m.CanGrab(eButton::MOVE_2); },
     [](const RingMatch& m) { return m.Player().Playing().IsDecider(); }},
    {"k_RING_LEARN_GRAB", eButton::MOVE_3,
     [](const RingMatch& m) { return !m.Kind().clock && !IsDeciding(m) && m.CanGrab(eButton::MOVE_3); },
     [](const RingMatch& m) { return m.Player().tally.cards > 0; }},
    {"k_RING_LEARN_STRIKE", eButton::TAP,
     [](const RingMatch& m) {
         const ControlsScript& other = m.Opponent();
         bool isCharge = other.IsWindingUp() && other.Playing().IsCharge() && !other.MayStillStrike();
         return isCharge && m.Player().IsFree() && !IsDeciding(m);
     },
     [](const RingMatch& m) { return m.Player().tally.stops > 0; }},
    {"k_RING_LEARN_CHARGE", eButton::CHARGE,
     [](const RingMatch& m) {
         return m.Opponent().StandsInGuard() && !m.Opponent().StandsFirm() && m.Player().IsFree() && !IsDeciding(m);
     },
     [](const RingMatch& m) { return m.Player().tally.charges > 0; }}};

const char* KeyOf(const Lesson& lesson, const RingMatch& match) {
    if (match.Exchange().IsOn()) return "SPACE";  // this key plays a card that answers the hold
    if (lesson.asked == eButton::TAP) return "J";
    if (lesson.asked == eButton::CHARGE) return "K";
    return lesson.asked == eButton::MOVE_2 ? "I" : "U";
}

std::string NameOfRules() { return "rules_" + std::string(NameOf(Fight::Current().setup.matchType)); }
bool IsKnown(const std::string& name) { return Settings::GetBool("told_" + name); }
void Remember(const std::string& name, bool isTold = true) { Settings::SetBool("told_" + name, isTold); }

}  // namespace

void PanelGameRingLesson::Update() {
    RingMatch* match = RingMatch::Current();
    if (!match || match->IsDecided()) return End();
    if (GameStateMachine::GetState() == ZELTGameState::GamePaused) {
        since_ = Time::Unscaled();  // the reading time starts again after the pause
        return;
    }
    if (!std::exchange(isOpen_, true)) return Open(*match);
    double told = Time::Unscaled() - since_;
    if (lesson_ != None) {
        bool isDone = IsDone(*match);
        if (isDone && lesson_ == Rules) Remember(NameOfRules());
        if (lesson_ != Rules && match->Lesson().WasPutOff()) Remember(lessons[lesson_].text, false);
        if (isDone || told > LongestTime) End();
        return;
    }
    for (const Lesson& lesson : lessons)
        if (lesson.isDone(*match) && !IsKnown(lesson.text)) Remember(lesson.text);
    if (told < Pause || match->Lesson().IsOn() || match->IsChanging() || match->Exchange().Game()) return;
    if (match->IsLadderUp()) return;
    if (PanelGameInput::HoldsAnything() || match->Player().IsAsked()) return;
    for (const Lesson& lesson : lessons)
        if (!IsKnown(lesson.text) && lesson.isDue(*match)) return Teach(int(&lesson - lessons), *match);
}

// Starts a lesson. If it asks for a card while no robot is held, the opponent drops its guard and can't act for a
// while.
void PanelGameRingLesson::Teach(int index, RingMatch& match) {
    const Lesson& lesson = lessons[index];
    lesson_ = index;
    if (IsCard(lesson.asked) && !match.Exchange().IsOn()) {
        match.Opponent().Release(eButton::BLOCK);
        match.Opponent().Stun(Dazed);
    }
    Remember(lesson.text);
    Begin(ControlText(lesson.text), KeyOf(lesson, match));
    match.Ask(lesson.asked);
}

void PanelGameRingLesson::Open(RingMatch& match) {
    int fights = Settings::GetInt("RingFights");
    match.SetAmongFirst(fights < RingTuning::Now().firstFights);
    Settings::SetInt("RingFights", fights + 1);
    if (IsKnown(NameOfRules())) return;
    lesson_ = Rules;
    const FightSetup& fight = Fight::Current().setup;
    Begin(FightNames::GetMatchTypeInfo(fight.matchType, fight.arena), "SPACE");
    match.Ask(eButton::MAX);
}

// Whether the player has done what the lesson asks for. The text about the rules stays for a moment, even if the player
// is pressing keys when it appears.
bool PanelGameRingLesson::IsDone(const RingMatch& match) const {
    if (lesson_ != Rules) return !match.Lesson().IsAsking();
    auto isPressed = [](Key usual) { return Input::WasPressed(PlayerControls::Chosen(usual)); };
    bool isMeant = isPressed(Key::Space) || isPressed(Key::PadSouth) || Input::WasPressed(Key::Return);
    return (isMeant || Input::WasAnyPressed()) && Time::Unscaled() - since_ > (isMeant ? Glance : ReadingTime);
}

void PanelGameRingLesson::Begin(const std::string& text, const char* key) {
    PanelGameNotificationEvents::OnUpdateResetEvent();
    since_ = Time::Unscaled();
    labelLesson->SetText(text);
    keyCap->Show(key);
    SetActive(labelGoOn, lesson_ == Rules);
    objBox->SetActive(true);
    GameStateMachine::SetSlowMotion(Slow);
}

void PanelGameRingLesson::End() {
    if (std::exchange(lesson_, None) == None) return;
    since_ = Time::Unscaled();
    if (objBox) objBox->SetActive(false);
    if (RingMatch* match = RingMatch::Current()) match->StopAsking();
    GameStateMachine::SetSlowMotion(1);
}
