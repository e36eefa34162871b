// The small services around an account: its first-time stages, its deletion, mails to the support; and layouts.
#pragma once
#include "game/online/FeatureService.h"
#include "game/online/accounts/DeletionServiceApi.h"
#include "game/online/accounts/FtueServiceApi.h"
#include "game/online/accounts/GameLayoutServiceApi.h"
#include "game/online/accounts/ZendServiceApi.h"

// Holds no stages of its own: `hasStage` reads the current user's record, and both updates go to
// the server.
class FtueService : public FeatureService, public FtueServiceApi {
public:
    FtueService();
    Promise<bool> updateStage(const std::string& stage) override;
    Promise<std::optional<RewardedItem>> updateStageAndGetGrant(const std::string& stage) override;
    bool hasStage(const std::string& stage) const override;
};

// Keeps nothing between calls, so each question is a command to the server.
class GameLayoutService : public FeatureService, public GameLayoutServiceApi {
public:
    Promise<std::optional<GameLayout>> getLayout(const std::string& layoutName) override;
    Promise<std::vector<std::string>> getAllFastPlayGameLayoutNames() override;
};

// Asking for the deletion and taking it back are the same command with a different flag, which is
// why both end in `setDeletion`.
class DeletionService : public FeatureService, public DeletionServiceApi {
public:
    Promise<> requestUserDeletion() override { return setDeletion(true); }
    Promise<> cancelUserDeletionRequest() override { return setDeletion(false); }
    Promise<UserDeletionStatus> getUserDeletionStatus() override;

private:
    Promise<> setDeletion(bool doDeletion);
};

// Holds a function and not the data. Each mail and each `getSetupData` calls it anew, so a user id
// that became known after construction still gets into the text.
class ZendService : public FeatureService, public ZendServiceApi {
public:
    explicit ZendService(std::function<ZendServiceSetupData()> setupData) : setupData(std::move(setupData)) {}
    ZendServiceSetupData getSetupData() const override { return setupData(); }
    std::string buildEmailAccountDeletionRequestUrl() const override;
    std::string buildEmailSupportRequestUrl() const override;

private:
    const std::function<ZendServiceSetupData()> setupData;
};
