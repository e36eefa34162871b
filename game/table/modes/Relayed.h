// Whether numbers that another player's machine has sent can be those of a game of pool. The server passes them on
// unread, and the simulation trusts what it is given.
#pragma once

class SimultaneousH2HPoolPlayer;
struct BallMechanicalData;
struct CueControlUpdates;
struct FImpulse;
struct FVector3;

namespace Relayed {

bool isPocket(int pocketId);
bool isOverTable(const FVector3& position);
bool isPlausible(const BallMechanicalData& ball);
bool isPlausible(const FImpulse& strike);
bool isPlausible(const CueControlUpdates& cue);
bool isPlausible(const SimultaneousH2HPoolPlayer& player);

}  // namespace Relayed
