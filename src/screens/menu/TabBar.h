#pragma once

// What a page says about the tabs. They are there unless a page that is shown hides them; such a page has a way back.
class TabBar {
public:
    TabBar() = default;
    ~TabBar() { Show(); }
    TabBar(const TabBar&) = delete;
    TabBar& operator=(const TabBar&) = delete;
    void Hide();
    void Show();
    static bool IsHidden() { return hiding_ > 0; }

private:
    bool hides_ = false;
    static int hiding_;  // pages
};
