/*
 * Shows the details of one tournament: the chosen division's figures and prize, the status, and
 * the buttons that fit the moment. GotoTournamentInfoScreen picks the tournament, division and
 * stage; afterwards the periodic ping, schedule updates and the division tabs lead to updateUI.
 * That fetches the player's entry and pending reward, has stateOf reduce them to one state, and
 * redraws when the state has changed or a redraw is forced. The methods share `tournamentInfo`,
 * `selectedDivision`, `selectedStageIndex` and `state`, so those that read the config or the entry
 * may run only while a tournament is set.
 */
#include "game/features/tournaments/screens/TournamentInfoScreenController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NumberExtensions.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/GameAnalyticsUtils.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/features/tournaments/api/TemplatePaths.h"
#include "game/features/tournaments/screens/TournamentHubScreenController.h"
#include "game/features/tournaments/widgets/EventRanking.h"
#include "game/online/Current.h"
#include "game/online/models/CueBallProgressionItem.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/TableItem.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/widgets/WebImage.h"

using Screen = TournamentInfoScreenController;
using enum TournamentInfoScreenState;
using TournamentUIUtil::divisionOf;
using TournamentUIUtil::getTournamentCurrencyPriceLabel;
using TournamentUIUtil::tournamentService;

namespace {

using Config = TournamentConfigItem;
using Stats = std::vector<std::pair<std::string, std::string>>;  // the key of a label, and a value

constexpr std::size_t statsInARow = 3;

// ---- his qualification ----

template<class Rule, class Test = bool (*)(const Rule&)>
bool hasRule(const Config& config, Test test = [](const Rule&) { return true; }) {
    // Requirements are held by their base type, so the cast picks out those of type `Rule` and
    // gives null for the others. Without a `test` the mere presence of such a rule is enough.
    return std::ranges::any_of(config.entryRequirements, [&](const auto& requirement) {
        const auto* const rule = dynamic_cast<const Rule*>(requirement.get());
        return rule && test(*rule);
    });
}

// One bought pass among the listed seasons is enough to satisfy the rule. A season for which the
// player has no data counts as not bought, and an empty list counts as lacking.
bool lacksPass(const Config::CorvanePassRule& rule) {
    return std::ranges::none_of(rule.rewardSeasonIds, [](const std::string& id) {
        const auto season = currentUser()->rewardSeason->getEntry(id);
        return season && season->boughtSeasonPass;
    });
}

// Gives the key of the message to show, or null for none. The first match wins, so a player who
// fails several rules is told of the pass first, then of the finishes, then of the user list.
const char* qualificationMessage(const TournamentInfo& tournament) {
    const Config& config = *tournament.config;
    // There are three answers: yes, no, and not known. Comparing with `true` and `false`
    // explicitly keeps an empty value out of both branches below.
    const std::optional<bool> isQualified = tournamentService().isQualifiedForTournament(tournament.id);
    const bool needsFinishes = hasRule<Config::TournamentFinishesRule>(config);
    if (config.hasEnded(TimeUtil::now())) return nullptr;
    if (isQualified == true && needsFinishes && !config.hasStarted(TimeUtil::now()))
        return "tournaments.hub.qualified-body";
    if (isQualified == false) {
        if (hasRule<Config::CorvanePassRule>(config, lacksPass))
            return "tournaments.hub.not-qualified-corvane-pass-body";
        if (needsFinishes) return "tournaments.hub.not-qualified-tournament-finishes-body";
        if (hasRule<Config::UserListRule>(config)) return "tournaments.hub.not-qualified-user-list-body";
    }
    // Also reached by a player who isn't qualified but for whom none of the rules above has a
    // message.
    const bool isOptional = TournamentUIUtil::isQualifiedForAllItUnlocks(tournament.id) == true;
    return isOptional ? "tournaments.hub.already-qualified-body" : nullptr;
}

std::string priced(const char* key, const CurrencyPrice& price) {
    return localized("common.labelled", {{"label", localized(key)}, {"value", getTournamentCurrencyPriceLabel(price)}});
}

// ---- the figures of a division ----

std::string yesOrNo(bool answer) { return localized(answer ? "common.yes" : "common.no"); }

template<class Item>
std::string nameOf(const std::shared_ptr<Item>& item) {
    // The lookup may find nothing, and the figure is then shown as a dash rather than left out.
    return item ? item->getName() : "--";
}

// Whether shots or points count is read from the first challenge alone, while the penalty is
// compared across the stage. Penalties of 1, 1 and 2 are shown as mixed; 1, 1 and 1 as "1". A
// stage without challenges adds none of these figures, which also keeps `front()` valid.
void addScoring(Stats& stats, const Config::DivisionStageConfig& stage) {
    if (stage.challengeInfo.empty()) return;
    const TournamentChallengeConfig& first = *stage.challengeInfo.front();
    const bool isScratchMixed = std::ranges::any_of(stage.challengeInfo, [&](const auto& each) {
        return each->pointsLostForScratch != first.pointsLostForScratch;
    });
    stats.emplace_back("stats.scoring",
                       localized(first.isStandardConfig() ? "gameplay.shots" : "gameplay.pocket-points"));
    stats.emplace_back("stats.scratch-penalty",
                       isScratchMixed ? localized("gameplay.type-mixed") : std::to_string(first.pointsLostForScratch));
    stats.emplace_back("stats.game-style", stage.getChallengeStyleName());
}

// For a cue or a table, being locked takes precedence over being required, so at most one line is
// added for either. The ball has only the locked case.
void addEquipment(Stats& stats, const Config& config) {
    const InventoryServiceApi& items = service<InventoryServiceApi>();
    if (config.isCueLocked())
        stats.emplace_back("division-stats.using-cue", nameOf(items.getCueProgressionItem(config.lockedCueId, 0)));
    else if (config.isCueRequired())
        stats.emplace_back("division-stats.cue-required", nameOf(items.getCueProgressionItem(config.requiredCueId, 0)));
    if (config.isCueBallLocked())
        stats.emplace_back("division-stats.using-ball",
                           nameOf(items.getCueBallProgressionItem(config.lockedCueBallId)));
    if (config.isTableLocked())
        stats.emplace_back("division-stats.using-table", nameOf(items.getTableItem(config.lockedTableId)));
    else if (config.isTableRequired())
        stats.emplace_back("division-stats.table-required", nameOf(items.getTableItem(config.requiredTableId)));
}

// The order of insertion is the order on screen. A tournament of one round without equipment rules
// yields seven figures if its stage has challenges: two at the start, three for scoring, then the
// type and the cup.
Stats statsOf(const Config& config, const Config::DivisionConfig& division, int stageIndex) {
    // The stage index is wrapped by the number of stages in the config, but a division has its own
    // list. Where that list is shorter the result is empty, and showStats then hides the rows.
    if (stageIndex >= std::ssize(division.stages)) return {};
    const Config::DivisionStageConfig& stage = *division.stages[stageIndex];
    Stats stats{{"stats.num-challenges", std::to_string(stage.numChallenges())},
                {"stats.replays", std::to_string(division.maxReplays)}};
    addScoring(stats, stage);
    addEquipment(stats, config);
    stats.emplace_back("stats.tournament-type", localized(!config.isMultiStage()    ? "common.score-type.single-round"
                                                          : config.resetStageScores ? "common.score-type.per-round"
                                                                                    : "common.score-type.cumulative"));
    if (config.isMultiStage()) {
        // The last stage has no next one to qualify for, so its cutline reads as none. With three
        // stages that is index 2, as 2 + 1 == 3.
        const bool isLast = stageIndex + 1 == std::ssize(config.stages);
        stats.emplace_back("stats.cutline", isLast ? localized("common.none") : localizedNumber(stage.cutLine));
        stats.emplace_back("stats.buy-back", yesOrNo(stage.rebuyPrice.has_value()));
    }
    stats.emplace_back("stats.corvane-cup", yesOrNo(config.crvcPointsEnabled));
    return stats;
}

// Undoes the hiding at the top of showButtons for one button. The button's object must have a
// child named "Label" with a Text, as neither is checked.
void offer(TavButton& button, const std::string& label, bool isInteractable = true) {
    button.object().setActive(true);
    button.setInteractable(isInteractable);
    button.object().findChild("Label")->getComponent<Text>()->setText(label);
}

}  // namespace

void TournamentDivisionStatController::describe(TypeDescription<TournamentDivisionStatController>& type) {
    type.name("TournamentDivisionStatController")
        .base<Component>()
        .field("statLabel", &TournamentDivisionStatController::statLabel, required)
        .field("statValue", &TournamentDivisionStatController::statValue, required);
}

void TournamentDivisionStatController::setData(const std::string& label, const std::string& value) {
    statLabel->setText(label);
    statValue->setText(value);
}

void TournamentInfoScreenController::describe(TypeDescription<TournamentInfoScreenController>& type) {
    type.name("TournamentInfoScreenController")
        .base<Component>()
        .field("looks", &Screen::looks, required)
        .field("header", &Screen::header, required)
        .field("statusLabel", &Screen::statusLabel, required)
        .field("divisionTabs", &Screen::divisionTabs, required)
        .field("divisionHeaderLabel", &Screen::divisionHeaderLabel, required)
        .field("divisionLogo", &Screen::divisionLogo, required)
        .field("firstPlacePrize", &Screen::firstPlacePrize, required)
        .field("ticketBalance", &Screen::ticketBalance, required)
        .field("statsContainer", &Screen::statsContainer, required)
        .field("statTemplate", &Screen::statTemplate, required)
        .field("standingsButton", &Screen::standingsButton, required)
        .field("firstCurrencyButton", &Screen::firstCurrencyButton, required)
        .field("secondCurrencyButton", &Screen::secondCurrencyButton, required)
        .field("replayButton", &Screen::replayButton, required)
        .field("continueButton", &Screen::continueButton, required)
        .operation("selectNextStage", &Screen::selectNextStage)
        .operation("selectPreviousStage", &Screen::selectPreviousStage)
        .operation("onFirstCurrency", &Screen::onFirstCurrency)
        .operation("onSecondCurrency", &Screen::onSecondCurrency)
        .operation("onContinue", &Screen::onContinue)
        .operation("onRestartTournament", &Screen::onRestartTournament)
        .operation("onStandings", &Screen::onStandings)
        .operation("onLeaders", &Screen::onLeaders)
        .operation("onRulesAndRewards", &Screen::onRulesAndRewards);
}

// Works from its arguments alone, and the order of the tests matters because several can hold at
// once. PROCESSING comes first, rewards come before ENDED, and a stage yet to start is told apart
// before `isPlayable` would report it as merely not playable.
TournamentInfoScreenController::State TournamentInfoScreenController::stateOf(const Config& config, const Entry& entry,
                                                                              int stage, bool hasRewardsToClaim,
                                                                              Instant now) {
    // Applies to the stage after the one being processed. When stage 0 has ended and the entry
    // still waits for its result, stage 1 shows PROCESSING instead of a missed cut that isn't
    // settled yet.
    if (entry && stage > 0 && !config.hasStageEnded(stage, now) && config.hasStageEnded(stage - 1, now) &&
        entry->isWaitingForStageToProcess(stage - 1))
        return PROCESSING;
    // A reward may be pending earlier, but it is offered only once the whole tournament has ended.
    // It then takes effect whichever stage is being viewed, unless that one is PROCESSING.
    if (hasRewardsToClaim && config.hasEnded(now)) return COLLECT_REWARDS;
    if (!config.hasStageStarted(stage, now)) return NOT_STARTED;
    if (!config.isPlayable(stage, now)) return ENDED;
    // Beyond the first stage, having no entry at all is treated like a missed cut.
    // buyBackCurrencyPrice still demands an entry, so such a player gets no buy-back button.
    if (stage > 0 && (!entry || entry->hasMissedCut(stage - 1))) return MISSED_CUT;
    if (entry && entry->isStageInProgress(stage)) return IN_PROGRESS;
    // An entry that is neither in progress nor completed at this stage gives NOT_IN_PROGRESS, the
    // same as having no entry at the first stage.
    return entry && entry->isStageRoundCompleted(stage) ? COMPLETED_ROUND : NOT_IN_PROGRESS;
}

Promise<> TournamentInfoScreenController::showPopupMessageIfApplicable(const TournamentInfo& tournament) {
    const char* const message = qualificationMessage(tournament);
    // With nothing to tell, the promise is already resolved, so a caller can wait on it in either
    // case.
    return message ? tellPlayer(message, "tournaments.hub.qualification-title") : Promise<>::resolved();
}

// ---- coming and going ----

void TournamentInfoScreenController::onWake() {
    divisionTabs->onSelected.add(*this, [this](DivisionType type) { selectDivision(type); });
    // Without an event hub the tabs still work, but the screen follows neither the time nor the
    // schedule.
    if (!EventHub::instanceValid()) return;
    EventHub::instance()->subscribe<PeriodicPingEvent>(*this, [this](const auto&) { onSecond(); });
    EventHub::instance()->subscribe<TournamentScheduleUpdatedEvent>(
        *this, [this](const auto& event) { handleTournamentScheduleUpdatedEvent(event); });
}

// The steps depend on their order: cleanup drops what belonged to the previous tournament, the
// division is chosen from the new one, and only then can the tabs and the stage be drawn. The
// screen is filled before the wait, so the player sees it while the rewards are fetched.
Task<> TournamentInfoScreenController::GotoTournamentInfoScreen(std::shared_ptr<TournamentInfo> tournament) try {
    postEnterMenu("TOURNAMENT_INFO_SCREEN");
    cleanup();
    tournamentInfo = tournament;
    selectedDivision = getMaxInitialDivision();
    // Happens when the config has no divisions, or lacks the one named in his entry. The handler
    // then returns him to the lists and shows the problem.
    if (!selectedDivision) throw Exception("TournamentInfoScreenController::selectedDivision == null");
    header->setData(tournament->config).done();
    divisionTabs->show(config().divisions, selectedDivision->divisionType);
    // Set before the first ping, which would otherwise take the difference from the previous
    // tournament for a change of stage.
    previousActiveStageIndex = getActiveStageIndex();
    goToStage(previousActiveStageIndex);
    const InputLock lock(*this, "TOURNAMENT_INFO_SCREEN_LOCK", LockVisual::none);
    co_await tournamentService().getTournamentRewardsAndUpdateConfigIfNeeded(tournament->id);
} catch (const Exception& problem) {
    if (isAlive()) leave();
    showProblem(problem).done();
}

// An empty `tournamentInfo` is what makes onSecond, selectDivision and the schedule handler do
// nothing. `selectedDivision` and the stage keep their old values until they are set again.
void TournamentInfoScreenController::cleanup() {
    tournamentInfo.reset();
    rewardsToClaim.reset();
    state.reset();
    isTimesUpLocked = false;
}

// Needs the hub's controller on this object or above it, since the result isn't checked.
void TournamentInfoScreenController::leave() { getComponentInParent<TournamentHubScreenController>()->showLists(); }

// Asked of the service at each call, so the answer can change between two calls. Requires
// `tournamentInfo` to be set.
TournamentInfoScreenController::Entry TournamentInfoScreenController::entry() const {
    return tournamentService().getUserTournamentEntry(tournamentInfo->id);
}
int TournamentInfoScreenController::getActiveStageIndex() const {
    return TournamentUIUtil::getActiveStageIndex(config(), TimeUtil::now());
}

// The division of his entry; else his own, or the nearest below it.
std::shared_ptr<TournamentInfoScreenController::Division> TournamentInfoScreenController::getMaxInitialDivision()
    const {
    if (const Entry own = entry()) return divisionOf(config(), own->division);
    const DivisionType highest = tournamentService().getMaxEligibleDivision();
    // Starting from the front covers a player whose own division is below those on offer: he is
    // shown the first. An empty list gives null, which GotoTournamentInfoScreen turns into an
    // exception.
    std::shared_ptr<Division> found = config().divisions.empty() ? nullptr : config().divisions.front();
    for (const auto& division : config().divisions) {
        if (division->divisionType == highest) return division;
        // The last lower division wins, which is the nearest only if the config lists them in
        // ascending order. With a highest of 4 and divisions 1, 3 and 5, the result is 3.
        if (division->divisionType < highest) found = division;
    }
    return found;
}

// ---- following the player and the time ----

void TournamentInfoScreenController::handleTournamentScheduleUpdatedEvent(const TournamentScheduleUpdatedEvent& event) {
    for (const auto& scheduled : event.scheduledTournaments) {
        if (!tournamentInfo || scheduled->id != tournamentInfo->id) continue;
        // The update brings a new object for the same id. It must be stored before selectDivision
        // runs, which then looks up the division again in the new config; otherwise
        // `selectedDivision` would go on pointing into the old one.
        header->setData((tournamentInfo = scheduled)->config).done();
        return selectDivision(selectedDivision->divisionType);
    }
}

void TournamentInfoScreenController::selectDivision(DivisionType type) {
    if (!tournamentInfo) return;
    // A type that the config doesn't have leaves the present division selected.
    if (const auto division = divisionOf(config(), type)) selectedDivision = division;
    updateUI(true);
}

void TournamentInfoScreenController::goToStage(int stageIndex) {
    // At least 1, so that the remainder below is defined for a config without stages.
    const int stages = std::max(static_cast<int>(config().stages.size()), 1);
    // Adding `stages` first lets the index wrap at both ends: with three stages, 3 becomes 0 and
    // -1 becomes (-1 + 3) % 3 = 2.
    header->setStage(selectedStageIndex = (stageIndex + stages) % stages);
    updateUI(true);
}

void TournamentInfoScreenController::onSecond() {
    if (!tournamentInfo) return;
    const int active = getActiveStageIndex();
    // The exchange must stay on the left so that the new active stage is stored at every ping. The
    // player is moved only when the active stage has just changed and he is looking at another;
    // otherwise he may browse the stages undisturbed.
    if (std::exchange(previousActiveStageIndex, active) == active || selectedStageIndex == active)
        return updateUI(false);
    // An open modal may concern the stage he is being taken away from.
    closeTournamentModals();
    goToStage(active);
}

// Fetches the entry, reward and time anew, so it can be called at every ping. The tabs, the
// standings button and the end of the tournament are dealt with each time; the costlier redraw
// waits for a change of state or for `forceUpdate`, which callers set when the division, stage or
// data has changed.
void TournamentInfoScreenController::updateUI(bool forceUpdate) {
    const Entry own = entry();
    const Instant now = TimeUtil::now();
    rewardsToClaim = own ? tournamentService().getPendingRewardGrant(own->rewardDefnId, true) : nullptr;
    standingsButton->setInteractable(own.has_value());
    // The division can be changed only before entering, during the first stage and while it runs,
    // and only if there is more than one.
    divisionTabs->setInteractable(config().divisions.size() > 1 && !own && getActiveStageIndex() == 0 &&
                                  !config().hasStageEnded(Config::ACTIVE_STAGE, now));
    // The exchange comes last, so the flag is set only when the tournament has ended for a player
    // without an entry. It then keeps later pings from opening the message again, until cleanup
    // clears it.
    if (!own && config().hasEnded(now) && !std::exchange(isTimesUpLocked, true)) showTimesUp().forget();
    const State present = stateOf(config(), own, selectedStageIndex, rewardsToClaim != nullptr, now);
    // The new state is stored even if nothing is redrawn, and the exchange must come before the
    // calls below, which read `state`.
    if (std::exchange(state, present) == present && !forceUpdate) return;
    updateDivisionUI();
    showStatus();
    showButtons();
    if (present == ENDED || present == PROCESSING) closeTournamentModals();
}

Task<> TournamentInfoScreenController::showTimesUp() {
    closeTournamentModals();
    co_await TournamentUIUtil::openTournamentTimesUpModal(true, config().id);
    // Cleanup clears the flag when a tournament is opened, and a cleared flag keeps this task from
    // leaving the details.
    if (isAlive() && isTimesUpLocked) leave();
}

void TournamentInfoScreenController::closeTournamentModals() {
    // Only these four are closed; other popups, such as the standings or the rules, stay open.
    const std::string_view paths[] = {TemplatePaths::TournamentEnterModal, TemplatePaths::TournamentRestartModal,
                                      TemplatePaths::OOCModal, TemplatePaths::EquipmentSelectModal};
    UILayer& popups = layerOf(LayerType::Popups);
    // A list of its own, so that filtering it doesn't touch the layer's views.
    std::vector<Ref<UIView>> modals = popups.views();
    std::erase_if(modals, [&](const Ref<UIView>& view) { return std::ranges::count(paths, view->path) == 0; });
    if (!modals.empty()) popups.unloadAndHideUIViews(modals).done();
}

// ---- the division ----

void TournamentInfoScreenController::updateDivisionUI() {
    const std::string name = selectedDivision->getName();
    looks->show("multiStage", config().isMultiStage());
    // Stages are counted from 0 but shown from 1: index 0 reads as round 1.
    divisionHeaderLabel->setText(
        config().isMultiStage() ? localized("tournaments.info.division-details-multi-stage",
                                            {{"divisionName", name}, {"round", std::to_string(selectedStageIndex + 1)}})
                                : name);
    showDivisionLogo(*divisionLogo, selectedDivision->divisionType);
    showFirstPlacePrize().forget();
    showStats();
}

// In the rows of the container, which are hidden while they are empty.
void TournamentInfoScreenController::showStats() {
    const Stats stats = statsOf(config(), *selectedDivision, selectedStageIndex);
    // Walks over the places rather than the figures, so that places left over from a longer list
    // are hidden. Rows are never created here: the container's rows limit how many figures fit,
    // three rows holding nine.
    for (std::size_t index = 0; index < statsContainer->childCount() * statsInARow; ++index) {
        Object& row = *statsContainer->child(static_cast<int>(index / statsInARow));
        const int column = static_cast<int>(index % statsInARow);
        // The first place decides for the whole row. With seven figures, index 6 keeps row 2
        // visible, while its places 7 and 8 are hidden.
        if (column == 0) row.setActive(index < stats.size());
        // Avoids creating a cell only to hide it.
        if (index >= stats.size() && column >= row.childCount()) continue;
        // Cells are created when first needed and reused by later calls. As the columns are
        // visited from left to right, a missing one is the next child of its row.
        Object& cell = column < row.childCount() ? *row.child(column) : *instantiate(statTemplate, &row);
        cell.setActive(index < stats.size());
        if (index >= stats.size()) continue;
        cell.getComponent<Looks>()->show("divided", column > 0);
        cell.getComponent<TournamentDivisionStatController>()->setData(localized("tournaments." + stats[index].first),
                                                                       stats[index].second);
    }
}

// A qualifier shows that of the tournament to which it leads.
Task<> TournamentInfoScreenController::showFirstPlacePrize() {
    const std::string linkedId = config().metadata.rewardTableTournamentId;
    // Taken before the wait, during which the player may select another division.
    const DivisionType type = selectedDivision->divisionType;
    // Marks this request as the newest. An answer that arrives after a later request has begun is
    // dropped below, so a slow reply can't overwrite the prize of the division now shown.
    const int asked = newestPrizes.begin();
    std::shared_ptr<Division> division;
    firstPlacePrize->setText("...");
    try {
        // A linked tournament that isn't in the schedule isn't asked for. `division` then stays
        // null and the prize reads as yet to be decided, just as after a failure.
        if (linkedId.empty() || tournamentService().getTournamentFromUnfilteredSchedule(linkedId)) {
            const std::string id = linkedId.empty() ? tournamentInfo->id : linkedId;
            division = divisionOf(*co_await tournamentService().getTournamentRewardsAndUpdateConfigIfNeeded(id), type);
        }
    } catch (const Exception&) {
        // It is yet to be decided, as far as he can tell.
    }
    if (!isAlive() || !newestPrizes.is(asked)) co_return;
    // The first reward in the preview is taken as that of first place, so the list must not be
    // empty.
    const bool isKnown = division && !division->rewardPreview.rewards.empty();
    firstPlacePrize->setText(isKnown ? toBigRounded(division->rewardPreview.rewards.front().coins)
                                     : localized("common.tbd"));
}

// ---- status and buttons ----

void TournamentInfoScreenController::showStatus() {
    using Status = TournamentStatus;
    looks->show("processing", state == PROCESSING);
    looks->show("ended", state == ENDED || state == COLLECT_REWARDS);
    // PROCESSING has a label of its own and must return here, since the choice below would fall
    // through to ENDED. COLLECT_REWARDS does end there on purpose, matching the "ended" look
    // above.
    if (state == PROCESSING) return statusLabel->setProcessing();
    statusLabel->setStatusInfo(*tournamentInfo, state == NOT_STARTED       ? Status::NOT_STARTED
                                                : state == MISSED_CUT      ? Status::MISSED_CUT
                                                : state == IN_PROGRESS     ? Status::IN_PROGRESS
                                                : state == NOT_IN_PROGRESS ? Status::NONE
                                                : state == COMPLETED_ROUND ? Status::SUBMITTED
                                                                           : Status::ENDED);
}

void TournamentInfoScreenController::showButtons() {
    // Hiding them first means that the cases below need name only what they offer; a button from
    // the previous state would stay otherwise.
    for (const auto& button : {firstCurrencyButton, secondCurrencyButton, replayButton, continueButton})
        button->object().setActive(false);
    // `state` must hold a value, which updateUI stores just before this call.
    switch (*state) {
        case NOT_STARTED:
        case NOT_IN_PROGRESS:
            // Before the start the same buttons are shown with their prices, but can't be pressed.
            return showEntryButtons(state == NOT_IN_PROGRESS);
        case MISSED_CUT:
            // He may have missed the cut with no way back, as when the stage has no `rebuyPrice`;
            // then no button is left.
            if (const auto price = buyBackCurrencyPrice())
                offer(*firstCurrencyButton, priced("common.buy-back", *price));
            return;
        case IN_PROGRESS:
            offer(*continueButton, localized("common.continue"));
            return showReplayButton();
        case COMPLETED_ROUND:
            return showReplayButton();
        case COLLECT_REWARDS:
            return offer(*continueButton, localized("common.button-collect-rewards"));
        case ENDED:
        case PROCESSING:
            return;
    }
}

void TournamentInfoScreenController::showEntryButtons(bool canEnter) {
    // A later stage carries no price: the player has reached it through the cut, and onContinue
    // enters it with an empty price.
    if (selectedStageIndex > 0) return offer(*continueButton, localized("common.continue"), canEnter);
    // A division without an entry cost gets a default price, the same fallback as in
    // onFirstCurrency, so the label agrees with what is passed on.
    const CurrencyPrice price = tournamentInfo->getEntryCost(*selectedDivision).value_or(CurrencyPrice());
    offer(*firstCurrencyButton, priced("common.enter", price), canEnter);
    // Tickets are an alternative to paying, so they aren't offered when the round is free for this
    // player or the division sets no price in them.
    if (tournamentService().isRoundFreeForUser(price) || !selectedDivision->sponsorshipCost) return;
    const std::string tickets = getTournamentCurrencyPriceLabel(*selectedDivision->sponsorshipCost);
    const std::int64_t owned = currentUser()->globalProgress->ticketsTournament;
    ticketBalance->setText(localized("tournaments.tickets-owned", {{"quantity", localizedNumber(owned)}}));
    offer(*secondCurrencyButton, localized("tournaments.enter-button-text", {{"price", tickets}}), canEnter);
}

void TournamentInfoScreenController::showReplayButton() {
    // Called only for IN_PROGRESS and COMPLETED_ROUND, which both imply an entry, so it is
    // dereferenced unchecked.
    const int used = entry()->getStageReplays(selectedStageIndex), most = selectedDivision->maxReplays;
    // The label names the replay about to be used: with 1 used of 3 it gets "next" 2 and "max" 3.
    // Once 3 are used, a completed round shows a disabled button that says why, while a round in
    // progress shows only the button to continue.
    if (used < most)
        offer(*replayButton, localized("tournaments.message-replays",
                                       {{"next", std::to_string(used + 1)}, {"max", std::to_string(most)}}));
    else if (state == COMPLETED_ROUND)
        offer(*replayButton, localized("tournaments.exceeded-replay-alert-title"), false);
}
