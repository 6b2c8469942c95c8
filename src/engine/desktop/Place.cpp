#include "engine/desktop/Place.h"

#include <chrono>
#include <cmath>
#include <numbers>
#include <string>

#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/base/Worker.h"
#include "engine/desktop/Bus.h"
#include "engine/scene/Time.h"

namespace engine::Place {
namespace {

constexpr const char* PlaceService = "org.freedesktop.GeoClue2";
// An accuracy level of the location service.
constexpr std::uint32_t Street = 6;

class Question {
public:
    std::optional<Position> Ask() {
        if (!bus_) return {};
        sd_bus_message* answer = nullptr;
        const char* client = nullptr;
        if (GoesOn())
            Keep(sd_bus_call_method(bus_.get(), PlaceService, "/org/freedesktop/GeoClue2/Manager",
                                    "org.freedesktop.GeoClue2.Manager", "GetClient", &error_, &answer, ""));
        if (answer) Keep(sd_bus_message_read(answer, "o", &client));
        if (client) client_ = client;
        sd_bus_message_unref(answer);
        if (GoesOn()) Set("DesktopId", "s", "iron-night");
        if (GoesOn()) Set("RequestedAccuracyLevel", "u", Street);
        if (GoesOn())
            Keep(sd_bus_match_signal(bus_.get(), nullptr, PlaceService, client_.c_str(), Client, "LocationUpdated",
                                     Found, this));
        if (GoesOn())
            Keep(sd_bus_call_method(bus_.get(), PlaceService, client_.c_str(), Client, "Start", &error_, nullptr, ""));
        while (place_.empty() && GoesOn()) {
            while (sd_bus_process(bus_.get(), nullptr) > 0) continue;
            if (place_.empty()) sd_bus_wait(bus_.get(), 1'000'000);
        }
        if (!good_) Log::Info("Place", "unknown: {}", error_.message ? error_.message : "no answer");
        return place_.empty() ? std::nullopt : std::optional(Read());
    }
    ~Question() { sd_bus_error_free(&error_); }

private:
    static constexpr const char* Client = "org.freedesktop.GeoClue2.Client";

    // False after an error, or once 10 seconds have passed. All steps share this time, because one of them may wait
    // until the player gives permission.
    bool GoesOn() {
        const double left = end_ - Time::Wall();
        if (left > 0) sd_bus_set_method_call_timeout(bus_.get(), 1 + std::uint64_t(left * 1e6));
        return good_ && left > 0;
    }
    void Keep(int result) { good_ = good_ && result >= 0; }
    template <class T>
    void Set(const char* name, const char* type, T value) {
        Keep(sd_bus_set_property(bus_.get(), PlaceService, client_.c_str(), Client, name, &error_, type, value));
    }
    static int Found(sd_bus_message* signal, void* data, sd_bus_error*) {
        const char *before = nullptr, *now = nullptr;
        if (sd_bus_message_read(signal, "oo", &before, &now) > 0) static_cast<Question*>(data)->place_ = now;
        return 0;
    }
    Position Read() {
        Position position;
        auto read = [this](const char* name, double& value) {
            sd_bus_get_property_trivial(bus_.get(), PlaceService, place_.c_str(), "org.freedesktop.GeoClue2.Location",
                                        name, nullptr, 'd', &value);
        };
        read("Latitude", position.latitude), read("Longitude", position.longitude), read("Accuracy", position.accuracy);
        return position;
    }

    Bus bus_ = OpenGreetedBus(sd_bus_open_system);
    std::string client_, place_;
    bool good_ = true;
    const double end_ = Time::Wall() + 10;
    sd_bus_error error_ = SD_BUS_ERROR_NULL;
};

}  // namespace

void Find(std::function<void(std::optional<Position>)> answer) {
    Worker::Run([answer = std::move(answer)] {
        MainThread::Post([answer, position = Question().Ask()] { answer(position); });
    });
}

double Kilometres(const Position& from, const Position& to) {
    constexpr double Degree = std::numbers::pi / 180, Radius = 6370.7;
    double between = std::sin(from.latitude * Degree) * std::sin(to.latitude * Degree) +
                     std::cos(from.latitude * Degree) * std::cos(to.latitude * Degree) *
                         std::cos((from.longitude - to.longitude) * Degree);
    return std::acos(std::clamp(between, -1.0, 1.0)) * Radius;
}

}  // namespace engine::Place
