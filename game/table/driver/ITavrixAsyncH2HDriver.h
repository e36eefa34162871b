// The driver of a fast break, in which both play at the same time.
#pragma once
#include "game/table/driver/IH2HDriver.h"
#include "game/table/driver/ITimerSubscriber.h"
#include "game/table/driver/ITrapMode.h"

class SimultaneousH2HPoolPlayer;
struct SimultaneousH2HPenalty;
struct SimultaneousH2HShotProgress;

class ITavrixAsyncH2HDriver : public virtual IH2HDriver, public virtual ITimerSubscriber, public ITrapMode {
public:
    virtual void onAddingPenalty(const SimultaneousH2HPenalty& penalty,
                                 const SimultaneousH2HShotProgress& progress) = 0;
    virtual void onEnteringTieBreakState() = 0;
    virtual void onUpdatingTieBreakState(SimultaneousH2HPoolPlayer& /*player*/) {}  // his ball has moved
    virtual void displayOpponentsView() = 0;
    virtual bool isHostPlayer(const RuzuDuzuPlayer& player) = 0;
};
