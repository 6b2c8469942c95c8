#include "ui/animators/UVAnim.h"

#include "engine/scene/Time.h"
#include "engine/widgets/UITexture.h"

LAYOUT_CLASS(UVAnim);

void UVAnim::Update() {
    auto* texture = Get<UITexture>();
    if (!texture) return;
    UIRect region = texture->Region();
    float x = region.left + animRate.x * Time::Delta(), y = region.bottom + animRate.y * Time::Delta();
    if (x > 1) x = -1;
    else if (x < -1) x = 1;
    if (y > 0) y = -1;
    else if (y < -1) y = 0;
    texture->SetRegion({x, y, x + region.Width(), y + region.Height()});
}
