// Derives the gate from the catalogue's ladder and the user's place on it.
#pragma once
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/online/FeatureService.h"

class CueSchoolService : public FeatureService, public CueSchoolServiceApi {
public:
    CueSchoolService();

    bool isAvailable() const override;
    bool isUnlocked(CueSchoolUnlock checkingFeature) const override;
    bool isUnlockedThroughCueSchool(CueSchoolUnlock feature) const override;
    bool canDisplay(CueSchoolUnlock feature) override;
    bool isCueSchoolComplete() const override;
    bool isCueSchoolCompleteAndClaimed() override;
    std::vector<std::shared_ptr<CueSchoolItem>> getUserCueSchoolItems() const override;
    Pair<int, int> getProgress(std::optional<CueSchoolUnlock> feature) const override;
    Promise<> skipCueSchoolItem(const std::string& itemToSkip) override;
    std::vector<Grant> getAllCueSchoolUserRewardGrants() const override;
    std::vector<Grant> getCueSchoolRewardGrants(const std::string& itemId) const override;
    Grant getCueSchoolRewardGrant(const std::string& itemId) const override;
    Grant getLatestNotShownCueSchoolRewardGrant() const override;
    void onCueSchoolRewardGrantClaimed() override;

private:
    bool cueSchoolCompleteAndClaimed = false;
};
