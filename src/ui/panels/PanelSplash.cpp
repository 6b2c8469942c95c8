#include "ui/panels/PanelSplash.h"

#include <cmath>

#include "config/Localization.h"
#include "engine/net/Http.h"
#include "engine/scene/Time.h"
#include "engine/widgets/UITween.h"

LAYOUT_CLASS(PanelSplash);

float PanelSplash::Progress = 0;

void PanelSplash::PrepareEnablePanel(bool) {
    Progress = 0;
    ResetBars();
    StopAllRoutines();
    StartRoutine("DelayedUpdateProgress", DelayedUpdateProgress());
}

void PanelSplash::ResetBars() {
    widgetBars->SetAlpha(1);
    labelIntro->SetAlpha(1);
    for (auto& bar : spriteBars) {
        bar->SetColor(colorInactive);
        bar->transform().SetLocalScale({1, 1, 1});
    }
}

void PanelSplash::ToggleBar(UISprite& bar) {
    bar.SetColor(colorActive);
    bar.transform().SetLocalScale({1.1f, 1.1f, 1});
    engine::TweenScale::Begin(&bar.Object(), 0.125f, 1);
}

Routine PanelSplash::DelayedUpdateProgress() {
    std::size_t shown = 0;
    double since = Time::Wall();
    while (Progress < 1) {
        if (Time::Wall() > since + 3 && Http::Pending()) labelIntro->SetText(Localize("k_LOADING_SERVICE"));
        auto target = std::size_t(std::floor(Progress * float(spriteBars.size())));
        while (shown < target && Progress < 1) {
            ToggleBar(*spriteBars[shown++]);
            since = Time::Wall();
            co_await RealSeconds(0.025);
        }
        co_await NextFrame();
    }
}
