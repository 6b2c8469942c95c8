#include "fight/arena/ArenaScreen.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Font.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Picture.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/Time.h"

ArenaScreen::ArenaScreen(glm::vec2 size)
    : face_(Mesh::Quad(size)),
      frame_(Mesh::RoundedBox({size.x + 0.3f, size.y + 0.3f, 0.3f}, 0.06f, 1)),
      live_(engine::Material::Make("screen", {0.85f, 0.9f, 1})),
      words_(engine::Material::Make("screenwords", {1, 0.75f, 0.2f})),
      edge_(engine::Material::Make("screenframe", {0.1f, 0.1f, 0.12f}, 0.6f, 0.5f)) {
    live_->Set("_Unlit", 1);
    words_->Set("_Unlit", 1);
}

// Letters as lamps: one dark plate with the words in the middle of it.
void ArenaScreen::ShowText(const std::string& text, float seconds) {
    engine::Picture letters = Font::Find("BebasNeue-Bold")->Paint(text, 150);
    if (letters.IsEmpty()) return;
    int width = std::max(512, letters.Width() + 80), height = std::max(width * 9 / 16, letters.Height() + 40);
    engine::Picture plate(width, height, {0.02f, 0.02f, 0.03f});
    int left = (width - letters.Width()) / 2, top = (height - letters.Height()) / 2;
    for (int y = 0; y < letters.Height(); ++y)
        for (int x = 0; x < letters.Width(); ++x) plate.Blend(left + x, top + y, letters.Get(x, y));
    words_->SetTexture("_MainTex", Make<engine::Texture>(std::move(plate)));
    wordsEnd_ = Time::Now() + seconds;
}

void ArenaScreen::AddTo(engine::DrawList& list) {
    const glm::mat4& at = transform().World();
    bool words = Time::Now() < wordsEnd_;
    if (!words) {
        auto last = Renderer::LastPicture();
        if (!last) return list.Add(*frame_, *edge_, at, Color::White, Color::Clear, false);
        live_->SetTexture("_MainTex", last);
    }
    list.Add(*face_, words ? *words_ : *live_, glm::translate(at, {0, 0, 0.17f}), Color::White, Color::Clear, false);
    list.Add(*frame_, *edge_, at, Color::White, Color::Clear, false);
}
