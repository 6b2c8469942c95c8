#include "ui/PopUp.h"

#include "engine/input/Input.h"

Ref<PopUp> PopUp::Instance;

PopUp::Record& PopUp::Record::DelegateCommand() {
    callback(command);
    return *this;
}

void PopUp::Created() { Instance = this; }

void PopUp::Show(const std::string& name, Callback<const std::string&> OnCommand) {
    if (!Instance) return;
    Instance->queue.push_back({name, {}, std::move(OnCommand)});
    if (Instance->currentPopUpName.empty()) Instance->RestartRoutine("Start", Instance->ShowNext());
}

Routine PopUp::ShowNext() {
    while (!queue.empty()) {
        if (currentPopUpName.empty()) currentPopUpName = queue.front().name;
        co_await Seconds(delay);
    }
}

void PopUp::SetCommand(const std::string& command) {
    if (!queue.empty()) queue.front().command = command;
}

void PopUp::CloseLast() {
    if (!queue.empty()) {
        Record closed = std::move(queue.front());
        queue.erase(queue.begin());
        closed.DelegateCommand();
    }
    currentPopUpName.clear();
}

void PopUp::Close() {
    if (Instance) Instance->CloseLast();
}

void PopUp::CloseWithCommand(const std::string& command) {
    if (!Instance) return;
    Instance->SetCommand(command);
    Instance->CloseLast();
}

void PopUp::LateUpdate() {
    if (Input::WasBackPressed()) SetCommand("escape");
}
