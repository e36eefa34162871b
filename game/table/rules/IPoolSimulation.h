#pragma once

class PoolEngineManager;
class ShotController;

// How the match's screens reach the table.
class IPoolSimulation {
public:
    virtual ~IPoolSimulation() = default;
    virtual ShotController* getShotController() const = 0;
    virtual PoolEngineManager* getPoolEngineManager() const = 0;
};
