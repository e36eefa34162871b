// Which screen comes next. It leads from the splash screen to the first real one, between menus and game modes, to the
// store and along links. Its sources are named for these duties.
#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Task.h"
#include "engine/base/Box.h"
#include "game/core/startup/ComponentSingleton.h"
#include "game/features/store/api/StoreLoadData.h"
#include "game/online/accounts/AccountVerificationCode.h"
#include "game/ui/framework/TemplatePaths.h"
#include "game/ui/framework/views/LayerType.h"

class UILayer;
class UIView;
enum class CueSchoolUnlock;
struct User;

class FlowManager : public ComponentSingleton<FlowManager> {
public:
    static void describe(TypeDescription<FlowManager>& type);

    // ---- FlowBoot.cpp, FlowDownloads.cpp: from the end of start-up to the first screen ----

    enum class AssetDownloadType { NONE, LOCAL_TABLE_ONLY, TABLES, CUEBALLS, ALL };
    static inline AssetDownloadType assetDownloadType = AssetDownloadType::LOCAL_TABLE_ONLY;
    struct DownloadProgress {
        std::int64_t bytesDownloaded = 0, totalBytes = 0;
    };

    float loadingPercent = 0;
    bool downloadingAssets = false;
    DownloadProgress baseAssetDownloadProgress;

    bool isReady() const { return ready; }  // the first screen has been asked for
    // After a fatal failure the player is told, and it is cancelled; after any other it resolves.
    Promise<> downloadAllAssets();
    void forceTutorialMatchIfRequired();  // for the end of the tutorial

    // ---- FlowScreens.cpp: menus and game modes ----

    // With the bars and the table behind it; a game mode ends behind the loading screen.
    Promise<> loadFrontEndScreen(const std::string& screenPath, Box loadData = {},
                                 const std::string& loadingScreenPath = TemplatePaths::GameModeLoadingScreen,
                                 bool loadBackground = true);
    // The loading screen stays until the mode's driver is ready to show. A mode that fails leads to the main menu.
    void loadGameMode(const std::string& gameModePath, Box data = {},
                      const std::string& loadingScreenPath = TemplatePaths::GameModeLoadingScreen,
                      UIView* loadingViewToUse = nullptr);
    Promise<> loadFrontEndBackground();
    void cacheFrontEndViews();
    void destroyCachedFrontEndViews();
    static Promise<> doNothing() { return Promise<>::resolved(); }
    // The splash screen, if it is up, shows the maker's logo; it may go when `readyPromise` has settled as well.
    Promise<> displayBranding(Promise<> readyPromise = doNothing());

    // ---- FlowStore.cpp: paying ----

    using Fees = std::vector<CurrencyPrice>;
    // The progress that a promise reports when the player is sent to buy.
    static constexpr float PURCHASE_PROMISE_OOC_REPORT = -1;
    struct PaymentOptions {
        IStoreScreen* storeView = nullptr;                     // else one that is open, else the store's modal
        std::optional<Promise<>> attemptPurchasePromise = {};  // stands in for the result
        Ref<UIView> fromView = {};
        std::optional<Promise<>> noCurrencyPromise = {};  // resolved when he is short
        std::optional<LayerType> storeLocation = {};
    };

    static Fees getCurrencyInNeed(const Fees& fees);
    // Both resolve when he can pay, after any number of visits to the store, and reject when he gives up. The paying
    // itself is the caller's command.
    Promise<> attemptDeductCurrency(const Fees& fees, PaymentOptions options);
    Promise<> attemptDeductCurrency(const Fees& fees);
    Promise<> isCurrencyAvailable(const Fees& fees, LayerType oocStoreLocation);
    // These resolve after a purchase, and reject without one.
    Promise<> displayOutOfCurrencyModal(const Fees& requiredCurrencies, LayerType storeLocationToUse);
    Promise<> openStore(StoreLoadData request = {}, IStoreScreen* storeView = nullptr);
    Promise<> openStore(StoreLoadData request, LayerType storeLocation);
    Promise<> openStore(const std::string& storeItemId) { return openStore({.startingStoreId = storeItemId}); }

    // ---- FlowLinks.cpp: the back key and links ----

    // A web address goes to the browser; anything else is a deep link without its scheme, such as "store/coins".
    Promise<> loadHyperlink(const std::string& link);
    Promise<> loadInternalHyperlink(const std::string& link);
    bool deepLinkNavigationRequested() const;
    bool deepLinkNavigationAllowed() const;
    bool deepLinkNavigationCancelled() const;
    void deepLinkLevelUpdate();
    std::string templatePathForDeepLink();
    bool processDeepLinkOnCurrentViewIfValid(LayerType layerType, const std::string& path);

    // ---- FlowPrompts.cpp: questions that several screens ask ----

    Promise<> showRateUsModalIfAllowed();
    static Promise<> showTargetedAdsModalIfNeeded(const User& user);
    void showAccountVerificationError(AccountVerificationCode code);
    Promise<> verifyAccountAuthentication();  // resolves when his phone number is verified
    Promise<> displayCueSchoolFeatureUnlockIfApplicable(const std::optional<std::string>& cueSchoolId);
    Promise<> processEndMatchResults(std::optional<std::string> cueSchoolId,
                                     std::optional<std::string> checkpointChallengeId);

protected:
    void onWake() override;
    void onFirstFrame() override;
    void onFrame() override;

private:
    // For `co_await`: the task is cancelled if this manager has ended meanwhile.
    template<class T>
    Promise<T> whileAlive(const Promise<T>& promise) {
        return promise.finally(*this, [] {});
    }

    void onLowMemoryDetected();
    Task<> handleLoadingComplete();
    Task<bool> processAnyActiveH2HMatch();
    void enterResumedMatch();
    Task<> runStepsAfterLogin();
    void gotoTutorialOrMainMenu();
    void forceTutorialMatchCompleted();
    Task<> forceEightBallTutorialMatch();
    void giveUpIfItFails(const Promise<>& onlyWayOn);

    Promise<> afterFailedDownload(const std::exception_ptr& failure);
    void followManifest();
    void ensureCorrectDLCManifest();

    Task<> changeToFrontEnd(std::string screenPath, Box loadData, std::string loadingScreenPath, bool loadBackground);
    Task<> startLoadFrontEnd(std::string screenPath, Box loadData);
    Task<> changeToGameMode(std::string gameModePath, Box data, std::string loadingScreenPath, Ref<UIView> cover);
    Task<Ref<UIView>> coverWith(std::string loadingScreenPath);

    Task<> askUntilAffordable(Fees fees, PaymentOptions options, Promise<> result);
    Task<CurrencyPrice> askWhatToBuy(Fees currenciesInNeed);
    Promise<> visitStore(StoreLoadData request, IStoreScreen* openStoreScreen);

    void listenToBackKey();
    static std::optional<CueSchoolUnlock> lockOfDeepLink();
    Promise<> followDeepLink(const std::function<Promise<>()>& instead);
    Promise<> navigateTo(const std::string& path);

    Task<> askForRating();

    bool ready = false, readyForDeepLinks = false, viewsCached = false;
    bool isTakingSteps = false;  // after the login: modals may open before the first screen
    bool receivedDLCManifestUpdatedEvent = false, alreadyAskedToVerifyAccountThisSession = false;
    std::string gameModeOnItsWay;  // its path
    std::optional<Promise<>> backgroundLoad;
};
