/*
 * Builds the editor's table from a layout, lets balls and rings be dragged, added, copied and
 * removed, and reads the result back as a layout. setupGame brings up the engine, after which the
 * two mode setups take turns; each shuts down the former game manager, lays the table out anew and
 * installs what its mode needs. currentGameLayout stays as it was loaded and serves as the
 * baseline for unsaved changes, while currentGameMetaInfo is live and edited in place. Whoever
 * changes the latter has to call showMetaInfo to bring the table in line.
 */
#include "game/features/campaign/editor/ChallengeEditorAdapter.h"

#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/features/campaign/editor/RingInputControl.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/driver/IEditorModeDriver.h"
#include "game/table/effects/TargetRingController.h"
#include "game/table/layouts/LayoutAutoCorrector.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/rules/challenge/ChallengeGameLogic.h"
#include "game/table/shot/CircleMovementAreaHighLight.h"
#include "game/table/shot/ShotController.h"

using Adapter = ChallengeEditorAdapter;

namespace {

// Takes the place of a real game while a layout is edited. There is no game state, so whoever asks
// for it gets null, and start stops the game instead of beginning one.
class ChallengeEditorGameManager : public RuzuDuzuGameManager {
public:
    std::shared_ptr<GameState> currentGameState() const override { return nullptr; }
    void start() override {
        stopGame();
        PoolCameraManager::instance()->setActiveCameraSequence(true).done();
    }
};

GameLayout::MPoolBall ballInTheMiddle(int id) {
    GameLayout::MPoolBall ball;
    ball.id = id;
    // The centre lies one radius above the origin, not on it.
    ball.position = Vec3::up() * PoolEngineManager::Default_Ball_Radius;
    // Id 0 is the cue ball, which gets no challenge role. Other balls begin as target balls.
    if (id != 0) ball.challengeBallConfig = {ChallengeBall::BallType::TargetBall, 1};
    return ball;
}

// Compares the square of the distance over the table with 1e-10, the square of 0.00001, and
// ignores height. A shift of 0.000005 gives 2.5e-11 and counts as the same place; 0.00002 gives
// 4e-10 and counts as moved.
bool lieAlike(const GameLayout::LayOutData& one, const GameLayout::LayOutData& other) {
    const Vec3 way = one.position - other.position;
    return way.x * way.x + way.z * way.z < 1e-10f;
}

bool areAlike(const GameLayout::MPoolBall& one, const GameLayout::MPoolBall& other) {
    return one.id == other.id && lieAlike(one, other) && one.challengeBallConfig == other.challengeBallConfig;
}

}  // namespace

// ---- RingInputControl ----

void RingInputControl::describe(TypeDescription<RingInputControl>& type) {
    type.name("RingInputControl").base<InputControl>();
}
// The control sits on a child of the ring, so the parent is what has to move when it is dragged.
Transform& RingInputControl::inputObjectTransform() const { return object().parent()->transform(); }

void RingInputControl::onUpdatingPosition() {
    object().getComponentInParent<TargetRingController>()->setPosition(inputObjectTransform().position());
}

// A drop is reported like a click on the ring, with null for the ball.
void RingInputControl::onDropped() { PoolEngineManager::editorModeDriver()->onItemClick(nullptr, object().parent()); }

// ---- the two modes ----

void ChallengeEditorAdapter::describe(TypeDescription<ChallengeEditorAdapter>& type) {
    type.name("ChallengeEditorAdapter")
        .base<ChallengePoolEngineManagerAdapter>()
        .field("hightlightAnimation", &Adapter::hightlightAnimation, required)
        .field("cueballRadiusOfMovementHighLightTemplate", &Adapter::cueballRadiusOfMovementHighLightTemplate, required)
        .field("ringTouchTemplate", &Adapter::ringTouchTemplate, required);
}

Task<std::shared_ptr<RuzuDuzuGameManager>> ChallengeEditorAdapter::setupGame(
    std::shared_ptr<const AdapterConfig> config) {
    co_await initEngine(config);
    // The listeners are added once here and not in the mode setups, which run again at each switch
    // and would add them twice.
    physicsManager->OnBallClick.add(
        *this, [](BallListener& ball) { editorModeDriver()->onItemClick(ball.poolBall.get(), nullptr); });
    physicsManager->onBallStopDrag.add(*this, [this](BallListener& ball) { onBallStopDrag(*ball.poolBall); });
    initialGameLayout = std::make_shared<GameLayout>();
    initialGameLayout->mPoolBalls = {ballInTheMiddle(0)};
    setupForEditMode();
    PoolCameraManager::instance()->onLoadingGameMode(*this);
    co_return ruzuDuzuGameManager;
}

void ChallengeEditorAdapter::leaveGame() {
    // On the first call, from setupGame, there is no manager to leave yet.
    if (!ruzuDuzuGameManager) return;
    // The shot is stopped while its manager still exists. OnDisable has to be called by hand
    // before the manager is let go.
    shotController->stopShot();
    ruzuDuzuGameManager->OnDisable();
    ruzuDuzuGameManager.reset();
}

ChallengeGameManager& ChallengeEditorAdapter::setupForPlayMode(const CampaignChallengeConfig::Rules& rules,
                                                               IChallengeGameUI* gameUI) {
    // Read before anything is taken down, since layOut clears the very balls this is read from.
    const GameLayout placed = layoutOnTable();
    leaveGame();
    layOut(placed, false);
    return setupChallenge(rules, gameUI);
}

void ChallengeEditorAdapter::setupForEditMode() {
    leaveGame();
    // The copy lasts until layOut returns, so the layout in use stays whole even if
    // initialGameLayout is replaced meanwhile.
    layOut(GameLayout(*initialGameLayout), true);
    setupPlayer(std::make_shared<CampaignPoolPlayer>(0));
    setupGameManager(makeOwner<ChallengeEditorGameManager>(), std::make_shared<RuzuDuzuGameLogic>());
    shotController->setupGame(*physicsManager);
    shotController->disableShotControl();
}

// ---- the layout ----

void ChallengeEditorAdapter::setupLayout(const GameLayout& layout) {
    // Only here does the baseline change. A trip to play mode and back goes through layOut alone,
    // so unsaved changes still count as unsaved afterwards.
    currentGameLayout = layout;
    layOut(layout, true);
}

// Dragging stands for editing: without it the rings get no touch control and there is no movement
// area.
void ChallengeEditorAdapter::layOut(const GameLayout& layout, bool allowDragging) {
    clearBalls(false);
    setupBalls(std::make_shared<GameLayout>(layout), allowDragging, false);
    // A layout without meta info gets the defaults. hasUnsavedChanges falls back to the same ones,
    // so such a layout does not count as changed right after loading.
    currentGameMetaInfo = layout.challengeMetaInfo.value_or(MetaInfo());
    // exchange hands out true once: three rings get true, false, false.
    for (bool isFirst = true; Object* const ring : getRings()) {
        ring->getComponent<TargetRingController>()->animateOn(std::exchange(isFirst, false));
        if (allowDragging) makeClickable(*ring->getComponent<TargetRingController>());
    }
    if (!allowDragging) return;
    // Made as a child of the cue ball, so it moves along with it. A layout for editing therefore
    // needs a cue ball.
    movementArea = instantiate(cueballRadiusOfMovementHighLightTemplate, &cueBall()->object())
                       ->getComponent<CircleMovementAreaHighLight>();
    // Comes last because it uses the movement area made just above.
    showMetaInfo();
}

// Takes places and roles from the table, the rules from currentGameMetaInfo and the name from the
// loaded layout.
GameLayout ChallengeEditorAdapter::layoutOnTable() const {
    GameLayout layout{currentGameLayout.name, {}, {}, currentGameMetaInfo};
    for (const Ref<PoolBall>& ball : poolBalls) layout.mPoolBalls.push_back(ball->getLayoutData());
    for (const Object* const ring : getRings())
        layout.mTargetRings.push_back(ring->getComponent<TargetRingController>()->getLayoutData());
    return layout;
}

// Compares with the loaded layout instead of keeping a flag, so a ball dragged away and put back
// within the tolerance is no change. Balls and rings are compared pair by pair in order, and a
// different count is a change too.
bool ChallengeEditorAdapter::hasUnsavedChanges() const {
    const GameLayout placed = layoutOnTable();
    const MetaInfo loaded = currentGameLayout.challengeMetaInfo.value_or(MetaInfo());
    return !currentGameMetaInfo.isEqual(&loaded) ||
           !std::ranges::equal(placed.mPoolBalls, currentGameLayout.mPoolBalls, areAlike) ||
           !std::ranges::equal(placed.mTargetRings, currentGameLayout.mTargetRings, lieAlike);
}

GameLayout ChallengeEditorAdapter::saveLayoutTemplate() const {
    // The corrector gets a snapshot of the table, so the result can differ from what lies there
    // until it is laid out.
    GameLayout corrected = LayoutAutoCorrector(layoutOnTable(), *physicsManager).autoCorrect();
    return corrected.setLayoutName(currentGameLayout.name);
}

// ---- balls and rings ----

std::vector<Object*> ChallengeEditorAdapter::getRings() const {
    std::vector<Object*> rings;
    // Only rings below poolBallsContainer are found, which is why addRing puts new ones there.
    for (auto* const ring : poolBallsContainer->object().getComponentsInChildren<TargetRingController>())
        rings.push_back(&ring->object());
    return rings;
}

PoolBall* ChallengeEditorAdapter::addBall(int id) {
    PoolBall* const ball = PoolEngineManager::addBall(ballInTheMiddle(id), poolBallsContainer.get());
    physicsManager->addBallCollider(*ball, true);
    // layoutOnTable reads poolBalls, so the list has to learn of the new ball before the next save
    // or comparison.
    refreshPoolBalls();
    return ball;
}

Object* ChallengeEditorAdapter::addRing() {
    TargetRingController& ring = *initTargetRing({}, poolBallsContainer.get());
    makeClickable(ring);
    ring.animateOn(true);
    return &ring.object();
}

void ChallengeEditorAdapter::makeClickable(TargetRingController& ring) {
    instantiate(ringTouchTemplate, &ring.object())
        ->getComponent<RingInputControl>()
        ->init(*physicsManager, ring.getRingRadius(0), true);
}

// A ring yields a new ring in the middle, the cue ball yields nothing, and another ball yields one
// with the same id and the same role.
void ChallengeEditorAdapter::duplicate(Object& item) {
    const PoolBall* const ball = item.getComponent<PoolBall>();
    if (!ball) addRing();
    if (!ball || ball->isCueBall()) return;
    const PoolBall* const copy = addBall(ball->id);
    if (!ball->challengeBall()) return;
    // The role goes over as data, and only then is the copy marked, so the mark fits the loaded
    // role and not the one from addBall.
    copy->challengeBall()->load(ball->challengeBall()->serializableData());
    markRole(*copy->challengeBall());
}

void ChallengeEditorAdapter::remove(Object& item) {
    const PoolBall* const ball = item.getComponent<PoolBall>();
    if (ball && ball->isCueBall()) return;
    // The collider goes first, while the ball and its listener still exist.
    if (ball) physicsManager->removeBallCollider(*ball->listener);
    destroy(&item);
    refreshPoolBalls();
}

void ChallengeEditorAdapter::highLight(const Object& item) {
    const Vec3 place = item.transform().position();
    // Only x and z come from the item. The fixed height puts the circle just above zero, however
    // high the item's centre is.
    shotController->setTapCircle({place.x, 0.001f, place.z});
}

void ChallengeEditorAdapter::onBallStopDrag(PoolBall& ball) {
    editorModeDriver()->onBallStopDrag(ball);
    // Neighbours whose centres are at most TOUCHING_DISTANCE away are flagged. The last digit of
    // 0.070001 leaves room for rounding: 0.07 is flagged, 0.0701 is not.
    for (const Ref<PoolBall>& other : poolBalls)
        if (other != &ball && distance(other->position(), ball.position()) <= TOUCHING_DISTANCE) flag(*other);
}

// Each circle switches itself off when it has played.
void ChallengeEditorAdapter::flag(const PoolBall& ball) {
    // Reuses a circle that has switched itself off and makes a new one only when all are busy, so
    // the pool grows to the largest number shown at once.
    const auto idle =
        std::ranges::find_if(ballHighlightGOPool, [](const auto& circle) { return !circle->isActiveSelf(); });
    Object& circle = idle != ballHighlightGOPool.end()
                         ? **idle
                         : *ballHighlightGOPool.emplace_back(instantiate(hightlightAnimation, &object()));
    // Moved before it is switched on, so it does not appear at its former place.
    circle.transform().setPosition(ball.position() + Vec3::up() * Default_Ball_Radius);
    circle.setActive(true);
}

// ---- what holds for the whole layout ----

void ChallengeEditorAdapter::showMetaInfo() {
    for (const int pocket : PhysicsManager::allPocketIds)
        enableCallPocketVisual(pocket, currentGameMetaInfo.usePocketRule && currentGameMetaInfo.isValidPocket(pocket));
    movementArea->object().setActive(currentGameMetaInfo.canRandomlyShiftCueball());
    if (currentGameMetaInfo.canRandomlyShiftCueball())
        movementArea->setRadius(currentGameMetaInfo.cueballRadiusOfMovement);
}

// "No randomization" and "Default" each stand alone.
ChallengeEditorAdapter::RandomType ChallengeEditorAdapter::withRandomizer(RandomType flags, RandomType flag,
                                                                          bool isSelected) {
    // Selecting FlipOverY beside FlipOverX keeps both. Selecting Default beside a flip leaves
    // Default alone. Should both exclusive flags be set, NoRandomization wins because it is tested
    // first. Deselecting clears just the given flag.
    const int bits = static_cast<int>(flags), bit = static_cast<int>(flag);
    const auto changed = static_cast<RandomType>(isSelected ? bits | bit : bits & ~bit);
    for (const RandomType alone : {RandomType::NoRandomization, RandomType::Default})
        if (hasFlag(changed, alone)) return alone;
    return changed;
}
