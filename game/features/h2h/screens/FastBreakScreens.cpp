/*
 * Covers the fast break's menus around the table: choosing a rack, reading the rules and seeing
 * the results. The selection screen fetches the rack names while it loads, makes an entry with a
 * page dot for each, and an entry fetches its rack and starts the mode. When that match is quit,
 * the entry's number travels back as load data, and the screen opens on the same page. The rules
 * screen hands over to a callback when the player continues, and the results fill one score card
 * and one tie break line per side.
 */
#include "game/features/h2h/screens/FastBreakScreens.h"

#include "engine/base/Log.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Snappers.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/h2h/api/H2HMatchEvents.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/flow/FlowManager.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/online/accounts/GameLayoutServiceApi.h"
#include "game/online/models/BotLadder.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/table/hud/InGamePauseMenuUIController.h"
#include "game/table/hud/ScoreCard.h"
#include "game/table/hud/fastbreak/FastBreakWidgets.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/widgets/WebImage.h"

namespace {

// Picks the one text that fits, and the order of the branches counts. With a tie break, no shot
// comes first, then a measured distance, then a missed bumper. Without one, a player who didn't
// complete the regular stage is shown as eliminated, and a player who did has the line left
// untouched.
void fillLine(TieBreakerDistanceUIWidget& line, const FastbreakStageResults& regular,
              const FastbreakStageResults& tieBreak) {
    const auto& shots = tieBreak.fastbreakShots;
    // The test for an empty list has to come first: it guards front() here and in the branch
    // below, which a tie break without shots never reaches.
    if (tieBreak.tiebreaker && (shots.empty() || shots.front().shotResult.find(SimultaneousH2HPenalty::Type::NoShot)))
        line.onlySetDistanceTextAsSomeOtherTextNotRelatedToTieBreaker(localized("fastbreak.tie-breaker-no-shot"));
    else if (tieBreak.tiebreaker && shots.front().tieBreakerDistance)
        line.setTieDistance(BallDistanceFromTargetUIWidget::inInches(tieBreak.tieBreakerDistance));
    else if (tieBreak.tiebreaker)
        line.setMissedBumper();
    else if (!regular.objectivesComplete)
        line.onlySetDistanceTextAsSomeOtherTextNotRelatedToTieBreaker(
            localized("fastbreak.mathematical-elimination-description"));
}

}  // namespace

// ---- fast play ----

void FastPlayModeEntry::describe(TypeDescription<FastPlayModeEntry>& type) {
    type.name("FastPlayModeEntry")
        .base<Component>()
        .field("modeNumber", &FastPlayModeEntry::modeNumber, required)
        .field("modeTitle", &FastPlayModeEntry::modeTitle, required)
        .field("modeSubtitle", &FastPlayModeEntry::modeSubtitle, required)
        .field("modeDescription", &FastPlayModeEntry::modeDescription, required)
        .field("scene", &FastPlayModeEntry::scene, required)
        .field("logo", &FastPlayModeEntry::logo, required)
        .operation("onPlay", &FastPlayModeEntry::onPlay);
}

// The number, counted from 1, selects the texts and images: entry 2 reads fast-play.title-2 and
// shows art/scenes/tour-2. The name isn't displayed; it is kept as the key for fetching the rack.
void FastPlayModeEntry::setData(int index, std::string name) {
    number = index;
    fastPlayModeName = std::move(name);
    modeNumber->setText(formatText("{0}", index));
    modeTitle->setText(localized(formatText("fast-play.title-{0}", index)));
    modeSubtitle->setText(localized(formatText("fast-play.subtitle-{0}", index)));
    modeDescription->setText(localized(formatText("fast-play.description-{0}", index)));
    scene->setResourceImageDefaultOnFail(formatText("art/scenes/tour-{0}", index)).done();
    logo->setResourceImageDefaultOnFail(formatText("Images/tourLogos/fastbreak-{0}", index)).done();
}

// The computer's strength is the rack's number.
Task<> FastPlayModeEntry::playSimultaneousH2H(std::string tableId, std::string gameLayoutName) {
    // Lives as long as the coroutine's frame, so input is locked through the download and freed on
    // each way out.
    const InputLock lock(*this, "FAST_PLAY_LOCK", LockVisual::spinner);
    // Stays empty if the download fails, which lets the player be told after the handler; C++
    // allows no co_await inside one, and the checks below serve both outcomes.
    std::optional<GameLayout> layout;
    try {
        layout = co_await service<GameLayoutServiceApi>().getLayout(gameLayoutName);
    } catch (const Exception& failure) {
        logWarning("Fast play has no rack " + gameLayoutName + ": " + failure.message());
    }
    // The entry may have been destroyed during the download, so this has to come before any use of
    // its members.
    if (!isAlive()) co_return;
    if (!layout) co_return tellPlayer("gameplay.alert.unable-create", "common.sorry").done();
    // Copies the number and not this, because the entry may be gone by the time the match is quit.
    // Whether the rack was finished makes no difference here.
    const auto comeBack = [shown = number](bool) {
        FlowManager::instance()->loadFrontEndScreen(TemplatePaths::FastPlayModeSelectScreen, shown).done();
    };
    // The computer's config depends on both the entry's number and how many target balls the rack
    // has. The layout is copied to the heap, since the local one ends with this coroutine.
    FlowManager::instance()->loadGameMode(
        TemplatePaths::TestSimultaneousH2HGameMode,
        FastPlayLoadData{.layout = std::make_shared<GameLayout>(*layout),
                         .computer = std::make_shared<MatchBotConfig>(
                             BotLadder::load().fastBreakBotConfig(number, layout->targetBallCount())),
                         .tableId = tableId,
                         .hasTableBonuses = false,
                         .onQuit = comeBack});
}

void FastPlayScreenController::describe(TypeDescription<FastPlayScreenController>& type) {
    using C = FastPlayScreenController;
    type.name("FastPlayScreenController")
        .base<UIScreen>()
        .field("fastPlayModeEntryTemplate", &C::fastPlayModeEntryTemplate, required)
        .field("pageDotTemplate", &C::pageDotTemplate, required)
        .field("horizontalScrollSnap", &C::horizontalScrollSnap, required)
        .field("onNothingToPlay", &C::onNothingToPlay);
}

void FastPlayScreenController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Both dependencies are added before the base class begins to load, so that the names have
    // arrived, or failed to, when afterLoad reads them.
    addLoadDependency(FlowManager::instance()->loadFrontEndBackground());
    addLoadDependency(fetchLayoutNames().toPromise());
    UIScreen::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

// A failure is only logged, so it doesn't break the loading of the screen. The list then stays
// empty, which afterLoad treats like a service that offers no racks.
Task<> FastPlayScreenController::fetchLayoutNames() {
    try {
        fastPlayModes = co_await service<GameLayoutServiceApi>().getAllFastPlayGameLayoutNames();
    } catch (const Exception& failure) {
        logWarning("Fast play has no racks: " + failure.message());
    }
}

void FastPlayScreenController::afterLoad() {
    UIScreen::afterLoad();
    if (auto* const table = CustomTablesSceneManager::instance()) table->tourBackground();
    // Returns before any page is made or looked up, so the scroller isn't asked for a page it
    // doesn't have.
    if (fastPlayModes.empty()) return onNothingToPlay.raise();
    // Racks beyond mostEntries are left out. Each entry gets its index plus 1 as its number, and
    // the dots are added in step with the pages.
    for (std::size_t i = 0; i < std::min(fastPlayModes.size(), mostEntries); ++i) {
        Object& entry = *instantiate(fastPlayModeEntryTemplate, &object());
        entry.getComponent<FastPlayModeEntry>()->setData(static_cast<int>(i) + 1, fastPlayModes[i]);
        horizontalScrollSnap->addPage(entry);
        instantiate(pageDotTemplate, &horizontalScrollSnap->pagination->object());
    }
    // Present when the player comes back from a match. It is an entry's number, so 3 leads to page
    // index 2; without it the first page opens.
    const int* const number = optionalLoadData<int>();
    horizontalScrollSnap->onPageChanged.add(*this, [this](int page) { showPage(page); });
    horizontalScrollSnap->jumpToPage(number ? *number - 1 : 0);
    // Called directly as well, so the looks are right even if the jump didn't change the page and
    // raised no event.
    showPage(horizontalScrollSnap->currentPage());
}

// Gives each entry but the current one its side look, by counting page down to zero. With page 1
// and three entries the values tested are 1, 0 and -1, so only the second is shown as the centre.
void FastPlayScreenController::showPage(int page) {
    for (RectTransform* const entry : horizontalScrollSnap->pages())
        entry->getComponent<Looks>()->show("side", page-- != 0);
}

Promise<> FastPlayScreenController::onBackButton() {
    openScreen(TemplatePaths::ModeSelectScreen);
    return Promise<>::resolved();
}

// ---- the rules ----

void FastBreakRulesUIScreen::describe(TypeDescription<FastBreakRulesUIScreen>& type) {
    using C = FastBreakRulesUIScreen;
    type.name("FastBreakRulesUIScreen")
        .base<UIScreen>()
        .field("tourLogo", &C::tourLogo, required)
        .field("tourTitle", &C::tourTitle, required)
        .field("tourNumber", &C::tourNumber, required)
        .field("rulesRegion", &C::rulesRegion, required)
        .field("penaltiesRegion", &C::penaltiesRegion, required)
        .operation("onContinue", &C::onContinue);
}

void FastBreakRulesUIScreen::afterLoad() {
    UIScreen::afterLoad();
    // Kept in a member because onContinue needs the callback and the currency after this has
    // returned.
    data = loadData<LoadData>();
    tourTitle->setText(data.config->getFastBreakTourTitle());
    tourNumber->setText(data.config->getFastBreakTourNumber());
    tourLogo->setResourceImageDefaultOnFail("Images/tourLogos/" + data.config->matchConfigId).done();
    InGameH2HRules::setupFastBreakRegions(data.config->tour, *rulesRegion, *penaltiesRegion);
}

void FastBreakRulesUIScreen::onContinue() {
    // Takes the callback out before calling it, so a second press finds none and can't run it
    // twice. Without a callback the screen just closes.
    if (const auto goOn = std::exchange(data.onContinueAction, nullptr)) goOn(data.currencyType);
    dismiss();
}

// ---- the results ----

void MatchResultsFastBreakModeController::describe(TypeDescription<MatchResultsFastBreakModeController>& type) {
    using C = MatchResultsFastBreakModeController;
    type.name("MatchResultsFastBreakModeController")
        .base<Component>()
        .field("playersFastBreakCard", &C::playersFastBreakCard, required)
        .field("opponentsFastBreakCard", &C::opponentsFastBreakCard, required)
        .field("playerTieBreakUIWidget", &C::playerTieBreakUIWidget, required)
        .field("opponentTieBreakerUIWidget", &C::opponentTieBreakerUIWidget, required);
}

// Each row goes to the local player's side if the user ids match and to the opponent's otherwise,
// whatever the order of the rows. The rows are copied, so the load data stays as it came.
void MatchResultsFastBreakModeController::setData(const FastBreakMatchResultLoadData& data) {
    for (MatchLeaderboardEntry row : data.matchLeaderboardEntries) {
        const bool isOwn = row.userId == data.localUserId;
        const FastbreakStageResults regular = row.fastbreakStageResults[H2HStageEvent::REGULAR_STAGE_INDEX];
        const FastbreakStageResults tieBreak = row.fastbreakStageResults[H2HStageEvent::TIE_BREAK_STAGE_INDEX];
        SimultaneousScoreCardWidget& card = isOwn ? *playersFastBreakCard : *opponentsFastBreakCard;
        // The limit is set before the stage is shown, so the card already knows its number of
        // shots when it fills in the results.
        card.setMaxShotsAllowed(data.matchInfo->maxAllowedShots);
        card.showStage(regular);
        fillLine(isOwn ? *playerTieBreakUIWidget : *opponentTieBreakerUIWidget, regular, tieBreak);
    }
}
