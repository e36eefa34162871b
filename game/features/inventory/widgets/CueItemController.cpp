/*
 * Draws a cue's card with its stat bars and runs the upgrade from tap to final redraw.
 * Configuration rows enter through setProgressionItem and owned records through refreshUI, which
 * passes them to setInventoryData; that picks the card's state, and the state decides whether the
 * upgrade button shows. An upgrade checks the currency, asks the inventory service for the next
 * level, then animates the improved bars before an instant redraw settles the card.
 * OnUpgradeSequence brackets this, true at the start and false at the end. A separate component
 * opens the comparison window for a cue and updates its button when that closes.
 */
#include "game/features/inventory/widgets/CueItemController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NumberExtensions.h"
#include "game/features/analytics/api/CurrencyAnalytics.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/InventoryLoadData.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/flow/FlowManager.h"
#include "game/online/Current.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/WidgetParts.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/toolkit/bars/ProgressBars.h"
#include "game/ui/widgets/CurrencyTexts.h"
#include "game/ui/widgets/GameColors.h"
#include "game/ui/widgets/ItemLoaders.h"

// ---- a bar ----

void describe(EnumDescription<CueAttributes>& type) {
    using enum CueAttributes;
    type.value("Power", Power).value("Spin", Spin).value("StickAngle", StickAngle);
    type.value("Time", Time).value("MeterLength", MeterLength);
}

void CueStatController::describe(TypeDescription<CueStatController>& type) {
    using C = CueStatController;
    type.name("CueStatController")
        .base<Component>()
        .field("cueAttribute", &C::cueAttribute)
        .field("comparisonBar", &C::comparisonBar, required)
        .field("valueLabel", &C::valueLabel, required)
        .field("increaseLabel", &C::increaseLabel, required)
        .field("barFillAnimationLength", &C::barFillAnimationLength)
        .field("onRefresh", &C::onRefresh);
}

float CueStatController::valueOf(const CueProgressionItem& level) const {
    // The attribute's number is the index here, so the order must match the values of
    // CueAttributes. The meter counts double: a meterSize of 80 gives 160, the top of its range in
    // setRanges.
    const int values[] = {level.power, level.spin, level.stickAngle, level.time, 2 * level.meterSize};
    return static_cast<float>(values[static_cast<int>(cueAttribute)]);
}

float CueStatController::getUpgradeValue(const CueProgressionItem& cueProgression) const {
    const auto& next = cueProgression.nextLevelCueProgressionItem;
    // This is the next level's whole value, not the gain; refreshUI subtracts the current value
    // from it.
    return next ? valueOf(*next) : 0;
}

std::shared_ptr<InventoryCue> CueStatController::followOwnedCue() {
    const auto owned = ownedCue(cue->cueId);
    // After an upgrade the owned record points to a new row, and the bar moves on to it. Without
    // an owned record it stays on the row it was given.
    if (owned && owned->config) cue = owned->config;
    return owned;
}

// followOwnedCue must run first, as it moves the row to the owned level; currentValue still holds
// what the last refreshUI drew. A bar that hasn't been drawn yet counts as not improved.
bool CueStatController::hasStatImproved() { return followOwnedCue() && currentValue && valueOf(*cue) > *currentValue; }

void CueStatController::setRanges() {
    float lowest = 0, highest = cueAttribute == CueAttributes::MeterLength ? 160 : 100;
    if (cueAttribute == CueAttributes::Time) {
        lowest = BASE_MIN_CUE_TIME;
        // The top grows with the best cue: a highest time of 70 makes the range 25 to 70, while 55
        // leaves it at 25 to 60.
        highest = std::max(BASE_MAX_CUE_TIME, inventoryService().getHighestCueAttribute(cueAttribute));
    }
    const ComparisonProgressBar& bar = *comparisonBar;
    // All three sliders get the same range, so that their fills can be compared with one another.
    for (const Ref<Slider>& slider : {bar.LevelSlider, bar.IncreaseSlider, bar.PotentialSlider}) {
        slider->setMaxValue(highest);
        slider->setMinValue(lowest);
    }
}

void CueStatController::refreshUI(bool instantBarFill) {
    // followOwnedCue also updates the row which the lines below read, so this has to stay first.
    const bool isAffordable = InventoryServiceApi::isInventoryCueUpgradeableAndAffordable(followOwnedCue());
    currentValue = valueOf(*cue);
    // The preview of the gain belongs to the instant draw. With 40 now and 46 at the next
    // affordable level it is 6: the increase slider stands at 46 behind a level of 40, and the
    // label says +6. While a bar grows after an upgrade there is no preview.
    const float increase = instantBarFill && isAffordable ? getUpgradeValue(*cue) - *currentValue : 0;
    setRanges();
    showNumbers(increase);
    comparisonBar->PotentialSlider->setValue(valueOf(*cue->highestLevelCueProgressionItem()));
    comparisonBar->IncreaseSlider->setValue(*currentValue + increase);
    comparisonBar->IncreaseSlider->object().setActive(increase > 0);
    // A fill still running would go on writing to the same slider as the new one.
    filling.kill();
    filling = tween(*comparisonBar->LevelSlider, &Slider::value, &Slider::setValue, *currentValue,
                    instantBarFill ? 0 : barFillAnimationLength, {.ease = Ease::OutQuint});
    if (!instantBarFill) onRefresh.raise();
}

void CueStatController::showNumbers(float increase) {
    valueLabel->setText(cueAttribute == CueAttributes::Time
                            ? localized("cue-info.seconds", {{"value", localizedNumber(cue->addedSeconds())}})
                            : formatNumber(*currentValue, "N0"));
    increaseLabel->setText(increase > 0 ? formatText("+{0:N0}", increase) : "");
}

// ---- the card ----

bool isOpeningCase() {
    for (const LayerType type : {LayerType::Screen, LayerType::Rewards, LayerType::Popups})
        for (const Ref<UIView>& view : layerOf(type).views())
            if (view && view->path == TemplatePaths::OpenMysteryRewards) return true;
    return false;
}

void CueItemController::describe(TypeDescription<CueItemController>& type) {
    using C = CueItemController;
    type.name("CueItemController")
        .base<Component>()
        .field("cueItemStateController", &C::cueItemStateController, required)
        .field("rarityColor", &C::rarityColor, required)
        .field("itemImage", &C::itemImage, required)
        .field("rarityLabel", &C::rarityLabel, required)
        .field("itemField", &C::itemField, required)
        .field("tourNumberField", &C::tourNumberField, required)
        .field("levelField", &C::levelField, required)
        .field("progressField", &C::progressField, required)
        .field("upgradeBar", &C::upgradeBar, required)
        .field("collectMoreField", &C::collectMoreField)
        .field("upgradeButton", &C::upgradeButton)
        .field("upgradeButtonLabel", &C::upgradeButtonLabel)
        .field("statsArray", &C::stats)
        .field("barAnimOffset", &C::barAnimOffset)
        .field("disableNewCueBadgeLogic", &C::disableNewCueBadgeLogic)
        .operation("onClicked", &C::onClicked)
        .operation("onUpgrade", &C::onUpgrade)
        .operation("onInformation", &C::onInformation);
}

void CueItemController::setProgressionItem(std::shared_ptr<CueProgressionItem> item, bool isInModal) {
    // Another cue's record would lend this card its points and level. The same cue keeps its
    // record, so a new row for it loses nothing.
    if (shownCue && shownCue->cueId != item->cueId) shownCue = nullptr;
    cueProgressionItem = std::move(item);
    inModal = isInModal;
    const CueProgressionItem& cue = *cueProgressionItem;
    for (const Ref<CueStatController>& stat : stats) stat->setCueProgressionItem(cueProgressionItem);
    rarityColor->setRarity(GameColors::getThemeByName(enumName(cue.cardType)).backgroundColor);
    itemField->setText(cue.getName());
    rarityLabel->setText(localized("common." + enumName(cue.cardType)));
    const int tour = cue.metadata.foundInTour;
    tourNumberField->setText(tour > 0 ? localized("inventory.cue.tour", {{"value", std::to_string(tour)}}) : "");
    // try_emplace reserves an empty entry before the load begins, so repeated calls for one id
    // start a single load. The entry also stays after a failure, and the card doesn't try that id
    // again.
    if (cueObjects.try_emplace(cue.cueId).second) loadModel(cue.cueId).forget();
    showModel();
    if (cue.cardType == CardType::beginner) setState(State::Starter);
}

Task<> CueItemController::loadModel(std::string cueId) {
    try {
        Object* const model = co_await PoolUIUtil::loadCueIntoTransform(cueId, itemImage);
        // The card may have moved to another cue during the load. showModel compares with the
        // present id, so a late model is stored but kept hidden.
        cueObjects[cueId] = model;
        showModel();
    } catch (const Exception&) {
        // The card does without its picture.
    }
}

void CueItemController::showModel() {
    for (const auto& [id, model] : cueObjects)
        if (model) model->setActive(id == cueProgressionItem->cueId);
}

void CueItemController::setState(State now) {
    // The state is written first because showUpgradeOffer reads it back to decide on the button
    // and the collect-more text.
    cueItemStateController->ItemState = now;
    cueItemStateController->showNow();
    showUpgradeOffer();
}

void CueItemController::setSelected(bool isSelected) {
    cueItemStateController->SetSelected(isSelected);
    cueItemStateController->showNow();
    if (isSelected) OnEquipped.raise(*this);
}

void CueItemController::showBadge(bool isShown) {
    if (ignoreNewCueBadgeLogic) return;
    cueItemStateController->New = isShown;
    cueItemStateController->showNow();
}

void CueItemController::forceSetNewBadge(bool enable) {
    // Opens the gate for this one call and shuts it afterwards; from then on showBadge returns
    // early, also for markSeen and setInventoryData.
    ignoreNewCueBadgeLogic = false;
    showBadge(enable);
    ignoreNewCueBadgeLogic = true;
}

void CueItemController::refreshUI(bool instantBarFill) {
    refreshUI(ownedCue(cueProgressionItem->cueId), instantBarFill);
}

void CueItemController::updateCue() {
    const auto owned = cueProgressionItem ? ownedCue(cueProgressionItem->cueId) : nullptr;
    if (!owned || !owned->config) return;
    // Moves the card to the owned row before drawing, since the row may be of a different level
    // than the one it holds.
    setProgressionItem(owned->config, inModal);
    refreshUI(owned, true);
}

void CueItemController::refreshUI(std::shared_ptr<InventoryCue> inventoryItemData, bool instantBarFill) {
    setSelected(equippedBag().selectedCueId == cueProgressionItem->cueId);
    // Has to be read before the kill. It tells the last line that an upgrade animation was
    // interrupted, so that its end is still announced and isUpgrading is cleared.
    const bool cutsUpgradeShort = upgradeSequence.isActive();
    upgradeSequence.kill();
    // The sequence calls setInventoryData itself once the bars have had their turn, so nothing
    // more is drawn here.
    if (!instantBarFill) return playUpgradeSequence(std::move(inventoryItemData));
    for (const Ref<CueStatController>& stat : stats) stat->refreshUI(true);
    setInventoryData(std::move(inventoryItemData), false);
    if (cutsUpgradeShort) endUpgrade();
}

void CueItemController::setInventoryData(std::shared_ptr<InventoryCue> cue, bool resultOfUpgrade) {
    shownCue = std::move(cue);
    // A cue without an owned record counts as locked. The badge test below relies on this: it
    // stops at isLocked before it touches shownCue.
    const bool isLocked = !shownCue || shownCue->isLocked();
    const bool isUpgradeable = InventoryServiceApi::isInventoryCueUpgradeable(shownCue);
    showBadge(!isLocked && !disableNewCueBadgeLogic && shownCue->isNew(currentClientSettings()));
    if (isLocked) {
        setState(State::Locked);
        // The state remains Locked here, because setUpgradePoints changes it just for unlocked
        // cues. Without a record the points are 0.
        setUpgradePoints(getUpgradePoints(), 0);
        if (!isOpeningCase()) inventoryService().unlockCueIfLocked(shownCue);
        return;
    }
    levelField->setText(toBigRounded(shownCue->level));
    // Starter cues show their level but have no upgrade points to draw.
    if (!shownCue->isUpgradeableType()) return setState(State::Starter);
    setUpgradePoints(getUpgradePoints(), 0);
    // An ordinary redraw ends here. After an upgrade one of three effects plays: UpgradeNow if the
    // next upgrade is available already, LastUpgradeNow if the cue is still upgradeable but not
    // yet available, and FinalUpgradeNow otherwise.
    if (!resultOfUpgrade) return;
    if (shownCue->isUpgradeAvailable()) return cueItemStateController->UpgradeNow();
    isUpgradeable ? cueItemStateController->LastUpgradeNow() : cueItemStateController->FinalUpgradeNow();
}

void CueItemController::setUpgradePoints(std::int64_t upgradePoints, float animLength) {
    upgradeProgressTween.kill();
    const bool isUnlocked = shownCue && !shownCue->isLocked();
    // The owned row knows the level reached; the card's own row stands in when there is no owned
    // one.
    const auto& next =
        (shownCue && shownCue->config ? shownCue->config : cueProgressionItem)->nextLevelCueProgressionItem;
    // No next level means the cue is at its last: the bar is full and there is nothing to count. A
    // locked cue keeps its state even so.
    if (!next) {
        progressField->setText(localized("common.maxed"));
        upgradeBar->setValue(1);
        if (isUnlocked && shownCue->isUpgradeableType()) setState(State::FullyUpgraded);
        return;
    }
    const int needed = next->instances;
    // With 50 needed and 30 held, 20 are missing; with 60 held the result is 0 rather than -10.
    const std::int64_t missing = std::max<std::int64_t>(0, needed - upgradePoints);
    // showPoints records each step, so a run that was cut off continues from the number on screen.
    // The lambda keeps its own copy of needed, as the row may change while it runs.
    upgradeProgressTween =
        tweenFrom(*this, currentUpgradePointsDisplayed, static_cast<float>(upgradePoints), std::max(0.f, animLength),
                  [this, needed](float shown) { showPoints(shown, needed); });
    if (collectMoreField)
        collectMoreField->setText(
            localized(isUnlocked ? "inventory.label.collect-more" : "inventory.label.collect-more-to-equip",
                      {{"value", toBigRounded(missing)}}));
    // Enough points give UpgradeReady in a modal and UpgradeAvailable elsewhere. showUpgradeOffer
    // accepts just the former, so cards outside a modal don't offer the button.
    if (isUnlocked) setState(missing > 0 ? State::InProgress : inModal ? State::UpgradeReady : State::UpgradeAvailable);
}

void CueItemController::showPoints(float points, int needed) {
    currentUpgradePointsDisplayed = points;
    // 30 of 50 fills the bar to 0.6. A need of zero counts as full and avoids the division.
    upgradeBar->setValue(needed > 0 ? points / static_cast<float>(needed) : 1);
    progressField->setText(formatText("{0}/{1}", std::lround(points), toBigRounded(needed)));
}

// ---- upgrading ----

static CurrencyPrice priceOfNextLevel(const InventoryCue& cue) {
    // Reads the next level without a check, so the cue must have one; both users come after a test
    // of isUpgradeAvailable.
    return {static_cast<float>(cue.config->nextLevelCueProgressionItem->cost), CurrencyType::Virtual};
}

void CueItemController::showUpgradeOffer() {
    if (collectMoreField)
        collectMoreField->object().setActive(state() == State::Locked || state() == State::InProgress);
    if (!upgradeButton) return;
    const bool isOffered = mayUpgrade && state() == State::UpgradeReady && shownCue->isUpgradeAvailable();
    upgradeButton->object().setActive(isOffered);
    if (isOffered)
        upgradeButtonLabel->setText(
            localized("tables.bonus-upgrade", {{"price", getCurrencyText(priceOfNextLevel(*shownCue))}}));
}

void CueItemController::allowUpgrading(bool isAllowed) {
    mayUpgrade = isAllowed;
    showUpgradeOffer();
}

void CueItemController::toggleUpgradeButton(bool on) {
    if (upgradeButton) upgradeButton->SetBlocksRaycasts(on);
}

void CueItemController::onUpgrade() {
    // The exchange comes last, so the flag is set just when an upgrade really starts. A second tap
    // finds it true and does nothing until endUpgrade clears it.
    if (shownCue && shownCue->isUpgradeAvailable() && !std::exchange(isUpgrading, true)) upgrade().forget();
}

Task<> CueItemController::upgrade() {
    OnUpgradeSequence.raise(true);
    const bool isUpgraded = co_await payAndUpgrade();
    // The card may have been destroyed during the wait, and its members must not be touched then.
    if (!isAlive()) co_return;
    upgradeButton->getComponent<Looks>()->remove("busy");
    if (isUpgraded) markSeen();
    // Success plays the sequence, whose completion calls endUpgrade. Failure redraws at once, and
    // the line below ends the upgrade instead.
    refreshUI(!isUpgraded);
    if (!isUpgraded) endUpgrade();
}

Task<bool> CueItemController::payAndUpgrade() {
    // A copy, because a redraw during the waits below can replace shownCue. The request must use
    // the level at which the tap was made: from level 3 it asks for 4.
    const InventoryCue cue = *shownCue;
    postAnalytics(AnalyticsName::SPEND_CUE_SHARDS,
                  {{AnalyticsKey::CUE, cue.cueId},
                   {AnalyticsKey::CUE_LEVEL, cue.level},
                   {AnalyticsKey::CUE_SHARDS, cue.config->nextLevelCueProgressionItem->instances},
                   {AnalyticsKey::LOCATION, AnalyticsWord::STORE},
                   {AnalyticsKey::SOURCE, AnalyticsWord::CUE_UPGRADE}});
    GameAnalyticsUtils::sendUniqueTimeBasedAnalyticsEventIfNecessary(AnalyticsName::SPEND_CUE_SHARDS_D1);
    try {
        co_await FlowManager::instance()->isCurrencyAvailable({priceOfNextLevel(cue)}, LayerType::Popups);
    } catch (const Exception&) {
        // An exception from the currency check counts as no upgrade; upgrade() then restores the
        // card.
        co_return false;
    }
    // Checked again after the wait, before the button is used.
    if (!isAlive()) co_return false;
    GameAnalyticsUtils::sendAnalyticsCurrencyFlow({priceOfNextLevel(cue)}, AnalyticsWord::CUE_UPGRADE,
                                                  GameAnalyticsUtils::getLocationName(AnalyticsWord::STORE));
    upgradeButton->getComponent<Looks>()->add("busy");
    co_return co_await isAccepted(all(inventoryService().upgradeCue(currentUser(), cue.cueId, cue.level + 1)));
}

// The bars that have grown run one after the other; then the card shows its new level.
void CueItemController::playUpgradeSequence(std::shared_ptr<InventoryCue> upgraded) {
    // The lambdas hold the record by shared pointer, so it outlives the caller's copy until the
    // sequence is done.
    upgradeSequence = Sequence(*this, {.onComplete = [this, upgraded] {
        // Cleared before the redraw; otherwise refreshUI would take the finished sequence for an
        // interrupted one and call endUpgrade a second time.
        upgradeSequence = {};
        refreshUI(upgraded, true);
        endUpgrade();
    }});
    float time = 0.5f;
    bool isFirst = true;
    for (const Ref<CueStatController>& stat : stats) {
        // Asked now, while each bar still remembers its old value; the later refreshUI overwrites
        // it.
        if (!stat->hasStatImproved()) continue;
        // The first improved bar starts one offset earlier, the others one offset apart. With an
        // offset of 0.5 three bars start at 0, 0.5 and 1, the card follows at 1.5 and the sequence
        // ends at 2.5. If no bar improved, the card follows at 1.
        time += std::exchange(isFirst, false) ? -barAnimOffset : barAnimOffset;
        upgradeSequence.insertCallback(time, [stat] { stat->refreshUI(false); });
    }
    upgradeSequence.insertCallback(time + barAnimOffset, [this, upgraded] { setInventoryData(upgraded, true); });
    upgradeSequence.appendInterval(1);
}

void CueItemController::endUpgrade() {
    // Cleared before the event, so a listener that starts another upgrade isn't turned away.
    isUpgrading = false;
    OnUpgradeSequence.raise(false);
}

// ---- taps ----

void CueItemController::onClicked() {
    OnClicked.raise(*this);
    markSeen();
}

void CueItemController::markSeen() {
    const auto owned = cueProgressionItem ? ownedCue(cueProgressionItem->cueId) : nullptr;
    // The badge goes when markCueSeen reports true; a cue that isn't owned keeps its badge.
    if (owned && markCueSeen(*owned, cueItemStateController->New)) showBadge(false);
}

void CueItemController::onInformation() {
    UIManager::instance()->openGenericPopup(localized("cue-info.title"), localized("cue-info.body"), true,
                                            GenericModalData::EntryMood::Neutral, true);
}

// ---- from a case ----

void OpenCueComparisonWindow::describe(TypeDescription<OpenCueComparisonWindow>& type) {
    type.name("OpenCueComparisonWindow")
        .base<Component>()
        .field("cueId", &OpenCueComparisonWindow::cueId)
        .field("onWindowClosed", &OpenCueComparisonWindow::onWindowClosed)
        .operation("SetCueId", &OpenCueComparisonWindow::SetCueId)
        .operation("Equip", &OpenCueComparisonWindow::Equip);
}

void OpenCueComparisonWindow::SetCueId(std::string id) {
    cueId = std::move(id);
    allowUnlessInUse();
}

void OpenCueComparisonWindow::allowUnlessInUse() {
    const bool isInUse = equippedBag().selectedCueId == cueId;
    // Needs a TavButton and a Looks on the same object. The cue in use can't be compared with
    // itself, so its button is disabled.
    getComponent<TavButton>()->SetInteractable(!isInUse);
    getComponent<Looks>()->show("inUse", isInUse);
}

void OpenCueComparisonWindow::Equip() {
    if (cueId.empty()) return;
    if (const auto owned = ownedCue(cueId)) markCueSeen(*owned, true);
    // Holds a Ref rather than a bare pointer, as this object may be gone by the time the modal
    // closes. The equipped cue may have changed meanwhile, so the button is set anew before
    // listeners hear of it.
    const auto tellClosed = [self = Ref<OpenCueComparisonWindow>(this)] {
        if (!self) return;
        self->allowUnlessInUse();
        self->onWindowClosed.raise();
    };
    const CueInfoLoadData comparison{.cue = inventoryService().getCueProgressionItem(cueId, 0),
                                     .onWindowClosed = tellClosed,
                                     .disableUpgrading = true,
                                     .hideTopHud = true};
    openModal(TemplatePaths::CueInfoModal, comparison);
}
