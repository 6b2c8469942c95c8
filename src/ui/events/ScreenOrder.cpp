#include "ui/events/ScreenOrder.h"

#include <algorithm>
#include <vector>

#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "engine/widgets/LayoutHost.h"
#include "ui/events/FightEffectEvents.h"
#include "ui/events/TutorialEvents.h"

namespace {

// When the last blow of a fight has been shown, in unscaled time. Popups and messages wait until then.
double knockOutEnds = 0;
[[maybe_unused]] const bool watchesFights =
    (FightEffectEvents::OnLastBlow.Add([](auto*, float seconds) { knockOutEnds = Time::Unscaled() + seconds; }),
     engine::OnReset([] { knockOutEnds = 0; }), true);

[[maybe_unused]] const bool namesDepths =
    (LayoutHost::SetDepths([](std::string_view name) {
         auto* layer = EnumTableOf(eLayer{}).Find(name);
         return layer ? std::optional(DepthOf(eLayer(layer->value))) : std::nullopt;
     }),
     true);

struct Attention {
    eLayer layer;
    bool (*isHeld)();
};
std::vector<Attention>& Attentions() {  // filled before main begins
    static std::vector<Attention> all{{eLayer::KNOCK_OUT, [] { return Time::Unscaled() < knockOutEnds; }},
                                      {eLayer::LESSON, [] { return TutorialEvents::Active(); }}};
    return all;
}

}  // namespace

bool MayShow(eLayer layer) {
    return std::ranges::none_of(Attentions(), [=](auto& other) { return other.layer > layer && other.isHeld(); });
}

bool HasAttention(eLayer layer, bool (*isHeld)()) {
    Attentions().push_back({layer, isHeld});
    return true;
}

float SecondsToRead(std::string_view text) {
    constexpr float Letter = 0.05f;
    return Letter * float(text.size());
}

int DepthOf(eLayer layer) { return Number(layer) * 10 + 1; }
