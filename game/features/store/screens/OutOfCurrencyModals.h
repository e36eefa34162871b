// Ask a player who can't pay whether to go to the store. Each answers once, when it has been closed.
#pragma once
#include "game/features/store/api/StoreLoadData.h"
#include "game/ui/framework/views/UIScreen.h"

class Image;
class Text;
struct Sprite;

class ShortfallModal : public UIScreen {
public:
    static void describe(TypeDescription<ShortfallModal>& type);
    void getCurrencyAction();
    void afterUnload() override;

protected:
    void offer(const CurrencyPrice& price);

private:
    std::optional<Promise<CurrencyPrice>> currencyToPurchasePromise;
    CurrencyPrice offeredPrice;
    bool actionSelected = false;
};

// For coins and cash.
class OOCModalController : public ShortfallModal {
public:
    static void describe(TypeDescription<OOCModalController>& type);
    void afterLoad() override;

private:
    Ref<Text> title, quantity, balance, buttonText;
    Ref<Image> image;
    std::shared_ptr<Sprite> gems, coins;
};

// For tickets; it also tells when the next free one comes.
class OOTModalController : public ShortfallModal {
public:
    static void describe(TypeDescription<OOTModalController>& type);
    Event<> onStateTimerAndButton, onStateTicketsFull;
    void afterLoad() override;

private:
    void refresh();

    Ref<Text> ticketQty, ticketTimer;
};
