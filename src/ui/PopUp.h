#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

// A small queue of named questions, answered by a command text. Any view may show the one that is named and close it.
class PopUp : public Component {
public:
    static constexpr const char *OK = "okpopup", *Yes_NO = "yesnopopup";

    struct Record {
        std::string name, command;
        Callback<const std::string&> callback;
        Record& DelegateCommand();
    };

    std::string currentPopUpName;
    float delay = 1;
    std::vector<Record> queue;

    static Ref<PopUp> Instance;
    static void Show(const std::string& name, Callback<const std::string&> OnCommand);
    static void Close();
    static void CloseWithCommand(const std::string& command);
    void Show(const std::string& name) { Show(name, {}); }
    void SetCommand(const std::string& command);
    void CloseLast();

    void Created() override;
    void LateUpdate() override;

private:
    Routine ShowNext();
};
