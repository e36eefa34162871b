// The table of the lucky shot. Rings that the player has won already aren't shown: the next one takes their room.
#pragma once
#include "engine/math/Color.h"
#include "game/features/luckyshot/api/LuckyShotData.h"
#include "game/features/luckyshot/api/LuckyShotUserData.h"
#include "game/table/modes/AdapterUtils.h"
#include "game/table/modes/SoloPoolEngineManagerAdapter.h"

class LuckyShotGameManager;

struct LuckyShotAdapterConfig : AdapterConfig {
    using AdapterConfig::AdapterConfig;
    LuckyShotUserData luckyShotUserData;
    LuckyShotData luckyShotData;
};

class LuckyShotPoolEngineManagerAdapter : public SoloPoolEngineManagerAdapter {
public:
    static void describe(TypeDescription<LuckyShotPoolEngineManagerAdapter>& type);

    std::vector<Color> luckyShotRingBaseColors;  // by ring of the event
    float defaultRingRadiusSize = 0.05f;
    Ref<TargetRingController> targetRingController;

    LuckyShotGameManager& luckyShotGameManager() const;
    Task<std::shared_ptr<RuzuDuzuGameManager>> setupGame(std::shared_ptr<const AdapterConfig> config) override;
    TargetRingController* initTargetRing(const GameLayout::MTargetRing& mRing, Transform* parent) override;
    void calculatePlayerShot(const Player& player) override { aimForPlayer(player); }
    void reset(std::set<int> ringsAchieved);  // for another shot
    // The shown ring in which the ball lies.
    std::optional<int> getCurrentTargetRingIndex() const;
    // Which ring of the event that is.
    std::optional<int> eventRingOf(std::optional<int> shownRing) const;
    void targetRingEnd();  // the balls lie still: the target glows and sounds

private:
    void configureTargetRing(TargetRingController& target) const;

    std::shared_ptr<const LuckyShotAdapterConfig> event;
    std::shared_ptr<GameLayout> layout;
    std::set<int> achieved;  // when the target was laid out
};
