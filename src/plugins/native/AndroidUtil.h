#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

// Small conveniences of the system around the game.
class AndroidUtil {
public:
    MEMBER_ENUM(DialogButton, NONE, POSITIVE, NEGATIVE, NEUTRAL)
    MEMBER_ENUM(ToastDuration, LENGTH_SHORT, LENGTH_LONG)
    MEMBER_ENUM(ToastPosition, CENTER_TOP, CENTER_BOTTOM)
    using onClicked = engine::Callback<DialogButton>;

    // One dialog at a time: a second one takes the first one's answer.
    static void ShowNativeDialog(const std::string& message, const std::string& positive, const std::string& negative,
                                 const std::string& neutral, onClicked callback);
    static void InvokeNativeDialogCallback(DialogButton clicked);
    static DialogButton ParseStringToDialogButton(const std::string& name);
    static void ShowToast(const std::string& message, ToastDuration duration, ToastPosition position);
    static void RestartGame();
    static std::string ReadFileDataFromAndroidAssetFolder(const std::string& path);
};
