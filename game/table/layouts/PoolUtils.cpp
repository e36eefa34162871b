/*
 * Helpers around the table that keep no state of their own. They derive a repeatable seed from a
 * match, group touching balls, and convert the cue's strike point between a flat picture and the
 * surface of the ball. Others report suspicious simulations: these gather their data at once, then
 * finish in the background after asking for the server's version. The rest are small queries about
 * the game mode, pockets and amounts of money.
 */
#include "game/table/layouts/PoolUtils.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/async/Task.h"
#include "engine/base/Log.h"
#include "engine/data/Digest.h"
#include "engine/data/NumberText.h"
#include "engine/data/Utf.h"
#include "engine/scene/Transform.h"
#include "engine/types/Json.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/NumberExtensions.h"
#include "game/online/config/BuildVersions.h"
#include "game/online/config/BuildVersionsServiceApi.h"
#include "game/online/config/ClientVersion.h"
#include "game/online/debug/DebugServiceApi.h"
#include "game/table/modes/GameModeBaseDriver.h"
#include "game/table/modes/GameModeManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/physics/ShotSimResults.h"

namespace PoolUtils {

// Reads the last four bytes of the digest with byte 12 as the highest, then drops the sign: FF FF
// FF FE is -2 and gives 2. Composing the number by shifts makes it independent of the machine's
// byte order.
std::int32_t getSeed(const std::string& matchId) {
    const Md5 digest = md5(bytesOf(matchId));
    const std::uint32_t bits = std::uint32_t{digest[15]} | std::uint32_t{digest[14]} << 8 |
                               std::uint32_t{digest[13]} << 16 | std::uint32_t{digest[12]} << 24;
    // The smallest number has no positive counterpart and stays.
    return std::bit_cast<std::int32_t>(std::bit_cast<std::int32_t>(bits) < 0 ? 0 - bits : bits);
}

float getRandom(SeededRandom& random, float min, float max) {
    const double span = static_cast<double>(max - min);
    return static_cast<float>(random.nextDouble() * span) + min;
}

// ---- racks ----

std::vector<std::set<int>> findRackedGroups(std::span<const Vec3> positions) {
    // Balls of diameter 0.07 thus count as touching with a gap of just under 0.007, which forgives
    // imprecise placing.
    constexpr float touchingSquared = 0.005929f;  // 0.077 between the middles
    std::vector<std::set<int>> groups;
    std::vector<bool> isGrouped(positions.size());
    for (std::size_t first = 0; first < positions.size(); ++first) {
        if (isGrouped[first]) continue;
        std::set<int> group;
        // Grows the group from neighbour to neighbour. Balls at 0, 0.07 and 0.14 form one group,
        // although the outer two don't touch.
        std::vector<std::size_t> open{first};
        isGrouped[first] = true;
        while (!open.empty()) {
            const std::size_t ball = open.back();
            open.pop_back();
            group.insert(static_cast<int>(ball));
            for (std::size_t other = 0; other < positions.size(); ++other) {
                if (isGrouped[other] || squaredLength(positions[other] - positions[ball]) >= touchingSquared) continue;
                // Marked when queued rather than when visited, or a ball with several neighbours
                // would be queued repeatedly.
                isGrouped[other] = true;
                open.push_back(other);
            }
        }
        groups.push_back(std::move(group));
    }
    return groups;
}

// Balls that touch nothing come back as groups of one, hence the test for more than one.
bool areBallsArrangedInRackedGroup(std::span<const Vec3> positions) {
    return std::ranges::any_of(findRackedGroups(positions), [](const auto& group) { return group.size() > 1; });
}

// ---- the point that the cue strikes ----

namespace {
constexpr Vec3 screenForward = Vec3::forward();  // where canvases face
}

// Turns the point by the rotation that takes the old normal to the new one. Equal normals also
// fall back to the vertical axis, but with an angle of 0.
Vec3 getPtInPlane(Vec3 oldNormal, Vec3 newNormal, Vec3 point) {
    // Opposite normals don't show the axis: a half turn about the vertical keeps up and down, and left stays left.
    const Vec3 across = normalize(cross(oldNormal, newNormal)), axis = across == Vec3() ? Vec3::up() : across;
    return angleAxis(signedAngle(oldNormal, newNormal, axis), axis) * point;
}

Vec3 getShotPointPosition(Vec3 spinPoint, Vec3 cuePivotForward, Vec3 cueBallCenter, float ballRadius) {
    const Vec3 towardsCue = -cuePivotForward;
    const Vec3 point = getPtInPlane(-screenForward, towardsCue, spinPoint);
    // The distance from the middle of the picture becomes an angle: 0 strikes the point facing the
    // cue, 0.5 lies 45° away from it, and 1 is the rim at 90°. `cuePivotForward` must have length
    // 1, or the result leaves the surface.
    return cueBallCenter + angleAxis(length(point) * 90, cross(point, cuePivotForward)) * towardsCue * ballRadius;
}

// The inverse of `getShotPointPosition`: the projection gives the direction in the picture and the
// angle gives the distance, so 45° becomes 0.5 again. Both must keep the same scale of 90° to 1.
Vec3 get2DShotPosition(Vec3 shotPoint, Vec3 cuePivotForward, Vec3 cueBallCenter) {
    const Vec3 towardsCue = -cuePivotForward;
    const Vec3 fromCenter = shotPoint - cueBallCenter;
    const Vec3 direction = normalize(projectOnPlane(fromCenter, towardsCue));
    return getPtInPlane(towardsCue, -screenForward, direction * (angle(towardsCue, fromCenter) / 90));
}

// ---- reports to the developers ----

namespace {

// The words that the server's log is searched for.
constexpr const char* lostBall =
    "--------->>>>>>> Ball might have been moved out of table({0}):-\t TableSize: ({1}ft),\t GameMode: {2}\t "
    "Ball-Data: "
    "{3} and impulse: {4} <<<<<<<---------";
// Has the same five places in the same order as `lostBall`, because `report` fills either: build,
// table size, mode, balls, impulse.
constexpr const char* badPreview =
    "--------->++++++++++ PreviewLine Simulation with improper result: ({0}):-\t TableSize: ({1}ft),\t GameMode: "
    "{2}\t Ball-Data: {3} and impulse: {4} ++++++++++++<---------";

Task<std::string> fetchBuildInfo() {
    std::string server = "unknown";
    try {
        // Without the service, or when the request throws, "unknown" remains and the report is
        // still written.
        if (auto* const service = ServiceLocator::safeGetService<BuildVersionsServiceApi>())
            server = (co_await service->getBuildVersions()).serverVersion();
    } catch (const Exception&) {
        // Then the report stays in the log of this device.
    }
    co_return "ClientVersion: " + ClientVersion::forHeaders() + " and ServerVersion: " + server;
}

// The texts are taken by value because the coroutine outlives its caller's temporaries. `pattern`
// is only a pointer and has to be a constant like the two above.
Task<> report(const char* pattern, int tableSize, std::string balls, std::string impulse) {
    // Read before the wait, since the game mode may have changed by the time the answer arrives.
    const std::string mode = gameMode();
    logToServer(formatText(pattern, co_await fetchBuildInfo(), tableSize, mode, balls, impulse));
}

}  // namespace

void notifyServerIfBallMovedOutOfTable(const ShotSimResults& results, int tableSize, const Bounds& validationBounds) {
    if (results.simConfig && results.simConfig->simulateAndForget) return;
    // A ball may be outside the bounds if it was pocketed or jumped off; only one with neither
    // explanation counts as lost. However many are lost, one report goes out, with the balls as
    // they lay before the shot.
    const bool isAnyLost = std::ranges::any_of(results.ballsStateAfterShot, [&](const BallMechanicalData& ball) {
        return !ball.isInPocket() && !ball.jumpedOutOfTable() && !validationBounds.contains(ball.position.to<Vec3>());
    });
    if (isAnyLost) report(lostBall, tableSize, toJson(results.ballsStateBeforeShot), toJson(results.fImpulse)).forget();
}

void notifyServerAboutBadPreviewLineSimulation(const std::vector<Ref<PoolBall>>& balls, int tableSize,
                                               const FImpulse& impulse) {
    std::vector<BallMechanicalData> states;
    for (const Ref<PoolBall>& ball : balls) states.push_back(ball->getBallMechanicalData());
    // Both are turned into text before the call returns, so the background task doesn't depend on
    // the balls or the impulse.
    report(badPreview, tableSize, toJson(states), toJson(impulse)).forget();
}

void logToServer(const std::string& message) {
    logError(message);
    DebugServiceApi::logInfo(message);
}

std::string gameMode() {
    const GameModeBaseDriver* const driver = GameModeManager::getCurrentGameMode();
    return driver ? driver->object().name : "UnKnown";
}

bool isInGame() { return GameModeManager::getCurrentGameMode(); }

// Null when there are no pockets; of equally near ones the first in the list wins.
PocketListener* getNearestPocketFrom(Vec3 position, const std::vector<Ref<PocketListener>>& pockets) {
    const auto nearest = std::ranges::min_element(pockets, {}, [&](const Ref<PocketListener>& pocket) {
        return squaredLength(pocket->pocketCenter() - position);
    });
    return nearest == pockets.end() ? nullptr : nearest->get();
}

std::string formatCurrencyAmount(long long amount) {
    std::string text = formatNumber(amount, "N0");
    // The length includes signs and separators: "999,999" has 7 units and stays, "1,000,000" has 9
    // and is shortened.
    return utf16Length(text) < 8 ? text : toBigRounded(amount, "N1");
}

}  // namespace PoolUtils
