// The driver of a tournament's challenges.
#pragma once
#include "game/table/driver/ITavrixDriver.h"
#include "game/table/driver/ITrapMode.h"

class TournamentPoolPlayer;
class TournamentScoreUpdate;

// ITavrixDriver is shared because it is a virtual base, but ITrapMode is not: a driver that
// combines two trap mode interfaces would hold it twice.
class ITavrixTournamentDriver : public virtual ITavrixDriver, public ITrapMode {
public:
    virtual void onUpdatingPlayerScore(TournamentPoolPlayer& player) = 0;
    virtual void onUpdatingScoreUpdate(const TournamentScoreUpdate& scoreUpdate) = 0;
    virtual void onResumingChallenge(TournamentPoolPlayer& player) = 0;
};
