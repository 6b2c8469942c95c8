#pragma once
#include <string>

#include "plugins/manager/PluginsManager.h"

// The object that runs the framework. It outlives scene changes.
class QVPluginsManager : public PluginsManager {
public:
    // Starts everything in its fixed order: preferences, log, cloud preferences, project, data folder, country. The
    // game calls it first of all; a second call gives the running one.
    static QVPluginsManager& Initialize();
    static Ref<QVPluginsManager> Instance();
    static void InitializeUtilClasses();

    // A file that a person laid into the folder for files from outside, else the one of that name among the player's.
    static std::string ReadFromExternalStorage(const std::string& fileName);

    static void SendAnalyticsEvent(const std::string& eventName, const std::string& subEventName,
                                   const std::string& currencyName = {}, const std::string& currencyValue = {},
                                   const std::string& accountBalance = {});

    void Created() override;

private:
    Routine SendQVAEventForCountry();
};
