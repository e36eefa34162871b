/*
 * Runs the inventory screen: a paged grid of cues, a tab for cue balls, and the deep links and
 * tutorial steps that lead here. afterLoad builds the grid, scrolls to the cue that matters and
 * chooses the first tab; didShow then starts the tutorial and follows a waiting link. The pages
 * share a limited set of cards, so a cue's card is looked up with cardOf and may not exist at the
 * moment. A click runs the info modal, after which the grid is redrawn and the tutorial is checked
 * again.
 */
#include "game/features/inventory/screens/InventoryScreenController.h"

#include "engine/canvas/Rects.h"
#include "engine/canvas/Text.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/text/LocManager.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/cueschool/widgets/FeatureLocks.h"
#include "game/features/home/widgets/HudController.h"
#include "game/features/home/widgets/TutorialPointer.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/api/InventoryLoadData.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/inventory/screens/TavScrollList.h"
#include "game/features/inventory/widgets/CueItemController.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/flow/FlowManager.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/toolkit/TavToggle.h"

using Self = InventoryScreenController;
using Tutorial = PoolFTUEManager;

static bool areCueBallsUnlocked() { return isFeatureUnlocked(CueSchoolUnlock::CueBalls); }

void InventoryScreenController::describe(TypeDescription<Self>& type) {
    type.name("InventoryScreenController")
        .base<UIScreen>()
        .field("itemCueTemplate", &Self::itemCueTemplate, required)
        .field("cueScrollList", &Self::cueScrollList, required)
        .field("cueBallToggleLabel", &Self::cueBallToggleLabel, required)
        .field("onStateCUES", &Self::onStateCUES)
        .field("onStateCUEBALLS", &Self::onStateCUEBALLS)
        .operation("onCues", &Self::onCues)
        .operation("onCueBalls", &Self::onCueBalls)
        .operation("onCuesEnter", &Self::onCuesEnter)
        .operation("onCueBallsEnter", &Self::onCueBallsEnter)
        .operation("setErrorDisplayState", &Self::setErrorDisplayState);
}

// ---- coming and going ----

void InventoryScreenController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    registerWithUIManager(true);
    addLoadDependency(FlowManager::instance()->loadFrontEndBackground());
    UIScreen::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

void InventoryScreenController::afterLoad() {
    UIScreen::afterLoad();
    // Set first, because findCueToTeach and the choice of page below depend on it, and
    // handleEquipped later compares with it.
    selectedCueId = equippedBag().selectedCueId;
    loadCueInventory();
    subscribe(&Self::handleCuesUpdated);
    cueBallToggleLabel->setText(localized("inventory.tab.cueBall") + (areCueBallsUnlocked() ? "" : " <sprite=5>"));
    const bool isTeaching = isTutorialStepDue(Tutorial::TAP_ON_NEW_CUE);
    // Empty when the step isn't due or no cue fits. Otherwise the grid opens at this cue's page,
    // so that verifyFTUE can find a card to point at.
    firstCueUnlocked = isTeaching ? findCueToTeach() : "";
    cueScrollList->setScrollToPage(pageOfCue(firstCueUnlocked.empty() ? selectedCueId : firstCueUnlocked));
    // The link is just looked at here, and processDeepLink uses it up once the screen shows. Cue
    // balls open first unless they are locked, a cue has to be taught or the link asks for cues.
    const bool isLinkedToCues = DeepLinkingServiceApi::getDeepLinkDescriptionIfMatch("cues") != nullptr;
    (areCueBallsUnlocked() && !isTeaching && !isLinkedToCues ? onStateCUEBALLS : onStateCUES).raise();
}

void InventoryScreenController::didShow() {
    if (auto* const table = CustomTablesSceneManager::instance()) table->onlyBackground();
    // An earlier visit may have ended with scrolling switched off by the tutorial, and the screen
    // is cached.
    cueScrollList->setEnabled(true);
    if (isTutorialStepDue(Tutorial::TAP_ON_NEW_CUE)) beginTutorialStep();
    UIScreen::didShow();
    processDeepLink();
}

void InventoryScreenController::processDeepLink() {
    HudController::setMainMenuHudNavigationTab(NavBarController::inventoryTab);
    const auto link = DeepLinkingServiceApi::getDeepLinkDescriptionIfMatch({});
    if (!link || (link->command != "cues" && link->command != "cueballs")) return;
    // Cleared before a tab is raised, so that the link isn't followed again on the next visit.
    // Links with other commands have returned above and stay in place. A link to locked cue balls
    // is used up too, and the tab stays as it was.
    DeepLinkingServiceApi::clearDeepLinkDescription();
    if (link->command == "cues") return onStateCUES.raise();
    if (areCueBallsUnlocked()) onStateCUEBALLS.raise();
}

void InventoryScreenController::beginUnload(ViewPromise unloadPromise) {
    registerWithUIManager(false);
    UIScreen::beginUnload(unloadPromise);
}

void InventoryScreenController::afterUnload() {
    // addCard puts the cards under the list's content, so they go together with it, and the
    // references to them are dropped next. The next load makes new ones.
    cueScrollList->deleteAllListContent();
    cueItemControllers.clear();
    UIScreen::afterUnload();
}

void InventoryScreenController::registerWithUIManager(bool registers) {
    if (UIManager::instanceValid()) UIManager::instance()->inventoryScreenController = registers ? this : nullptr;
}

// ---- the tabs ----

void InventoryScreenController::onCueBalls() {
    if (areCueBallsUnlocked()) return onStateCUEBALLS.raise();
    // When the explanation has been dealt with, the cues tab is raised, so he doesn't stay on a
    // tab that he can't use.
    explainLock(CueSchoolUnlock::CueBalls).done(whileLoaded(), [this] { onCues(); });
}

void InventoryScreenController::onCuesEnter() { postEnterMenu("CUES"); }

void InventoryScreenController::onCueBallsEnter() {
    displayedErrorModal = false;
    postEnterMenu("CUE_BALLS");
}

void InventoryScreenController::onFailingToLoadCueballImage(const std::string&) {
    // exchange returns the old value: the first failure finds false and shows the message, and
    // later ones find true and stay silent.
    if (!std::exchange(displayedErrorModal, true)) tellPlayer("system.fatal-dlc-message", "common.alert").done();
}

// ---- the grid ----

// Pages that are never in view together share their cards.
void InventoryScreenController::loadCueInventory() {
    const auto cues = listedCues();
    TavScrollList& list = *cueScrollList;
    list.initialize(static_cast<int>(cues.size()));
    const int perPage = list.ItemsPerPage;
    cueItemControllers.clear();
    while (std::ssize(cueItemControllers) < perPage * list.DisplayablePageCount) addCard();
    for (int page = 0; page < list.TotalPageCount; ++page) {
        const auto rows = cues.begin() + page * perPage;
        // With 8 cards to a page and 3 displayable pages there are 24 cards. Page 3 begins at card
        // 3 % 3 * 8 = 0, the same cards as page 0. Of 30 cues it gets rows 24 to 29, so 6 rows for
        // its 8 cards; without the min, the row range would run past the end of the list.
        const auto cards = cueItemControllers.begin() + page % list.DisplayablePageCount * perPage;
        list.addPage(std::make_unique<InventoryCueScrollPage>(
            page, std::vector(rows, rows + std::min<std::ptrdiff_t>(perPage, cues.end() - rows)),
            std::vector(cards, cards + perPage)));
    }
    list.refresh();
}

void InventoryScreenController::addCard() {
    auto& card = *instantiate(itemCueTemplate, &cueScrollList->content->object())->getComponent<CueItemController>();
    card.OnEquipped.add(*this, [this](CueItemController& equipped) { handleEquipped(equipped); });
    card.OnClicked.add(*this, [this](CueItemController& clicked) { handleClicked(&clicked).forget(); });
    cueItemControllers.emplace_back(&card);
}

void InventoryScreenController::onFrame() {
    // Rebuilds the whole grid, because the page size and the number of cards are both settled
    // there. Before loading is done, that is left to afterLoad.
    if (loadState() == LoadState::DONE_LOADING && cueScrollList->isOutgrown()) loadCueInventory();
}

int InventoryScreenController::pageOfCue(const std::string& cueId) const {
    const auto cues = listedCues();
    const auto found = std::ranges::find(cues, cueId, &CueProgressionItem::cueId);
    // The division rounds down: with 8 to a page, the cue at index 17 is on page 2. An id that
    // isn't listed gives the first page.
    return found == cues.end() ? 0 : static_cast<int>(found - cues.begin()) / cueScrollList->ItemsPerPage;
}

CueItemController* InventoryScreenController::cardOf(const std::string& cueId) const {
    // Inactive cards are passed over before their cue is read, since they show none at the moment.
    // The result is null when the cue's page has no cards now, so callers have to check it.
    for (const Ref<CueItemController>& card : cueItemControllers)
        if (card->object().isActiveSelf() && card->progressionItem()->cueId == cueId) return card.get();
    return nullptr;
}

void InventoryScreenController::handleCuesUpdated(const InventoryCuesUpdatedEvent& event) {
    for (const auto& cue : event.inventoryCues)
        if (CueItemController* const card = cardOf(cue->cueId)) card->updateCue();
}

void InventoryScreenController::updateDisplayedCues() { cueScrollList->updateDisplayablePageItems(); }

void InventoryScreenController::handleEquipped(const CueItemController& card) {
    const CueProgressionItem& cue = *card.progressionItem();
    // Stores the new id and compares the old one in one step. A report about the cue already in
    // use ends here, without analytics or an event.
    if (std::exchange(selectedCueId, cue.cueId) == cue.cueId) return;
    postAnalytics(AnalyticsName::EQUIP_ITEM, {{AnalyticsKey::UID, currentUser()->id},
                                              {AnalyticsKey::ITEM_TYPE, AnalyticsWord::CUE},
                                              {AnalyticsKey::ITEM_ID, cue.cueId},
                                              {AnalyticsKey::ITEM_NAME, cue.getName()}});
    EventBusRef::instance()->eventBus().publish(InventoryEquippedCueChanged{cue.cueId});
}

Task<> InventoryScreenController::handleClicked(Ref<CueItemController> card) {
    // Gives back the scrolling that verifyFTUE took away while it pointed at a card.
    cueScrollList->setEnabled(true);
    Tutorial::instance()->dismissOpenStep();
    Tutorial::instance()->markTutorialStepComplete(Tutorial::TAP_ON_NEW_CUE, false);
    // The modal may call this late, so it holds a reference that it can test instead of a bare
    // this.
    const auto redraw = [self = Ref<Self>(this)] {
        if (self) self->updateDisplayedCues();
    };
    co_await runModal(TemplatePaths::CueInfoModal, CueInfoLoadData{card->progressionItem(), redraw});
    // The screen may have been unloaded while the modal was open.
    if (!isAlive() || loadState() != LoadState::DONE_LOADING) co_return;
    updateDisplayedCues();
    verifyFTUE();
}

// ---- the tutorial: he equips the first cue that he has found ----

std::string InventoryScreenController::findCueToTeach() const {
    // The first match in the order of the inventory is taken. The starter cue and the one in use
    // are left out, since neither gives him anything new to equip.
    for (const auto& [id, cue] : currentUser()->inventory->cues)
        if (id != STARTER_CUE_ID && id != selectedCueId && !cue->isLocked()) return id;
    return {};
}

void InventoryScreenController::beginTutorialStep() {
    // Without a cue to teach, these steps could never be finished by playing, so they are marked
    // as done and the tutorial can move on.
    if (firstCueUnlocked.empty()) {
        for (const char* const step : {Tutorial::TAP_INVENTORY_BUTTON, Tutorial::TAP_ON_NEW_CUE, Tutorial::EQUIP_CUE})
            Tutorial::instance()->markTutorialStepComplete(step, false);
        return;
    }
    // Input is held until the pointer is in place, so he can't scroll or press anything in
    // between. The release has to come after verifyFTUE.
    tutorialLock = lockInput(FTUE_INVENTORY_LOCK, LockVisual::none);
    delayedCall(whileLoaded(), 1, [this] {
        verifyFTUE();
        tutorialLock.release();
    });
}

void InventoryScreenController::verifyFTUE() {
    if (isTutorialStepDue(Tutorial::TAP_ON_NEW_CUE)) {
        const CueItemController* const card = cardOf(firstCueUnlocked);
        if (!card) return;
        // Scrolling would move the card away from its pointer. The click on the card or the next
        // didShow turns it on again.
        cueScrollList->setEnabled(false);
        Tutorial::instance()->openFtueStep(Tutorial::TAP_ON_NEW_CUE, {.tutorialTarget = &rectOf(*card)});
    } else if (HudController* const hud = HudController::current(); hud && isTutorialStepDue(Tutorial::TAP_PLAY_POOL)) {
        TavToggle& home = *hud->getMainMenuToggle();
        home.pointerClick.add(*this, [] { Tutorial::instance()->dismissOpenStep(); });
        // The step that is due is TAP_PLAY_POOL, but the pointer opened is the one for the main
        // menu toggle, as he has to leave the inventory first.
        Tutorial::instance()->openFtueStep(Tutorial::tapMainMenuStep, {.tutorialTarget = &rectOf(home)});
    }
}
