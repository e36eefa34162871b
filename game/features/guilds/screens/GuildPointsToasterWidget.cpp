/*
 * Shows a toast, lets icons fly to it while its counter runs up to the points earned, then hides
 * it. setData and playAward both lead to run, which goes through these steps with two waits. A
 * newer run overtakes an older one, and isRunning stays true until the newest is through.
 */
#include "game/features/guilds/screens/GuildPointsToasterWidget.h"

#include "engine/canvas/Text.h"
#include "engine/scene/RectTransform.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/tweens/OnEnableTweens.h"
#include "game/ui/widgets/CurrencySpawnerController.h"

void GuildPointsToasterWidget::describe(TypeDescription<GuildPointsToasterWidget>& type) {
    using C = GuildPointsToasterWidget;
    type.name("GuildPointsToasterWidget")
        .base<UIView>()
        .field("counter", &C::counter, required)
        .field("guildPointsCurrencySpawner", &C::guildPointsCurrencySpawner, required)
        .field("usualOrigin", &C::usualOrigin, required)
        .field("onShowGuildPoints", &C::onShowGuildPoints)
        .field("onHideGuildPoints", &C::onHideGuildPoints);
}

Promise<> GuildPointsToasterWidget::playAward(RectTransform* origin, int quantity) {
    if (GuildUtils::activeGuildId().empty()) return Promise<>::resolved();
    return all(orCancelled(run(origin, quantity)));
}

// The count takes as long as the flight.
Task<> GuildPointsToasterWidget::run(Ref<RectTransform> origin, int points) {
    const int own = runs.begin();
    isRunning = true;
    counter->cleanup();
    counter->textComponent->setText("0");
    onShowGuildPoints.raise();
    co_await seconds(0.5f, TimeKind::unscaled);
    // After each wait a run that is no longer the newest ends here, leaving the toast and
    // isRunning to its successor.
    runs.require(*this, own);

    // Only the icons are limited: 50 points send 8 icons, but the counter still goes to 50.
    guildPointsCurrencySpawner->UpdateCurrencyValue((origin ? origin : usualOrigin).get(), std::min(points, mostIcons));
    counter->TargetValue = points;
    counter->OnTweenValue();
    co_await seconds(counter->tweenDuration + 1.5f, TimeKind::unscaled);
    runs.require(*this, own);
    isRunning = false;
    onHideGuildPoints.raise();
}
