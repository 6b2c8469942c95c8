#pragma once

// Lets a page hide the bar with the main tabs.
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
    static int hiding_;
};
