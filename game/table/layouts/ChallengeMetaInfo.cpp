/*
 * Describes the settings of a layout and answers questions about its pockets. The component only
 * wraps `SerializableData`, which holds the values and the logic. The list of valid pockets is
 * optional, and a missing list differs from an empty one: the first restricts nothing, the second
 * admits no pocket while the pocket rule is on.
 */
#include "game/table/layouts/ChallengeMetaInfo.h"

#include <algorithm>

#include "engine/types/TypeDescription.h"

namespace {

bool contains(const std::vector<int>& ids, int id) { return std::ranges::find(ids, id) != ids.end(); }

// True for an empty `wanted`; order and repeats don't matter.
bool containsAll(const std::vector<int>& ids, const std::vector<int>& wanted) {
    return std::ranges::all_of(wanted, [&](int id) { return contains(ids, id); });
}

}  // namespace

void describe(EnumDescription<ChallengeMetaInfo::RandomType>& type) {
    using enum ChallengeMetaInfo::RandomType;
    // `FlipOverXAndY` needs no entry of its own, being the two flips together: 2 | 4 = 6.
    type.flags()
        .value("None", None)
        .value("Default", Default)
        .value("FlipOverX", FlipOverX)
        .value("FlipOverY", FlipOverY)
        .value("NoRandomization", NoRandomization);
}

void describe(EnumDescription<ChallengeMetaInfo::PocketVariation>& type) {
    using enum ChallengeMetaInfo::PocketVariation;
    type.value("None", None)
        .value("RotateClockwise", RotateClockwise)
        .value("RotateCounterclockwise", RotateCounterclockwise)
        .value("Random", Random);
}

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

void ChallengeMetaInfo::describe(TypeDescription<ChallengeMetaInfo>& type) {
    type.name("ChallengeMetaInfo").base<Component>().field("data", &ChallengeMetaInfo::serializableData);
}

void ChallengeMetaInfo::load(const SerializableData& data) { serializableData = data; }

// The list is looked at only under the pocket rule, so ids may stay in it while the rule is off.
bool ChallengeMetaInfo::SerializableData::isValidPocket(int pocketId) const {
    return !usePocketRule || !validPocketIds || contains(*validPocketIds, pocketId);
}

// Keeps the order and drops repeats: {3, 1, 1, 5} without {5} becomes {3, 1}. The list may end up
// empty but never turns into a missing one.
void ChallengeMetaInfo::SerializableData::excludeValidPocketIds(const std::vector<int>& ids) {
    if (!validPocketIds) return;
    std::vector<int> remaining;
    for (const int id : *validPocketIds)
        if (!contains(ids, id) && !contains(remaining, id)) remaining.push_back(id);
    validPocketIds = std::move(remaining);
}

bool ChallengeMetaInfo::SerializableData::containsSamePocketIds(const PocketIds& pocketIds) const {
    if (!pocketIds || !validPocketIds) return !pocketIds && !validPocketIds;
    // Equal sizes and one direction aren't enough: {1, 2} contains all of {1, 1}, but not the
    // reverse.
    return pocketIds->size() == validPocketIds->size() && containsAll(*validPocketIds, *pocketIds) &&
           containsAll(*pocketIds, *validPocketIds);
}

bool ChallengeMetaInfo::SerializableData::isEqual(const SerializableData* other) const {
    // Compared with nothing, only the pocket rule and its list matter; a flip or a cue ball radius
    // makes no difference here.
    if (!other) return !usePocketRule && (!validPocketIds || validPocketIds->empty());
    return usePocketRule == other->usePocketRule &&
           invalidatePocketOnSinkingBall == other->invalidatePocketOnSinkingBall &&
           pocketVariation == other->pocketVariation && useSameNumberOfPockets == other->useSameNumberOfPockets &&
           randomType == other->randomType && cueballRadiusOfMovement == other->cueballRadiusOfMovement &&
           containsSamePocketIds(other->validPocketIds) &&
           maxAdditionalTargetBalls == other->maxAdditionalTargetBalls &&
           maxAdditionalNothingBalls == other->maxAdditionalNothingBalls;
}

// A layout that says nothing varies like any other.
void ChallengeMetaInfo::SerializableData::afterRead() {
    // `None` has no bit set, so `hasFlag` would find nothing in it, not even `Default`.
    if (randomType == RandomType::None) randomType = RandomType::Default;
}
