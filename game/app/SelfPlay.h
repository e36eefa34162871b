// The local player of a head-to-head match, played by the game itself: for tests and for tools that need a client.
#pragma once
#include <memory>

#include "engine/async/Task.h"

struct H2HConfigItem;
struct ShotInfo;

namespace SelfPlay {

// Waits for an opponent, and has the flow load the table.
Task<> enterMatch(std::shared_ptr<H2HConfigItem> tour);
// His clock runs, and he hasn't shot yet.
bool isOwnTurnOpen();
// Aims at the easiest pot, calls its pocket if he must, and strikes, unless the turn has ended meanwhile.
Task<> playEasiestShot(float secondsToAim = 0);
// The same with a shot that was found otherwise.
Task<> play(std::shared_ptr<ShotInfo> shot, float secondsToAim = 0);

}  // namespace SelfPlay
