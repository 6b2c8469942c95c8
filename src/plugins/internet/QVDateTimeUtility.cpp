/*
 * Asks the default sources on the calling thread; when none tells a time, the difference found
 * earlier stays.
 */
#include "plugins/internet/QVDateTimeUtility.h"

#include <ctime>

#include "plugins/internet/QVInternetThread.h"

bool QVDateTimeUtility::Initialize() {
    int status = 0;
    std::int64_t told = QVInternetThread(QVInternetConfigData::GetDefaultData()).GetCurrentMillis(status);
    if (told > 0) ahead = DateTime::FromUnixMilliseconds(told) - DateTime::Now();
    return told > 0;
}
