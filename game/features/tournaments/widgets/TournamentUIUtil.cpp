#include "game/features/tournaments/widgets/TournamentUIUtil.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NumberExtensions.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/features/store/widgets/PurchaseErrors.h"
#include "game/features/store/widgets/StoreUIUtil.h"
#include "game/features/tournaments/api/TemplatePaths.h"
#include "game/flow/FlowManager.h"
#include "game/online/Current.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/online/models/UserMessageData.h"
#include "game/table/render/loading/TableDownloads.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/Notifications.h"
#include "game/ui/widgets/WebImage.h"

using enum TournamentStatus;
using namespace TournamentUIUtil;

namespace {

constexpr double urgentMinutes = 5;

Promise<> showPicture(WebImage* image, const std::string& url) {
    if (!image || url.empty() || image->isFor(url)) return Promise<>::resolved();
    image->setToDefaultImage();
    return image->setImageUrl(url).fail(*image, [](std::exception_ptr) {});
}

}  // namespace

TournamentServiceApi& TournamentUIUtil::tournamentService() { return service<TournamentServiceApi>(); }

std::shared_ptr<Division> TournamentUIUtil::divisionOf(const TournamentConfigItem& config, DivisionType type) {
    return firstWhere(config.divisions, &Division::divisionType, type);
}

// ---- how it stands ----

int TournamentUIUtil::getActiveStageIndex(const TournamentConfigItem& config, Instant now) {
    const int stage = config.getActiveStageIndex(now);
    const bool isBetweenStages = !config.hasEnded(now) && config.hasStageEnded(stage, now);
    return isBetweenStages ? stage + 1 : stage;
}

TournamentStatus TournamentUIUtil::determineTournamentStatus(const TournamentInfo& tournament,
                                                             const TournamentUserData& user, Instant now) {
    const TournamentConfigItem& config = *tournament.config;
    const int stage = getActiveStageIndex(config, now);
    if (!config.hasStageStarted(stage, now)) return NOT_STARTED;
    if (config.hasEnded(now)) return ENDED;
    const auto* const entry = user.getEntry(tournament.id);
    if (stage > 0 && (!entry || entry->stages.empty() || entry->hasMissedCut(stage - 1))) return MISSED_CUT;
    if (tournament.isActive(user, now)) return IN_PROGRESS;
    return tournament.isCompleted(user, now) ? SUBMITTED : NONE;
}

TournamentStatus TournamentUIUtil::determineTournamentStatus(const TournamentInfo& tournament) {
    return determineTournamentStatus(tournament, *currentUser()->tournamentUserData, TimeUtil::now());
}

bool TournamentUIUtil::isMultiStageOrDaisyChained(const TournamentInfo& tournament) {
    const bool unlocksOthers = !tournamentService().getTournamentsUnlockedBy(tournament.id).empty();
    return tournament.config->isMultiStageOrDaisyChainedTournament(unlocksOthers);
}

std::optional<bool> TournamentUIUtil::isQualifiedForAllItUnlocks(const std::string& tournamentId) {
    const Tournaments unlocked = tournamentService().getTournamentsUnlockedBy(tournamentId);
    if (unlocked.empty()) return std::nullopt;
    return std::ranges::all_of(
        unlocked, [](const auto& other) { return tournamentService().isQualifiedForTournament(other->id) == true; });
}

TournamentTimerValues TournamentUIUtil::getTournamentTimer(const TournamentConfigItem& config, Instant now,
                                                           bool abbreviated, int stageIndex) {
    const int stage = stageIndex == TournamentConfigItem::ACTIVE_STAGE ? getActiveStageIndex(config, now) : stageIndex;
    const bool hasStarted = config.hasStageStarted(stage, now), isRunning = config.isPlayable(stage, now);
    const bool namesStage = config.isMultiStage() && !abbreviated && (isRunning || !hasStarted);
    const char* const caption = hasStarted   ? (namesStage ? "tournaments.ends-multi-stage" : "tournaments.status-ends")
                                : namesStage ? "tournaments.starts-multi-stage"
                                             : "tournaments.status-starts";
    const Duration left =
        (hasStarted ? config.getStageEndTime(stage, now) : config.getStageStartTime(stage, now)) - now;
    return {
        localized(caption, {{"current", std::to_string(stage + 1)}, {"total", std::to_string(config.stages.size())}}),
        TimeUtilFormatter::timeRemainingDaysAndHoursFormat(left), isRunning && left.totalMinutes() < urgentMinutes};
}

Task<int> TournamentUIUtil::getLocalUsersTournamentRank(std::shared_ptr<TournamentConfigItem> config) try {
    const auto entry = tournamentService().getUserTournamentEntry(config->id);
    if (!entry || !config->hasStarted(TimeUtil::now())) co_return 0;
    const auto row = co_await tournamentService().getTournamentEntry(entry->tournamentInstanceId);
    co_return row ? row->rank.value_or(0) : 0;
} catch (const Exception&) {
    co_return 0;
}

// ---- words and pictures ----

std::string TournamentUIUtil::raisedOrdinal(int rank) {
    const std::string suffix = toOrdinalSuffix(rank);
    return std::to_string(rank) + (suffix == "." || suffix == "º" ? suffix : "<sup>" + suffix + "</sup>");
}

std::string TournamentUIUtil::todayText() {
    return Culture::device().shortDate(TimeUtil::instantToSystemDateTime(TimeUtil::now()).date);
}

std::string TournamentUIUtil::getTournamentCurrencyPriceLabel(const CurrencyPrice& price) {
    if (tournamentService().isRoundFreeForUser(price)) return localized("common.free");
    const bool isMoney = price.currency == CurrencyType::RealMoney;
    return StoreUIUtil::getCurrencyText(price, isMoney ? tournamentService().getStoreItem(price.price).get() : nullptr);
}

Promise<> TournamentUIUtil::setTournamentLogoAndBackgroundImages(const std::string& imageUrl, WebImage* logo,
                                                                 WebImage* background) {
    return all(showPicture(logo, imageUrl), showPicture(background, getTournamentImage(imageUrl, "background")));
}

PopupPromise TournamentUIUtil::openTournamentTimesUpModal(bool dismissOnClick, const std::string& tournamentId) {
    GenericModalData popup{.title = localized("gameplay.timesUp-imperative"),
                           .message = localized("tournaments.ended-imperative"),
                           .entryMood = GenericModalData::EntryMood::Neutral};
    for (const UserMessageItem& note : currentUser()->userMessageData->messages)
        if (note.id == tournamentId) popup.message = localized("userMessage." + note.description);
    popup.addButton("OK", localized("common.ok")).dismissOnClick = dismissOnClick;
    return UIManager::instance()->openGenericPopup(std::move(popup));
}

// ---- getting in ----

Task<bool> TournamentUIUtil::securePayment(CurrencyPrice price, bool showEquipScreenBeforeEntry) {
    const Promise<> payment = tournamentService().processTournamentPayment(price, showEquipScreenBeforeEntry);
    try {
        co_await payment;
        co_return true;
    } catch (const NonFatalException&) {
    } catch (const Exception&) {
        if (payment.failure()) showPurchaseError(payment.failure());
    }
    co_return false;
}

void TournamentUIUtil::notifyOfFailure(const std::string& messageKey) {
    UIManager::instance()
        ->showNotification(NotificationController::LoadData{localized("common.alert"), localized(messageKey)})
        .done();
}

void TournamentUIUtil::loadTournamentGameMode(const TournamentInfo& tournament) {
    const TournamentConfigItem& config = *tournament.config;
    const std::string& tableId = config.isTableLocked() ? config.lockedTableId : config.requiredTableId;
    const auto table = service<InventoryServiceApi>().getTableItem(tableId);
    FlowManager& flow = *FlowManager::instance();
    const auto load = [&flow, copy = std::make_shared<TournamentInfo>(tournament)] {
        flow.loadGameMode(TemplatePaths::TournamentGameMode, copy);
    };
    if (!table) return load();
    PoolUIUtil::downloadTableAssetIfRequired(*table).done(flow, load, [](std::exception_ptr) {});  // he has been told
}

// ---- TournamentHeaderController ----

void TournamentHeaderController::describe(TypeDescription<TournamentHeaderController>& type) {
    using C = TournamentHeaderController;
    type.name("TournamentHeaderController")
        .base<Component>()
        .field("tournamentImage", &C::tournamentImage)
        .field("backgroundImage", &C::backgroundImage)
        .field("nameLabel", &C::nameLabel)
        .field("subField", &C::subField)
        .field("timerInfoLabel", &C::timerInfoLabel)
        .field("timerLabel", &C::timerLabel)
        .field("timerLooks", &C::timerLooks)
        .field("abbreviated", &C::abbreviated);
}

void TournamentHeaderController::onWake() {
    if (timerLabel && EventHub::instanceValid())
        EventHub::instance()->subscribe<PeriodicPingEvent>(*this, [this](const auto&) { updateTimer(); });
}

Promise<> TournamentHeaderController::setData(std::shared_ptr<TournamentConfigItem> tournament) {
    config = std::move(tournament);
    if (nameLabel) nameLabel->setText(config->getName());
    updateTimer();
    return setTournamentLogoAndBackgroundImages(config->imageUrl, tournamentImage.get(), backgroundImage.get());
}

void TournamentHeaderController::setStage(int stageIndex) {
    stage = stageIndex;
    updateTimer();
}

void TournamentHeaderController::setSubTitle(const std::string& text) {
    if (subField) subField->setText(text);
}

void TournamentHeaderController::updateTimer() {
    if (!config || !timerLabel) return;
    const TournamentTimerValues timer = getTournamentTimer(*config, TimeUtil::now(), abbreviated, stage);
    timerLabel->setText(timer.timerLabel);
    if (timerInfoLabel) timerInfoLabel->setText(timer.timerInfoLabel);
    if (timerLooks) timerLooks->show("urgent", timer.isUrgent);
}

// ---- TournamentStatusLabel ----

void TournamentStatusLabel::describe(TypeDescription<TournamentStatusLabel>& type) {
    using C = TournamentStatusLabel;
    type.name("TournamentStatusLabel")
        .base<Component>()
        .field("label", &C::label, required)
        .field("looks", &C::looks, required)
        .field("rankKey", &C::rankKey);
}

void TournamentStatusLabel::setStatusInfo(const TournamentInfo& tournament, TournamentStatus status) {
    switch (status) {
        case NOT_STARTED:
            return show("startingSoon", "common.starting-soon");
        case MISSED_CUT:
            return show("missedCut", "tournaments.missed-cutline");
        case ENDED:
            return show("ended", "common.ended");
        case NEW_ROUND:
        case NONE: {
            const bool isThrough = getActiveStageIndex(*tournament.config, TimeUtil::now()) > 0;
            return show("notEntered", isThrough ? "tournaments.made-cutline" : "tournaments.not-entered");
        }
        case IN_PROGRESS:
            show("inProgress", "tournaments.in-progress");
            break;
        case SUBMITTED:
            show("submitted", "tournaments.submitted");
            break;
    }
    addRank(tournament.config).forget();
}

void TournamentStatusLabel::setProcessing() { show("processing", "tournaments.info.scores-processing"); }

// A template needn't have a look for each.
void TournamentStatusLabel::show(const char* look, const char* key) {
    ++statusesShown;
    if (looks->knows(shownLook)) looks->remove(shownLook);
    if (looks->knows(shownLook = look)) looks->add(look);
    label->setText(localized(key));
}

Task<> TournamentStatusLabel::addRank(std::shared_ptr<TournamentConfigItem> config) {
    const int status = statusesShown;
    const int rank = co_await getLocalUsersTournamentRank(std::move(config));
    if (isAlive() && status == statusesShown && rank > 0)
        label->setText(localized(rankKey, {{"status", label->text()}, {"rank", raisedOrdinal(rank)}}));
}
