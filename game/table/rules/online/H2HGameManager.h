// Leads a match between two players.
#pragma once
#include <optional>

#include "game/features/h2hchallenge/api/H2HChallengeUserData.h"
#include "game/table/driver/PocketCongratulateType.h"
#include "game/table/rules/IPoolSimulation.h"
#include "game/table/rules/RuzuDuzuGameManager.h"

class PocketListener;

class H2HGameManager : public RuzuDuzuGameManager, public IPoolSimulation {
public:
    // What the local player's pots have brought for the head-to-head challenge, before and after its multiplier.
    struct ChallengePoints {
        int plain = 0, multiplied = 0;
        float multiplier = 1;
    };
    Event<float> OnH2HChallengePointsEarnedAction;
    const ChallengePoints& challengePoints() const { return earned; }

    ShotController* getShotController() const override;
    PoolEngineManager* getPoolEngineManager() const override { return poolEngineManager.get(); }

    void OnStartShot(const Player& player) override;
    void stopGame() override;
    void forfeit(const Player& winner) override;
    void goOn();  // after all

protected:
    void playMatchEndAudio() const;
    // Over the pocket: the points of a pot that earns some while the challenge counts, else praise for a special one.
    void playPocketText(const PocketListener& pocket, PocketCongratulateType kind, bool earnsPoints);
    void playEightBallText(const PocketListener& pocket);

private:
    bool h2hChallengePocketText(const PocketListener& pocket, const char* key, int points, float delay);

    // As the local player's shot began: the server has counted it before its balls have dropped here.
    std::optional<H2HChallengeUserData::Entry> countingEntry;
    ChallengePoints earned;
};
