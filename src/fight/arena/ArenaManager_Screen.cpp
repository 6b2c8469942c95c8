#include <glm/common.hpp>

#include "engine/render/Drawable.h"
#include "engine/render/Font.h"
#include "engine/render/Material.h"
#include "engine/render/Picture.h"
#include "engine/render/Texture.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Time.h"
#include "engine/widgets/UITween.h"
#include "fight/arena/ArenaManager.h"

// The big screen: pictures that spring into place, counts, and short texts.
namespace {

constexpr std::string_view Place = "_MainTexScaleOffset";

float Even(float t) { return t; }
float Elastic(float t) {
    return t <= 0 || t >= 1 ? std::min(std::max(t, 0.0f), 1.0f)
                            : std::pow(2.0f, -10 * t) * std::sin((t - 0.075f) * 6.2831853f / 0.3f) + 1;
}
float Bounce(float t) { return engine::Eased(engine::Ease::Bounce, t); }

}  // namespace

ArenaManager::Picture ArenaManager::ScreenPicture() const { return m_mainScreen ? m_mainScreen->material : nullptr; }

void ArenaManager::Show(const Picture& picture) {
    if (m_mainScreen && picture) m_mainScreen->material = picture;
}

void ArenaManager::Tween(const std::string& name, float seconds, float (*ease)(float),
                         std::function<void(float)> step) {
    RestartRoutine(name, RunTween(seconds, ease, std::move(step)));
}

Routine ArenaManager::RunTween(float seconds, float (*ease)(float), std::function<void(float)> step) {
    for (float time = 0; time < seconds; time += Time::UnscaledDelta()) {
        step(ease(time / seconds));
        co_await NextFrame();
    }
    step(1);
}

void ArenaManager::ScaleFrom(glm::vec4 from, glm::vec4 to, float seconds, float (*ease)(float)) {
    Picture picture = ScreenPicture();
    if (!picture) return;
    Tween("ScreenPlace", seconds, ease, [picture, from, to](float t) { picture->Set(Place, glm::mix(from, to, t)); });
}

void ArenaManager::SetBigScreenFade(float alpha) { engine::Material::SetGlobal("_BigScreenFade", alpha); }

void ArenaManager::SetBigScreenTextFade(float alpha) {
    if (Picture picture = ScreenPicture()) picture->Set("_Color", picture->GetColor("_Color").WithAlpha(alpha));
}

void ArenaManager::OnSetBigScreen(BigScreenState newState, bool force) {
    using enum BigScreenState;
    if (!force && (newState == m_bigScreenState || (m_bigScreenState == LADDER && newState != DEFAULT))) return;
    StopRoutine("DelayedSetBigScreenTextFade");
    auto fade = [this](float seconds) {
        Tween("ScreenFade", seconds, Even, [this](float t) { SetBigScreenFade(1 - t); });
    };
    auto place = [this] {
        return ScreenPicture() ? ScreenPicture()->GetVector(Place, {1, 1, 0, 0}) : glm::vec4(1, 1, 0, 0);
    };
    if (newState >= PLAYER1_0 && newState <= PLAYER2_2) {
        Show(ScreenMats[std::size_t(int(newState) - int(PLAYER1_0))]);
        ScaleFrom(place() + glm::vec4(0.2f, 0.2f, 0, 0), place(), 2, Elastic);
        if (!force) fade(1.5f);
    } else if (newState == REVERSAL1 || newState == REVERSAL2) {
        Show(newState == REVERSAL1 ? m_screenReversalP1 : m_screenReversalP2);
        ScaleFrom(place() + glm::vec4(0, 0, newState == REVERSAL1 ? 0.5f : -0.5f, 0), place(), 1.5f, Elastic);
        fade(1.5f);
        if (m_mainScreenGlow && m_mainScreenGlow->IsActive()) {
            engine::Material::SetGlobal("_BigScreenFadeColor", {0, 0, 0, 1});
            m_mainScreenGlow->SetActive(false);
        }
    } else if (newState == TANDEMTAG || newState == LADDER) {
        Show(newState == TANDEMTAG ? m_screenTandemTag : m_screenLadder);
        ScaleFrom({5, 5, 0, 0}, {1, 1, 0, 0}, 1.2f, Bounce);
        fade(1);
    } else {
        StopRoutine("ScreenPlace"), StopRoutine("ScreenFade");
        if (m_screenDefault)
            m_screenDefault->SetTexture("_MainTex", m_screenDefaultTex).Set(Place, m_screenDefaultScale);
        Show(m_screenDefault);
        SetBigScreenFade(0);
    }
    SetBigScreenTextFade(1);
    m_bigScreenState = newState;
}

void ArenaManager::OnSetBigScreenCount(int count) {
    Picture picture = ScreenPicture();
    if (!picture) return;
    if (count < 1) ScaleFrom({0, 0, 0, 0}, {1.15f, 2, 0, 0}, 0.6f, Bounce);
    else ScaleFrom({1.925f, 2.5f, 0, 0}, {0.425f, 1, 0, 0}, 0.4f, Bounce);
    auto shown = std::size_t(std::max(count, 0));
    if (shown < m_pinCountTex.size()) picture->SetTexture("_MainTex", m_pinCountTex[shown]);
}

void ArenaManager::OnSetBigScreenText(const std::string& text, const Color& color, float delay, float length) {
    StopRoutine("DelayedSetBigScreenTextFade");
    RestartRoutine("DelayedSetBigScreenText", DelayedSetBigScreenText(text, color, delay, length));
}

Routine ArenaManager::DelayedSetBigScreenText(std::string text, Color color, float delay, float length) {
    co_await Seconds(delay);
    StopRoutine("DelayedSetBigScreenTextFade");
    co_await EndOfFrame();
    if (Picture picture = ScreenPicture()) {
        constexpr int width = 512, height = 256;
        Picture::element_type& shown = *picture;
        engine::Picture letters = engine::Font::Find("BebasNeue-Bold")->Paint(text, 130), plate(width, height);
        for (int y = 0; y < letters.Height(); ++y)
            for (int x = 0; x < letters.Width(); ++x)
                plate.Blend(x + (width - letters.Width()) / 2, y + (height - letters.Height()) / 2,
                            letters.Get(x, y) * color);
        shown.SetTexture("_MainTex", Make<engine::Texture>(std::move(plate)));
        SetBigScreenTextFade(1);
        ScaleFrom({2, 2.5f, 0, 0}, {1, 1.5f, 0, 0}, 0.4f, Bounce);
    }
    co_await Seconds(length);
    StartRoutine("DelayedSetBigScreenTextFade", DelayedSetBigScreenTextFade(1));
}

// The text goes, and the default picture comes.
Routine ArenaManager::DelayedSetBigScreenTextFade(float duration) {
    for (float time = duration; time > 0; time -= Time::Delta()) {
        SetBigScreenTextFade(time / duration);
        co_await NextFrame();
    }
    if (Picture picture = ScreenPicture()) picture->SetTexture("_MainTex", m_screenDefaultTex);
    if (m_screenDefaultTex) {
        if (Picture picture = ScreenPicture()) picture->Set(Place, m_screenDefaultScale);
        for (float time = 0; time < duration; time += Time::Delta()) {
            SetBigScreenTextFade(time / duration);
            co_await NextFrame();
        }
    }
    SetBigScreenTextFade(1);
}

void ArenaManager::OnBigScreenShatter(bool) {
    if (Picture picture = ScreenPicture(); picture && m_MainScreenShatterTexture)
        picture->SetTexture("_ShatterTex", m_MainScreenShatterTexture);
}

void ArenaManager::AddGlow(const Picture& mat) {
    if (!mat || !Resources::Has<engine::Texture>("21_BigScreen/Vignette_Glow")) return;
    mat->SetTexture("_EffectsLayer4Tex", Resources::Load<engine::Texture>("21_BigScreen/Vignette_Glow"));
    mat->Set("_EffectsLayer4Color", Color::White).Set("_EffectsLayer4ScaleOffset", glm::vec4(1, 1, 0, 0));
}
