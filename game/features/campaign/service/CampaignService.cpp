/*
 * Answers questions about the campaign's map and rewards, and sends the commands that start,
 * update and end a challenge. Progress isn't changed here when a command is called: it lives in
 * the current user's data and is overwritten by takeChanges when a sideband brings campaign
 * changes. Most commands pass through inTurn, a queue built from one chained promise, so that they
 * run in the order they were called. The service itself holds only that queue, the forfeited flag
 * and the map's restore data.
 */
#include "game/features/campaign/service/CampaignService.h"

#include "engine/data/Culture.h"
#include "engine/preferences/Preferences.h"
#include "engine/types/Json.h"
#include "game/features/campaign/api/CampaignCommands.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/online/CommandResults.h"
#include "game/online/accounts/GameLayoutServiceApi.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/User.h"

namespace {

using AwardType = CampaignProgressionRewardDefn::AwardType;

// Returns a reference into the current user's data, so there must be a user with campaign data
// before it is called.
CampaignUserData& progress() { return *currentUser()->campaignUserData; }

// Listed challenges and levels replace the entries of the same id, and the others stay. The active
// challenge is taken as it comes, so changes without one end it, whereas modeUnlocked keeps its
// old value when left out.
void takeChanges(User& user, const std::shared_ptr<CampaignSidebandData>& changes) {
    CampaignUserData& campaign = *user.campaignUserData;
    for (const auto& challenge : changes->updatedChallenges)
        campaign.unlockedChallenges.set(challenge.challengeId, challenge);
    for (const auto& level : changes->updatedLevels) campaign.unlockedLevels.set(level.id, level);
    campaign.activeChallenge = changes->activeChallenge;
    campaign.modeUnlocked = changes->modeUnlocked.value_or(campaign.modeUnlocked);
}

// The attempt's id is read when the command is built, not when it is sent. A command that waits in
// the queue therefore still names the attempt that was active at the call.
UpdateActiveChallengeCommand update(ChallengeUpdateType type) {
    UpdateActiveChallengeCommand command;
    command.parameters.updateType = type;
    if (const auto& active = progress().activeChallenge) command.parameters.attemptId = active->id;
    return command;
}

// The last shot, as an earlier build kept it until the server had it.
struct UnsavedShot {
    static void describe(TypeDescription<UnsavedShot>& type) {
        type.field("attemptId", &UnsavedShot::attemptId).field("update", &UnsavedShot::update);
    }
    std::string attemptId;
    UpdateActiveChallengeParams update;
};

// None that the server has, or after which he has played on.
std::optional<UpdateActiveChallengeParams> takeUnsavedShot(const CampaignActiveChallenge& active) {
    // The user's id is part of the key, so that accounts on one device don't pick up each other's
    // shots.
    const std::string key = currentUser()->id + ".unsaved-challenge-shot";
    const auto shot = tryFromJson<UnsavedShot>(preferences().getString(key));
    // Deleted before any test, so a stored shot is considered once, whether it is used or not.
    preferences().deleteKey(key);
    const auto shotsIn = [](const auto& progress) { return progress ? progress->context.shotsTaken() : 0; };
    if (!shot || shot->attemptId != active.id) return {};
    // Only a stored shot that goes further counts: if the server's progress has 5 shots, a stored
    // 5 is dropped and a 6 is returned. Missing progress counts as 0.
    if (shotsIn(shot->update.progressData) <= shotsIn(active.progressData)) return {};
    return shot->update;
}

// The cast gives null for a grant without a definition and for one of another kind, so both answer
// false for either award type.
bool isOf(const CampaignRewardGrant& grant, AwardType type) {
    const auto* const reward = dynamic_cast<const CampaignProgressionRewardDefn*>(grant.campaignRewardDefn.get());
    return reward && reward->awardType == type;
}

std::optional<BagType> lastCaseIn(const std::vector<std::string>& rewardIds, const RewardServiceApi& rewards) {
    std::optional<BagType> bagType;
    // Later ids overwrite earlier ones, so the last reward with cue packs decides, and within it
    // the last pack. Rewards without packs leave the result as it is.
    for (const std::string& id : rewardIds)
        if (const auto item = rewards.rewardItemFromRewardId(id); item && !item->cuePackIds.empty())
            bagType = RewardUtil::bagTypeFromRewardId(item->cuePackIds.back());
    return bagType;
}

}  // namespace

CampaignService::CampaignService() { onSideband(&SidebandData::campaign, takeChanges); }

// ---- the map ----

std::vector<std::shared_ptr<CampaignProgressionItem>> CampaignService::getCampaignProgressionItems() const {
    // Before the game data has come the list is empty, so callers can loop without a test. The
    // vector is a copy, but its items are shared with the game data.
    if (const auto data = currentGameData()) return data->campaignProgressionItems;
    return {};
}

std::vector<std::shared_ptr<CampaignChallengeConfig>> CampaignService::getCampaignChallenges() const {
    if (const auto data = currentGameData()) return data->campaignChallengeConfigs;
    return {};
}

std::optional<CampaignUserChallenge> CampaignService::getCampaignUserChallenge(const std::string& challengeId) const {
    const auto* const challenge = progress().unlockedChallenges.find(challengeId);
    // A copy is returned because the stored record may be replaced by the next changes.
    return challenge ? std::optional(*challenge) : std::nullopt;
}

std::optional<CampaignUserProgression> CampaignService::getCampaignUserProgression(const std::string& level) const {
    const auto* const reached = progress().unlockedLevels.find(level);
    return reached ? std::optional(*reached) : std::nullopt;
}

// A level without requirements is open even if the user has no record of it.
bool CampaignService::isCampaignLevelLocked(const CampaignProgressionItem& item) const {
    return !item.unlockRequirements.empty() && !progress().unlockedLevels.contains(item.id);
}

// Gives 0 when nothing is unlocked. The loop goes over the configs, so an unlocked id that no
// longer has a config adds nothing.
int CampaignService::getHighestUserCampaignLevelUnlocked() const {
    int highest = 0;
    for (const auto& config : getCampaignChallenges())
        if (progress().unlockedChallenges.contains(config->id)) highest = std::max(highest, config->getLevel());
    return highest;
}

bool CampaignService::isSoloModeUnlocked() const {
    const auto& cueSchool = service<CueSchoolServiceApi>();
    // Where the cue school governs solo mode, its answer is final and the league isn't asked.
    if (cueSchool.isUnlockedThroughCueSchool(CueSchoolUnlock::Solo)) return cueSchool.isUnlocked(CueSchoolUnlock::Solo);
    const auto [reached, required] = getLeagueBasedUnlockInfo();
    return reached >= required;
}

// The first number is the highest division reached, the second the one required. It needs the game
// data to be loaded, as the division comes from there.
Pair<int, int> CampaignService::getLeagueBasedUnlockInfo() const {
    return {currentUser()->leagueUserData->maxDivisionIdReached, currentGameData()->soloUnlockDivisionId()};
}

void CampaignService::saveCampaignMapRestoreData(std::optional<CampaignMapRestoreData> data) {
    mapRestoreData = std::move(data);
}

std::optional<CampaignMapRestoreData> CampaignService::getCampaignMapRestoreData() const { return mapRestoreData; }

// ---- playing ----

Promise<> CampaignService::inTurn(std::function<Promise<>()> transaction) {
    // The new promise becomes the tail of the queue, so a third transaction waits for the second,
    // which waits for the first. What is passed in must start its work inside the function, or it
    // would begin before its turn.
    return lastTransaction = lastTransaction.continueWith(*this, std::move(transaction));
}

template<class C>
Promise<> CampaignService::startInTurn(C command) {
    // A new start or a resume lifts the forfeit only once the command has succeeded; until then
    // isForfeited keeps its answer.
    return inTurn([this, command] { return act(*this, command).then(*this, [this] { forfeited = false; }); });
}

template<class C>
Promise<> CampaignService::updateInTurn(C command) {
    // The active challenge is tested when the turn comes, not at the call, because a command ahead
    // in the queue may have ended it. In that case nothing is sent and the promise resolves.
    return inTurn([this, command] { return getActiveChallenge() ? act(*this, command) : Promise<>::resolved(); });
}

std::shared_ptr<CampaignActiveChallenge> CampaignService::getActiveChallenge() const {
    return progress().activeChallenge;
}

Promise<std::optional<GameLayout>> CampaignService::getLayout(const std::string& layoutName) {
    return service<GameLayoutServiceApi>().getLayout(layoutName);
}

bool CampaignService::isForfeited() const { return forfeited; }

// Goes out at once, without waiting for the queue or holding up what follows in it.
Promise<> CampaignService::aimOrCueBallUpdated(const std::string& consumedCueBallId) {
    auto command = update(ChallengeUpdateType::aimOrCueBallUpdated);
    command.parameters.consumedCueBallId = consumedCueBallId;
    return act(*this, std::move(command));
}

Promise<> CampaignService::playChallenge(const std::string& challengeId) {
    return startInTurn(PlayChallengeCommand({challengeId}));
}

Promise<> CampaignService::resumeChallenge() {
    const auto active = getActiveChallenge();
    // The kept shot is queued ahead of the resume, so the server has it before it answers with the
    // challenge's state.
    if (const auto shot = active ? takeUnsavedShot(*active) : std::nullopt)
        updateInTurn(UpdateActiveChallengeCommand(*shot)).done();
    return startInTurn(update(ChallengeUpdateType::resumeChallenge));
}

// The flag is set at once, so that isForfeited is true while the command still waits. A failure
// takes it back and is passed on to the caller; otherwise it stays until a later start succeeds.
Promise<> CampaignService::forfeitChallenge() {
    forfeited = true;
    return updateInTurn(ForfeitChallengeCommand()).fail(*this, [this](std::exception_ptr failure) {
        forfeited = false;
        return Promise<>::rejected(failure);
    });
}

Promise<> CampaignService::completeChallenge(int starsEarned) {
    auto command = update(ChallengeUpdateType::challengeComplete);
    command.parameters.starsEarned = starsEarned;
    return updateInTurn(std::move(command));
}

Promise<> CampaignService::saveActiveChallengeProgress(const CampaignActiveChallenge::ProgressData& progressData,
                                                       std::optional<int> starsEarned, const GameplayStats& shotStats,
                                                       const std::string& consumedCueBallId) {
    // Announced before the test below, so listeners hear of the shot even when no challenge is
    // active.
    announce(PoolCampaignUserProgressEvent{progressData, starsEarned, shotStats, consumedCueBallId});
    if (!getActiveChallenge()) return Promise<>::resolved();
    auto command = update(ChallengeUpdateType::saveProgress);
    command.parameters.progressData = progressData;
    command.parameters.shotStats = shotStats;
    command.parameters.starsEarned = starsEarned;
    command.parameters.consumedCueBallId = consumedCueBallId;
    // The command is sent without waiting for the answer to the shot before: so both are stored during a cut.
    return inTurn([saved = act(*this, std::move(command))] { return saved; });
}

Promise<> CampaignService::consumeRewind() { return updateInTurn(ConsumeRewindCommand()); }

// ---- rewards ----

std::vector<CampaignService::Grant> CampaignService::getCampaignRewardGrants(GrantReason reason) const {
    return service<RewardServiceApi>().getGrants<CampaignRewardGrant>(reason);
}

// Leaves out the grants for completing a level, which getLevelCompleteRewardGrant finds, and keeps
// the rest, including those with no progression reward.
std::vector<CampaignService::Grant> CampaignService::getCampaignCompleteRewardGrants() const {
    std::vector<Grant> grants = getCampaignRewardGrants(GrantReason::campaign);
    std::erase_if(grants, [](const Grant& grant) { return isOf(*grant, AwardType::COMPLETED); });
    return grants;
}

// Works the other way round: only grants known to be for an unlock stay.
std::vector<CampaignService::Grant> CampaignService::getCampaignUnlockRewardGrants() const {
    std::vector<Grant> grants = getCampaignRewardGrants(GrantReason::campaignUnlock);
    std::erase_if(grants, [](const Grant& grant) { return !isOf(*grant, AwardType::UNLOCKED); });
    return grants;
}

// isOf comes first because it also proves that the definition read after it exists. The level's id
// is compared without regard to case, and null means that no such grant is waiting.
CampaignService::Grant CampaignService::getLevelCompleteRewardGrant(const std::string& level) const {
    for (const Grant& grant : getCampaignRewardGrants(GrantReason::campaign))
        if (isOf(*grant, AwardType::COMPLETED) && equalIgnoringCase(grant->campaignRewardDefn->itemId, level))
            return grant;
    return nullptr;
}

std::optional<BagType> CampaignService::getBagTypeFromCampaignRewardGrant(const CampaignRewardGrant& grant) const {
    if (!grant.campaignRewardDefn) return std::nullopt;
    return lastCaseIn(grant.campaignRewardDefn->rewardIds, service<RewardServiceApi>());
}

// Reads the case from the level's configuration, so it needs no grant. The first item with the id
// decides, and without a completed reward the answer is none.
std::optional<BagType> CampaignService::getBagTypeFromLevel(const std::string& level) const {
    for (const auto& item : getCampaignProgressionItems()) {
        if (!equalIgnoringCase(item->id, level)) continue;
        const std::string* const rewardId = item->rewards.find("completed");
        return rewardId ? lastCaseIn({*rewardId}, service<RewardServiceApi>()) : std::nullopt;
    }
    return std::nullopt;
}
