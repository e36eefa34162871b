// A view that counts a currency itself, so that awards fly to it and not to the currency bar. It is looked for in the
// current screen, and in the cached toaster of club points.
#pragma once
#include "engine/async/Promise.h"
#include "game/online/models/ModelEnums.h"

class RectTransform;

class IAwardCounter {
public:
    virtual ~IAwardCounter() = default;
    virtual CurrencyType countedCurrency() const = 0;
    // Settles when the icons have arrived.
    virtual Promise<> playAward(RectTransform* origin, int quantity) = 0;
};
