#pragma once
#include <algorithm>
#include <map>
#include <string>
#include <string_view>

#include "core/TextRecord.h"

// Holds the text of saved list entries that the game can't load at present, so that the next save still contains them.
class KeptPieces {
public:
    // Calls take(piece, place) for each entry of the text; `place` is the entry's index. `take` returns false for an
    // entry that it can't load.
    template <class F>
    void Load(std::string_view text, std::string_view separator, F take) {
        pieces_.clear();
        std::size_t place = 0;
        TextRecord::ForEachPiece(text, separator, [&](std::string_view piece) {
            if (!piece.empty() && !take(piece, place)) pieces_[place] = piece;
            ++place;
        });
    }
    // Returns the list as text, with a separator after each entry. pack(place) returns the text of a loaded entry.
    template <class F>
    std::string Pack(std::size_t records, std::string_view separator, F pack) const {
        std::string text;
        std::size_t end = pieces_.empty() ? records : std::max(records, pieces_.rbegin()->first + 1);
        for (std::size_t place = 0; place < end; ++place) {
            auto kept = pieces_.find(place);
            if (kept != pieces_.end()) text += kept->second;
            else if (place < records) text += pack(place);
            text += separator;
        }
        return text;
    }

private:
    std::map<std::size_t, std::string> pieces_;
};
