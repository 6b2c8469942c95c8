#include "ui/widgets/NewsBadge.h"

#include <algorithm>

LAYOUT_CLASS(NewsBadge);

void NewsBadge::Show(int count) {
    _count = count;
    Object().SetActive(count != 0);
    objDot->SetActive(count < 0);
    SetActive(spriteBadge, count > 0);
    labelBadge->SetText(count > 99 ? "99+" : count > 0 ? std::to_string(count) : "");
    spriteBadge->SetWidth(std::max(spriteBadge->Height(), labelBadge->PrintedSize().x + 18));
}
