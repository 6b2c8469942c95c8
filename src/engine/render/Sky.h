#pragma once
namespace engine {

struct SceneLook;
struct View;

// What is seen where nothing stands, if the place has a sky: its colours from the horizon up, clouds, stars, a moon.
class Sky {
public:
    void Draw(const View& view, const SceneLook& look, int noise);  // the slot of the soft noise

private:
    void DrawSky(const View& view, const SceneLook& look, int noise);
    void DrawBackdrop(const View& view);
    unsigned programs_[2] = {0, 0};  // the second one for plain pictures
    unsigned backdrop_ = 0;
    unsigned array_ = 0, epoch_ = 0;
};

}  // namespace engine
