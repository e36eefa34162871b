/*
 * Sends the debug commands to the server and turns their results into simple promises. All but the
 * plain log pass through `runForDeveloper`, which refuses them unless the device has the developer
 * setting. A failed command skips the step that follows it, so its error reaches the caller
 * through the returned promise.
 */
#include "game/online/debug/DebugService.h"

#include "engine/app/Application.h"
#include "engine/device/Device.h"
#include "game/core/sound/SoundManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/cup/api/CupCommands.h"
#include "game/features/h2h/api/H2HCommands.h"
#include "game/features/leagues/api/LeagueCommands.h"
#include "game/online/CommandResults.h"
#include "game/online/debug/DebugCommands.h"
#include "game/online/radio/RadioManager.h"

// May be called at any time: without a service it does nothing, and a failed send is swallowed, so
// logging does not disturb the caller. The application is the owner because a static method has no
// object of its own.
void DebugServiceApi::logInfo(const std::string& info) {
    if (auto* const debug = ServiceLocator::safeGetService<DebugServiceApi>())
        debug->serverLog(info).fail(application(), [] {}).done();
}

Promise<> DebugService::serverLog(const std::string& message) {
    // After the service has ended the promise is rejected at once and no command is made.
    if (!isAlive()) return Promise<>::rejected(std::make_exception_ptr(CancelledException()));
    return completionOf(*this, LogCommand({message, TimeUtil::now()}));
}

template<class C>
Promise<typename C::Result> DebugService::runForDeveloper(C command) {
    // The setting is read at each call. A refusal comes as a rejected promise, not as a throw, so
    // callers handle it like a failure of the server.
    if (device().settings.developer) return runCommand(std::move(command));
    return Promise<typename C::Result>::rejected(
        std::make_exception_ptr(Exception(std::string(command.name()) + " is for developers only")));
}

Promise<bool> DebugService::resetUser() {
    return runForDeveloper(ResetUserCommand()).then(*this, [] {
        // The local settings are reset only after the server has done its part. Either manager may
        // be absent.
        if (auto* const sound = SoundManager::instance()) sound->resetUserSettings();
        if (auto* const radio = RadioManager::instance()) radio->resetUserSettings();
        return true;
    });
}

Promise<> DebugService::resetFriendData() {
    // The empty step drops the command's result and leaves a promise that tells only success or
    // failure.
    return runForDeveloper(ResetFriendDataCommand()).then(*this, [] {});
}

Promise<> DebugService::setUserValue(const std::string& valueType, const std::string& subType, std::int64_t amount,
                                     const std::string& subType2, std::optional<std::int64_t> longValue) {
    // The parameters want `subType2` before `amount`, the other way round than this method takes
    // them. A missing `longValue` goes out as 0.
    return runForDeveloper(SetUserValueCommand({valueType, subType, subType2, amount, longValue.value_or(0)}))
        .then(*this, [] {});
}

Promise<> DebugService::setLeagueProgress(int coinsEarned, int gamesPlayed) {
    return runForDeveloper(SetLeagueProgressDebugCommand({coinsEarned, gamesPlayed})).then(*this, [] {});
}

Promise<> DebugService::fakeRewardCommand(const std::string& valueType, const std::string& subType, int amount) {
    return runForDeveloper(FakeRewardCommand({valueType, subType, amount})).then(*this, [] {});
}

Promise<> DebugService::scheduleBattleCommand(int secsUntilStart) {
    return runForDeveloper(ScheduleBattleCommand({secsUntilStart})).then(*this, [] {});
}

Promise<> DebugService::toggleH2HDebugForceCpuHoleOut(const std::string& matchId) {
    // The returned flag is dropped, but an exception in the result still fails the promise.
    return setMatchOptions({.matchId = matchId, .forceCpuHoleOutNextShot = true}).then(*this, [] {});
}

Promise<bool> DebugService::toggleH2HDebugCpuSlowPlay(const std::string& matchId) {
    return setMatchOptions({.matchId = matchId, .toggleEnableCpuSlowPlay = true});
}

Promise<bool> DebugService::setMatchOptions(SetH2HMatchDebugOptionsParams options) {
    return runForDeveloper(SetH2HMatchDebugOptionsCommand(std::move(options)))
        .then(*this, [](const SetH2HMatchDebugOptionsResult& result) {
            // Throwing here rejects the promise. Without this check a refused command would look
            // like a success with slow play off.
            if (result.exception) throw Exception(result.exception->message);
            return result.cpuSlowPlayEnabled;
        });
}

Promise<std::optional<RewardedItem>> DebugService::claimTableBonusReward(TableBonusType tableBonusType, int level) {
    // The reward may be empty even on success, and is passed on as it is.
    return runForDeveloper(ClaimTableBonusRewardCommand({tableBonusType, level}))
        .then(*this, [](const ClaimTableBonusRewardResult& result) { return result.rewardedItem; });
}

Promise<std::string> DebugService::bigLog(const std::string& message) {
    // Unlike `serverLog` this needs the developer setting, and it hands back the server's text.
    return runForDeveloper(BigLogCommand({message, TimeUtil::now()})).then(*this, [](const BigLogResult& answer) {
        return answer.result;
    });
}

Promise<> DebugService::setCorvaneCupRanks(std::optional<int> tourRank, std::optional<int> battleRank) {
    // A rank left out stays empty and is not turned into 0, unlike `longValue` above.
    return runForDeveloper(SetCorvaneCupRanksCommand({tourRank, battleRank})).then(*this, [] {});
}

Promise<> DebugService::endCorvaneCup() {
    return runForDeveloper(EndCorvaneCupCommand()).then(*this, [] {});
}
