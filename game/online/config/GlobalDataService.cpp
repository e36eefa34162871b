/*
 * Brings the global game data up to date from a saved snapshot and a server request, keeps the
 * result in memory and publishes it. `refresh` loads the file, waits for credentials, sends the
 * hashes, merges the answer and parses it on the pool, then saves and publishes. Loads and saves
 * of the snapshot share one permit.
 */
#include "game/online/config/GlobalDataService.h"

#include <filesystem>

#include "engine/app/Application.h"
#include "engine/async/AsyncSemaphore.h"
#include "engine/base/Log.h"
#include "game/online/accounts/AuthCredentialsUpdatedEvent.h"
#include "game/online/config/DataSnapshot.h"
#include "game/online/net/RequestServiceApi.h"

namespace {

// One load or save at a time, also between the service before a reload and the one after it.
struct Storage {
    AsyncSemaphore turn{1};
};
PerRun<Storage> storage;

}  // namespace

GlobalDataService::GlobalDataService() : file(application().settings.dataFolder + "/GlobalGameData") {
    publishes<DataUpdatedEvent>([this] { return DataUpdatedEvent{{}, cachedData}; });
    subscribe<AuthCredentialsUpdatedEvent>([this](const auto& event) {
        // An event without credentials leaves the last ones in place. So once `signedIn` has
        // resolved, `credentials` stays set, and `refresh` can dereference it.
        if (!event.authCredentials) return;
        credentials = event.authCredentials;
        signedIn.resolve();
    });
}

Promise<GlobalDataService::Data> GlobalDataService::getData(bool forceRefresh) {
    if (cachedData && !forceRefresh) return Promise<Data>::resolved(cachedData);
    return deletingFileOnFailure(refresh(forceRefresh));
}

void GlobalDataService::deletePersistedData() {
    // With an error code nothing is thrown, and a file that doesn't exist is no error.
    std::error_code error;
    std::filesystem::remove(file, error);
    if (error) logError("error deleting data files ex: " + error.message());
}

void GlobalDataService::setData(Data data) {
    cachedData = std::move(data);
    republish<DataUpdatedEvent>();
}

Promise<GlobalDataService::Data> GlobalDataService::getSavedData() {
    return deletingFileOnFailure(loadSnapshot().toPromise().then(*this, [](const DataSnapshot& snapshot) {
        // With no parts there is nothing to build from, so the result is null instead of an empty
        // object's data.
        return runOnPool([snapshot] { return snapshot.data.empty() ? nullptr : snapshot.toGameData(); });
    }));
}

Task<GlobalDataService::Data> GlobalDataService::refresh(bool fromNothing) {
    const auto snapshot = std::make_shared<DataSnapshot>();
    // When starting from nothing the snapshot has no hashes, so the request names no part as held.
    if (!fromNothing) *snapshot = co_await loadSnapshot();
    co_await signedIn;

    UpdatedGlobalDataRequest request({snapshot->shaHashes});
    if (credentials->networkUserId)
        request.identity = {*credentials->networkUserId, credentials->networkName(), credentials->token};
    snapshot->merge(co_await service<RequestServiceApi>().sendRequest(request));

    // Parsing comes before saving and publishing: a merge that can't become game data throws here
    // and reaches neither the file nor the subscribers.
    const Data data = co_await runOnPool([snapshot] { return snapshot->toGameData(); }, lifeToken());
    // Not awaited, so the caller gets the data without waiting for the disk.
    saveSnapshot(snapshot).forget();
    setData(data);
    co_return data;
}

Task<DataSnapshot> GlobalDataService::loadSnapshot() {
    // The permit lives until the coroutine ends, so it covers the work on the pool too.
    const auto permit = co_await storage->turn.enter();
    co_return co_await runOnPool([file = file] { return DataSnapshot::load(file); }, lifeToken());
}

Task<> GlobalDataService::saveSnapshot(std::shared_ptr<const DataSnapshot> snapshot) {
    const auto permit = co_await storage->turn.enter();
    try {
        // No life token is passed here, unlike in the load, so the end of the service doesn't
        // cancel the write through it.
        co_await runOnPool([snapshot, file = file] { snapshot->save(file); });
    } catch (const std::exception&) {  // it is only a cache: the next start asks for every part
    }
}

Promise<GlobalDataService::Data> GlobalDataService::deletingFileOnFailure(Promise<Data> outcome) {
    // The failure is thrown again after the cleanup, so the caller still sees it.
    return outcome.fail(*this, [this](std::exception_ptr failure) -> Data {
        deletePersistedData();
        logError("GlobalDataService: Exception getting global data ex: " + describeFailure(failure));
        std::rethrow_exception(failure);
    });
}
