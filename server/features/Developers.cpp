// What a developer may change of his own account. Each feature serves its own such command; the server refuses all of
// them unless it was started for developers.
#include "game/features/h2h/api/H2HCommands.h"
#include "game/online/debug/DebugCommands.h"
#include "game/online/models/GlobalProgress.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"
#include "server/features/Rewards.h"
#include "server/matches/Shots.h"

namespace server {

namespace {

// His devices get a new account when they next connect.
Empty resetUser(Transaction& tx, const Empty&) {
    tx.deleteUser(std::string(tx.userId()));
    return {};
}

// Sets the member of that name.
template<class T>
void setAmount(T& record, const std::string& name, std::int64_t amount) {
    const std::string text = "{" + toJson(name) + ":" + std::to_string(amount) + "}";
    try {
        readJson(valueType<T>(), &record, text, {.failOnUnknownMembers = true}, "value");
    } catch (const JsonException&) {
        throw Refusal("INVALID_REQUEST", "There is no amount \"" + name + "\"");
    }
}

Empty setBalance(Transaction& tx, const SetUserValueParams& asked) {
    require(asked.amount >= 0, "INVALID_REQUEST");
    setAmount(*tx.user().globalProgress, asked.valueType, asked.amount);
    return {};
}

Empty grantReward(Transaction& tx, const FakeRewardParams& asked) {
    require(asked.amount > 0, "INVALID_REQUEST");
    RewardItem item;
    setAmount(item, asked.valueType, asked.amount);
    addGrant(tx, tx.user(), std::make_shared<AdminRewardGrant>(), GrantReason::adminGrant, item);
    return {};
}

ClaimTableBonusRewardResult payTableBonus(Transaction& tx, const ClaimTableBonusRewardParams& asked) {
    const auto& levels = need(tx.catalogue().global().tableBonusProgressionConfig.find(asked.tableBonusType));
    require(asked.level >= 1 && asked.level <= std::ssize(levels), "INVALID_REQUEST");
    return {pay(tx, tx.user(), rollBonus(tx.random(), *levels[asked.level - 1]))};
}

}  // namespace

void addDevelopers(Routes& routes) {
    routes.command<ResetUserCommand>(resetUser, {.isRemembered = false, .isForDevelopers = true});
    routes.command<SetUserValueCommand>(setBalance, {.isForDevelopers = true});
    routes.command<FakeRewardCommand>(grantReward, {.isForDevelopers = true});
    routes.command<ClaimTableBonusRewardCommand>(payTableBonus, {.isForDevelopers = true});
}

}  // namespace server
