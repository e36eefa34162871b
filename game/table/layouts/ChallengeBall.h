// The part that a ball plays in a challenge.
#pragma once
#include "engine/scene/Component.h"

class ChallengeBall : public Component {
public:
    static void describe(TypeDescription<ChallengeBall>& type);

    enum class BallType {
        TargetBall,     // to be pocketed, in `targetOrder`
        NonTargetBall,  // a foul when it is hit first
        ObstacleBall,   // the same, and any touch counts
        NothingBall,    // fills the table
        DeadBall,       // any touch is a foul
        ExplodingBall   // each touch counts
    };
    struct SerializableData {
        static void describe(TypeDescription<SerializableData>& type);
        BallType ballType = BallType::TargetBall;
        int targetOrder = 0;
        bool operator==(const SerializableData&) const = default;
    };

    BallType ballType = BallType::TargetBall;
    int targetOrder = 1;  // balls of equal order may be pocketed in any order

    SerializableData serializableData() const { return {ballType, targetOrder}; }
    void load(const SerializableData& data);

    bool isOfType(BallType type) const { return ballType == type; }
    bool isTargetBall() const { return isOfType(BallType::TargetBall); }
    bool isNonTargetBall() const { return isOfType(BallType::NonTargetBall); }
    bool isObstacleBall() const { return isOfType(BallType::ObstacleBall); }
    bool isNothingBall() const { return isOfType(BallType::NothingBall); }
    bool isDeadBall() const { return isOfType(BallType::DeadBall); }
    bool isExplodingBall() const { return isOfType(BallType::ExplodingBall); }
};

void describe(EnumDescription<ChallengeBall::BallType>& type);
