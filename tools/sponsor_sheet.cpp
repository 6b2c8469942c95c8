// Shows a sponsor's film as a sheet of pictures with their texts: sponsor_sheet OUT.png NAME [EVERY [QUALITY]]
#include <chrono>
#include <cstdio>

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/render/Font.h"
#include "engine/render/Picture.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "shop/adverts/SponsorFilm.h"

namespace {

constexpr int Columns = 4, Width = 480, Height = 270;

void Write(Picture& sheet, const std::string& text, int left, int top) {
    if (text.empty()) return;
    Picture letters = Font::Default()->Paint(text, 19);
    int from = left + (Width - letters.Width()) / 2, down = top + Height - 30;
    for (int y = -5; y < letters.Height() + 5; ++y)
        for (int x = -9; x < letters.Width() + 9; ++x) sheet.Blend(from + x, down + y, Color{0, 0, 0, 0.6f});
    for (int y = 0; y < letters.Height(); ++y)
        for (int x = 0; x < letters.Width(); ++x) sheet.Blend(from + x, down + y, letters.Get(x, y));
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 3) return std::puts("sponsor_sheet OUT.png NAME [EVERY [QUALITY]]"), 2;
    Window::Options options;
    options.offscreen = true;
    if (!Window::Open(options)) return 1;
    float every = count > 3 ? ParseFloat(arguments[3], 0.5f) : 0.5f;
    Renderer::SetQuality(Renderer::Quality(count > 4 ? ParseInt(arguments[4], 1) : 1));
    auto begin = std::chrono::steady_clock::now();
    auto* film = SceneObject::New("Film")->Add<SponsorFilm>(arguments[2]);
    std::chrono::duration<double, std::milli> build = std::chrono::steady_clock::now() - begin;
    engine::RunFrames(1);
    std::printf("built in %.0f ms\n", build.count());
    int shots = int(film->Length() / every), taken = 0;
    Picture sheet(Columns * Width, (shots + Columns - 1) / Columns * Height);
    while (taken < shots) {
        engine::RunFrames(1);
        if (film->Seconds() < (float(taken) + 0.5f) * every) continue;
        Window::DrawFrame();
        int left = taken % Columns * Width, top = taken / Columns * Height;
        sheet.Put(Window::Capture().Resized(Width, Height), left, top);
        Write(sheet, Localize(film->Sentence()), left, top);
        ++taken;
    }
    auto written = sheet.Write(arguments[1]);
    engine::Reset();
    Window::Close();
    return written ? 0 : (std::puts(written.Error().c_str()), 1);
}
