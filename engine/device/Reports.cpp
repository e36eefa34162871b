/*
 * Records on disk what a phone would send to its services. Analytics and crash reports go as JSON
 * lines through a ReportFile, which also remembers the latest ones. ExitReasons rewrites a small
 * file of its own, first when a run begins and again when it ends properly. OnlineCore only notes
 * its calls and answers them, by a test's script or with success and a local id.
 */
#include "engine/device/Reports.h"

#include <filesystem>
#include <fstream>

#include "engine/async/RealTime.h"
#include "engine/data/Files.h"
#include "engine/data/Guid.h"
#include "engine/preferences/Preferences.h"

namespace fs = std::filesystem;

template<class T>
static void keepLatest(std::deque<T>& list, T item, std::size_t most) {
    list.push_back(std::move(item));
    if (list.size() > most) list.pop_front();
}

// A report that can't be written is lost, and the game goes on.
void ReportFile::append(const std::string& line) {
    constexpr std::uintmax_t mostBytes = 1'000'000;
    keepLatest(latest, line, 20);
    if (path.empty()) return;
    std::error_code failure;
    // The size is taken before writing, so the last line may carry the file past the limit. A
    // failure here mostly means that there is no file yet, so its folder is made; a full file is
    // renamed over the previous ".old".
    const std::uintmax_t size = fs::file_size(path, failure);
    if (failure)
        fs::create_directories(fs::path(path).parent_path(), failure);
    else if (size >= mostBytes)
        fs::rename(path, path + ".old", failure);
    std::ofstream(path, std::ios::app) << line << '\n';
}

// ---- analytics ----

void Analytics::start(const std::string& key, JsonValue::Members settings) {
    if (key.empty()) throw Exception("Its key isn't set");
    // Goes past the collecting switch, and leaves the key out of the record.
    configure("start", std::move(settings));
}

void Analytics::record(const std::string& call, JsonValue::Members details) {
    if (collecting) configure(call, std::move(details));
}

void Analytics::configure(const std::string& call, JsonValue::Members details) {
    const JsonValue given(std::move(details));
    note(call + " " + toJson(given));
    file.append(toJson(JsonValue(JsonValue::Members{
        {"time", JsonValue(systemNow().unixMilliseconds())}, {"call", JsonValue(call)}, {"details", given}})));
}

Promise<bool> Analytics::request(const std::string& call, JsonValue::Members details) {
    // With collection off the call is dropped, yet it is still confirmed.
    record(call, std::move(details));
    return confirmation.answer(true);
}

// ---- crashes ----

void CrashReport::describe(TypeDescription<CrashReport>& type) {
    type.field("time", &CrashReport::time)
        .field("releaseStage", &CrashReport::releaseStage)
        .field("failure", &CrashReport::failure)
        .field("userId", &CrashReport::userId)
        .field("userName", &CrashReport::userName)
        .field("device", &CrashReport::device)
        .field("metadata", &CrashReport::metadata)
        .field("breadcrumbs", &CrashReport::breadcrumbs);
}

void CrashReports::start(std::string releaseStage, std::function<bool(CrashReport&)> hook) {
    blank.releaseStage = std::move(releaseStage);
    beforeSending = std::move(hook);
    // A second start replaces the stage and the hook but keeps the one sink; another would put
    // each log line into the trail twice.
    if (sink) return;
    sink.emplace([this](LogLevel, const std::string& line) {
        const std::lock_guard lock(mutex);
        keepLatest(trail, line, 50);
    });
}

void CrashReports::setUser(std::string id, std::string name) {
    blank.userId = std::move(id);
    blank.userName = std::move(name);
}

void CrashReports::notify(const std::exception_ptr& failure) {
    CrashReport report = blank;
    report.time = systemNow();
    report.failure = describeFailure(failure);
    report.device = deviceFacts;
    {
        // Held only while the trail is copied. The hook and the writing come after it, so they can
        // log without waiting for a lock that this thread already has.
        const std::lock_guard lock(mutex);
        report.breadcrumbs.assign(trail.begin(), trail.end());
    }
    if (!beforeSending || beforeSending(report)) file.append(toJson(report));
}

// ---- exits ----

void ExitReasons::Record::describe(TypeDescription<Record>& type) {
    type.field("reason", &Record::reason)
        .field("description", &Record::description)
        .field("timestamp", &Record::timestamp);
}

void ExitReasons::open(std::string file) {
    path = std::move(file);
    // A missing or unreadable list counts as empty. This run isn't added to `records`, which holds
    // earlier runs only.
    records = tryFromJson<std::vector<Record>>(readFileIfPresent(path).value_or("[]")).value_or(std::vector<Record>());
    // Written in advance, because a run that crashes can't write anything later; noteEnd replaces
    // this entry.
    save(0, "The run that began at this time noted no end");
}

void ExitReasons::noteEnd() { save(1, ""); }

// Builds the list anew from this run and at most two earlier ones, leaving `records` alone. That
// is why the second save of a run overwrites its first entry instead of adding one. Before open
// there is no path, and nothing happens; a failed write is only logged.
void ExitReasons::save(int reason, std::string description) const try {
    if (path.empty()) return;
    std::vector<Record> all{{reason, std::move(description), systemNow().unixMilliseconds()}};
    all.insert(all.end(), records.begin(), records.begin() + std::min<std::size_t>(records.size(), 2));
    writeFile(path, toJson(all));
} catch (const Exception& failure) {
    logWarning(failure.message());
}

// ---- the platform ----

Promise<bool> OnlineCore::startServices(const std::string& environment) {
    note("start " + environment);
    return start.answer(true);
}

Promise<bool> OnlineCore::checkDependencies() {
    note("check");
    return availability.answer(true);
}

Promise<bool> OnlineCore::fixDependencies() {
    note("fix");
    return repair.answer(true);
}

Promise<std::string> OnlineCore::pushToken() {
    note("token");
    // The id is made before the script is asked, so it is stored even when a test supplies the
    // token.
    return token.answer(localId("push"));
}

std::string OnlineCore::localId(const std::string& purpose) {
    const std::string key = "device.id." + purpose;
    // Made at the first call for a purpose; later calls find it in the preferences.
    if (!preferences().has(key)) preferences().setString(key, "local-" + newGuid());
    return preferences().getString(key);
}
