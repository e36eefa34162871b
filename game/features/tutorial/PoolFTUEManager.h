// The first game of a new player. There is no tutorial yet: everybody has finished it.
#pragma once

class PoolFTUEManager {
public:
    static bool isTutorialFinished() { return true; }
};
