#pragma once
#include <string>

// Another identity for the online layer, for testers. The remote variable "OB_LOAD_TEST_PROFILE" holds one value a
// line, in the order of the fields.
struct QV_TestProfile {
    std::string Username, DeviceID, Platform, SaveVersion = "latest", GameID, Version;

    static QV_TestProfile Read(const std::string& lines);
    static QV_TestProfile LoadTestProfile();
};
