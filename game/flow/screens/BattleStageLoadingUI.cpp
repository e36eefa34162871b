/*
 * Reports the screen as loaded from beginLoad until afterUnload, and stretches both ends of its
 * time on display. The caller's own promise from the load data is resolved a little after the
 * screen has shown, and hiding starts only after a further second.
 */
#include "game/flow/screens/BattleStageLoadingUI.h"

#include "engine/motion/Tween.h"
#include "engine/types/TypeDescription.h"
#include "game/core/scene/AssetUtil.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/ui/framework/text/LocalizedTexts.h"

namespace {
constexpr float secondsAfterShow = 0.4f, secondsBeforeHide = 1;
PerRun<Ref<BattleStageLoadingUI>> loaded;
}  // namespace

void BattleStageLoadingUI::describe(TypeDescription<BattleStageLoadingUI>& type) {
    type.name("BattleStageLoadingUI")
        .base<UIScreen>()
        .field("randomLoadingMessages", &BattleStageLoadingUI::randomLoadingMessages, required)
        .field("rulesForNewPlayers", &BattleStageLoadingUI::rulesForNewPlayers, required);
}

bool BattleStageLoadingUI::isLoading() { return static_cast<bool>(*loaded); }

void BattleStageLoadingUI::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    UIScreen::beginLoad(loadPromise, data, restoreState);
    (currentClientSettings().isTutorialFinished ? randomLoadingMessages : rulesForNewPlayers)->initialize();
    *loaded = this;
}

void BattleStageLoadingUI::show(ViewPromise showPromise) {
    UIScreen::show(showPromise);
    const auto* const data = optionalLoadData<LoadData>();
    if (!data) return;
    // The promise is captured by copy, so the timer doesn't depend on the load data.
    showPromise.then(*this, [this, covered = data->showPromise] {
        delayedCall(*this, secondsAfterShow, [covered] { covered.resolve(); });
    });
}

void BattleStageLoadingUI::hide(ViewPromise hidePromise) {
    // The base gets hidePromise only after the delay, so whoever waits for it waits that second
    // too.
    delayedCall(*this, secondsBeforeHide, [=, this] { UIScreen::hide(hidePromise); });
}

void BattleStageLoadingUI::beginUnload(ViewPromise unloadPromise) {
    UIScreen::beginUnload(unloadPromise);
    // beginLoad initialized just one of the two, but the setting that chose it may have changed
    // since, so both are cleaned up.
    randomLoadingMessages->cleanup();
    rulesForNewPlayers->cleanup();
}

void BattleStageLoadingUI::afterUnload() {
    UIScreen::afterUnload();
    // Another instance may have entered itself in the meantime, and its entry must stay.
    if (*loaded == this) *loaded = nullptr;
}

void BattleStageLoadingUI::onDestroy() { AssetUtil::cleanupAssets("BattleStageLoadingUI").done(); }
