/*
 * Polls the start-up initializers and the flow manager on each frame, turns what they report into
 * one percentage for the bar, and leaves when a view is present in one of the layers it watches.
 * Reaching the PROGRESS state is what permits leaving: allowDismiss then goes on to makeWay at
 * once, or subscribes to the layers and lets the first view that shows call it.
 */
#include "game/flow/screens/SplashController.h"

#include "engine/app/Application.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/types/TypeDescription.h"
#include "game/core/scene/AssetUtil.h"
#include "game/core/startup/StartupInitializerManager.h"
#include "game/core/text/LocManager.h"
#include "game/flow/FlowManager.h"
#include "game/ui/framework/UIManager.h"

namespace {

constexpr float brandingSeconds = 2, barSeconds = 0.5f;
constexpr std::int64_t bytesPerMegabyte = 1 << 20;
constexpr LayerType uiLayersToVerify[] = {LayerType::Screen, LayerType::Gameplay, LayerType::Popups};

bool hasView(LayerType type) { return layerOf(type).getCurrentView(); }

}  // namespace

void SplashController::describe(TypeDescription<SplashController>& type) {
    type.name("SplashController")
        .base<UIScreen>()
        .field("onStateTAV_LOGO", &SplashController::onStateTAV_LOGO)
        .field("onStatePROGRESS", &SplashController::onStatePROGRESS)
        .field("loadingTextField", &SplashController::loadingTextField, required)
        .field("percentField", &SplashController::percentField, required)
        .field("amountField", &SplashController::amountField, required)
        .field("loadingIcon", &SplashController::loadingIcon, required);
}

SplashController* SplashController::current() {
    return UIManager::instance() ? dynamic_cast<SplashController*>(layerOf(LayerType::Splash).getCurrentView())
                                 : nullptr;
}

void SplashController::afterLoad() {
    UIScreen::afterLoad();
    if (const auto* const data = optionalLoadData<LoadData>()) setState(data->defaultState);
}

// It takes the place of the same picture, so there is nothing to wait for.
void SplashController::show(ViewPromise showPromise) {
    show();
    showPromise.resolve(this);
}

// PARTNER_LOGO raises no event. PROGRESS does more than switch the picture: it also lets the
// splash be dismissed.
void SplashController::setState(SplashState state) {
    if (state == SplashState::TAV_LOGO) onStateTAV_LOGO.raise();
    if (state != SplashState::PROGRESS) return;
    onStatePROGRESS.raise();
    allowDismiss();
}

Promise<> SplashController::displayBranding() {
    setState(SplashState::TAV_LOGO);
    return Task<>(seconds(brandingSeconds, TimeKind::unscaled));
}

void SplashController::allowDismiss() {
    // A view that is already there may have shown before anybody listened, so the layers are
    // looked at before subscribing.
    if (std::ranges::any_of(uiLayersToVerify, hasView)) return makeWay();
    // However often this is called, the handlers are added only once.
    if (std::exchange(mayDismiss, true)) return;
    for (const LayerType type : uiLayersToVerify) layerOf(type).onViewShow.add(*this, [this](UIView&) { makeWay(); });
}

// A popup that comes before any screen gets the same picture behind it.
void SplashController::makeWay() {
    if (loadState() != LoadState::DONE_LOADING) return;
    application().haste = 1;
    // With a view in Screen or Gameplay no background is needed. isBusy keeps a second one from
    // being added while the layer is still at work.
    if (!hasView(LayerType::Background) && !hasView(LayerType::Screen) && !hasView(LayerType::Gameplay) &&
        !layerOf(LayerType::Background).isBusy())
        layerOf(LayerType::Background).addView(TemplatePaths::BackgroundLoading).done();
    dismiss();
}

Promise<> SplashController::loadBackgroundIfNecessary() {
    return hasView(LayerType::Background) ? Promise<>::resolved() : FlowManager::instance()->loadFrontEndBackground();
}

SplashController::Stage SplashController::stageNow() {
    const auto* const initializers = StartupInitializerManager::instance();
    const FlowManager* const flow = FlowManager::instance();
    const int startup = initializers ? initializers->percentProgress() : 100;
    // This stage fills the first 20 percent: a start-up at 50 puts the bar at 10. Without an
    // initializer manager start-up counts as finished, but the stage lasts until there is a flow
    // manager too.
    if (startup < 100 || !flow)
        return {"splash.firstStage", STARTUP_INITIALIZER_PERCENT / 100 * static_cast<float>(startup)};

    const auto [bytes, total] = flow->baseAssetDownloadProgress;
    // The check of total also keeps the division below from dividing by zero. Half of the bytes
    // gives 47.5, midway between 20 and 75; the megabytes are rounded down.
    if (flow->downloadingAssets && total > 0) {
        const float share = static_cast<float>(bytes) / static_cast<float>(total);
        return {"splash.downloading-assets", std::lerp(STARTUP_INITIALIZER_PERCENT, POST_DLC_PERCENT, share),
                formatText("({0}/{1}MB)", bytes / bytesPerMegabyte, total / bytesPerMegabyte)};
    }
    // Also reached when nothing is being downloaded; the target is then at least 75 straight away.
    return {"splash.starting-up-game", std::lerp(POST_DLC_PERCENT, 100.f, flow->loadingPercent / 100)};
}

void SplashController::onFrame() {
    if (loadState() != LoadState::DONE_LOADING) return;
    const Stage stage = stageNow();
    loadingTextField->setText(localized(stage.textKey));
    amountField->setText(stage.amount);
    // Reads the moving bar and not its target, so the number runs along with the tween.
    percentField->setText(formatNumber(loadingIcon->value(), "P0"));
    // The bar never goes back: at 47.5, a stage that gives 40 changes the texts only. An unchanged
    // percentage stops here too, or the tween would start anew on every frame.
    if (stage.percent <= currentPercent) return;
    currentPercent = stage.percent;
    // The old tween must end first, or two of them would write to the same slider.
    barTween.kill();
    barTween = tween(*loadingIcon, &Slider::value, &Slider::setValue, currentPercent / 100, barSeconds);
}

void SplashController::onDestroy() { AssetUtil::cleanupAssets("SplashController").done(); }
