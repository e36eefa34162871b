/*
 * Fills a confirmation screen with a header, a body and a price, and runs the opener's action when
 * the player agrees. The texts are set once, after loading; `onEnter` is bound by name as an
 * operation.
 */
#include "game/ui/widgets/EntryWarningModalController.h"

#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/widgets/CurrencyTexts.h"

void EntryWarningModalController::describe(TypeDescription<EntryWarningModalController>& type) {
    type.name("EntryWarningModalController")
        .base<UIScreen>()
        .field("headerLabel", &EntryWarningModalController::headerLabel, required)
        .field("bodyLabel", &EntryWarningModalController::bodyLabel, required)
        .field("currencyLabel", &EntryWarningModalController::currencyLabel, required)
        .operation("onEnter", &EntryWarningModalController::onEnter);
}

void EntryWarningModalController::afterLoad() {
    UIScreen::afterLoad();
    const auto& data = loadData<LoadData>();
    headerLabel->setText(data.headerText);
    bodyLabel->setText(data.bodyText);
    currencyLabel->setText(getCurrencyText(data.currencyPrice, data.realMoneyLabel));
}

void EntryWarningModalController::onEnter() {
    // An empty `std::function` would throw when called, so an opener may leave the action out. It
    // runs before `dismiss`, while the view and its load data are still in use.
    if (const auto& enter = loadData<LoadData>().enterAction) enter();
    dismiss();
}
