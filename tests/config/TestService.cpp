#include "config/TestService.h"

#include <httplib.h>

#include <ctime>
#include <functional>
#include <map>
#include <mutex>
#include <thread>

#include "engine/base/Dates.h"

struct TestService::Data {
    struct Page {
        std::string body;
        int status = 200;
        double after = 0;
        int asked = 0;
        std::string lastQuery, lastBody;
    };
    mutable std::mutex mutex;
    std::map<std::string, Page> pages;
    httplib::Server server;
    int port = 0;
    std::thread thread;

    void Serve(const httplib::Request& request, httplib::Response& response) {
        Page page;
        {
            std::lock_guard lock(mutex);
            auto found = pages.find(request.path);
            if (found == pages.end()) {
                response.status = 404;
                return;
            }
            ++found->second.asked;
            found->second.lastQuery =
                request.target.substr(std::min(request.target.find('?') + 1, request.target.size()));
            found->second.lastBody = request.body;
            page = found->second;
        }
        std::this_thread::sleep_for(std::chrono::duration<double>(page.after));
        response.status = page.status;
        response.set_content(page.body, "text/plain");
        char date[40];
        std::time_t now = DateTime::Now().UnixSeconds();
        std::strftime(date, sizeof(date), "%a, %d %b %Y %H:%M:%S GMT", std::gmtime(&now));
        response.set_header("Date", date);
        response.set_header("ETag", std::to_string(std::hash<std::string>()(page.body)));
    }
};

TestService::TestService() : data_(std::make_unique<Data>()) {
    auto serve = [data = data_.get()](const httplib::Request& request, httplib::Response& response) {
        data->Serve(request, response);
    };
    data_->server.Get(".*", serve);
    data_->server.Post(".*", serve);
    data_->server.set_keep_alive_max_count(1);  // otherwise the destructor waits for idle connections
    data_->port = data_->server.bind_to_any_port("127.0.0.1");
    data_->thread = std::thread([data = data_.get()] { data->server.listen_after_bind(); });
    while (!data_->server.is_running()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
}
TestService::~TestService() {
    data_->server.stop();
    data_->thread.join();
}

void TestService::Answer(const std::string& path, std::string body, int status, double afterSeconds) {
    std::lock_guard lock(data_->mutex);
    Data::Page& page = data_->pages[path];
    page.body = std::move(body), page.status = status, page.after = afterSeconds;
}
int TestService::Asked(const std::string& path) const {
    std::lock_guard lock(data_->mutex);
    return data_->pages[path].asked;
}
std::string TestService::LastQuery(const std::string& path) const {
    std::lock_guard lock(data_->mutex);
    return data_->pages[path].lastQuery;
}
std::string TestService::LastBody(const std::string& path) const {
    std::lock_guard lock(data_->mutex);
    return data_->pages[path].lastBody;
}
std::string TestService::Address() const { return "http://127.0.0.1:" + std::to_string(data_->port); }
