// The table of the layout editor. While a layout is edited nothing is shot, and its balls and rings can be dragged;
// every change to it goes through here.
#pragma once
#include "game/table/layouts/ChallengeMetaInfo.h"
#include "game/table/modes/ChallengePoolEngineManagerAdapter.h"

class CircleMovementAreaHighLight;

class ChallengeEditorAdapter : public ChallengePoolEngineManagerAdapter {
public:
    static void describe(TypeDescription<ChallengeEditorAdapter>& type);
    static constexpr float TOUCHING_DISTANCE = 0.070001f;
    using MetaInfo = ChallengeMetaInfo::SerializableData;
    using RandomType = ChallengeMetaInfo::RandomType;

    Task<std::shared_ptr<RuzuDuzuGameManager>> setupGame(std::shared_ptr<const AdapterConfig> config) override;
    // The first plays what lies on the table, saved or not; the second lays that out again.
    ChallengeGameManager& setupForPlayMode(const CampaignChallengeConfig::Rules& rules, IChallengeGameUI* gameUI);
    void setupForEditMode();

    void setupLayout(const GameLayout& layout);
    const std::string& getLoadedBallTemplateGroupName() const { return currentGameLayout.name; }
    bool hasUnsavedChanges() const;
    GameLayout saveLayoutTemplate() const;  // with balls that overlap or stick into a rail moved clear

    // ---- balls and rings. New ones come to lie in the middle; the cue ball stays the only one. ----
    std::vector<Object*> getRings() const;
    PoolBall* addBall(int id);
    Object* addRing();
    void duplicate(Object& item);
    void remove(Object& item);
    void highLight(const Object& item);

    // ---- what holds for the whole layout ----
    MetaInfo currentGameMetaInfo;
    void showMetaInfo();  // on the table, after a change
    static RandomType withRandomizer(RandomType flags, RandomType flag, bool isSelected);

private:
    GameLayout layoutOnTable() const;
    void layOut(const GameLayout& layout, bool allowDragging);
    void leaveGame();
    void makeClickable(TargetRingController& ring);
    void onBallStopDrag(PoolBall& ball);
    void flag(const PoolBall& ball);

    std::shared_ptr<Template> hightlightAnimation, cueballRadiusOfMovementHighLightTemplate, ringTouchTemplate;
    GameLayout currentGameLayout;  // as it was loaded
    Ref<CircleMovementAreaHighLight> movementArea;
    std::vector<Ref<Object>> ballHighlightGOPool;
};
