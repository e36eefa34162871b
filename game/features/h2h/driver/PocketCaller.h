// Has a pocket called where the rules want one: the view from above, the markers, the HUD's prompt, and the way back
// to aiming.
#pragma once
#include "engine/async/Task.h"
#include "game/ui/framework/NewestRequest.h"

class ITavrixSyncH2HDriver;
class SyncH2HPoolPlayer;

// Made by `makeOwner`.
class PocketCaller : public Owner {
public:
    explicit PocketCaller(ITavrixSyncH2HDriver& driver) : driver(driver) {}

    bool isRequiredOf(const SyncH2HPoolPlayer& player) const;
    // A tap of a player at this device goes to the driver's `onSelectingPocket`. Others call in their own way.
    Task<> ask();
    void accept(int pocketId);
    void clear();  // the turn is over

private:
    Task<> returnToAiming(int pocketId);
    bool isShotUnderWay() const;

    ITavrixSyncH2HDriver& driver;
    NewestRequest newestQuestion;  // a tap answers only the last one
};
