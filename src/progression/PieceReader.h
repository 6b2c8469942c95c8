#pragma once
#include <string>
#include <string_view>
#include <type_traits>

#include "core/TextRecord.h"
#include "player/items/Reward.h"

// Reads a record of the maps piece by piece. Each piece is followed by the record's separator. Fields that are missing
// at the end of the text keep their value, so that older records stay readable. So does a number whose piece has no
// digits. Include this in sources only.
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
    // Reads a number, and then calls `read` for that many pieces. It stops at the end of the text. Otherwise a damaged
    // number would fill the map with empty opponents.
    template <class F>
    void ReadList(F read) {
        int count = 0;
        Read(count);
        for (; count > 0 && HasMore(); --count) read(Next());
    }
    void ReadItems(Reward& reward) {
        ReadList([&](std::string_view piece) { reward.AddRewardToList(RewardItem(piece)); });
    }
    // Replaces the map's reward by the saved one, unless that is empty. If the map has no reward here, the saved one
    // came from a table. Then the level -1 marks it for an update.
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
