#pragma once
#include <memory>
#include <string>

// A web server for tests. It knows the paths that `Answer` has set, and counts their requests.
class TestService {
public:
    TestService();
    ~TestService();
    void Answer(const std::string& path, std::string body, int status = 200, double afterSeconds = 0);
    int Asked(const std::string& path) const;
    std::string LastQuery(const std::string& path) const;  // such as "a=b&c=d"
    std::string LastBody(const std::string& path) const;
    std::string Address() const;

private:
    struct Data;
    std::unique_ptr<Data> data_;
};
