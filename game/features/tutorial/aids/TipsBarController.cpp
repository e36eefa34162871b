#include "game/features/tutorial/aids/TipsBarController.h"

#include "engine/canvas/Text.h"
#include "engine/motion/Animator.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/campaign/api/CampaignActiveChallenge.h"
#include "game/features/campaign/api/CampaignServiceApi.h"
#include "game/features/tutorial/aids/OwnShots.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/ui/framework/TemplatePaths.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/views/UILayer.h"

// Due after so many shots, and over when it has been shown.
class TipsBarController::Tip : public Owner {
public:
    Tip(std::string completionKey, std::string bodyKey, int shotsRequired)
        : bodyKey(std::move(bodyKey)), completionKey(std::move(completionKey)), shotsRequired(shotsRequired) {}

    const std::string bodyKey;
    bool pleaseShow() const { return shotsTaken >= shotsRequired && !isCompleted(); }
    std::function<void()> shotCounter() {
        return [this] { ++shotsTaken; };
    }
    virtual void markShown() { complete(); }

    bool isCompleted() const {
        const bool* const stored = currentClientSettings().tipsShown.find(completionKey);
        return stored && *stored;
    }

protected:
    void complete() {
        editableClientSettings().tipsShown.set(completionKey, true);
        saveClientSettings();
    }

private:
    const std::string completionKey;
    const int shotsRequired;
    int shotsTaken = 0;
};

namespace {

// Comes in three matches, unless he finds the pause menu before.
class AdjustSensitivityTip : public TipsBarController::Tip {
public:
    AdjustSensitivityTip()
        : Tip("adjustSensitivityTipCompleted", "adjust-sensitivity",
              serverNumber("adjustSensitivityShotsRequired", 3)) {}

    // Counts this match: the tip begins in one with an odd number.
    bool isValid() {
        if (isCompleted()) return false;
        if (stored(readyKey, "false") == "true") return true;
        const int match = std::atoi(stored(matchKey, "1").c_str());
        editableClientSettings().tooltipValues.set(matchKey, std::to_string(match + 1));
        if (match % 2) editableClientSettings().tooltipValues.set(readyKey, "true");
        saveClientSettings();
        return match % 2;
    }

    void endWithPauseMenu() {
        layerOf(LayerType::Popups).onViewShow.add(*this, [this](UIView& view) {
            if (view.path == TemplatePaths::InGamePauseMenu && !isCompleted()) complete();
        });
    }

    void markShown() override {
        const int showings = std::atoi(stored(countKey, "0").c_str()) + 1;
        editableClientSettings().tooltipValues.set(countKey, std::to_string(showings));
        showings >= mostShowings ? complete() : saveClientSettings();
    }

private:
    static constexpr int mostShowings = 3;
    static constexpr const char *matchKey = "adjustSensitivityMatchNumber", *readyKey = "adjustSensitivityReadyToShow",
                                *countKey = "adjustSensitivityShowCount";

    static std::string stored(const char* key, const char* otherwise) {
        const std::string* const text = currentClientSettings().tooltipValues.find(key);
        return text ? *text : otherwise;
    }
};

bool isPlaying(const std::string& challengeId) {
    const auto challenge = service<CampaignServiceApi>().getActiveChallenge();
    return isChallengeTable() && challenge && challenge->config.id == challengeId;
}

}  // namespace

void TipsBarController::describe(TypeDescription<TipsBarController>& type) {
    using C = TipsBarController;
    type.name("TipsBarController")
        .base<Component>()
        .field("animator", &C::animator, required)
        .field("body", &C::body, required)
        .field("autoDismissTipInSeconds", &C::autoDismissTipInSeconds)
        .field("aimingChallengeId", &C::aimingChallengeId);
}

void TipsBarController::begin(RuzuDuzuGameManager&) {
    if (!PoolFTUEManager::isTutorialFinished()) return;
    const auto aiming = makeOwner<Tip>("h2hAimAtBallTipCompleted", "aim-at-ball-h2h-body",
                                       serverNumber("h2hAimAtBallTipShotsRequired", 4));
    onOwnMatchShot(*aiming, aiming->shotCounter());
    tips.push_back(aiming);

    if (isPlaying(aimingChallengeId)) {
        const auto aimingAlone = makeOwner<Tip>("soloAimAtBallTipCompleted", "aim-at-ball-solo-challenge-4-body", 1);
        onOwnChallengeShot(*aimingAlone, aimingAlone->shotCounter());
        tips.push_back(aimingAlone);
    }

    if (const auto sensitivity = makeOwner<AdjustSensitivityTip>(); sensitivity->isValid()) {
        onOwnMatchShot(*sensitivity, sensitivity->shotCounter());
        sensitivity->endWithPauseMenu();
        tips.push_back(sensitivity);
    }
}

// When several tips are due, the first stays to be read.
void TipsBarController::onOwnTurn() {
    for (std::size_t place = tips.size(); place-- > 0;) {
        if (!tips[place]->pleaseShow()) continue;
        showTip(*tips[place]);
        tips.erase(tips.begin() + place);
    }
}

void TipsBarController::showTip(Tip& tip) {
    body->setText(localized("tooltip." + tip.bodyKey));
    tip.markShown();
    animator->setOn("on");
    dismissal.kill();
    dismissal = delayedCall(*this, autoDismissTipInSeconds, [this] { animator->setOff("on"); });
}
