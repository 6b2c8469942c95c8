#pragma once
#include <string>
#include <string_view>
#include <type_traits>

#include "core/TextRecord.h"
#include "player/items/Reward.h"

// Reads a record of the maps piece by piece: each piece is followed by the record's separator. What the text lacks at
// its end keeps its value, so that older records stay readable, and so does a number in whose place there is none. For
// sources.
class PieceReader {
public:
    PieceReader(std::string_view text, std::string_view separator) : text_(text), separator_(separator) {}

    bool HasMore() const { return !text_.empty(); }
    std::string_view Next() {
        std::size_t end = text_.find(separator_);
        std::string_view piece = text_.substr(0, end);
        text_.remove_prefix(end == text_.npos ? text_.size() : end + separator_.size());
        return piece;
    }
    template <class T>
    void Read(T& field) {
        if (!HasMore()) return;
        const std::string_view piece = Next();
        constexpr bool isText = std::is_same_v<T, std::string>;
        if (isText || piece.find_first_of("0123456789") != piece.npos) TextRecord::Read(piece, field);
    }
    // A number, and read(piece) for so many of the pieces behind it: for no more than there are, whatever it says. A
    // damaged one would fill the map with opponents who are nobody.
    template <class F>
    void ReadList(F read) {
        int count = 0;
        Read(count);
        for (; count > 0 && HasMore(); --count) read(Next());
    }
    void ReadItems(Reward& reward) {
        ReadList([&](std::string_view piece) { reward.AddRewardToList(RewardItem(piece)); });
    }
    // In place of what the map gives, unless there are none. Where that is nothing a table gave them.
    void ReplaceItems(Reward& reward) {
        Reward stored;
        ReadItems(stored);
        if (stored.m_ItemList.empty()) return;
        stored.level = reward.m_ItemList.empty() ? -1 : 0;
        reward = std::move(stored);
    }

private:
    std::string_view text_, separator_;
};
