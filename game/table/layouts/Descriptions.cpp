// The described fields of this folder and of the layouts that hold them.
#include "engine/base/TypeDescription.h"
#include "game/online/models/GameLayout.h"
#include "game/table/layouts/LayoutTypes.h"

// The names are written out by hand, so renaming an enumerator in the code leaves the described
// name as it was.
void describe(EnumDescription<ChallengeBall::BallType>& type) {
    using enum ChallengeBall::BallType;
    type.value("TargetBall", TargetBall)
        .value("NonTargetBall", NonTargetBall)
        .value("ObstacleBall", ObstacleBall)
        .value("NothingBall", NothingBall)
        .value("DeadBall", DeadBall)
        .value("ExplodingBall", ExplodingBall);
}

void describe(EnumDescription<ChallengeMetaInfo::RandomType>& type) {
    using enum ChallengeMetaInfo::RandomType;
    // Declared as flags because values combine: both flips give 2 | 4 = 6, which is why
    // `FlipOverXAndY` isn't listed.
    type.flags()
        .value("None", None)
        .value("Default", Default)
        .value("FlipOverX", FlipOverX)
        .value("FlipOverY", FlipOverY)
        .value("NoRandomization", NoRandomization);
}

// A plain choice without flags: a layout has exactly one way of moving its pockets.
void describe(EnumDescription<ChallengeMetaInfo::PocketVariation>& type) {
    using enum ChallengeMetaInfo::PocketVariation;
    type.value("None", None)
        .value("RotateClockwise", RotateClockwise)
        .value("RotateCounterclockwise", RotateCounterclockwise)
        .value("Random", Random);
}

// Uses the same two field names as the component below; a field added to one needs adding to the
// other, and to `load` and `serializableData`.
void ChallengeBall::SerializableData::describe(TypeDescription<SerializableData>& type) {
    type.field("ballType", &SerializableData::ballType).field("targetOrder", &SerializableData::targetOrder);
}

void ChallengeBall::describe(TypeDescription<ChallengeBall>& type) {
    type.name("ChallengeBall")
        .base<Component>()
        .field("ballType", &ChallengeBall::ballType)
        .field("targetOrder", &ChallengeBall::targetOrder);
}

// The hook at the end replaces a `randomType` of `None` by `Default`, so a layout whose data omits
// it doesn't keep the initial `None`.
void ChallengeMetaInfo::SerializableData::describe(TypeDescription<SerializableData>& type) {
    type.field("usePocketRule", &SerializableData::usePocketRule)
        .field("invalidatePocketOnSinkingBall", &SerializableData::invalidatePocketOnSinkingBall)
        .field("pocketVariation", &SerializableData::pocketVariation)
        .field("useSameNumberOfPockets", &SerializableData::useSameNumberOfPockets)
        .field("randomType", &SerializableData::randomType)
        .field("cueballRadiusOfMovement", &SerializableData::cueballRadiusOfMovement)
        .field("validPocketIds", &SerializableData::validPocketIds)
        .field("maxAdditionalTargetBalls", &SerializableData::maxAdditionalTargetBalls)
        .field("maxAdditionalNothingBalls", &SerializableData::maxAdditionalNothingBalls)
        .afterRead(&SerializableData::afterRead);
}

// Nests all settings under one field, "data", unlike `ChallengeBall`, which lists its fields
// directly.
void ChallengeMetaInfo::describe(TypeDescription<ChallengeMetaInfo>& type) {
    type.name("ChallengeMetaInfo").base<Component>().field("data", &ChallengeMetaInfo::serializableData);
}

void GameLayout::LayOutData::describe(TypeDescription<LayOutData>& type) {
    type.field("position", &LayOutData::position).field("rotation", &LayOutData::rotation);
}

// Position and rotation come from the base description, so balls and rings share them and a change
// there reaches both.
void GameLayout::MPoolBall::describe(TypeDescription<MPoolBall>& type) {
    type.base<LayOutData>().field("id", &MPoolBall::id).field("challengeBallConfig", &MPoolBall::challengeBallConfig);
}

// A ring adds nothing to its place, but still needs a description for the list in `GameLayout`.
void GameLayout::MTargetRing::describe(TypeDescription<MTargetRing>& type) {
    type.base<LayOutData>();
}

void GameLayout::describe(TypeDescription<GameLayout>& type) {
    type.name("GameLayout")
        .field("mPoolBalls", &GameLayout::mPoolBalls)
        .field("mTargetRings", &GameLayout::mTargetRings)
        .field("challengeMetaInfo", &GameLayout::challengeMetaInfo);
}

// Registers just the types that give themselves a name; the nested ones are described without a
// name as parts of these.
void registerLayoutTypes() { registerTypes<ChallengeBall, ChallengeMetaInfo, GameLayout>(); }
