#include "game/features/inventory/screens/Paying.h"

#include "game/features/inventory/api/Equipment.h"
#include "game/flow/FlowManager.h"
#include "game/ui/framework/locks/InputLock.h"

Task<bool> payFor(CurrencyPrice price, std::string lockKey, std::function<Promise<>()> command) {
    try {
        co_await FlowManager::instance()->attemptDeductCurrency({price});
    } catch (const Exception&) {
        co_return false;
    }
    const InputLock lock(std::move(lockKey));
    co_return co_await isAccepted(command());
}
