#pragma once
#include <sys/stat.h>
#include <unistd.h>

#include <string>

// As long as it stands, the folder belongs to another user, as one does that was copied back with "sudo": nobody may
// look into it. The tests may run as somebody who can open everything; then they are nobody meanwhile.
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
