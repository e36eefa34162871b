// Sends the hashes of the parts that the device holds, merges what the server answers and publishes the whole. Files
// and JSON are the workers' business.
#pragma once
#include "game/online/FeatureService.h"
#include "game/online/accounts/AuthCredentials.h"
#include "game/online/config/GlobalDataServiceApi.h"

struct DataSnapshot;

class GlobalDataService : public FeatureService, public GlobalDataServiceApi {
public:
    GlobalDataService();

    Promise<Data> getData(bool forceRefresh) override;
    Data getCachedData() const override { return cachedData; }
    void deletePersistedData() override;
    void setData(Data data) override;
    Promise<Data> getSavedData() override;

private:
    Task<Data> refresh(bool fromNothing);
    Task<DataSnapshot> loadSnapshot();
    Task<> saveSnapshot(std::shared_ptr<const DataSnapshot> snapshot);
    Promise<Data> deletingFileOnFailure(Promise<Data> outcome);

    const std::string file;
    Data cachedData;
    std::optional<AuthCredentials> credentials;
    Promise<> signedIn{*this};
};
