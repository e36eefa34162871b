// What holds for a whole layout: which pockets count, and how it may vary from match to match.
#pragma once
#include <optional>
#include <vector>

#include "engine/scene/Component.h"

class ChallengeMetaInfo : public Component {
public:
    static void describe(TypeDescription<ChallengeMetaInfo>& type);

    // Flags: `FlipOverX` and `FlipOverY` may stand together.
    enum class RandomType {
        None = 0,
        Default = 1,
        FlipOverX = 2,
        FlipOverY = 4,
        FlipOverXAndY = 6,
        NoRandomization = 8
    };
    enum class PocketVariation { None, RotateClockwise, RotateCounterclockwise, Random };
    using PocketIds = std::optional<std::vector<int>>;

    struct SerializableData {
        static void describe(TypeDescription<SerializableData>& type);

        bool usePocketRule = false;  // only the pockets in `validPocketIds` count
        bool invalidatePocketOnSinkingBall = false;
        PocketVariation pocketVariation = PocketVariation::None;  // from shot to shot
        bool useSameNumberOfPockets = false;
        RandomType randomType = RandomType::None;
        float cueballRadiusOfMovement = 0;
        PocketIds validPocketIds;
        int maxAdditionalTargetBalls = 0;
        int maxAdditionalNothingBalls = 0;

        bool canRandomlyShiftCueball() const { return cueballRadiusOfMovement > 0; }
        bool isValidPocket(int pocketId) const;
        bool appliesPocketVariation() const { return usePocketRule && pocketVariation != PocketVariation::None; }
        void excludeValidPocketIds(const std::vector<int>& ids);
        bool containsSamePocketIds(const PocketIds& pocketIds) const;  // in any order
        bool isEqual(const SerializableData* other) const;             // nothing equals a layout without pocket rule

    private:
        void afterRead();
    };

    SerializableData serializableData;
    void load(const SerializableData& data);
};

constexpr bool hasFlag(ChallengeMetaInfo::RandomType type, ChallengeMetaInfo::RandomType flag) {
    return static_cast<int>(type) & static_cast<int>(flag);
}
void describe(EnumDescription<ChallengeMetaInfo::RandomType>& type);
void describe(EnumDescription<ChallengeMetaInfo::PocketVariation>& type);
