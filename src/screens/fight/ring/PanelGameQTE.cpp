#include <algorithm>
#include <cmath>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "engine/scene/Time.h"
#include "engine/widgets/Widgets.h"
#include "fight/FightTypes.h"
#include "fight/events/PanelGameCinematicEvents.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/RingTuning.h"
#include "fight/ring/games/QTECircle.h"
#include "fight/ring/games/QTEMatch.h"
#include "fight/ring/games/QTEMeter.h"
#include "fight/ring/games/QTETap.h"
#include "fight/view/FightEye.h"
#include "screens/fight/KeyCap.h"

class PanelGameQTEObject : public engine::UIView {
public:
    // Returns false if there is nothing to show, for example for another kind of mini-game.
    virtual bool Show(const QTEGame& game) = 0;
};

// A marker that moves along a bar.
class PanelGameQTESwing : public PanelGameQTEObject {
public:
    bool Show(const QTEGame& game) override;

private:
    WIDGET(UILabel, labelDesc);
    WIDGET(UILabel, labelResult);
    WIDGET(UILabel, labelResultDamage);
    WIDGET(UISprite, spriteHitZone);
    WIDGET(UISprite, spriteHitZoneSec);
    WIDGET(UISprite, objMarker);
    VALUE(float, METER_LENGTH, 800);

    void ShowResult(const QTEMeter& meter);
};

// A row of arrows that the player must enter.
class PanelGameQTEMatch : public PanelGameQTEObject {
public:
    bool Show(const QTEGame& game) override;

private:
    WIDGET(UILabel, labelDesc);
    WIDGET(UISprite, spriteBack);
    WIDGET(SceneObject, objRow);
    WIDGETS(UISprite, spriteTarget);
    WIDGET(KeyCap, keyCap);
    WIDGET(UIProgressBar, barTimer);
    VALUE(float, MATCH_WIDTH, 190);
    VALUE(float, KEY_AT, -172);

    void Follow(const QTEMatch& match);
    void MakeRoom(float arrows);
    bool IsLeaving() const { return lag_ > 0.8f; }
    // How far the row still has to move, in arrows.
    float Slide() const { return std::clamp((lag_ - 0.5f) / 0.3f, 0.0f, 1.0f); }

    int gone_ = 0, missed_ = 0;  // how many arrows have left the row, and how many the player has missed
    bool hasFailed_ = false;
    ANALOG_STATE leader_{}, leaving_{}, shownKey_{};
    float lag_ = 0;       // falls from 1 to 0 after an arrow has left, while the row moves up
    float timeLeft_ = 0;  // time that was left in the previous row; the bar moves from there to the time of the new row
};

// A ring that shrinks towards a target ring.
class PanelGameQTECircle : public PanelGameQTEObject {
public:
    bool Show(const QTEGame& game) override;

private:
    WIDGET(UILabel, labelTap);
    WIDGET(UILabel, labelCombo);
    WIDGET(SceneObject, objKey);
    WIDGET(UISprite, meshCircle);
    WIDGET(UISprite, meshTarget);
    WIDGET(UISprite, spriteFlash);
    VALUE(float, RADIUS_FULL, 200);

    void Flash(const QTECircle& circle);

    int taps_ = 0, hits_ = 0;
    float flash_ = 0;  // brightness of the flash after a tap, falling from 1 to 0
};

class PanelGameQTETap : public PanelGameQTEObject {
public:
    bool Show(const QTEGame& game) override;

protected:
    WIDGET(UILabel, descLabel);
    WIDGET(UILabel, labelDamage);  // share of the damage that the robot takes
    WIDGET(UILabel, labelCombo);   // number of attacks that the robot has taken
    WIDGET(UIProgressBar, progressBar);

    int taken_ = 0;
    float value_ = 0, shake_ = 0;
};

class PanelGameQTE : public engine::UIView {
public:
    void Update() override;

private:
    WIDGETS(PanelGameQTEObject, panels);
    WIDGET(SceneObject, objPin);
    WIDGET(UILabel, labelPin);
    WIDGET(UILabel, labelCount);

    int count_ = 0;
};

LAYOUT_CLASS(PanelGameQTESwing);
LAYOUT_CLASS(PanelGameQTEMatch);
LAYOUT_CLASS(PanelGameQTECircle);
LAYOUT_CLASS(PanelGameQTETap);
LAYOUT_CLASS(PanelGameQTE);

using Type = QTEGame::EventType;

namespace {

const Color Right{0.35f, 0.95f, 0.5f}, Good{1, 0.86f, 0.3f}, Wrong{1, 0.35f, 0.3f};
// Half the thickness of the shrinking ring, as a share of its radius. A tap counts as soon as this ring touches its
// target.
constexpr float HalfLine = 0.038f;
constexpr float Shakes = 14, ShakesASecond = 55, FlashSeconds = 0.35f;  // `Shakes` is in units of the screen

void PlaceOn(UISprite& sprite, float at, float size, float length) {
    if (size > 0) sprite.SetSize({size * length, sprite.Size().y});
    sprite.transform().SetLocalPosition({(at - 0.5f) * length, 0, 0});
}

}  // namespace

bool PanelGameQTESwing::Show(const QTEGame& game) {
    auto* meter = dynamic_cast<const QTEMeter*>(&game);
    // While a robot is being counted out there is no bar to tap; the headline says what happens.
    if (!meter || !meter->HasZone()) return false;
    labelDesc->SetText(Localize(game.type == Type::PIN ? "k_TAP_IN_BLUE"
                                : game.isPlayerHeld    ? "k_RING_BRACE"
                                                       : "k_RING_HARDER"));
    SetActive(spriteHitZoneSec, meter->GoodSize() > 0);
    PlaceOn(*spriteHitZone, meter->Zone(), meter->ZoneSize(), METER_LENGTH);
    PlaceOn(*spriteHitZoneSec, meter->Zone() + (meter->ZoneSize() + meter->GoodSize()) / 2, meter->GoodSize(),
            METER_LENGTH);
    PlaceOn(*objMarker, meter->Marker(), 0, METER_LENGTH);
    objMarker->SetColor(!meter->IsOver() ? Color::White : meter->IsHit() ? Right : Wrong);
    ShowResult(*meter);
    return true;
}

void PanelGameQTESwing::ShowResult(const QTEMeter& meter) {
    using Result = QTEGame::EventResult;
    Result result = meter.Result();
    bool isHeld = meter.isPlayerHeld, isPin = meter.type != Type::DAMAGE_BAR;
    bool isShown = meter.IsOver();
    const char* word = result == Result::CRITICAL  ? isPin    ? (isHeld ? "k_CRITICAL_PLAYER" : "k_CRITICAL")
                                                     : isHeld ? "k_QTE_DAMAGEBAR_PERFECTBLOCK"
                                                              : "k_QTE_DAMAGEBAR_PERFECTHIT"
                       : result == Result::SUCCESS ? isPin    ? "k_HIT"
                                                     : isHeld ? "k_QTE_DAMAGEBAR_GOODBLOCK"
                                                              : "k_QTE_DAMAGEBAR_GOODHIT"
                                                   : (isPin ? "k_FAIL" : "k_QTE_DAMAGEBAR_MISS");
    labelResult->SetText(isShown ? Localize(word) : "");
    labelResult->SetColor(result == Result::CRITICAL ? Right : result == Result::SUCCESS ? Good : Wrong);
    int percent = int(std::lround((meter.DamageFactor() - 1) * 100));
    const char* missed = meter.Marker() < meter.Zone() ? "k_RING_EARLY" : "k_RING_LATE";
    labelResultDamage->SetText(
        !isShown       ? ""
        : isPin        ? (meter.IsHit() ? "" : Localize(missed))
        : percent == 0 ? Localize("k_QTE_DAMAGEBAR_NORMALDAMAGE")
                       : Localize(percent > 0 ? "k_QTE_DAMAGEBAR_DAMAGEEXTRA" : "k_QTE_DAMAGEBAR_DAMAGEREDUCED",
                                  std::abs(percent)));
}

static void Pop(const UILabel& label) {
    for (UITween* tween : label.Object().GetAll<UITween>()) tween->Restart();
}

bool PanelGameQTEMatch::Show(const QTEGame& game) {
    auto* match = dynamic_cast<const QTEMatch*>(&game);
    if (!match || match->Row().empty()) return false;
    labelDesc->SetText(Localize(game.type == Type::LADDER_DEFENSE ? "k_RING_PULL_DOWN"
                                : game.isPlayerHeld               ? "k_RING_BREAK_FREE"
                                                                  : "k_RING_KEEP_HOLD"));
    Follow(*match);
    bool isNewRow = lag_ > 0 && match->Next() == 0;
    if (!isNewRow) timeLeft_ = match->TimeLeft();
    barTimer->SetValue(std::lerp(match->TimeLeft(), timeLeft_, isNewRow ? lag_ : 0));
    barTimer->Foreground()->SetColor(!isNewRow ? Color::White : hasFailed_ ? Wrong : Right);
    const std::vector<ANALOG_STATE>& row = match->Row();
    MakeRoom(float(row.size()));
    float shake = match->IsBlocked() ? Shakes * float(std::sin(Time::Unscaled() * ShakesASecond)) : 0;
    for (std::size_t i = 0; i < spriteTarget.size(); ++i) {  // the first sprite shows the arrow that is leaving
        UISprite& arrow = *spriteTarget[i];
        std::size_t index = match->Next() + i - 1;
        bool isLeaving = i == 0, isLeader = i == 1;
        arrow.Object().SetActive(isLeaving ? IsLeaving() : index < row.size());
        if (!arrow.Object().IsActive()) continue;
        ANALOG_STATE way = isLeaving ? leaving_ : row[index];
        arrow.transform().SetLocalPosition({(float(i) - 1 + Slide()) * MATCH_WIDTH + (isLeader ? shake : 0), 0, 0});
        arrow.transform().SetLocalAngles({0, 0, float(int(way) - int(ANALOG_STATE::RIGHT)) * 90});
        arrow.transform().SetLocalScale(glm::vec3(isLeader ? std::lerp(1.3f, 0.8f, Slide()) : isLeaving ? 1.3f : 0.8f));
        arrow.SetColor(isLeaving                        ? (hasFailed_ ? Wrong : Right)
                       : isLeader && match->IsBlocked() ? Wrong
                                                        : Color::White);
    }
    return true;
}

void PanelGameQTEMatch::MakeRoom(float arrows) {
    constexpr float leastArrows = 4;  // the time bar above is as long as four arrows
    float step = MATCH_WIDTH * objRow->transform.LocalScale().x;
    objRow->transform.SetLocalPosition({(2 - arrows) / 2 * step, 0, 0});
    spriteBack->SetSize({(std::max(arrows, leastArrows) + 1.3f) * step, spriteBack->Size().y});
}

static std::string KeyOf(ANALOG_STATE way) {
    constexpr const char* keys[] = {"", "D", "W", "A", "S"};
    return keys[std::size_t(way)];
}

void PanelGameQTEMatch::Follow(const QTEMatch& match) {
    if (match.Gone() < gone_) gone_ = missed_ = 0, lag_ = 0;
    if (std::exchange(gone_, match.Gone()) != match.Gone()) {
        leaving_ = leader_, lag_ = 1;
        hasFailed_ = std::exchange(missed_, match.MissedTurns()) != match.MissedTurns();
    }
    ANALOG_STATE next = match.Next() < match.Row().size() ? match.Row()[match.Next()] : leader_;
    leader_ = next;
    lag_ = std::max(0.0f, lag_ - Time::Delta() / RingNumbers().MATCH_TIME_ANIM);
    ANALOG_STATE told = IsLeaving() ? leaving_ : leader_;
    if (std::exchange(shownKey_, told) != told) keyCap->Show(KeyOf(told));
    keyCap->Get<UIWidget>()->SetAlpha(match.IsBlocked() ? 0.35f : 1);
    keyCap->transform().SetLocalPosition({KEY_AT + (IsLeaving() ? 0 : Slide() * MATCH_WIDTH), 0, 0});
}

// The text that says that the player is too early or too late for this ring, or null.
static const char* FaultOf(const QTECircle& circle) {
    if (circle.IsDone() || circle.IsResting()) return nullptr;
    if (circle.IsPast()) return "k_RING_LATE";
    return circle.IsOver() ? "k_RING_EARLY" : nullptr;
}

static int PercentOf(const ControlsScript& robot) { return int(std::ceil(robot.Health() * 100)); }

static std::string WhatToDo(const QTECircle& circle) {
    const ControlsScript& other = RingMatch::Current()->Opponent();
    bool isClimbing = circle.type == Type::LADDER_OFFENSE;
    if (isClimbing && other.IsBeaten()) return Localize("k_RING_KICK_LAST");
    return Localize(isClimbing ? "k_RING_KICK" : "k_RING_TWIST", PercentOf(other));
}

// How many rings the player has tapped in time, for example "x2", and on a ladder of how many. Empty if there are none
// yet, or if one ring is enough because the opponent has no health left.
static std::string CountOf(const QTECircle& circle) {
    bool isClimbing = circle.type == Type::LADDER_OFFENSE;
    if (!circle.Hits() || (isClimbing && RingMatch::Current()->Opponent().IsBeaten())) return "";
    return isClimbing ? fmt::format("{}/{}", circle.Hits(), circle.Most()) : fmt::format("x{}", circle.Hits());
}

bool PanelGameQTECircle::Show(const QTEGame& game) {
    auto* circle = dynamic_cast<const QTECircle*>(&game);
    if (!circle) return false;
    Flash(*circle);
    bool isTold = flash_ > 0, hasWon = circle->Hits() > 0 && RingMatch::Current()->Opponent().IsBeaten();
    if (hasWon && !isTold) return false;
    auto sizeOf = [&](float radius) { return glm::vec2(radius * 4 * RADIUS_FULL); };
    bool isLast = hasWon || circle->IsDone();
    objKey->SetActive(!isLast);
    labelTap->SetText(isLast ? "" : WhatToDo(*circle));
    const char* fault = FaultOf(*circle);
    labelCombo->SetText(fault ? Localize(fault) : CountOf(*circle));
    labelCombo->SetColor(fault ? Wrong : Color::White);
    if (std::exchange(hits_, circle->Hits()) < circle->Hits()) Pop(*labelCombo);
    meshTarget->SetSize(sizeOf((circle->Target() + QTECircle::Threshold()) * (1 - HalfLine)));
    float radius = isTold ? circle->TappedAt() : circle->IsResting() ? 0.5f : circle->Radius();
    meshCircle->SetSize(sizeOf(radius * (1 + HalfLine)));
    meshCircle->SetColor(fault ? Wrong : isTold ? Right : Color::White);
    meshCircle->SetAlpha(isTold || !circle->IsResting() ? 1 : 0.25f);
    spriteFlash->SetColor(meshCircle->GetColor());
    spriteFlash->SetAlpha(0.7f * flash_);
    spriteFlash->SetSize(sizeOf(circle->TappedAt()) * (2 - flash_));
    return true;
}

void PanelGameQTECircle::Flash(const QTECircle& circle) {
    bool isTapped = std::exchange(taps_, circle.Taps()) < circle.Taps();
    flash_ = isTapped ? 1 : std::max(0.0f, flash_ - Time::Delta() / FlashSeconds);
}

bool PanelGameQTETap::Show(const QTEGame& game) {
    auto* tap = dynamic_cast<const QTETap*>(&game);
    if (!tap) return false;
    descLabel->SetText(Localize("k_RING_HARDEN"));
    progressBar->SetValue(tap->Value());
    labelDamage->SetText(fmt::format("{}%", int(tap->DamageFactor() * 100)));
    labelCombo->SetText(tap->taken ? fmt::format("x{}", tap->taken) : "");
    if (std::exchange(taken_, tap->taken) < tap->taken) Pop(*labelCombo);
    if (std::exchange(value_, tap->Value()) < tap->Value()) Pop(*labelDamage), shake_ = 1;
    shake_ = std::max(0.0f, shake_ - Time::Delta() / FlashSeconds);
    progressBar->SetPlace({shake_ * Shakes * float(std::sin(Time::Unscaled() * ShakesASecond)), 0});
    return true;
}

static const char* Headline(const RingMatch& match) {
    const RingExchange& exchange = match.Exchange();
    if (const QTEGame* game = exchange.Game()) {
        auto* arrows = exchange.GameAs<QTEMatch>();
        if (arrows && arrows->Row().empty()) return "k_RING_HOLD_ENDS";
        if (game->type == Type::LADDER_OFFENSE) return "k_RING_CLIMB";
        if (game->type == Type::LADDER_DEFENSE) return "k_RING_CLIMBS";
        if (game->type == Type::SUBMISSION) return game->isPlayerHeld ? "k_RING_YOU_HAVE" : "k_RING_HE_HAS";
    }
    if (!exchange.IsPinning()) return nullptr;
    if (exchange.IsKickedOut()) return "k_RING_KICKED_OUT";
    bool isHeld = exchange.Held() == &match.Player();
    if (exchange.IsLastChance()) return isHeld ? "k_PIN_MOMENT_LASTCHANCE" : "k_PIN_MOMENT_LASTCHANCE_OPP";
    if (!exchange.Held()->IsBeaten()) return isHeld ? "k_RING_PINNED" : "k_PIN_MOMENT";
    if (!isHeld) return "k_RING_COUNTS";
    return match.Player().LastChanceNum() > 0 ? "k_RING_AT_TWO" : "k_RING_COUNTED";
}

void PanelGameQTE::Update() {
    RingMatch* match = RingMatch::Current();
    const QTEGame* game = match && !match->IsDecided() ? match->Exchange().Game() : nullptr;
    for (auto& panel : panels) {
        const bool wasShown = panel->Object().IsActive(), isShown = game && panel->Show(*game);
        panel->Object().SetActive(isShown);
        if (isShown && !wasShown) PanelGameCinematicEvents::OnCaptionOverEvent();  // the game's text is in its place
    }
    if (auto* eye = FightEye::Current()) eye->LeaveRoomForRings(game && dynamic_cast<const QTECircle*>(game));
    const char* headline = match && !match->IsDecided() ? Headline(*match) : nullptr;
    objPin->SetActive(headline);
    if (!headline) return;
    labelPin->SetText(Localize(headline, PercentOf(*match->Exchange().Held())));
    int count = match->Exchange().IsKickedOut() ? 0 : match->Exchange().Count();
    labelCount->SetText(count ? std::to_string(count) : "");
    if (std::exchange(count_, count) != count && count) Pop(*labelCount);
}
