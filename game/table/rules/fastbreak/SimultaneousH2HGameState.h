// The state of a fast break. Both play at the same time, so what belongs to one shot is kept by each player.
#pragma once
#include "game/online/models/GameLayout.h"
#include "game/table/rules/GameState.h"

class SimultaneousH2HGameState : public GameState {
public:
    static void describe(TypeDescription<SimultaneousH2HGameState>& type);
    static constexpr int MAX_NUM_TIE_BREAKS = 1;

    bool gameTied = false;                   // a tie-break follows; after the last one the match is drawn
    int tieBreakNum = -1;                    // the one being played
    std::shared_ptr<GameLayout> gameLayout;  // that both play; never changed
    bool isInTutorial = false;

    SimultaneousH2HGameState() = default;
    std::shared_ptr<GameState> clone() const override;
    void copy(const SimultaneousH2HGameState& other);  // but for what the last shot brought
    // The server's word on a match that goes on.
    void updateState(std::shared_ptr<GameLayout> newLayout, int newTieBreakNum);

    bool inTieBreak() const { return tieBreakNum >= 0; }
    int numTieBreaksPlayed() const { return tieBreakNum + 1; }
    bool canPlayAnotherTieBreak() const { return numTieBreaksPlayed() < MAX_NUM_TIE_BREAKS; }

    void onStartTurn(RuzuDuzuPlayer& player) override;
    void onEnteringTieBreak();

    // What holds for the main player. Nobody may set them here.
    bool inBreak() const override;
    void setInBreak(bool inBreak) override;
    bool cueBallInPocket() const override;
    void setCueBallInPocket(bool inPocket) override;
    std::shared_ptr<BallCollisionEventRecorder> ballCollisionEventRecorder() const override;
};
