#pragma once
#include <string>

// The service needs to know, when an answer comes, why it asked. That travels in front of the caller's tag, behind a
// sign that no tag and no name holds.
struct QV_Route {
    static constexpr char Sign = '\x1f';
    char kind = 0;  // 'p' profile wanted, 'u' profile update, 's' search; 0: nothing was added
    std::string detail, tag;

    static QV_Route Read(const std::string& tag) {
        std::size_t end = tag.size() > 2 && tag[0] == Sign ? tag.find(Sign, 1) : tag.npos;
        if (end == tag.npos) return {0, "", tag};
        return {tag[1], tag.substr(2, end - 2), tag.substr(end + 1)};
    }
    std::string Text() const { return std::string{Sign, kind} + detail + Sign + tag; }
};
