#pragma once
#include <string>

#include "game/table/rules/SoloGameManager.h"
#include "game/table/rules/tournament/TournamentGameLogic.h"

class TournamentPoolEngineManagerAdapter;
enum class GenericTextEffectAnim;

// Leads the challenges of a tournament's stage, one after the other on the same table. Points float up where they were
// made; a shot ends when all of them have been seen.
class TournamentGameManager : public SoloGameManager {
public:
    using Config = std::shared_ptr<const TournamentChallengeConfig>;
    using EndState = TournamentUserShotTakenAction::EndState;

    void start() override;
    // Every attempt varies the layout anew. With an end state an interrupted challenge goes on.
    void startChallenge(Config config, const GameLayout& layout, const EndState* endState = nullptr);
    void stopChallenge();

    void OnStartShot(const Player& player) override;
    void OnEndShot(const Player& player, const MessageInfo* messageInfo) override;
    std::shared_ptr<GameState> currentGameState() const override { return TournamentGameLogic::gameState(); }
    std::vector<NoStopForce> getMiscForces(const RuzuDuzuPlayer& player) const override;

    // "+40 COMBO!"
    static std::string textOf(const TournamentPoints& points);

protected:
    void onBallHitBall(BallListener& ball, BallListener& hitBall, Vec3 contactPoint) override;
    void onBallHitRail(BallListener& ball, int railId) override;
    void onBallHitPocket(BallListener& ball, PocketListener& pocket) override;
    void onBallJumpOutOfTable(BallListener& ball) override;

private:
    using Update = TournamentPoolPlayer::Update;
    TournamentGameLogic& rules() const;
    TournamentPoolEngineManagerAdapter& table() const;
    TournamentPoolPlayer& scorer() const { return *TournamentGameLogic::gameState()->player; }
    bool isForPoints() const;

    void setupPocketRings();
    void setPocketRingsStreak(int streak);
    void onUpdatingPlayerScore(const Update& update);
    Task<> showPocketPoints(Ref<PocketListener> pocket, TournamentScoreUpdate update);
    void finishShot(const Player& player);

    std::vector<Promise<>> pocketEffectAnimPromises;  // of the current shot
};
