/*
 * Ties a ball's visible object to its `BallListener` and the physics body behind it. The pose
 * lives in three places: this transform, the listener's transform and the body. Reading goes to
 * the listener's transform and `setPosition` and `setRotation` write both transforms, while the
 * body has to be brought in line separately. Most methods therefore need an attached listener; the
 * layout methods also work without one. Sounds follow from the states passed to `OnState`, and the
 * mesh is loaded asynchronously.
 */
#include "game/table/physics/PoolBall.h"

#include <algorithm>

#include "engine/audio/AudioClip.h"
#include "engine/queries/SphereCollider.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/driver/BallIndicator.h"
#include "game/table/effects/BallMeshController.h"
#include "game/table/layouts/ChallengeBall.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"

void PoolBall::describe(TypeDescription<PoolBall>& type) {
    type.name("PoolBall")
        .base<Component>()
        .field("id", &PoolBall::id)
        .field("ballHitBallClip", &PoolBall::ballHitBallClip)
        .field("ballHitPocketClip", &PoolBall::ballHitPocketClip)
        .field("ballHitBoardClip", &PoolBall::ballHitBoardClip)
        .field("look", &PoolBall::look)
        .field("basicTrailEffect", &PoolBall::basicTrailEffect)
        .field("fireTrailEffect", &PoolBall::fireTrailEffect)
        .field("ballIndicator", &PoolBall::ballIndicator);
}

bool PoolBall::inPocket() const { return listener->ballInPocket(); }
int PoolBall::pocketId() const { return listener->pocketId(); }
PocketListener* PoolBall::getPocket() const { return listener->getPocket(); }
void PoolBall::setInPocketState(bool inPocket, int pocketId) { listener->setInPocketState(inPocket, pocketId); }
bool PoolBall::jumpedOutOfTable() const { return listener->jumpedOutOfTable(); }
// Asks just for the position, so a ball that was sunk below the box isn't in space either.
bool PoolBall::inSpace() const {
    return listener->physicsManager->ballInsideTableValidationBounds().contains(position());
}
BodyType PoolBall::type() const { return listener->body().bodyType; }
void PoolBall::setType(BodyType type) { listener->body().bodyType = type; }
int PoolBall::hitShapeId() const { return listener->hitShapeId; }
void PoolBall::setHitShapeId(int id) { listener->hitShapeId = id; }

Vec3 PoolBall::position() const { return listener->transform().position(); }
// Moves both transforms together, so that the picture and the listener don't drift apart. The body
// keeps its old position.
void PoolBall::setPosition(Vec3 position) {
    transform().setPosition(position);
    listener->transform().setPosition(position);
}
Quat PoolBall::rotation() const { return listener->transform().rotation(); }
void PoolBall::setRotation(Quat rotation) {
    transform().setRotation(rotation);
    listener->transform().setRotation(rotation);
}
FVector3 PoolBall::fPosition() const { return FVector3::from(position()); }
FQuat PoolBall::fRotation() const { return FQuat::from(rotation()); }

bool PoolBall::isCast() const { return listener->ballSphereCollider->enabled(); }
void PoolBall::setIsCast(bool isCast) { listener->ballSphereCollider->setEnabled(isCast); }
bool PoolBall::isHidden() const { return object().layer == GameLayers::Hidden_Ball_Layer_Num; }

bool PoolBall::canPlayBallAudio() const { return SimultaneousH2HPoolPlayer::canHear(object()); }

ChallengeBall* PoolBall::challengeBall() const { return getComponent<ChallengeBall>(); }
// False for null and for a ball without a `ChallengeBall`, as in the two methods below.
bool PoolBall::isObstacleBall(const PoolBall* ball) {
    return ball && ball->challengeBall() && ball->challengeBall()->isObstacleBall();
}
bool PoolBall::isTargetBall(const PoolBall* ball) {
    return ball && ball->challengeBall() && ball->challengeBall()->isTargetBall();
}
bool PoolBall::isNothingBall(const PoolBall* ball) {
    return ball && ball->challengeBall() && ball->challengeBall()->isNothingBall();
}

void PoolBall::highlight(bool enable) {
    if (ballIndicator) ballIndicator->highlight(enable);
}

// Needs `listener` to be set already. The radius comes first and the sync last, after the pose has
// been rounded and the type chosen.
void PoolBall::onAttachingListener() {
    updateRadius();
    // Poses that fixed-point numbers can hold exactly.
    setPosition(FVector3::from(transform().position()).to<Vec3>());
    setRotation(FQuat::from(transform().rotation()).to<Quat>());
    listener->object().name = object().name;
    const ChallengeBall* const role = challengeBall();
    // Sets the type in either case, so a body that was dead before becomes normal again if the
    // role doesn't ask for it.
    setType(role && (role->isDeadBall() || role->isExplodingBall()) ? BodyType::Dead : BodyType::Normal);
    syncSceneTransform();
}

void PoolBall::updateRadius() {
    listener->updateColliderRadius();
    radius = listener->radius();
    // The scale is the diameter: a radius of 0.0285 gives 0.057.
    transform().setLocalScale(Vec3::one() * (2 * radius));
}

void PoolBall::syncSceneTransform() { listener->ballPhysics->SyncSceneTransform(); }

// Carries the body's pose to both transforms. Playback calls it after each update, except for a
// ball in a pocket.
void PoolBall::syncBodyProperties() {
    setPosition(listener->body().position.to<Vec3>());
    setRotation(listener->body().rotation.to<Quat>());
}

void PoolBall::setMechanicalData(const BallMechanicalData& data) {
    Vec3 shown = data.position.to<Vec3>();
    // Only the picture is lowered; the body below gets the position as given. A pocketed ball at a
    // height of 0.03 is shown at -0.22. If that shown pose is saved and set again, it is already
    // below zero and doesn't sink further.
    if (data.isInPocket() && shown.y > 0) shown.y -= 0.25f;
    setPosition(shown);
    setRotation(data.rotation.to<Quat>());
    listener->body().position = data.position;
    listener->body().rotation = data.rotation;
    setInPocketState(data.isInPocket(), data.pocketId);
    updateRadius();
}

// Reads the pose from the scene, not from the body, so for a pocketed ball it gives the place
// where it is shown.
BallMechanicalData PoolBall::getBallMechanicalData() const {
    return {id, pocketId(), fPosition(), fRotation(), !inSpace()};
}

GameLayout::MPoolBall PoolBall::getLayoutData() const {
    // A ball that has no listener yet is described by its own transform.
    const Transform& place = listener ? listener->transform() : transform();
    GameLayout::MPoolBall entry;
    entry.id = id;
    entry.position = place.position();
    entry.rotation = place.rotation();
    if (challengeBall()) entry.challengeBallConfig = challengeBall()->serializableData();
    return entry;
}

void PoolBall::setLayoutData(const GameLayout::LayOutData& layoutData) {
    // Written first for a ball without a listener. With one, the setters below carry the same pose
    // to the listener's transform too; the body isn't touched here.
    transform().setPosition(layoutData.position);
    transform().setRotation(layoutData.rotation);
    if (!listener) return;
    setPosition(layoutData.position);
    setRotation(layoutData.rotation);
}

void PoolBall::OnState(BallState state) {
    switch (state) {
        case BallState::SetState:
            // Forgets what the ball hit before, so that the next shot starts with `hitNothing`.
            listener->hitShapeId = BallListener::hitNothing;
            break;
        case BallState::HitBall:
            if (BallSounds* const heard = sounds()) heard->play(BallSounds::Kind::ball, ballHitBallClip, speed());
            break;
        case BallState::HitBoard:
            if (BallSounds* const heard = sounds()) heard->play(BallSounds::Kind::cushion, ballHitBoardClip, speed());
            break;
        case BallState::EnterInPocket:
            // It falls for a moment, in which the shot may end; even a slow ball is heard then.
            invokeAfter(0.2f, [this, heard = Ref(sounds()), speed = std::max(speed() * 1.5f, 0.15f)] {
                // The player of sounds and the speed were fixed when the ball fell in, because
                // `sounds()` would give null once the shot is over. A speed of 0.4 is played as
                // 0.6, and 0.05 is raised to 0.15. The component may be gone after the delay,
                // hence the check.
                if (heard) heard->play(BallSounds::Kind::pocket, ballHitPocketClip, speed);
            });
            break;
        case BallState::ExitFromPocket:
            // The pocket state is cleared before the sync, so that the ball is already back on the
            // table when its pose is passed on.
            setInPocketState(false, -1);
            syncSceneTransform();
            break;
        default:
            break;
    }
}

float PoolBall::speed() const { return length(listener->normalizedVelocity()); }

// Null means silence: without a shot in progress, balls that are being placed or reset make no
// noise.
BallSounds* PoolBall::sounds() const {
    const PhysicsManager& table = *listener->physicsManager;
    return table.anyShotInProgress() && canPlayBallAudio() ? table.getComponent<BallSounds>() : nullptr;
}

Promise<> PoolBall::updateMesh(const std::string& meshId) {
    // Remembers the latest wish, by which loads that overlap can tell whether they are still
    // wanted.
    wantedMesh = meshId;
    return loadMesh(meshId);
}

Task<> PoolBall::loadMesh(std::string meshId) {
    // `shownMesh` keeps the id of a mesh that has since been destroyed, so the mesh itself is
    // tested too.
    if (mesh && shownMesh == meshId) co_return;
    // The old mesh goes before the new one is loaded; if loading fails, the ball stays without
    // one.
    destroy(mesh.get());
    if (meshId.empty() || meshId == INIT_CUE_BALL_MESH) co_return;
    const auto loaded = co_await BallMeshController::load(BallMeshController::pathOf(meshId, "ball_mesh"));
    // Things may have changed during the load. If mesh A is asked for and then B, the load of A
    // finds B in `wantedMesh` and drops its result, whichever finishes first.
    if (!isAlive() || wantedMesh != meshId || !loaded) co_return;
    destroy(mesh.get());  // of a call for the same one
    mesh = instantiate(loaded, look.get());
    // The new mesh takes over the ball's layer, so that a ball on the hidden layer doesn't show up
    // through it.
    mesh->setLayerOfTree(object().layer);
    shownMesh = meshId;
}
