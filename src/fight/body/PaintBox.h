#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/render/Material.h"

namespace engine {
struct TextLine;
}

class PaintBox {
public:
    explicit PaintBox(std::string owner) : owner_(std::move(owner)) {}

    void Add(const std::string& name, const Color& color, float metal, float rough);
    // Reads "paint NAME #RRGGBB metal=0.2 rough=0.4 ..", whose words docs/bodies.md lists. Returns false if a word is
    // wrong; `wrong` is that word.
    bool Read(const engine::TextLine& line, std::string& wrong);
    // With `letters`, returns a sign with this text. For "ONE|TWO" it shows one text after the other. For an unknown
    // paint, logs an error and returns the first one.
    Ptr<engine::Material> Find(const std::string& name, const std::string& letters = "");
    const std::map<std::string, Ptr<engine::Material>, std::less<>>& All() const { return paints_; }

    void Step(double seconds);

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
