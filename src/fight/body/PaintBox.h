#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/render/Material.h"

namespace engine {
struct TextLine;
}

// The paints of one robot or arena, by name.
class PaintBox {
public:
    explicit PaintBox(std::string owner) : owner_(std::move(owner)) {}

    void Add(const std::string& name, const Color& color, float metal, float rough);
    // "paint NAME #RRGGBB metal=0.2 rough=0.4 wear= dirt= pattern= scale= second=#.. glow=": false with what is wrong.
    bool Read(const engine::TextLine& line, std::string& wrong);
    // With letters on it when there are some; of "ONE|TWO" one after the other is shown. An unknown paint is logged and
    // gives the first one.
    Ptr<engine::Material> Find(const std::string& name, const std::string& letters = "");
    const std::map<std::string, Ptr<engine::Material>, std::less<>>& All() const { return paints_; }

    void Step(double seconds);  // signs of several cells go on

private:
    struct Sheet {
        Ptr<engine::Material> paint;
        int cells = 1, shown = 0;
    };
    Ptr<engine::Material> MakeSign(const engine::Material& paint, const std::string& letters);
    std::vector<Sheet> sheets_;
    std::string owner_;
    std::map<std::string, Ptr<engine::Material>, std::less<>> paints_;
};
