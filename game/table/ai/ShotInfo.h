// A shot that somebody thought out: from where the cue ball is struck, where to, how hard, and for which ball and
// pocket. Searches change it in place and tell shots apart by identity.
#pragma once
#include <memory>
#include <optional>

#include "engine/base/Ref.h"
#include "engine/math/Vec.h"

class PocketListener;
class PoolBall;
class RuzuDuzuPlayer;
struct ShotInfo;

enum class ShotType { Unknown, Straight, Break, Combo, Carom, Bank, Kick };
using ShotPtr = std::shared_ptr<ShotInfo>;  // null: no shot was found

struct ShotInfo {
    static constexpr float MAX_FORCE = 1;
    static constexpr float HIT_ANGLE_COSINE_THRESHOLD = 0.49999997f;  // 60 degrees
    static constexpr float STRAIGHT_SHOT_ANGLE_COSINE = 0.9925461f;   // 7 degrees

    // Draws a force that suits the kind of shot, and for a straight one sometimes back spin.
    ShotInfo(std::shared_ptr<RuzuDuzuPlayer> player, Vec3 cueBallPosition, Vec3 aimPoint, ShotType shotType);
    ShotPtr clone() const { return std::make_shared<ShotInfo>(*this); }

    std::shared_ptr<RuzuDuzuPlayer> player;
    Vec3 cueBallPosition;
    ShotType shotType;
    Ref<PoolBall> targetBall;  // the ball meant for the pocket
    Ref<PocketListener> pocket;
    Vec3 shotPoint;         // on the surface of the cue ball
    float shotImpulse = 0;  // 0 to 1, of the player's strongest shot

    // How easy it is.
    float hitAngleCosine = 0;  // of the cut: 1 for a full hit
    float reboundAngleCosine = 0;
    float targetBallToTargetDistance = 0, totalDistanceToTarget = 0;

    // In a combination the ball that is struck first; in a carom the one that the target ball glances off.
    Ref<PoolBall> objectBall;
    Vec3 objectBallAimPoint, comboTargetBallHitDirection;

    // ---- aim ----

    Vec3 aimPoint() const { return aim; }
    void setAimPoint(Vec3 aimPoint, bool setShotPointToDefault = false);
    Vec3 shotDirection() const { return direction; }
    Vec3 shotDirection2D() const;  // level
    Vec3 cueHitDirection() const { return shotDirection2D(); }
    float verticalAngle() const { return 0; }  // a computer never raises the cue
    ShotInfo& alterAim(float degrees);

    void updatePocket(PocketListener* pocket);
    PocketListener* getOriginalPocketBeingAimedAt() const;
    // A straight shot whose ball drops behind the cue was a bank.
    ShotInfo& alterShotTypeIfRequired(int pocketId);

    // ---- force and spin ----

    ShotInfo& setShotPointAndImpulse(bool useDefaultShotPoint);
    ShotInfo& setDefaultShotPoint();  // the middle
    void setBackSpin(float degrees);
    Vec3 getShotPointWithBackSpin(float degrees) const;
    static Vec3 getDefaultShotPoint(const RuzuDuzuPlayer& player);  // for the cue as it stands
    bool isApplyingSpin() const;
    float spinAngle() const;  // in degrees from the middle

    ShotInfo& setShotImpulse(float value, bool useDefaultShotPoint);
    ShotInfo& amplifyImpulse();
    // Softly, without spin: to the aim point, and on from there when a place is given. `mult` softens it further.
    ShotInfo& changeShotToJustReachTarget(std::optional<Vec3> finalTargetPosition, float mult);

    // ---- kinds ----

    bool isStraightShot() const { return shotType == ShotType::Straight; }
    bool isBreakShot() const { return shotType == ShotType::Break; }
    bool isComboShot() const { return shotType == ShotType::Combo; }
    bool isCaromShot() const { return shotType == ShotType::Carom; }
    bool isBankShot() const { return shotType == ShotType::Bank; }
    bool isKickShot() const { return shotType == ShotType::Kick; }
    bool isKickOrBankShot() const { return isBankShot() || isKickShot(); }
    bool isStraightOrComboOrCaromShot() const { return isStraightShot() || isComboShot() || isCaromShot(); }
    bool isNearPerfectStraightShot() const;
    bool isEasyShot() const;  // the ball lies in the jaws: missing it would fool nobody

    // ---- which of two is better: no order to sort by, for each may be better than the other ----

    bool isBetterShot(const ShotInfo* other) const;
    int CompareTo(const ShotInfo* other) const { return isBetterShot(other) ? 1 : -1; }
    bool isBetterComboShot(const ShotInfo* other) const { return isBetterOfKind(ShotType::Combo, other); }
    bool isBetterCaromShot(const ShotInfo* other) const { return isBetterOfKind(ShotType::Carom, other); }
    bool isBetterKickShot(const ShotInfo* other) const { return isBetterOfKind(ShotType::Kick, other); }
    bool isBetterBankShot(const ShotInfo* other) const;
    static float getWeightOfStraightShot(const ShotInfo& shot);  // the lower, the easier

private:
    void drawShotPoint();
    void drawImpulse();
    bool isBetterOfKind(ShotType kind, const ShotInfo* other) const;

    Vec3 aim, direction;
    Ref<PocketListener> originalTargetPocket;
};
