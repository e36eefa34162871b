// The ladder of a new player, and the gate that every feature asks before it shows or opens. While the cue school
// doesn't run for him, everything is unlocked and complete.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "game/core/collections/Pair.h"
#include "game/core/events/EventHubChannel.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/cueschool/api/CueSchoolUnlock.h"

struct CueSchoolItem;
struct CueSchoolRewardGrant;
struct CueSchoolUserData;

struct CueSchoolUpdatedEvent : EventHubEvent {
    bool completeAndClaimed = false;
    std::shared_ptr<CueSchoolUserData> updatedData;  // only when the server has sent a new one
};

class CueSchoolServiceApi {
public:
    using Grant = std::shared_ptr<CueSchoolRewardGrant>;
    virtual ~CueSchoolServiceApi() = default;

    virtual bool isAvailable() const = 0;
    // The first tier that lists it is completed or skipped, or none lists it.
    virtual bool isUnlocked(CueSchoolUnlock checkingFeature) const = 0;
    virtual bool isUnlockedThroughCueSchool(CueSchoolUnlock feature) const = 0;  // his ladder lists it
    // A feature that his ladder doesn't list is shown only once the cue school is over.
    virtual bool canDisplay(CueSchoolUnlock feature) = 0;
    virtual bool isCueSchoolComplete() const = 0;
    virtual bool isCueSchoolCompleteAndClaimed() = 0;  // stays true

    virtual std::vector<std::shared_ptr<CueSchoolItem>> getUserCueSchoolItems() const = 0;
    // Both null where the ladder has none.
    std::shared_ptr<CueSchoolItem> findTier(const std::string& itemId) const;
    std::shared_ptr<CueSchoolItem> activeTier() const;
    // The games done and needed up to that feature; without a tier that lists it, all that are done, and 0.
    virtual Pair<int, int> getProgress(std::optional<CueSchoolUnlock> feature = {}) const = 0;
    virtual Promise<> skipCueSchoolItem(const std::string& itemToSkip) = 0;

    // ---- the tiers' rewards that wait; null where there is none ----

    virtual std::vector<Grant> getAllCueSchoolUserRewardGrants() const = 0;
    virtual std::vector<Grant> getCueSchoolRewardGrants(const std::string& itemId) const = 0;
    virtual Grant getCueSchoolRewardGrant(const std::string& itemId) const = 0;
    virtual Grant getLatestNotShownCueSchoolRewardGrant() const = 0;  // of the highest completed tier
    virtual void onCueSchoolRewardGrantClaimed() = 0;
};

// The gate in one call; open where there is no such service.
inline bool isFeatureUnlocked(CueSchoolUnlock feature) {
    const auto* const cueSchool = ServiceLocator::safeGetService<CueSchoolServiceApi>();
    return !cueSchool || cueSchool->isUnlocked(feature);
}
