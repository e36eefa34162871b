// The challenge above the tours. It explains itself once, plays the points that the player hasn't seen yet, and opens
// the challenge's modal.
#pragma once
#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "game/features/h2hchallenge/api/H2HChallengeUserData.h"

class BasicTimerController;
class CurrencySpawnerController;
class H2HChallengePointMultiplierController;
class H2HChallengeProgressController;
class Text;
class UIView;

class H2HChallengeBanner : public Component {
public:
    static void describe(TypeDescription<H2HChallengeBanner>& type);
    Event<> onH2HChallengeOn, onH2HChallengeOff, onEnableTooltip, onDisableTooltip;

    void follow(UIView& screen);  // for as long as that is loaded
    void onH2HChallengeWidgetClicked();

private:
    using Entry = H2HChallengeUserData::Entry;

    Task<> run(Ref<UIView> screen, CancellationToken visit);
    void show(const std::optional<Entry>& entry);
    Task<> playNewPoints(Entry entry, CancellationToken visit);
    void showRefillTooltipIfValid(const Entry& entry);

    Ref<H2HChallengeProgressController> h2HChallengeProgress;
    Ref<H2HChallengePointMultiplierController> multiplier;
    Ref<BasicTimerController> h2hChallengeTimer;
    Ref<Text> gainText;
    Ref<CurrencySpawnerController> currencySpawner;
    Ref<Object> refillTag;
    bool hasUpdate = false, isAnimating = false;
};

struct H2HChallengeRewardsProcessor {
    // Resolves at once: the screen flow goes on under its popup.
    static Promise<> processRewards();
};
