#pragma once
namespace engine {

struct SceneLook;
struct View;

class Sky {
public:
    void Draw(const View& view, const SceneLook& look, int noise);  // `noise` is the texture slot of the 3D noise

private:
    void DrawSky(const View& view, const SceneLook& look, int noise);
    void DrawBackdrop(const View& view);
    unsigned programs_[2] = {0, 0};
    unsigned backdrop_ = 0;
    unsigned array_ = 0, epoch_ = 0;
};

}  // namespace engine
