// One checkpoint challenge: its ladder, the player's lives, and the way into its next match. It plays what has happened
// since he last looked, and claims the stages that he has reached.
#pragma once
#include "game/features/checkpoint/screens/CheckpointChallengeItem.h"
#include "game/features/rewards/api/IAwardCounter.h"
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/ui/framework/views/UIScreen.h"

class CurrencySpawnerController;
class ScrollView;
class TavButton;
class Template;
class WatchVideoButtonController;
class WebImage;

class CheckpointChallengeScreenController : public UIScreen, public IAwardCounter, public IDeepLinkTarget {
public:
    static void describe(TypeDescription<CheckpointChallengeScreenController>& type);
    static constexpr const char* CHECKPOINT_PURCHASE_LOCK = "CHECKPOINT_PURCHASE_LOCK";
    Event<> onLockInput, onUnlockInput;
    Event<> onStateBuyNow, onStateReset, onStatePlay, onEventOver;  // which action the foot offers

    void afterLoad() override;
    void didShow() override;
    void processDeepLink() override;  // perhaps to another challenge
    Promise<> onBackButton() override;

    // ---- CheckpointChallengeActions.cpp: the lives, the clocks and the buttons ----

    CurrencyType countedCurrency() const override { return CurrencyType::CheckpointChallengeToken; }
    Promise<> playAward(RectTransform* origin, int quantity) override;
    void onPlay();
    void onInfo();
    void onRestart();
    void purchaseLives();

private:
    using Run = UserCheckpointChallenge;
    enum class CheckpointChallengeState { NONE, LOSS, WIN };

    static std::optional<Run> takeLinkedRun();
    Task<> findAndClaimRewardGrant(std::string matchId);
    Task<> playWhatHappened();
    Task<> followUpdates();
    Run latest() const;
    void setupItems(int startingWins);
    Task<> animateItems();
    void scrollToItem(std::size_t index, bool instant);
    void showHudBackButton(bool show);
    Wait pause(float duration);

    static std::int64_t bonusLives();
    bool isComplete() const;
    bool isOutOfLives() const { return current.lives + bonusLives() < 1; }
    void setupStatus();
    void updateStatus();
    void setLivesUI(int lives, std::int64_t totalBonusLives);
    void updateButtonState();
    void updateTimers();
    void updateVideoSkipButton();
    void enterMatch();
    Task<> chooseCueBall();
    void onLivesBought();
    Task<> processReset(CurrencyPrice price);

    Ref<Text> titleLabel, endTimeLabel, lifeRenTimeLabel, bonusLifeLabel, resetButtonLabel;
    Ref<WebImage> headerBackgroundImage;
    Ref<ScrollView> ladder;
    Ref<Object> rows, extraLivesObject, watchToEarnBar;
    std::shared_ptr<Template> rowTemplate;
    Ref<CheckpointChallengeItem> grandPrizeItem;
    Ref<CheckpointChallengeAnimController> cpcAnimController;
    Ref<TavButton> playBtn;
    Ref<CurrencySpawnerController> currencySpawnerController;
    Ref<WatchVideoButtonController> watchVideoButtonController;
    std::vector<Ref<Looks>> hearts;  // the first is copied for each further life

    Run current;
    std::vector<Ref<CheckpointChallengeItem>> items;  // from the lowest stage; the last is the grand prize
    CheckpointChallengeState state{};
    Ref<UIView> equipmentModal, purchaseModal;
    bool isBackButtonShowing = false, isRestarting = false, hasUpdate = false;
    bool isEnteringMatch = false;  // the life that it takes is shown after it
};
