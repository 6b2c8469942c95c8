#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

// What the game once asked of the phone goes through this one seam: a class name, a method name and its arguments. Here
// the answers are a desktop's. What it has no answer for gives false, 0 or an empty text.
class AndroidNativeManager {
public:
    using Value = std::variant<std::monostate, bool, std::int32_t, std::int64_t, std::string>;
    using Arguments = std::vector<Value>;
    using Method = std::function<Value(const Arguments&)>;

    static constexpr const char* CLASS_DEVICE_UTILITIES = "com.quorvelgames.plugins.utilities.DeviceUtility";
    static constexpr const char* CLASS_UTIL = "com.quorvelgames.plugins.utilities.Util";
    static constexpr const char* CLASS_QUORVEL_GAMES_UTIL = CLASS_UTIL;
    static constexpr const char* CLASS_NETWORK_UTIL = "com.quorvelgames.plugins.utilities.NetworkUtil";
    static constexpr const char* CLASS_ANDROID_DIALOG_UTIL = "com.quorvelgames.plugins.utilities.AndroidDialogUtil";
    static constexpr const char* CLASS_STORE = "com.quorvelgames.plugins.iap.IAPManagerForZuvio";
    static constexpr const char* METHOD_ANDROID_LOG = "printLog";

    // An error inside a method is logged and gives no value.
    static Value Call(const std::string& className, const std::string& methodName, const Arguments& arguments = {});
    static void CallStatic(const std::string& className, const std::string& methodName,
                           const Arguments& arguments = {}) {
        Call(className, methodName, arguments);
    }
    template <class T>
    static T CallStatic(const std::string& className, const std::string& methodName, const Arguments& arguments = {}) {
        Value value = Call(className, methodName, arguments);
        const T* answer = std::get_if<T>(&value);
        return answer ? *answer : T{};
    }
    static void Answer(const std::string& className, const std::string& methodName, Method method);

    static Value GetContextForAndroid() { return {}; }  // the first argument of most methods
    static std::string GetExternalStoragePath();        // where a person can put files for the game to find
};
