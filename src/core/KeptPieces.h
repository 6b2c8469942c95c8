#pragma once
#include <algorithm>
#include <map>
#include <string>
#include <string_view>

#include "core/TextRecord.h"

// Of a saved list what no record takes, as its catalogue lacks it today. It is written back at its place, so that it
// counts again when the catalogue has it again.
class KeptPieces {
public:
    // take(piece, place) says whether there is a record for it.
    template <class F>
    void Load(std::string_view text, std::string_view separator, F take) {
        pieces_.clear();
        std::size_t place = 0;
        TextRecord::ForEachPiece(text, separator, [&](std::string_view piece) {
            if (!piece.empty() && !take(piece, place)) pieces_[place] = piece;
            ++place;
        });
    }
    // Each piece followed by the separator; pack(place) gives those of the records.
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
