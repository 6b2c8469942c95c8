#include "ui/panels/PanelHeaderObject.h"

#include <cmath>

LAYOUT_CLASS(PanelHeaderObject);

void PanelHeaderObject::Start() {
    if (!headerInit) RefreshHeader(WIDTH_MAX, 0);
}

void PanelHeaderObject::SetHeader(const std::string& t, int min, float offset) {
    label->SetText(t);
    EnableHeader();
    RefreshHeader(min, offset);
    headerInit = true;
}

void PanelHeaderObject::RefreshHeader(int min, float off) {
    label->SetFit(Fit::Free);
    if (label->Width() >= float(min)) {
        label->SetFit(Fit::Shrink);
        label->SetSize({min, label->LineHeight()});
    }
    float width = label->Width(), x = label->Place().x;
    spriteLeft->SetPlace({x - width / 2, spriteLeft->Place().y});
    spriteRight->SetPlace({x + width / 2, spriteRight->Place().y});
    float room = spriteBkg->Width() - width - (off > 0 ? 2 * off : 2 * WIDTH_OFFSET);
    bool fits = room > WIDTH_MIN;
    SetActive(spriteLeft, fits), SetActive(spriteRight, fits);
    if (fits) spriteLeft->SetWidth(std::ceil(room / 2)), spriteRight->SetWidth(std::ceil(room / 2));
}
