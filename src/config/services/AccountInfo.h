#pragma once

struct DataToSend;

// The web page on which players can delete their account.
struct AccountInfo {
    static bool IsEnabled();  // the page exists and the service has switched it on
    static void SendData(const DataToSend& data);
};
