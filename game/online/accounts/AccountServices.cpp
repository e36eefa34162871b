/*
 * Turns questions about stages, layouts and account deletion into server commands and unwraps
 * their results, and builds mail links for the support. The promises are chained to the service
 * that asked. Stages are the one thing also read locally: they live in the user's record, which
 * the sideband handler fills.
 */
#include "game/online/accounts/AccountServices.h"

#include "engine/net/Url.h"
#include "game/online/accounts/LayoutCommands.h"
#include "game/online/accounts/UpdateStageCommand.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/User.h"

// ---- stages ----

FtueService::FtueService() {
    // Sideband data only adds stages to the record; one that is missing from the update stays.
    onSideband(&SidebandData::updatedFtueStages, [](User& user, const auto& stages) {
        for (const std::string& stage : stages) user.ftueStages.insert(stage);
    });
}

// Before the login there is no user, and the answer is false for every stage.
bool FtueService::hasStage(const std::string& stage) const {
    const std::shared_ptr<User> user = currentUser();
    return user && user->ftueStages.contains(stage);
}

Promise<bool> FtueService::updateStage(const std::string& stage) {
    // A stage the user already has gives false without a command. Otherwise the result is true if
    // the server's answer carries a response. The record is not changed here: it grows through the
    // sideband, so a second call before that sends the command again.
    if (hasStage(stage)) return Promise<bool>::resolved(false);
    return runCommand(UpdateStageCommand({stage})).then(*this, [](const UpdateStageResult& result) {
        return result.response.has_value();
    });
}

Promise<std::optional<RewardedItem>> FtueService::updateStageAndGetGrant(const std::string& stage) {
    // Unlike `updateStage` this asks the server even for a known stage. None means that there was
    // no response, or one without an item.
    return runCommand(UpdateStageCommand({stage})).then(*this, [](const UpdateStageResult& result) {
        return result.response ? result.response->rewardedItem : std::nullopt;
    });
}

// ---- layouts ----

Promise<std::optional<GameLayout>> GameLayoutService::getLayout(const std::string& layoutName) {
    return runCommand(GetGameLayoutCommand({layoutName})).then(*this, [layoutName](const GetGameLayoutResult& result) {
        // The result is const, so a copy is made to be given the name that was asked for.
        std::optional<GameLayout> layout = result.gameLayout;
        if (layout) layout->setLayoutName(layoutName);
        return layout;
    });
}

Promise<std::vector<std::string>> GameLayoutService::getAllFastPlayGameLayoutNames() {
    return runCommand(GetAllFastPlayGameLayoutNamesCommand())
        .then(*this, [](const GetAllFastPlayGameLayoutNamesResult& result) { return result.fastPlayGameLayoutNames; });
}

// ---- deletion ----

Promise<> DeletionService::setDeletion(bool doDeletion) {
    // The empty handler drops the command's result, so callers learn only of success or failure.
    return runCommand(RequestAccountDeletionCommand({doDeletion})).then(*this, [] {});
}

Promise<UserDeletionStatus> DeletionService::getUserDeletionStatus() {
    return runCommand(GetAccountDeletionStatusCommand()).then(*this, [](const GetAccountDeletionStatusResult& result) {
        return result.status;
    });
}

// ---- mails ----

std::string ZendServiceApi::mailUrl(const std::string& address, const std::string& subject, const std::string& body) {
    // Subject and body are encoded because a bare & or line break would cut the link short; a line
    // break becomes %0A. The address goes in as it is.
    return "mailto:" + address + "?subject=" + percentEncode(subject) + "&body=" + percentEncode(body);
}

std::string ZendService::buildEmailSupportRequestUrl() const {
    const ZendServiceSetupData facts = setupData();
    return mailUrl(facts.address, "*[Erase this message]*",
                   "Describe Your Problem:\n\nPlease do not forget to type in your subject above otherwise it will "
                   "take us longer to analyze.\n\n\nuserId: " +
                       facts.userId + facts.additional);
}

std::string ZendService::buildEmailAccountDeletionRequestUrl() const {
    const ZendServiceSetupData facts = setupData();
    return mailUrl(facts.address, facts.appTitle + " account deletion request",
                   "I would like to make a request to delete my account from " + facts.appTitle +
                       "\n\n\n\nuserId: " + facts.userId + "\n");
}
