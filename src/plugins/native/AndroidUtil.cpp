/*
 * Turns small requests to the system into calls through AndroidNativeManager. Dialogs take two
 * steps: ShowNativeDialog keeps the callback and sends the texts, and InvokeNativeDialogCallback
 * later hands the chosen button to it. Methods with no entry in the native table do nothing or
 * give an empty text.
 */
#include "plugins/native/AndroidUtil.h"

#include "plugins/manager/QVPluginsLogs.h"
#include "plugins/native/AndroidNativeManager.h"

namespace {
AndroidUtil::onClicked dialogCallback;
using Native = AndroidNativeManager;
}  // namespace

void AndroidUtil::ShowNativeDialog(const std::string& message, const std::string& positive, const std::string& negative,
                                   const std::string& neutral, onClicked callback) {
    // Stored before the call, so that an answer given while showDialog is still running already
    // finds it.
    dialogCallback = std::move(callback);
    Native::CallStatic(Native::CLASS_ANDROID_DIALOG_UTIL, "showDialog",
                       {Native::GetContextForAndroid(), message, positive, negative, neutral});
}
void AndroidUtil::InvokeNativeDialogCallback(DialogButton clicked) {
    if (dialogCallback) dialogCallback(clicked);
}
AndroidUtil::DialogButton AndroidUtil::ParseStringToDialogButton(const std::string& name) {
    // The match is exact and in lower case: "positive" gives POSITIVE, while "Positive" gives
    // NONE.
    if (name == "positive") return DialogButton::POSITIVE;
    if (name == "negative") return DialogButton::NEGATIVE;
    return name == "neutral" ? DialogButton::NEUTRAL : DialogButton::NONE;
}
void AndroidUtil::ShowToast(const std::string& message, ToastDuration duration, ToastPosition) {
    // A native Value has no enum type, so the duration goes as a number. The position is not
    // passed on.
    Native::CallStatic(Native::CLASS_UTIL, "showToast", {Native::GetContextForAndroid(), message, Number(duration)});
}
void AndroidUtil::RestartGame() {
    QVPluginsLogs::Log("AndroidUtil->RestartGame->>Called");
    Native::CallStatic(Native::CLASS_UTIL, "restartApplication", {Native::GetContextForAndroid()});
}
std::string AndroidUtil::ReadFileDataFromAndroidAssetFolder(const std::string& path) {
    // Without a registered readFileFromAsset the result is empty, just as for an empty file.
    return Native::CallStatic<std::string>(Native::CLASS_UTIL, "readFileFromAsset",
                                           {Native::GetContextForAndroid(), path});
}
