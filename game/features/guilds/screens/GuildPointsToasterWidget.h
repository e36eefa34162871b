// The toast that counts the points which the player has just earned for his club, while their icons fly to it.
#pragma once
#include "game/features/guilds/screens/GuildScreenParts.h"
#include "game/features/rewards/api/IAwardCounter.h"
#include "game/flow/api/Toasters.h"
#include "game/ui/framework/views/UIView.h"

class CurrencySpawnerController;
class TweenTextNumericalValue;

class GuildPointsToasterWidget : public UIView, public IGuildPointsToaster, public IAwardCounter {
public:
    static void describe(TypeDescription<GuildPointsToasterWidget>& type);
    static constexpr int mostIcons = 8;

    Event<> onShowGuildPoints, onHideGuildPoints;

    void setData(int points) override { playAward(nullptr, points).done(); }
    // Resolves when the toast has gone or a newer one has taken its place; without a club at once.
    Promise<> playAward(RectTransform* origin, int quantity) override;
    bool getIsShowing() const override { return isRunning; }
    CurrencyType countedCurrency() const override { return CurrencyType::GuildPoints; }

private:
    Task<> run(Ref<RectTransform> origin, int points);

    Ref<TweenTextNumericalValue> counter;
    Ref<CurrencySpawnerController> guildPointsCurrencySpawner;
    Ref<RectTransform> usualOrigin;
    bool isRunning = false;
    NewestRequest runs;
};
