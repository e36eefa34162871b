/*
 * Keeps one row per currency, with the chosen one in the fixed selectedItem and the others copied
 * from itemTemplate. init builds the rows from the user's settings and balances, and runs again
 * after a new choice was sent. A row's number changes in two ways: updateAmount counts to a given
 * total, while playGain adds to the known one and leaves the text to the row's spawner. Folding is
 * only signalled through the events, and isUnfolded remembers the last signal.
 */
#include "game/ui/widgets/CurrencyCustomizer.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/User.h"
#include "game/ui/widgets/CurrencySpawnerController.h"
#include "game/ui/widgets/UISpriteManager.h"
#include "game/ui/widgets/UIUtil.h"

static UserServiceApi& userService() { return service<UserServiceApi>(); }

// ---- one row ----

void CurrencyCustomizerWidgetItem::describe(TypeDescription<CurrencyCustomizerWidgetItem>& type) {
    using C = CurrencyCustomizerWidgetItem;
    type.name("CurrencyCustomizerWidgetItem")
        .base<Component>()
        .field("currencyImage", &C::currencyImage, required)
        .field("currencySpawnerImage", &C::currencySpawnerImage, required)
        .field("currencyAmount", &C::currencyAmount, required)
        .field("currencySpawner", &C::currencySpawner, required)
        .operation("onClicked", &C::onClicked);
}

void CurrencyCustomizerWidgetItem::setData(CurrencyType type, std::int64_t amount) {
    currencyType = type;
    const auto icon = UISpriteManager::instance()->getSpriteByCurrencyType(type);
    currencyImage->setSprite(icon);
    currencySpawnerImage->setSprite(icon);
    currentAmount = amount;
    // Comes after currentAmount is set, because it also writes that amount. It matters for
    // selectedItem, which is reused and may still be counting for its former currency.
    cancelGain();
}

void CurrencyCustomizerWidgetItem::updateAmount(std::int64_t amount) {
    counting.kill();
    // A known 100 counts up to 250. On the first call both ends are the new amount and the 0
    // leaves nothing to count.
    counting = UIUtil::tweenBetweenValuesWithRounding(currentAmount.value_or(amount), amount, currentAmount ? 1 : 0,
                                                      *currencyAmount);
    // Holds the target at once, so a next count starts from there and not from the number on
    // screen.
    currentAmount = amount;
}

void CurrencyCustomizerWidgetItem::onClicked() {
    getComponentInParent<CurrencyCustomizerWidgetController>()->setNewSelectedItem(currencyType);
}

Promise<> CurrencyCustomizerWidgetItem::playGain(RectTransform* origin, std::int64_t value) {
    // Ends a running count first, or it and the arriving icons would both write the same text.
    counting.complete();
    // The spawner needs the amount before the gain, so this precedes the addition. With 100 and a
    // gain of 30 the text climbs from 100, while currentAmount is already 130, which is what
    // cancelGain would show.
    currencySpawner->initCurrencyTextUpdater(value, currentAmount.value_or(0), *currencyAmount);
    if (currentAmount) *currentAmount += value;
    return currencySpawner->SetCurrencyValue(origin, value);
}

void CurrencyCustomizerWidgetItem::cancelGain() {
    counting.kill();
    currencySpawner->cancelAnimation();
    if (currentAmount) currencyAmount->setText(UIUtil::amountText(*currentAmount));
}

bool CurrencyCustomizerWidgetItem::isGaining() const { return currencySpawner->inProgress(); }

// ---- the whole ----

void CurrencyCustomizerWidgetController::describe(TypeDescription<CurrencyCustomizerWidgetController>& type) {
    using C = CurrencyCustomizerWidgetController;
    type.name("CurrencyCustomizerWidgetController")
        .base<Component>()
        .field("selectedItem", &C::selectedItem, required)
        .field("itemTemplate", &C::itemTemplate, required)
        .field("content", &C::content, required)
        .field("onShow", &C::onShow)
        .field("onHide", &C::onHide)
        .field("onShowScrim", &C::onShowScrim)
        .field("onHideScrim", &C::onHideScrim)
        .operation("onClicked", &C::onClicked)
        .operation("hide", &C::hide);
}

void CurrencyCustomizerWidgetController::init() {
    // The map is emptied before the rows go, so it never holds destroyed ones. selectedItem is
    // spared because it is filled again below.
    for (const auto& [type, item] : std::exchange(items, {}))
        if (item && item != selectedItem) destroy(&item->object());

    using enum CurrencyType;
    std::vector order{CheckpointChallengeToken, TicketsH2H, TicketsTournament, LuckyShots};
    const std::optional<CurrencyType> chosen = currentClientSettings().customizeCurrencySelected;
    // Moves the chosen currency to the front and keeps the order of the rest: TicketsTournament
    // gives TicketsTournament, CheckpointChallengeToken, TicketsH2H, LuckyShots. With no choice,
    // or one outside these four, nothing moves and CheckpointChallengeToken leads.
    std::ranges::stable_partition(order, [&](CurrencyType type) { return type == chosen; });
    selectedItem->setData(order.front(), userService().getCurrency(order.front()));
    items.set(order.front(), selectedItem);
    std::for_each(order.begin() + 1, order.end(), [this](CurrencyType type) { addCurrency(type); });
}

void CurrencyCustomizerWidgetController::addCurrency(CurrencyType currencyType) {
    CurrencyCustomizerWidgetItem* const item = instantiate(*itemTemplate, content.get());
    item->setData(currencyType, userService().getCurrency(currencyType));
    item->object().setActive(true);
    items.set(currencyType, item);
}

CurrencyCustomizerWidgetItem* CurrencyCustomizerWidgetController::getCurrencyCustomizerWidgetItem(
    CurrencyType currencyType) const {
    const auto* const found = items.find(currencyType);
    return found ? found->get() : nullptr;
}

void CurrencyCustomizerWidgetController::updateCurrenciesUI() {
    for (const auto& [type, item] : items) item->updateAmount(userService().getCurrency(type));
}

void CurrencyCustomizerWidgetController::cancelCurrencyUI(CurrencyType currencyType) {
    if (auto* const item = getCurrencyCustomizerWidgetItem(currencyType)) item->cancelGain();
}

Promise<> CurrencyCustomizerWidgetController::animateCurrencyUI(RectTransform* origin, std::int64_t value,
                                                                CurrencyType currencyType) {
    auto* const item = getCurrencyCustomizerWidgetItem(currencyType);
    if (!item) return Promise<>::resolved();
    // Settles the earlier gain at its full sum, so that the new one starts from a correct number.
    if (item->isGaining()) item->cancelGain();
    if (selectedItem != item) show(true);
    return playGain(origin, value, currencyType);
}

Task<> CurrencyCustomizerWidgetController::playGain(Ref<RectTransform> origin, std::int64_t value,
                                                    CurrencyType currencyType) {
    ++gainsUnderWay;
    co_await seconds(0.3f, TimeKind::unscaled);
    // Looked up again after the wait, as init may have replaced the rows meanwhile.
    if (auto* const item = getCurrencyCustomizerWidgetItem(currencyType)) co_await item->playGain(origin.get(), value);
    --gainsUnderWay;
    if (isAlive())
        delayedCall(*this, 0.2f, [this] {
            // Gains can overlap. One that still runs, or began within these 0.2 seconds, keeps the
            // widget unfolded, and its own end checks again.
            if (gainsUnderWay == 0) hide();
        });
}

void CurrencyCustomizerWidgetController::show(bool withoutScrim) {
    if (!withoutScrim) onShowScrim.raise();
    onShow.raise();
    isUnfolded = true;
}

void CurrencyCustomizerWidgetController::hide() {
    // Raised even when show left the scrim out or nothing is unfolded, so listeners must bear a
    // hide without a show.
    onHideScrim.raise();
    onHide.raise();
    isUnfolded = false;
}

void CurrencyCustomizerWidgetController::setNewSelectedItem(CurrencyType currencyType) {
    hide();
    ClientSettings& settings = *currentUser()->clientSettings;
    // Stores the choice locally and compares it with the old one; a tap on the currency already
    // chosen just folds the widget and sends nothing.
    if (std::exchange(settings.customizeCurrencySelected, currencyType) == currencyType) return;
    userService().updateClientSettings(settings).continueWith(*this, [this] { init(); }).done();
}
