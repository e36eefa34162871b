// One participant of the match. The class also knows all of them, and whose turn it is.
#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "engine/math/Vec.h"
#include "engine/scene/Layers.h"
#include "engine/types/Described.h"

class BallListener;
class CalcQuery;
class GameState;
class GameTimer;
class NewCueStickController;
class PoolBall;
class RuzuDuzuPlayer;
enum class MouseState;
struct CueBallProgressionItem;
struct CueProgressionItem;
struct InputEventInfo;
struct MatchBotConfig;
struct ShotInfo;
struct UserConnectionStatusEvent;

// True for the main player, and in a hot seat for everybody: whoever is at this device may act, and hears the crowd.
bool isAtThisDevice(const RuzuDuzuPlayer& player);

class RuzuDuzuPlayer {
public:
    using Ptr = std::shared_ptr<RuzuDuzuPlayer>;
    static void describe(TypeDescription<RuzuDuzuPlayer>& type);

    // Empty between matches. The main player comes first; each one's `playerId` is its place here.
    static std::vector<Ptr>& players();
    static bool initialized() { return !players().empty(); }
    static int turnId();  // the `playerId` of the one to shoot
    static Event<>& OnTurnChanged();
    static Ptr mainPlayer();
    static Ptr currentPlayer();
    static bool isLocalPlayersTurn();
    static Ptr GetWinner();
    static void SetWinner(int playerId);
    static void SetTurn(int turnId);
    static void ChangeTurn();
    static void Deactivate();

    int playerId = 0;
    int matchPlayerIndex = -1;  // among the participants of an online match
    bool myTurn = false;
    bool isWinner = false;
    bool isCutOff = false;  // he reads so: his cue rests until the match can be reached again
    int shotNumber = 0;     // of the current turn, from 1
    std::vector<Ref<PoolBall>> balls;

    Ref<NewCueStickController> cueStickController;
    std::shared_ptr<CueProgressionItem> cueProgressionItem;
    std::shared_ptr<CueBallProgressionItem> cueBallProgressionItem;
    std::shared_ptr<MatchBotConfig> botConfig;  // none for a person
    std::shared_ptr<GameTimer> timer;           // of the current turn
    std::shared_ptr<CalcQuery> calcQuery;
    std::shared_ptr<UserConnectionStatusEvent> userConnectionStatusEvent;
    std::shared_ptr<InputEventInfo> timerForInfo, currentInputEventInfo;

    struct ShotSuccess {
        std::shared_ptr<ShotInfo> suggestedShot;
        bool pocketed = false;  // one of the player's balls
    };
    std::shared_ptr<ShotInfo> suggestedShot;
    std::map<int, ShotSuccess> shotSuccessInfo;  // by shot number

    RuzuDuzuPlayer() = default;
    explicit RuzuDuzuPlayer(int playerId) : playerId(playerId) {}
    RuzuDuzuPlayer& operator=(const RuzuDuzuPlayer&) = delete;
    virtual ~RuzuDuzuPlayer() = default;
    virtual Ptr clone() const = 0;
    // Takes over what another machine knows of the player.
    virtual void copy(const RuzuDuzuPlayer& other, bool fullCopy);
    virtual void OnDeactivate() = 0;

    bool isBot() const { return botConfig != nullptr; }
    bool isLocalPlayer() const;  // also true for copies of the main player
    void setTurn() { myTurn = true; }
    bool hasPlayedAnyShot() const { return shotNumber > 1; }
    virtual int shotIndex() const { return shotNumber - 1; }
    virtual bool canPlayCrowdReactions() const { return myTurn; }

    // The balls to go for; none while that isn't decided.
    virtual std::optional<std::vector<int>> GetActiveBallsIds() const;
    // Keeps those that are on the table.
    virtual void SetActiveBalls(const std::vector<Ref<PoolBall>>& balls);
    virtual bool isHittingCorrectBall(const BallListener& /*ball*/) const { return true; }
    virtual bool isHittingCorrectBall(const BallListener& targetBall, const BallListener& comboBall) const;
    virtual bool wasHittingCorrectBall(const BallListener& ball) const { return isHittingCorrectBall(ball); }
    virtual void onEndShot(GameState& /*state*/, bool /*myShot*/) {}
    virtual void onRepositioningPocketedBall(int /*ballId*/) {}
    virtual LayerMask ballAndBoardLayerMask() const;
    virtual LayerMask ballsLayerMask() const;

    virtual std::shared_ptr<ShotInfo> defaultAimShot() const { return aimShot; }
    void setDefaultAimShot(std::shared_ptr<ShotInfo> shot) { aimShot = std::move(shot); }
    bool disableKickAndDynamicPreviewLine() const { return hasShortPreview; }

    // The cue and the cue ball.
    void setupEquipment(NewCueStickController& controller);
    virtual void setupCue(std::shared_ptr<CueProgressionItem> item);
    virtual void setupCueBall(std::shared_ptr<CueBallProgressionItem> item, bool animate, bool playNewCueBallAnimation);
    void applyCueBall(bool animate, bool playNewCueBallAnimation);
    void updateCueBallIfNecessary();
    virtual PoolBall* cueball() const;
    // The fastest cue ball that the player's cue gives, and what is left of it when the cue is raised.
    float getMaxCueBallAccel(bool inBreak) const;
    static float getMaxCueBallAccel(float cueballMaxVel, float cueAngle);

    bool canControlCueStick() const;
    bool isAnyCueStickAnimationInProgress() const;
    float cueAngle() const;
    void updateAim(MouseState mouse);
    Task<> aimForTheShot(std::shared_ptr<ShotInfo> shot, bool playPreShotAnimation);
    void aimTowardsDir(Vec3 direction);
    void aimTowards(Vec3 direction);  // with an animation
    void aimAtBall(PoolBall& ball);
    void refreshAim();
    void setAimSensitivity(float scaleFactor);
    void hideAimLine(bool hide);

protected:
    RuzuDuzuPlayer(const RuzuDuzuPlayer& other);  // for clones: neither cue nor timer nor records of shots
    void setDisableKickAndDynamicPreviewLine(bool disable) { hasShortPreview = disable; }

private:
    std::shared_ptr<ShotInfo> aimShot;
    bool hasShortPreview = false, hasActiveBalls = false;
};

// A player whom the match knows by the id of his account.
class ITavPlayer {
public:
    virtual ~ITavPlayer() = default;
    virtual std::string playerUserId() const = 0;
};
