// Measures requests to the local service over a real connection, including the time to write each change to the
// service's file. The median should stay below 2 ms.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "engine/base/Crypto.h"
#include "engine/base/Json.h"
#include "engine/net/Http.h"
#include "localservice/LocalService.h"

namespace {

class Service : public benchmark::Fixture {
public:
    void SetUp(const benchmark::State&) override {
        folder_ = std::filesystem::temp_directory_path() / "service-bench";
        std::filesystem::create_directories(folder_);
        service_ = std::make_unique<LocalService>(LocalService::Options{.file = folder_ / "service.jsonl"});
        Post("profile/username/ana/new", {});
    }
    void TearDown(const benchmark::State&) override {
        Http::Close();
        service_.reset();
        std::filesystem::remove_all(folder_);
    }

protected:
    void Post(const std::string& path, HttpFields fields) {
        fields.emplace_back("secret_key", LocalService::Options().secretKey);
        Http::SendAndWait(HttpRequest::PostForm(service_->BackendUrl() + "/10001/" + path, fields));
    }

private:
    std::filesystem::path folder_;
    std::unique_ptr<LocalService> service_;
};

BENCHMARK_F(Service, AddToScore)(benchmark::State& state) {
    for (auto _ : state) Post("scores/profile/username/ana/set", {{"x1", "+1"}});
}

BENCHMARK_F(Service, StoreSave)(benchmark::State& state) {
    Json entry = Json::Object({{"key", "JsonSave"}, {"value", std::string(200'000, 'x')}});
    std::string states = Json::List({entry}).Print(), sum = Crypto::Hex(Crypto::Sha1(states));
    for (auto _ : state)
        Post("storage/username/ana/latest", {{"version", "latest"}, {"states", states}, {"checksum", sum}});
}

}  // namespace
