// Shows a price before the player enters something that costs it.
#pragma once
#include "game/online/models/CurrencyPrice.h"
#include "game/ui/framework/views/UIScreen.h"

class Text;

class EntryWarningModalController : public UIScreen {
public:
    static void describe(TypeDescription<EntryWarningModalController>& type);

    struct LoadData {
        std::string headerText, bodyText;
        CurrencyPrice currencyPrice;
        std::function<void()> enterAction = {};
        std::string realMoneyLabel = {};  // the store's words for a price in real money
    };

    void afterLoad() override;
    void onEnter();

private:
    Ref<Text> headerLabel, bodyLabel, currencyLabel;
};
