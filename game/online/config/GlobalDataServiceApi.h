// The global game data: kept in a file, and brought up to date at each login.
#pragma once
#include "game/core/events/EventHubChannel.h"

struct GlobalGameData;

class GlobalDataServiceApi {
public:
    using Data = std::shared_ptr<GlobalGameData>;
    // A late subscriber is told the present data, even when there is none yet.
    struct DataUpdatedEvent : EventHubEvent {
        Data data;
    };

    virtual ~GlobalDataServiceApi() = default;

    // What is in memory, else the file brought up to date; forced, all of it anew. Asking the server waits for
    // credentials. A failure deletes the file and leaves what is in memory.
    virtual Promise<Data> getData(bool forceRefresh = false) = 0;
    virtual Data getCachedData() const = 0;
    virtual void deletePersistedData() = 0;
    virtual void setData(Data data) = 0;       // publishes it, without saving
    virtual Promise<Data> getSavedData() = 0;  // from the file alone; none without one
};
