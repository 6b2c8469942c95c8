/*
 * Answers calls meant for the phone from a table of functions, keyed by class name and method
 * name. Call looks the pair up, runs the function and returns its Value; the typed CallStatic in
 * the header then takes the answer out, or a default when there is none. The table starts with the
 * desktop's answers, and Answer adds or replaces entries.
 */
#include "plugins/native/AndroidNativeManager.h"

#include "core/GameVersion.h"
#include "engine/base/Files.h"
#include "engine/base/Guid.h"
#include "engine/base/Log.h"
#include "engine/resources/Settings.h"

namespace {

using Arguments = AndroidNativeManager::Arguments;
using Value = AndroidNativeManager::Value;
using Methods = std::map<std::pair<std::string, std::string>, AndroidNativeManager::Method>;

std::string TextAt(const Arguments& arguments, std::size_t index) {
    // A missing argument and one of another type both read as an empty text. The context that
    // callers put first holds no value, so it reads as empty too.
    auto* text = index < arguments.size() ? std::get_if<std::string>(&arguments[index]) : nullptr;
    return text ? *text : std::string();
}

std::string ExternalFolder() { return Files::DataFolder() + "/external"; }

// Made up once for this player, so that it tells nothing about the machine.
std::string DeviceId() {
    // DeviceInfoManager uses the same key: whichever is asked first makes the id, and both give
    // the same one. Changing the key in one place would split them.
    if (!Settings::Has("device_id")) Settings::SetText("device_id", NewGuid());
    return Settings::GetText("device_id");
}

Methods DesktopAnswers() {
    const std::string util = AndroidNativeManager::CLASS_UTIL, device = AndroidNativeManager::CLASS_DEVICE_UTILITIES;
    auto fixed = [](Value value) { return [value = std::move(value)](const Arguments&) { return value; }; };
    auto readExternal = [](const Arguments& a) -> Value {
        // The file name is at index 1, behind the context.
        auto path = Files::Below(ExternalFolder(), TextAt(a, 1));
        return path && Files::Exists(*path) ? Files::Read(*path).Or({}) : std::string();
    };
    auto writeExternal = [](const Arguments& a) -> Value {
        // Here no context comes first: index 0 is the file name and index 1 the content. Success
        // gives the full path, failure an empty text.
        auto path = Files::Below(ExternalFolder(), TextAt(a, 0));
        return path && Files::WriteWhole(*path, TextAt(a, 1)) ? *path : std::string();
    };
    auto log = [](const Arguments& a) -> Value {
        // Joining the first two arguments serves both methods. A toast passes context, message and
        // duration, so the context adds nothing, the message is printed and the duration is left
        // out.
        Log::Info("Native", "{}{}", TextAt(a, 0), TextAt(a, 1));
        return {};
    };
    // An answer's type must match what the caller asks for exactly. getDeviceAPILevel holds a
    // 32-bit 30: CallStatic<std::int32_t> gives 30, but CallStatic<std::int64_t> gives 0, because
    // the variant is not converted.
    return {
        {{util, "printLog"}, log},
        {{util, "showToast"}, log},
        {{util, "getAppDataDir"}, [](const Arguments&) -> Value { return Files::DataFolder(); }},
        {{util, "getExternalStoragePath"}, [](const Arguments&) -> Value { return ExternalFolder(); }},
        {{util, "readFileFromExternalStorage"}, readExternal},
        {{util, "writeFileInExternalStorage"}, writeExternal},
        {{util, "isPermissionGranted"}, fixed(true)},  // a desktop program asks nobody
        {{device, "getAndroidId"}, [](const Arguments&) -> Value { return DeviceId(); }},
        {{device, "getDeviceModel"}, fixed(std::string("Desktop"))},
        {{device, "getDeviceManufacturer"}, fixed(std::string("PC"))},
        {{device, "getBuildVersion"}, fixed(std::string(GameVersion))},
        {{device, "getBundleIdentifier"}, fixed(std::string("robot-fighting"))},
        {{device, "getApplicationName"}, fixed(std::string("Robot Fighting"))},
        {{device, "getDeviceAPILevel"}, fixed(std::int32_t(30))},
    };
}

Methods& TheMethods() {
    // Built at first use, so an Answer called while static objects are still being set up finds
    // the desktop's entries in place.
    static Methods methods = DesktopAnswers();
    return methods;
}

}  // namespace

Value AndroidNativeManager::Call(const std::string& className, const std::string& methodName,
                                 const Arguments& arguments) {
    auto method = TheMethods().find({className, methodName});
    if (method == TheMethods().end()) return {};
    try {
        // An empty Method registered through Answer throws when called, and so also ends in the
        // catch below.
        return method->second(arguments);
    } catch (...) {
        Log::Exception("Native", className + "." + methodName);
        return {};
    }
}

void AndroidNativeManager::Answer(const std::string& className, const std::string& methodName, Method method) {
    // The last registration for a pair wins, also over a desktop answer.
    TheMethods()[{className, methodName}] = std::move(method);
}

std::string AndroidNativeManager::GetExternalStoragePath() {
    return CallStatic<std::string>(CLASS_UTIL, "getExternalStoragePath", {GetContextForAndroid()});
}
