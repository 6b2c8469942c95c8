#pragma once

struct DataToSend;

// The web page on which players delete their account.
struct AccountInfo {
    static bool IsEnabled();                       // there is one, and the service has switched it on
    static void SendData(const DataToSend& data);  // opens it in the browser, for that account
};
