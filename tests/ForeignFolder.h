#pragma once
#include <sys/stat.h>
#include <unistd.h>

#include <string>

// As long as this object exists, the folder can't be read, as if it belonged to another user. If the tests run as root,
// they become the user "nobody" for that time.
class ForeignFolder {
public:
    explicit ForeignFolder(std::string path) : path_(std::move(path)) {
        chmod(path_.c_str(), geteuid() == 0 ? 0700 : 0);
        isRoot_ = geteuid() == 0 && seteuid(65534) == 0;
    }
    ~ForeignFolder() {
        if (isRoot_) (void)!seteuid(0);
        chmod(path_.c_str(), 0700);
    }
    ForeignFolder(const ForeignFolder&) = delete;

private:
    std::string path_;
    bool isRoot_ = false;
};
