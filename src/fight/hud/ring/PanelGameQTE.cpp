#include "fight/hud/ring/PanelGameQTE.h"

#include "config/Localization.h"
#include "fight/FightTypes.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/games/QTECircle.h"
#include "fight/ring/games/QTEMatch.h"
#include "fight/ring/games/QTEMeter.h"
#include "fight/ring/games/QTETap.h"

LAYOUT_CLASS(PanelGameQTESwing);
LAYOUT_CLASS(PanelGameQTEMatch);
LAYOUT_CLASS(PanelGameQTECircle);
LAYOUT_CLASS(PanelGameQTETap);
LAYOUT_CLASS(PanelGameQTE);

using Type = QTEGame::EventType;

namespace {

const Color Done{0.35f, 0.95f, 0.5f}, Wrong{1, 0.35f, 0.3f};

void PlaceOn(UISprite& sprite, float at, float size, float length) {
    if (size > 0) sprite.SetSize({size * length, sprite.Size().y});
    sprite.transform().SetLocalPosition({(at - 0.5f) * length, 0, 0});
}

}  // namespace

bool PanelGameQTESwing::Show(const QTEGame& game) {
    auto* meter = dynamic_cast<const QTEMeter*>(&game);
    if (!meter) return false;
    labelDesc->SetText(Localize(game.type == Type::PIN_FORCE_END
                                    ? (game.isPlayerHeld ? "k_RING_COUNTED" : "k_RING_SLAP")
                                : game.type == Type::PIN ? "k_TAP_IN_BLUE"
                                : game.isPlayerHeld      ? "k_RING_BRACE"
                                                         : "k_RING_HARDER"));
    SetActive(spriteHitZone, meter->HasZone());
    SetActive(spriteHitZoneSec, meter->HasZone() && meter->GoodSize() > 0);
    PlaceOn(*spriteHitZone, meter->Zone(), meter->ZoneSize(), METER_LENGTH);
    PlaceOn(*spriteHitZoneSec, meter->Zone() + (meter->ZoneSize() + meter->GoodSize()) / 2, meter->GoodSize(),
            METER_LENGTH);
    PlaceOn(*objMarker, meter->Marker(), 0, METER_LENGTH);
    objMarker->SetColor(!meter->IsOver() ? Color::White : meter->IsHit() ? Done : Wrong);
    return true;
}

bool PanelGameQTEMatch::Show(const QTEGame& game) {
    auto* match = dynamic_cast<const QTEMatch*>(&game);
    if (!match) return false;
    labelDesc->SetText(Localize(game.type == Type::LADDER_DEFENSE ? "k_RING_PULL_DOWN"
                                : game.isPlayerHeld               ? "k_RING_BREAK_FREE"
                                                                  : "k_RING_KEEP_HOLD"));
    barTimer->SetValue(match->TimeLeft());
    for (std::size_t i = 0; i < spriteTarget.size(); ++i) {
        UISprite& arrow = *spriteTarget[i];
        std::size_t index = match->Next() + i;
        arrow.Object().SetActive(index < match->Row().size());
        if (index >= match->Row().size()) continue;
        arrow.transform().SetLocalPosition({float(i) * MATCH_WIDTH, 0, 0});
        arrow.transform().SetLocalAngles({0, 0, float(int(match->Row()[index]) - int(ANALOG_STATE::RIGHT)) * 90});
        arrow.transform().SetLocalScale(glm::vec3(i == 0 ? 1.3f : 0.8f));
        arrow.SetColor(i == 0 && match->IsBlocked() ? Wrong : Color::White);
    }
    return true;
}

bool PanelGameQTECircle::Show(const QTEGame& game) {
    auto* circle = dynamic_cast<const QTECircle*>(&game);
    if (!circle) return false;
    auto sizeOf = [&](float radius) { return glm::vec2(radius * 4 * RADIUS_FULL); };
    labelTap->SetText(Localize(game.type == Type::LADDER_OFFENSE ? "k_RING_STRIKE_DOWN" : "k_RING_TWIST"));
    labelCombo->SetText(circle->Hits() ? fmt::format("x{}", circle->Hits()) : "");
    meshCircle->SetSize(sizeOf(circle->IsResting() ? 0.5f : circle->Radius()));
    meshCircle->SetAlpha(circle->IsResting() ? 0.25f : 1);
    meshTarget->SetSize(sizeOf(circle->Target()));
    return true;
}

bool PanelGameQTETap::Show(const QTEGame& game) {
    auto* tap = dynamic_cast<const QTETap*>(&game);
    if (!tap) return false;
    descLabel->SetText(Localize("k_RING_HARDEN"));
    progressBar->SetValue(tap->Value());
    return true;
}

void PanelGameQTE::Update() {
    RingMatch* match = RingMatch::Current();
    const QTEGame* game = match && !match->IsDecided() ? match->Exchange().Game() : nullptr;
    for (auto& panel : panels) panel->Object().SetActive(game && panel->Show(*game));
    bool isPinning = match && match->Exchange().IsPinning();
    objPin->SetActive(isPinning);
    if (!isPinning) return;
    bool isHeld = match->Exchange().Held() == &match->Player();
    bool isLast = match->Exchange().IsLastChance();
    labelPin->SetText(Localize(isLast ? (isHeld ? "k_PIN_MOMENT_LASTCHANCE" : "k_PIN_MOMENT_LASTCHANCE_OPP")
                                      : (isHeld ? "k_RING_PINNED" : "k_PIN_MOMENT")));
    int count = match->Exchange().Count();
    labelCount->SetText(count ? std::to_string(count) : "");
    if (std::exchange(count_, count) != count && count)
        for (UITween* tween : labelCount->Object().GetAll<UITween>()) tween->Restart();
}
