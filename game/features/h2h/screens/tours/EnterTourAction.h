// The way from a tour's card to the search for an opponent: can he pay, which cue ball, and for a friend the lobby.
// Nothing is paid here; the server takes the fee at the join.
#pragma once
#include <memory>
#include <optional>

#include "engine/async/Task.h"
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"
#include "game/online/models/CurrencyPrice.h"

class UIView;
struct H2HConfigItem;

class EnterTourAction : public Component {
public:
    static void describe(TypeDescription<EnterTourAction>& type);

    void setData(std::shared_ptr<H2HConfigItem> config, std::optional<std::string> friendId);
    void enterTourCoins() { doEnterTour(CurrencyType::Virtual); }
    void enterTourToken() { doEnterTour(CurrencyType::TicketsH2H); }
    void deductCurrencyAndLoadMatch(CurrencyType currency);

private:
    void doEnterTour(CurrencyType currency);
    CurrencyPrice feeIn(CurrencyType currency) const;
    Task<bool> canPay(CurrencyType currency);
    Task<> chooseCueBall(CurrencyType currency);
    Task<> enter(CurrencyType currency);
    Task<> loadMatch(CurrencyType currency);

    std::shared_ptr<H2HConfigItem> data;
    std::optional<std::string> friendUserId;
    bool enterTourSafetyLock = false;
    Ref<UIView> equipmentModal;
};
