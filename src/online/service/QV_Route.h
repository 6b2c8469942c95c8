#pragma once
#include <string>

// When an answer comes, the service needs to know why it asked. That travels in front of the caller's tag, behind a
// sign that no tag and no name holds.
struct QV_Route {
    static constexpr char Sign = '\x1f';
    enum Kind : char { None = 0, Background = 'b', Profile = 'p', Update = 'u', Search = 's', Clan = 'c' };
    Kind kind = None;  // Background: nobody waits for it, so it was not counted
    std::string detail, tag;

    static QV_Route Read(const std::string& tag) {
        std::size_t end = tag.size() > 2 && tag[0] == Sign ? tag.find(Sign, 1) : tag.npos;
        if (end == tag.npos) return {None, "", tag};
        return {Kind(tag[1]), tag.substr(2, end - 2), tag.substr(end + 1)};
    }
    std::string Text() const { return std::string{Sign, kind} + detail + Sign + tag; }
};
