// The balls and target rings with which a table starts, as the server and the layout editor know them.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/math/Quat.h"
#include "game/table/layouts/ChallengeBall.h"
#include "game/table/layouts/ChallengeMetaInfo.h"

struct GameLayout {
    static void describe(TypeDescription<GameLayout>& type);

    struct LayOutData {
        static void describe(TypeDescription<LayOutData>& type);
        Vec3 position;
        Quat rotation;
    };
    struct MPoolBall : LayOutData {
        static void describe(TypeDescription<MPoolBall>& type);
        int id = 0;  // 0 is the cue ball
        std::optional<ChallengeBall::SerializableData> challengeBallConfig;
    };
    struct MTargetRing : LayOutData {
        static void describe(TypeDescription<MTargetRing>& type);
        std::optional<float> radius;  // not in JSON
    };

    std::string name;  // of the layout's object; not in JSON
    std::vector<MPoolBall> mPoolBalls;
    std::vector<MTargetRing> mTargetRings;
    std::optional<ChallengeMetaInfo::SerializableData> challengeMetaInfo;

    int targetBallCount() const;
    GameLayout& setLayoutName(std::string layoutName) {
        name = std::move(layoutName);
        return *this;
    }
};
