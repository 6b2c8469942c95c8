#include "screens/home/PanelPopupMoreGames.h"

#include <algorithm>

#include "engine/render/Window.h"
#include "engine/scene/Loop.h"

LAYOUT_CLASS(ButtonMoreGames);
LAYOUT_CLASS(PanelPopupMoreGames);

std::vector<Ptr<UIFeed>> ButtonMoreGames::feeds;
[[maybe_unused]] static const bool forgetsGames = (engine::OnReset([] { ButtonMoreGames::feeds.clear(); }), true);

Routine ButtonMoreGames::Cycle() {
    for (;; co_await RealSeconds(5)) {
        if (feeds.empty()) continue;
        index = (index + 1) % int(feeds.size());
        buttonTex->SetPicture(feeds[std::size_t(index)]->newFeed->GetThumbnailImage());
    }
}

void ButtonMoreGames::OnButton_MoreGames() { PanelPopupMoreGames::Open(index); }

void PanelPopupMoreGames::Open(int page) {
    const auto& games = ButtonMoreGames::feeds;
    if (games.empty() || !PopupManager::Instance) return;
    auto& popup = PopupManager::Open<PanelPopupMoreGames>();
    popup.m_feeds = games;
    popup.ShowPage(std::clamp(page, 0, int(games.size()) - 1));
}

void PanelPopupMoreGames::Bound() {
    PopUpBase::Bound();
    textureGame->Object().GetOrAdd<UICollider>()->OnSwipe.Add(
        this, [this](int way) { way < 0 ? OnButton_Next() : OnButton_Prev(); });
}

void PanelPopupMoreGames::ShowPage(int page) {
    index = page;
    const UIFeed& game = *m_feeds[std::size_t(page)];
    labelTitle->SetText(UILabel::Plain(game.text));
    textureGame->SetPicture(game.newFeed->GetBannerImage());
    const int count = int(spriteMarkers.size());  // if there are more games than dots, the last dot stands for the rest
    for (int i = 0; i < count; ++i) {
        spriteMarkers[std::size_t(i)]->Object().SetActive(i < int(m_feeds.size()));
        spriteMarkers[std::size_t(i)]->SetAlpha(i == std::min(page, count - 1) ? 1 : 0.25f);
    }
    gridContentMarkers->Reposition();
    widgetContentPrev->SetActive(page > 0);
    widgetContentNext->SetActive(page + 1 < int(m_feeds.size()));
}

void PanelPopupMoreGames::OnButton_Prev() {
    if (index > 0) ShowPage(index - 1);
}
void PanelPopupMoreGames::OnButton_Next() {
    if (index + 1 < int(m_feeds.size())) ShowPage(index + 1);
}
void PanelPopupMoreGames::OnButton_GameClick() {
    if (const std::string& url = m_feeds[std::size_t(index)]->url; !url.empty()) Window::OpenAddress(url);
}
