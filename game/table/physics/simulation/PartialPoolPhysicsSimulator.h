// Finds the paths of the preview lines: the simulation of a real shot, in which each ball is taken off the table as
// soon as its line is complete.
#pragma once
#include "game/table/physics/simulation/PoolPhysicsSimulation.h"
#include "game/table/physics/simulation/PreviewPaths.h"

class PartialPoolPhysicsSimulator : public PoolPhysicsSimulation {
public:
    // Fills `paths`, which must have been reset to the balls on the table, cue ball first.
    PartialPoolPhysicsSimulator(PreviewPaths& paths, const PreviewLineLengths& lengths,
                                std::shared_ptr<const PoolTablePhysicsBody> table, std::stop_token token);

    // False when the run was cancelled.
    bool simulateShot(const FImpulse& strike);

private:
    using Points = PreviewPaths::Points;
    struct Contacts {
        int balls = 0, cushions = 0;
        int total() const { return balls + cushions; }
    };

    void onStepDone(const std::vector<BallBallCollisionResult>& ballBall,
                    const std::vector<BallTableCollisionResult>& cushions) override;
    void onBallsCollided(const BallBallCollisionResult& collision);
    void onCushionHit(const BallTableCollisionResult& collision);

    void onCueBallHitBall(const BallBallCollisionResult& collision);
    void onCueBallHitCushion(const BallTableCollisionResult& collision);
    void onTargetBallHitCushion(const FVector3& position);
    void startTargetLine(const BallBallCollisionResult& collision);
    void startComboLine(const BallBallCollisionResult& collision);
    bool startsComboLine(const BallBallCollisionResult& collision) const;
    bool canDrawBankLine() const;
    bool canDrawTargetBallDeflection() const;

    void recordBalls();
    void recordCueBall();
    void extendAimLine(const FVector3& position);
    void extendCueBallDeflection(const FVector3& position, Points* line = nullptr);
    void recordTargetBall();
    void extendTargetLine(const FVector3& position);
    void extendTargetDeflection(const FVector3& position, bool isCarom);
    void recordComboBall(const FVector3& position);

    bool isComplete();

    PreviewPaths& paths;
    const PreviewLineLengths lengths;
    const BallBody cueBall;
    Contacts cueBallContacts, targetContacts, comboContacts;
    // Which lines are complete; the target and combo lines begin with their first contact.
    bool cueBallDone = false, targetDone = true, comboDone = true;
};
