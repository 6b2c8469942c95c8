#pragma once
#include <string>
#include <string_view>

// A saved record whose subsystem does not read it yet: it is carried through load and save untouched.
class KeptRecord {
public:
    void Load(std::string_view text) { text_ = text; }
    std::string Pack() const { return text_; }

private:
    std::string text_;
};
