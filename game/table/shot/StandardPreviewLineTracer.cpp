/*
 * Follows a shot from contact to contact with sphere casts and stores a straight segment for each
 * kind of line. `trace` casts one segment, stores it and hands a hit to `addConnections`, which
 * calls `trace` again for the balls that move on. Only aim, target and kick lines lead to further
 * ones, so the recursion ends, at the latest after aim, kick, target and one more. The result
 * lives in `lines`, which the next public `trace` overwrites.
 */
#include "game/table/shot/StandardPreviewLineTracer.h"

#include <algorithm>

#include "engine/queries/Queries.h"
#include "game/core/maths/MathUtil.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PoolBall.h"

namespace {

using Type = PreviewLineType;

constexpr float radius = PoolUtils::BALL_RADIUS;
constexpr float longestCast = 3;
constexpr float depthInPocket = 0.07f;  // a line ends so far inside

// Where a kind of line is stored and which setting limits it. Without a place the line is dropped;
// without a setting it may reach `longestCast`.
struct Kind {
    std::optional<StandardPreviewLineSegmentData> StandardPreviewLineData::*place;
    float PreviewLineConfig::*length;
};
const Kind& kindOf(Type type) {
    using Data = StandardPreviewLineData;
    using Lengths = PreviewLineConfig;
    // Indexed by the enum's value, so the entries must keep the order of `PreviewLineType`.
    static constexpr Kind kinds[] = {{&Data::aimLine, nullptr},
                                     {&Data::cueballDeflectionLine, &Lengths::cueBallLineLength},
                                     {&Data::targetLine, &Lengths::targetLineLength},
                                     {&Data::kickLine, &Lengths::kickLineLength},
                                     {&Data::bankLine, &Lengths::bankLineLength},
                                     {&Data::caromLine, &Lengths::caromLineLength},
                                     {&Data::comboLine, &Lengths::comboLineLength},
                                     {nullptr, nullptr}};
    return kinds[static_cast<std::size_t>(type)];
}

// These three are asked only about aim, target and kick lines, so whatever is not a target line
// belongs to the cue ball.
Type lineAfterBall(Type type) { return type == Type::TargetLine ? Type::ComboLine : Type::TargetLine; }
Type deflectionOf(Type type) { return type == Type::TargetLine ? Type::CaromLine : Type::CueballDeflectionLine; }
Type lineAfterCushion(Type type) {
    return type == Type::AimLine ? Type::KickLine : type == Type::TargetLine ? Type::BankLine : Type::UnKnown;
}

// Along the tangent of the contact, on the side to which the ball was moving.
Vec3 reboundDirection(Vec3 incident, Vec3 targetNormal) {
    // For a normal of (-0.6, 0, -0.8) the tangent is (-0.8, 0, 0.6). A ball moving along (0, 0, 1)
    // has a dot product of 0.6 with it and keeps that side; a negative one would flip it.
    const Vec3 tangent = normalize(cross(Vec3::up(), flatten(targetNormal)));
    return dot(tangent, flatten(incident)) >= 0 ? tangent : -tangent;
}

}  // namespace

void StandardPreviewLineData::setSegmentData(const StandardPreviewLineSegmentData& line) {
    if (const auto place = kindOf(line.previewLineType).place) this->*place = line;
}

float StandardPreviewLineTracer::getLineDistance(Type type) const {
    const auto length = kindOf(type).length;
    return length ? config.*length : longestCast;
}

const StandardPreviewLineData& StandardPreviewLineTracer::trace(const Ray& ray) {
    lines = {};
    trace(ray, Type::AimLine, nullptr);
    return lines;
}

// The cue ball, once it is hit itself, and a ball that vanishes only show their direction.
void StandardPreviewLineTracer::trace(const Ray& ray, Type type, BallListener* ball) {
    // `ball` is the struck ball whose line begins here, and null for lines that go on from a
    // contact. A stub is one radius long and skips the cast, so nothing follows from it.
    const bool isCueBall = ball && ball->poolBall->isCueBall();
    const bool isStub = isCueBall || (ball && ball->poolBall->isDeadBall());
    const float length = isStub ? radius : getLineDistance(type);
    const Hit hit = isStub ? Hit() : sphereCast(ray.origin, radius, ray.direction, length, ballsAndCushions);
    StandardPreviewLineSegmentData line{.lineSegment = {ray.origin, ray.at(length)},
                                        .ballListener = type == Type::TargetLine && !isCueBall ? ball : nullptr,
                                        .previewLineType = type,
                                        .hitPoint = {}};
    if (hit) {
        // The cast reports the point of contact, while lines follow the ball's middle, which is
        // one radius away along the normal.
        line.lineSegment.endingPoint = getCollisionPt(ray.origin, hit.point + hit.normal * radius);
        line.hitPoint = hit.point;
    }
    lines.setSegmentData(line);
    if (hit) addConnections(line, ray.direction, hit);
}

// A pocket on the way ends the line.
Vec3 StandardPreviewLineTracer::getCollisionPt(Vec3 start, Vec3 end) const {
    const Vec3 direction = normalize(end - start);
    const float length = distance(start, end);
    const Hit pocket = sphereCast(start, radius, direction, length, GameLayers::Pockets_Layer_Mask);
    // A pocket met after 0.5 m ends a line of 1 m at 0.57 m. A line of 0.55 m keeps its length,
    // since the depth may not carry it past its own end.
    return pocket ? start + direction * std::min(pocket.distance + depthInPocket, length) : end;
}

void StandardPreviewLineTracer::addConnections(const StandardPreviewLineSegmentData& line, Vec3 direction,
                                               const Hit& hit) {
    const Type type = line.previewLineType;
    if (type != Type::AimLine && type != Type::TargetLine && type != Type::KickLine) return;
    const Vec3 end = line.lineSegment.endingPoint;
    BallListener* const ball = hit.collider->getComponent<BallListener>();
    if (!ball) {
        // Both vectors are flattened so that a sloping cushion face can't send the line up or
        // down. The normal is shorter after that and needs its unit length back for the
        // reflection.
        const Vec3 reflected = reflect(flatten(direction), normalize(flatten(hit.normal)));
        return trace({end, reflected}, lineAfterCushion(type), nullptr);
    }
    // The struck ball leaves from its own middle, along the line from the other ball's middle
    // through the contact.
    trace({ball->poolBall->position(), flatten(hit.point - end)}, lineAfterBall(type), ball);
    // A dead ball still gets its stub above, but the ball that hit it gets no deflection.
    if (!ball->poolBall->isDeadBall())
        trace({end, reboundDirection(direction, hit.normal)}, deflectionOf(type), nullptr);
}
