/*
 * The lock is taken only once the price is covered and lives in the coroutine's frame until the
 * answer is in.
 */
#include "game/features/inventory/screens/Paying.h"

#include "game/features/inventory/api/Equipment.h"
#include "game/features/store/widgets/Checkout.h"
#include "game/ui/framework/locks/InputLock.h"

Task<bool> payFor(CurrencyPrice price, std::string lockKey, std::function<Promise<>()> command) {
    if (!co_await canAfford(price)) co_return false;
    const InputLock lock(std::move(lockKey));
    co_return co_await isAccepted(command());
}
