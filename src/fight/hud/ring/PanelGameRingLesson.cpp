#include "fight/hud/ring/PanelGameRingLesson.h"

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "engine/input/Input.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/hud/KeyCap.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/RingTuning.h"
#include "progression/MatchKinds.h"

LAYOUT_CLASS(PanelGameRingLesson);

namespace {

constexpr float Slow = 0.1f;
constexpr float Dazed = 2;                                     // so long he stands open who is to be grabbed
constexpr double ReadingTime = 1, LongestTime = 7, Pause = 5;  // seconds of the player's own time

// Where one card decides, that one.
bool IsDecidedByCard(const RingMatch& match) { return match.Kind().clock; }

// Neither a guard nor the floor lets a grip land, and a blow that is on its way would stop it.
bool CanGrab(const RingMatch& match) {
    const ControlsScript& player = match.Player();
    const Card* card = player.CardOf(IsDecidedByCard(match) ? eButton::MOVE_2 : eButton::MOVE_3);
    eRingRole other = match.Opponent().Role();
    bool isOpen = other == eRingRole::Free || other == eRingRole::Reeling || other == eRingRole::Open;
    return player.Role() == eRingRole::Free && isOpen && !match.Opponent().StandsFirm() && card && player.CanPay(*card);
}

bool IsGrabbing(const RingMatch& match) { return match.Player().Role() == eRingRole::Gripping; }

struct Lesson {
    const char *text, *key;
    bool (*isDue)(const RingMatch&);
    bool (*isDone)(const RingMatch&);
};
constexpr Lesson lessons[] = {
    {"k_RING_LEARN_ANSWER", "SPACE",
     [](const RingMatch& m) { return m.Exchange().IsAsking() && m.Exchange().Held() == &m.Player(); },
     [](const RingMatch& m) { return !m.Exchange().IsAsking(); }},
    {"k_RING_LEARN_PIN", "U",
     [](const RingMatch& m) {
         return m.Kind().hasPins && m.Opponent().Health() <= m.Opponent().PinHealth() && CanGrab(m);
     },
     IsGrabbing},
    {"k_RING_LEARN_SUBMIT", "U",
     [](const RingMatch& m) { return m.Kind().hasSubmissions && m.Opponent().IsBeaten() && CanGrab(m); }, IsGrabbing},
    {"k_RING_LEARN_GRAB", "U", CanGrab, IsGrabbing},
    {"k_RING_LEARN_STRIKE", "J",
     [](const RingMatch& m) { return m.Opponent().IsWindingUp() && m.Player().Role() == eRingRole::Free; },
     [](const RingMatch& m) { return m.Player().Role() == eRingRole::Striking; }},
    {"k_RING_LEARN_CHARGE", "K",
     [](const RingMatch& m) {
         return m.Opponent().Role() == eRingRole::Guarding && m.Player().Role() == eRingRole::Free;
     },
     IsGrabbing}};

bool IsKnown(const std::string& name) { return Settings::GetBool("told_" + name); }

}  // namespace

void PanelGameRingLesson::Update() {
    RingMatch* match = RingMatch::Current();
    if (!match || match->IsDecided()) return End();
    if (GameStateMachine::GetState() == ZELTGameState::GamePaused) return;
    if (!std::exchange(isOpen_, true)) return Open(*match);
    double told = Time::Unscaled() - since_;
    if (lesson_ != None) {
        if (told > LongestTime || (told > ReadingTime && IsDone(*match))) End();
        return;
    }
    if (told < Pause || match->Exchange().Game()) return;
    for (const Lesson& lesson : lessons) {
        if (IsKnown(lesson.text) || !lesson.isDue(*match)) continue;
        lesson_ = int(&lesson - lessons);
        if (CanGrab(*match)) match->Opponent().Stun(Dazed);  // what is taught succeeds
        bool isForDecider = lesson.isDue == CanGrab && IsDecidedByCard(*match);
        return Begin(lesson.text, Localize(lesson.text), isForDecider ? "I" : lesson.key);
    }
}

// How one wins comes first, for each kind of match.
void PanelGameRingLesson::Open(RingMatch& match) {
    int fights = Settings::GetInt("RingFights");
    match.SetAmongFirst(fights < RingTuning::Now().firstFights);
    Settings::SetInt("RingFights", fights + 1);
    const FightSetup& fight = Fight::Current().setup;
    std::string name = "rules_" + std::string(NameOf(fight.matchType));
    if (IsKnown(name)) return;
    lesson_ = Rules;
    Begin(name, GameVariables::GetMatchTypeInfo(fight.matchType, fight.arena), "SPACE");
}

bool PanelGameRingLesson::IsDone(const RingMatch& match) const {
    if (lesson_ == Rules) return Input::WasAnyPressed();
    return lessons[lesson_].isDone(match) || !lessons[lesson_].isDue(match);  // or its moment has passed
}

void PanelGameRingLesson::Begin(const std::string& name, const std::string& text, const char* key) {
    Settings::SetBool("told_" + name, true);
    PanelGameNotificationEvents::OnUpdateResetEvent();  // what stands there would stay as long as the lesson
    since_ = Time::Unscaled();
    labelLesson->SetText(text);
    keyCap->Show(key);
    objBox->SetActive(true);
    GameStateMachine::SetSlowMotion(Slow);
}

void PanelGameRingLesson::End() {
    if (std::exchange(lesson_, None) == None) return;
    since_ = Time::Unscaled();
    if (objBox) objBox->SetActive(false);
    GameStateMachine::SetSlowMotion(1);
}
