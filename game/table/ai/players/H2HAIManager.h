// The computer opponent of all games for two. It tries the pots that geometry suggests, then kicks and banks, then
// anything that is safe; its settings decide whether it plays a pot or misses it. Then it plays the shot as a person
// would, through the same cue and slider.
#pragma once
#include "engine/base/Event.h"
#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/ai/search/AICalcContext.h"

class H2HAIManager : public RuzuDuzuAIManager {
public:
    static void describe(TypeDescription<H2HAIManager>& type);
    static constexpr std::size_t MAX_STRAIGHT_SHOTS = 8, MAX_COMBO_SHOTS = 3, MAX_CAROM_SHOTS = 2;  // that are tried
    using Shots = std::vector<ShotPtr>;

    Event<> onStartThinking;
    Event<const ShotContext&> onShotSelected;

    // Ends with the context's `selectedShot` set.
    Task<> findShot(Context context);

    // ---- H2HAIManager.cpp: the choice ----
protected:
    Context getAICalcContext(ShotContextPtr shotContext) override;
    void setSelectedShot(ShotContext& shotContext, const ShotPtr& shot);
    static Shots easiestShots(const Shots& shots, ShotType kind);  // as many as are tried
    static AICalcContext::Pockets onlyPockets(AICalcContext::Pockets pockets, const std::vector<int>& ids);

    virtual bool dontConfirmCalculatedShots(const ShotContext& shotContext) const = 0;
    virtual bool isInTutorial() const = 0;
    virtual int numBallsSunk(const RuzuDuzuPlayer& player) const = 0;
    virtual bool canLetTimerExpire(const ShotContext& /*shotContext*/) const { return true; }
    virtual Shots getPriorityShots(const ShotContext& /*shotContext*/, Shots shotsToVerify) const {
        return shotsToVerify;
    }
    virtual bool canUsePocketedShot(const ShotContext& shotContext, const PocketedShotPtr& pocketedShot) const;
    // `missPct` is a chance, 0 to 1.
    virtual bool shouldPlayerMissShot(float missPct, const ShotContext& shotContext, const PocketedShotInfo& pot) const;
    virtual Task<ShotPtr> testStrategicMissShot(Context context);
    virtual Task<ShotPtr> alterPowerOfPocketedShot(ShotContextPtr shotContext, ShotPtr shot, bool canScratch);
    virtual Task<ShotPtr> processCalculatedKickOrBankShot(Context context, ShotPtr calculatedKickOrBankShot);
    virtual Task<ShotPtr> getSomeSafeShot(Context context, ShotPtr defaultShot);
    virtual Task<ShotPtr> alterSafelyMissedKickOrBankShot(ShotContextPtr shotContext, Shots safelyMissedShots);

private:
    Task<ShotPtr> findConfirmedShot(Context context, ShotPtr defaultShot);
    Shots getStraightOrComboOrCaromShotsToVerify(const ShotContext& shotContext) const;
    Task<PocketedShotPtr> getConfirmedSinkShot(ShotContextPtr shotContext, Shots candidates);
    Task<ShotPtr> alterStraightOrWildShotIfNeeded(PocketedShotPtr pot, Context context);

    // ---- PlayingLikeAPerson.cpp ----
protected:
    // Ends when the cue is drawn back; at once for a player who lets his time run out, while he goes on hesitating.
    Task<> prepareToTakeShot(Context context);
    virtual Task<> addAnyInitialDelay(ShotContextPtr /*shotContext*/) { return {}; }
    virtual Task<> openSpinModal(ShotContextPtr /*shotContext*/) { return {}; }
    virtual Task<> beforePullingShotSlider(ShotContextPtr /*shotContext*/) { return {}; }

    static int numWiggles();
    static float delayAfterPullingSlider();
    static bool shouldMissFirstShot(const ShotContext& shotContext, float missPct);

    // What a hesitating player does takes three times as long.
    static float slowness(const ShotContext& shotContext) { return shotContext.allowTimerToExpire ? 3 : 1; }
    static Wait pauseFor(const ShotContext& shotContext, float duration, TimeKind kind = TimeKind::scaled);
    // Tells each frame how far the time has come, 0 to 1.
    static Task<> overTime(ShotContextPtr shotContext, float duration, std::function<void(float)> step);

private:
    Task<> actOutShot(Context context);
};
