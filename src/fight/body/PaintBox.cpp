#include "fight/body/PaintBox.h"

#include <algorithm>
#include <cmath>
#include <glm/glm.hpp>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/render/Font.h"
#include "engine/render/Picture.h"
#include "engine/render/Texture.h"
#include "engine/widgets/LineText.h"

void PaintBox::Add(const std::string& name, const Color& color, float metal, float rough) {
    paints_[name] = Material::Make(owner_ + "_" + name, color, metal, rough);
}

bool PaintBox::Read(const engine::TextLine& line, std::string& wrong) {
    if (!paints_.contains(line.Word(1))) Add(line.Word(1), Color::White, 0.1f, 0.5f);
    Material& paint = *paints_.at(line.Word(1));
    Color color;
    // A new colour also removes the glow, so that an outfit's paint doesn't glow because the robot's did.
    if (Color::Parse(line.Word(2), color)) {
        paint.Set("_Color", color);
        if (paint.Has("_Emission")) paint.Set("_Emission", glm::vec4(0, 0, 0, 1));
    }
    static const std::map<std::string_view, std::string_view> words = {
        {"metal", "_Metal"},     {"rough", "_Rough"},        {"wear", "_Wear"},     {"dirt", "_Dirt"},
        {"pattern", "_Pattern"}, {"scale", "_PatternScale"}, {"mirror", "_Mirror"}, {"unlit", "_Unlit"},
        {"soft", "_Soft"},       {"additive", "_Additive"},  {"blend", "_Blend"}};
    for (auto& [key, value] : line.values) {
        float number = 0;
        glm::vec4 run(0);
        if (key == "scroll" && engine::ReadNumbers(value, &run.x, 2)) {
            paint.Set("_Scroll", run);
            continue;
        }
        if (key == "second" && Color::Parse(value, color)) {
            paint.Set("_SecondColor", color);
            continue;
        }
        if (!engine::ReadNumbers(value, &number, 1)) return wrong = key + "=" + value, false;
        if (key == "glow") {
            Color shown = paint.GetColor("_Color");
            glm::vec3 shine = glm::pow(glm::vec3(shown.r, shown.g, shown.b), glm::vec3(2.2f)) * number;
            paint.Set("_Emission", glm::vec4(shine, 1));
            if (number > 0) paint.Set("_Color", Color{0.02f, 0.02f, 0.02f});
        } else if (auto known = words.find(key); known != words.end()) {
            paint.Set(known->second, number);
        } else {
            return wrong = key, false;
        }
    }
    return true;
}

Ptr<engine::Material> PaintBox::Find(const std::string& name, const std::string& letters) {
    auto found = paints_.find(name);
    if (found == paints_.end()) {
        Log::Error("Bodies", "{}: no paint {}", owner_, name);
        found = paints_.begin();
    }
    if (letters.empty()) return found->second;
    Ptr<engine::Material>& sign = paints_[name + " " + letters];
    if (!sign) sign = MakeSign(*found->second, letters);
    return sign;
}

Ptr<engine::Material> PaintBox::MakeSign(const engine::Material& paint, const std::string& letters) {
    std::vector<engine::Picture> cells;
    int width = 0, height = 0;
    for (const std::string& cell : Split(letters, '|')) {
        cells.push_back(Font::Find("BebasNeue-Bold")->Paint(cell, 120));
        width = std::max(width, cells.back().Width()), height = std::max(height, cells.back().Height());
    }
    bool runs = paint.Has("_Scroll");
    if (runs) width += height;
    engine::Picture sheet(width * int(cells.size()), height);
    for (std::size_t i = 0; i < cells.size(); ++i) sheet.Put(cells[i], int(i) * width, height - cells[i].Height());
    auto sign = Make<engine::Material>(paint);
    auto wrap = runs ? engine::Texture::Wrap::Repeat : engine::Texture::Wrap::Clamp;
    sign->SetTexture("_MainTex", Make<engine::Texture>(std::move(sheet), wrap));
    if (cells.size() < 2) return sign;
    sign->Set("_MainTexScaleOffset", glm::vec4(1.0f / float(cells.size()), 1, 0, 0));
    sheets_.push_back({sign, int(cells.size())});
    return sign;
}

void PaintBox::Step(double seconds) {
    constexpr double cellSeconds = 0.25;
    for (Sheet& sheet : sheets_) {
        int now = int(std::fmod(seconds / cellSeconds, sheet.cells));
        if (std::exchange(sheet.shown, now) == now) continue;
        sheet.paint->Set("_MainTexScaleOffset",
                         glm::vec4(1.0f / float(sheet.cells), 1, float(now) / float(sheet.cells), 0));
    }
}
