#pragma once
#include <array>
#include <string>
#include <vector>

#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/Widgets.h"
#include "screens/fight/PanelGameNotification.h"

class WordsRead {
public:
    WordsRead() {
        panel_ = Layout::Create<PanelGameNotification>("03_UI_Assets/Prefabs/Game/PanelGameNotification",
                                                       &UIRoot::Get().Object());
        panel_->Initialize(true);
        panel_->Enable(true);
        labels_ = panel_->Object().FindChild("objDamageOpponent")->GetAllInChildren<UILabel>(true);
    }
    WordsRead(const WordsRead&) = delete;
    WordsRead& operator=(const WordsRead&) = delete;
    ~WordsRead() {
        if (panel_) Destroy(&panel_->Object());
    }
    // Index in `words` of the first one that is shown on the screen, or -1.
    template <std::size_t Count>
    int Find(const std::array<const char*, Count>& words) const {
        for (const UILabel* label : labels_)
            for (std::size_t i = 0; i < Count; ++i)
                if (label->Alpha() > 0.4f && label->Text().find(words[i]) != std::string::npos) return int(i);
        return -1;
    }

private:
    Ref<PanelGameNotification> panel_;
    std::vector<UILabel*> labels_;
};
