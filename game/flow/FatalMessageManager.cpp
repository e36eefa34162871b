/*
 * Turns a failure that ends the session into a popup, and the popup's answer into a reload of the
 * game. Failed requests come by event or through handleException and get their texts by error
 * code; failed downloads and unknown failures have entries of their own. Each entry passes
 * becomeBusy, which lets in only the first, as nothing here sets busy back. openFatalPopup then
 * stops the connection and opens the popup, and reloadAfter ties handleReload to its end.
 */
#include "game/flow/FatalMessageManager.h"

#include "engine/base/Log.h"
#include "engine/data/Culture.h"
#include "engine/data/DateText.h"
#include "engine/device/Device.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/startup/ApplicationExt.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/startup/StartupInitializerManager.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/battles/api/BattleUserData.h"
#include "game/features/h2h/api/TimeToReturn.h"
#include "game/features/match/api/MatchUserData.h"
#include "game/flow/CoreSystemsManager.h"
#include "game/flow/FlowManager.h"
#include "game/flow/ReloadManager.h"
#include "game/online/Current.h"
#include "game/online/config/RuntimeConfigService.h"
#include "game/online/debug/DebugServiceApi.h"
#include "game/online/models/User.h"
#include "game/online/net/ConnectionEvents.h"
#include "game/online/net/ConnectionServiceApi.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/locks/InputLockManager.h"
#include "game/ui/widgets/LegalPages.h"

namespace {

// The title and the button are given as keys but the message as finished text, since some messages
// are joined from parts or hold a date.
GenericModalData popup(const std::string& titleKey, std::string message, const std::string& buttonKey = "common.ok") {
    GenericModalData data{
        .title = localized(titleKey), .message = std::move(message), .entryMood = GenericModalData::EntryMood::Neutral};
    data.addButton("ok", localized(buttonKey));
    return data;
}

// Both are keys for localized and not texts to show.
struct RequestErrorTexts {
    const char *title, *headline;
};

// Counted from the end of one search for the server to the start of the next.
constexpr float secondsBetweenAttempts = 2;

// From a match of any kind, or from a battle that may begin without him.
bool isCutOffFromMatch(const RequestException& exception) {
    const bool isCutOff = exception.errorCode == RequestErrorCode::BACKEND_UNAVAILABLE ||
                          exception.errorCode == RequestErrorCode::SESSION_NOT_FOUND;
    // There may be no user yet, when the failure comes before the login is done.
    const auto user = currentUser();
    // One list with an entry is enough. With no match but one battle entry the inner test is true
    // && false, and its negation true; only when both are empty is the result false.
    return isCutOff && user &&
           !(user->matchUserData->activeMatches.empty() && user->battleUserData->activeEntries.empty());
}

RequestErrorTexts textsOf(RequestErrorCode code) {
    switch (code) {
        case RequestErrorCode::SERVICE_ERROR:
        case RequestErrorCode::RESPONSE_HANDLING_ERROR:
            return {"common.alert", "system.error"};
        case RequestErrorCode::DISK_FULL:
            return {"common.alert", "system.disk-full"};
        case RequestErrorCode::ACCOUNT_DELETED:
            return {"system.accountDeleted-title", "system.accountDeleted-body"};
        case RequestErrorCode::MAINTENANCE_MODE:
            return {"system.maintenance-title", "system.maintenance-body"};
        case RequestErrorCode::TOTAL_USER_LIMIT_EXCEEDED:
            return {"common.alert", "system.totalUserLimitExceeded"};
        case RequestErrorCode::CONCURRENT_USER_LIMIT_EXCEEDED:
            return {"common.alert", "system.concurrentUserLimitExceeded"};
        case RequestErrorCode::UNABLE_TO_LOGIN:
            return {"common.alert", "system.unableToLogIn"};
        // Also takes BACKEND_UNAVAILABLE and SESSION_NOT_FOUND. The codes that showPopupFor
        // handles itself don't get this far.
        default:
            return {"system.cantConnectToServer-title", "system.cantConnectToServer-body"};
    }
}

}  // namespace

void FatalMessageManager::onWake() {
    ComponentSingleton::onWake();
    // CoreSystemsManager comes first because the popups need the texts. Without the start-up
    // manager nothing is subscribed, but the public methods can still be called.
    if (auto* const initializers = StartupInitializerManager::instance())
        initializers->addInitializer<CoreSystemsManager>(*this, &FatalMessageManager::initialize);
}

Routine FatalMessageManager::initialize() {
    EventHub::instance()->subscribe<ServiceExceptionEvent>(
        *this, [this](const ServiceExceptionEvent& event) { handleServiceExceptionEvent(event); });
    co_return;
}

bool FatalMessageManager::becomeBusy() {
    // The exchange sets the flag and gives its old value: the first caller finds false and goes
    // on, later ones are turned away.
    if (std::exchange(busy, true)) return false;
    // A lock held by the work that has just failed might never be released, and would keep him
    // from pressing the popup's button.
    InputLockManager::removeAllLocks();
    return true;
}

void FatalMessageManager::handleServiceExceptionEvent(const ServiceExceptionEvent& event) {
    if (!becomeBusy()) return;
    // The branding isn't waited for, and early in start-up there may be no flow to show it.
    if (FlowManager* const flow = FlowManager::instance()) flow->displayBranding().done();
    showPopupFor(event.exception());
}

void FatalMessageManager::handleException(const std::exception_ptr& exception) {
    // The search finds a failed request inside the exception; anything else gets the general
    // popup. Both branches do their own becomeBusy, so it mustn't be called here, or the second
    // call would turn the failure away.
    RequestException::findIn(exception) ? handleServiceExceptionEvent({{}, exception}) : showDefaultFatalPopup();
}

void FatalMessageManager::showPopupFor(const RequestException& exception) {
    switch (exception.errorCode) {
        case RequestErrorCode::INVALID_SESSION_ID:
            return reloadAfter(
                openFatalPopup(popup("common.alert", localized("system.duplicateSession"), "common.continue")),
                "INVALID SESSION");
        case RequestErrorCode::USER_SUSPENDED:
            return showSuspension(exception);
        case RequestErrorCode::UPGRADE_REQUIRED:
            return showForcedUpdate();
        case RequestErrorCode::VERSION_NOT_SUPPORTED:
            return reloadAfter(openFatalPopup(popup("common.alert", localized("system.versionNoLongerSupported"))),
                               "Unsupported Version");
        // The one code without a popup: the game reloads without asking him.
        case RequestErrorCode::SESSION_EXPIRED:
            return handleReload("Session expired");
        default:
            return showRequestError(exception);
    }
}

void FatalMessageManager::showSuspension(const RequestException& exception) {
    const auto* const suspension = dynamic_cast<const UserSuspendedException*>(&exception);
    std::string message = localized("system.accountSuspended-body");
    // The code can come with an exception of another type or without an end date, and the text
    // without a date then stays.
    if (suspension && suspension->suspendedUntilDT) {
        // The end is an instant and is shown in the device's own time zone, as a short date in his
        // culture with hours and minutes after it.
        const LocalDateTime end = TimeUtil::instantToSystemDateTime(*suspension->suspendedUntilDT);
        const std::string date = Culture::current().shortDate(end.date) + formatTime(end, " HH:mm");
        message = localized("system.accountSuspended-body-date", {{"date", date}});
    }
    reloadAfter(openFatalPopup(popup("system.accountSuspended-title", message)), "USER SUSPENDED");
}

void FatalMessageManager::showForcedUpdate() {
    const std::string message = localized("system.forcedupdate-body-start") + localized("system.forcedupdate-body-end");
    const Promise<> answered = openFatalPopup(popup("system.forcedupdate-title", message, "system.forcedupdate-go"));
    // The reload is tied to the promise that then returns, so the store page is asked for first.
    reloadAfter(answered.then(*this, goToStorePage), "FORCED UPGRADE");
}

void FatalMessageManager::showRequestError(const RequestException& exception) {
    const bool isClosed = service<RuntimeConfigServiceApi>().isInMaintenanceMode();
    // Maintenance overrides the code of the exception: BACKEND_UNAVAILABLE during maintenance
    // shows the maintenance texts.
    const RequestErrorTexts texts = textsOf(isClosed ? RequestErrorCode::MAINTENANCE_MODE : exception.errorCode);
    GenericModalData data = popup(texts.title, "");
    data.headline = localized(texts.headline);
    // In a match there is nothing to confirm, so the button goes and the message counts the time
    // he has left. The reload then comes from the search for the server. During maintenance that
    // search isn't started and the button stays.
    if (!isClosed && isCutOffFromMatch(exception)) {
        data.buttonData.clear();
        data.changingMessage = [] { return withTimeToReturn(localized("system.looking-for-server-body")); };
        reloadWhenServerAnswers().forget();
    }
    reloadAfter(openFatalPopup(std::move(data)), "");
}

// A match doesn't wait until he has read a message.
Task<> FatalMessageManager::reloadWhenServerAnswers() {
    // The search comes before the pause, so a server that answers at once costs no wait.
    while (!co_await RuntimeConfigService::findServer())
        co_await seconds(secondsBetweenAttempts, TimeKind::unscaled, lifeToken());
    // The search may outlast this component, and handleReload mustn't run on one that is gone.
    if (isAlive()) handleReload("the server answers again");
}

void FatalMessageManager::showDefaultFatalPopup() {
    if (!becomeBusy()) return;
    CrashManager::leaveBreadcrumb("showDefaultFatalPopup:");
    // Goes to ReloadManager directly instead of through reloadAfter, so the reason is just "ok"
    // and handleReload's log lines aren't written.
    openFatalPopup(popup("system.cantConnectToServer-title", localized("system.cantConnectToServer-body")))
        .continueWith(*this, [] { ReloadManager::reloadNextFrame("ok"); })
        .done();
}

void FatalMessageManager::showFatalDLCMessage(const std::exception_ptr& exception) {
    // The order matters: a failure that isn't fatal must neither use up the busy flag nor remove
    // the input locks.
    if (failureAs<NonFatalException>(exception) || !becomeBusy()) return;
    const std::string what = exception ? describeFailure(exception) : "Unknown exception in showFatalDLCMessage";
    CrashManager::leaveBreadcrumb("showFatalDLCMessage ex:" + what);
    const std::string message = localized("system.fatal-dlc-message");
    // The text he reads is also the reason given for the reload; the real cause goes into the
    // breadcrumb and the analytics.
    reloadAfter(openFatalPopup(popup("common.alert", message)), message);
    postAnalytics(AnalyticsName::DLC_FAILURE, {{AnalyticsKey::WHAT, what}});
}

void FatalMessageManager::showFatalOutOfSpaceMessage(const std::exception_ptr& exception) {
    // Tested here too, because the alert below doesn't pass through showFatalDLCMessage.
    if (failureAs<NonFatalException>(exception)) return;
    // A popup needs all four of these. When one is missing, the device's own alert steps in with
    // fixed English words, as there may be no texts yet, and its button quits instead of
    // reloading.
    if (instance() && LocManager::instance() && InputLockManager::instance() && UIManager::instance())
        return instance()->showFatalDLCMessage(exception);
    device().alert.show("Alert",
                        "There was a problem downloading new content. Check your device space and network connection. "
                        "If this problem continues please contact customer support.",
                        "OK", ApplicationExt::Quit);
}

// The connection may fail, and the manager be asked, a few frames before the interface has loaded.
Promise<> FatalMessageManager::openFatalPopup(GenericModalData modalData) {
    CrashManager::leaveBreadcrumb("openFatalPopup: " + modalData.message);
    // Stopped before the interface is looked for, so the connection is down even while the popup
    // still has to wait.
    service<ConnectionServiceApi>().stop();
    // The data is captured by value because this may run many frames later, when the parameter is
    // gone.
    const auto open = [modalData] {
        return all(UIManager::instance()->openGenericPopup(modalData, LayerType::FatalMessage));
    };
    if (UIManager::instance()) return open();
    return Task<>(until(UIManager::instanceValid, lifeToken())).toPromise().then(*this, open);
}

void FatalMessageManager::reloadAfter(const Promise<>& popup, const std::string& description) {
    // The description is copied for the same reason: he may take his time with the popup.
    popup.continueWith(*this, [=, this] { handleReload(description); }).done();
}

void FatalMessageManager::handleReload(const std::string& description) {
    const std::string message = "FATALMESSAGE: reloaded due to: " + description;
    logInfo(message);
    DebugServiceApi::logInfo(message);
    // Reloading in the next frame lets the code that called this finish first.
    ReloadManager::reloadNextFrame(message);
}
