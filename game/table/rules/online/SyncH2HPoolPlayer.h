// A player of a match in turns: called pockets, and a count of his pots by kind.
#pragma once
#include <optional>
#include <vector>

#include "game/online/models/Rules.h"
#include "game/table/rules/online/H2HPoolPlayer.h"

class SyncH2HRuzuDuzuGameState;

class SyncH2HPoolPlayer : public H2HPoolPlayer, public ITavPlayer {
public:
    static void describe(TypeDescription<SyncH2HPoolPlayer>& type);
    static std::shared_ptr<SyncH2HPoolPlayer> otherPlayer();  // the one that isn't the main player
    static std::shared_ptr<SyncH2HPoolPlayer> getPlayer(const std::string& userId);

    std::string userId;
    bool isCueBall = false;             // scratched in this shot
    std::optional<int> calledPocketId;  // for this shot

    // Only pots that count; copies start from 0.
    int ballsPocketed = 0, bankShots = 0, kickShots = 0, comboShots = 0, caromShots = 0;
    std::vector<int> ballsOfShot;  // those of the present shot

    std::string playerUserId() const override { return userId; }
    void setCallingShot(int pocketId) { calledPocketId = pocketId; }
    void resetCallingShot() { calledPocketId.reset(); }
    void onStartTurn() { isCueBall = false; }
    void reset() { isCueBall = false; }
    void OnDeactivate() override { isCueBall = false; }
    void copy(const RuzuDuzuPlayer& other, bool fullCopy) override;
    virtual void recount(const std::vector<int>& /*pocketedBallIds*/) {}  // what he has left

    using RuzuDuzuPlayer::isHittingCorrectBall;
    virtual bool isHittingCorrectBall(int ballId) const = 0;
    virtual bool shouldCallShot(const Rules& /*rules*/, const SyncH2HRuzuDuzuGameState& /*state*/) const {
        return false;
    }
    virtual bool canShowDontScratchChatMessage() const;

protected:
    SyncH2HPoolPlayer() = default;
    explicit SyncH2HPoolPlayer(int playerId) : H2HPoolPlayer(playerId) {}
    SyncH2HPoolPlayer(const SyncH2HPoolPlayer& other);
};
