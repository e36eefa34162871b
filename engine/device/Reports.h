// Stand in for the services that a phone would report to. They write one JSON line a call into the player's `reports/`,
// and nothing leaves the machine.
#pragma once
#include <mutex>

#include "engine/base/Event.h"
#include "engine/base/Log.h"
#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/device/Script.h"
#include "engine/types/JsonValue.h"

// Starts anew at 1 MB and keeps one predecessor.
class ReportFile {
public:
    void open(std::string file) { path = std::move(file); }  // without one the lines are only remembered
    void append(const std::string& line);
    const std::deque<std::string>& lines() const { return latest; }

private:
    std::string path;
    std::deque<std::string> latest;
};

// How the player came to the game. An empty text stands for none.
struct InstallAttribution {
    std::string trackerName = "Organic", network = "Organic";
    std::string campaign = "", adgroup = "", creative = "", clickLabel = "", fbInstallReferrer = "";
    std::string costType = "", costCurrency = "";
    std::optional<double> costAmount = {};
};

// One for each provider.
class Analytics : public StandIn {
public:
    void start(const std::string& key, JsonValue::Members settings);  // throws for an empty key, and records none
    void setCollecting(bool isOn) { collecting = isOn; }
    bool isCollecting() const { return collecting; }
    // Dropped while collection is switched off. `calls` shows it as the name, a blank and the details.
    void record(const std::string& call, JsonValue::Members details = {});
    void configure(const std::string& call, JsonValue::Members details);  // also while it is switched off
    // For a call that the service confirms later.
    Promise<bool> request(const std::string& call, JsonValue::Members details);

    Promise<InstallAttribution> getAttribution() { return attribution.answer({}); }
    Event<InstallAttribution> onAttributionChanged;
    Event<std::string> onDeferredLink;

    ReportFile file;
    Script<bool> confirmation;
    Script<InstallAttribution> attribution;

private:
    bool collecting = true;
};

struct CrashReport {
    static void describe(TypeDescription<CrashReport>& type);
    Instant time;
    std::string releaseStage, failure, userId, userName;
    OrderedMap<std::string, std::string> device;
    OrderedMap<std::string, OrderedMap<std::string, int>> metadata;
    std::vector<std::string> breadcrumbs;  // the last lines of the log
};

class CrashReports {
public:
    // The hook sees each report before it is written, and may change or refuse it.
    void start(std::string releaseStage, std::function<bool(CrashReport&)> hook);
    void setUser(std::string id, std::string name);
    void notify(const std::exception_ptr& failure);

    OrderedMap<std::string, std::string> deviceFacts;
    ReportFile file;

private:
    CrashReport blank;
    std::function<bool(CrashReport&)> beforeSending;
    std::mutex mutex;  // of the trail: any thread may log
    std::deque<std::string> trail;
    std::optional<LogSink> sink;
};

// How the last three runs ended.
class ExitReasons {
public:
    struct Record {
        static void describe(TypeDescription<Record>& type);
        int reason = 0;  // as phones number them: 0 unknown, 1 by itself
        std::string description = "";
        std::int64_t timestamp = 0;  // milliseconds since 1970
    };

    // From now on this run counts as ended for an unknown reason, until `noteEnd`.
    void open(std::string file);
    void noteEnd();

    bool isSupported = true;
    std::vector<Record> records;  // the latest first

private:
    void save(int reason, std::string description) const;
    std::string path;
};

// The platform under push messages and analytics. No push ever comes.
class OnlineCore : public StandIn {
public:
    Promise<bool> startServices(const std::string& environment);  // those that purchases need; gives whether it worked
    Promise<bool> checkDependencies();                            // gives whether it is available
    Promise<bool> fixDependencies();
    Promise<std::string> pushToken();
    // "local-" and a random id, made once for each purpose. It says nothing of the device's own id.
    static std::string localId(const std::string& purpose);

    Script<bool> start, availability, repair;
    Script<std::string> token;
};
