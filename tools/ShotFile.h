// Reads a shot from JSON, runs it, and writes its outcome as JSON. Numbers are the raw 64-bit integers of Fix64.
#pragma once
#include <nlohmann/json.hpp>

#include "game/table/physics/simulation/PoolPhysicsSimulator.h"

namespace shotfile {

using Json = nlohmann::ordered_json;

// Turns the JSON of one shot into the simulator's parameters, and the reports of the run back into
// JSON. Small converters build up from raw integers to vectors, balls and the table, and
// toParameters joins them. After the run, describeOutcome splits the reports: periodic ones feed
// the digest and the trace, the others become short entries of the summary. Numbers stay raw
// integers both ways, so no rounding comes between file and simulation. A missing key or a
// fractional number ends the reading with an exception.
inline Fix64 toFix64(const Json& json) {
    if (!json.is_number_integer()) throw std::invalid_argument("expected a raw integer instead of " + json.dump());
    return Fix64::fromRaw(json.get<std::int64_t>());
}
inline FVector3 toVector(const Json& json) {
    return {toFix64(json.at("x")), toFix64(json.at("y")), toFix64(json.at("z"))};
}
inline std::vector<FVector3> toVectors(const Json& json) {
    std::vector<FVector3> vectors;
    for (const Json& vector : json) vectors.push_back(toVector(vector));
    return vectors;
}
inline SerializablePoolTableBody toTable(const Json& json) {
    return {toVectors(json.at("boundaryLine")), toVectors(json.at("pocketPositions")),
            toFix64(json.at("pocketRadius"))};
}
inline BallBody toBall(const Json& json) {
    const Json& q = json.at("rotation");
    const FQuat rotation{toFix64(q.at("x")), toFix64(q.at("y")), toFix64(q.at("z")), toFix64(q.at("w"))};
    auto ball = std::make_shared<PoolBallPhysicsBody>(toVector(json.at("position")), rotation, json.at("id"));
    ball->pocketId = json.at("pocketId");
    // The file has no flag of its own for this: pocketId 0 or above means pocketed, and a negative
    // one leaves the ball on the table.
    ball->isInPocket = ball->pocketId >= 0;
    return ball;
}

inline PoolPhysicsSimulatorParameters toParameters(const Json& shot) {
    PoolPhysicsSimulatorParameters parameters;
    const Json& strike = shot.at("impulse");
    parameters.fImpulse = {toVector(strike.at("point")), toVector(strike.at("impulse")),
                           toFix64(strike.at("shotSpinPower"))};
    for (const Json& ball : shot.at("balls")) parameters.simBalls.push_back(toBall(ball));
    parameters.poolTablePhysicsBody = std::make_shared<PoolTablePhysicsBody>(toTable(shot.at("table")));
    // The ring is optional; without the key no extra force is added.
    if (shot.contains("trapRing")) {
        const Json& ring = shot.at("trapRing");
        parameters.miscForces.push_back(
            std::make_shared<FNoStopForce>(toVector(ring.at("pointOfOrigin")), toFix64(ring.at("radius"))));
    }
    const int steps = shot.at("stepsPerReport");
    // Checked before the division below, so that no speed of zero or less reaches the simulator.
    if (steps < 1) throw std::invalid_argument("stepsPerReport is below 1");
    // A tenth of `steps` with 32 fractional bits. Adding 9 first rounds up: 1 step gives 429496730
    // rather than 429496729, so ten times the speed never falls short of `steps`. Where the tenth
    // is exact, as with 5 steps, it stays exact.
    parameters.playbackSpeed = Fix64::fromRaw(((std::int64_t{steps} << 32) + 9) / 10);
    return parameters;
}

inline Json toJson(const FVector3& v) { return {{"x", v.x.raw()}, {"y", v.y.raw()}, {"z", v.z.raw()}}; }
inline Json toJson(const BallMechanicalData& ball) {
    const FQuat& q = ball.rotation;
    return {{"id", ball.id},
            {"pocketId", ball.pocketId},
            {"position", toJson(ball.position)},
            {"rotation", {{"x", q.x.raw()}, {"y", q.y.raw()}, {"z", q.z.raw()}, {"w", q.w.raw()}}},
            {"outOfTable", ball.outOfTable}};
}

// Gives 19 numbers a ball: three for the position, four for the rotation, then three each for both
// velocities and both accelerations. The digest depends on this order, so a change here makes old
// digests useless for comparison.
inline std::vector<std::int64_t> motionOf(const PoolBallPhysicsBody& ball) {
    std::vector<std::int64_t> values;
    const auto add = [&](const FVector3& v) { values.insert(values.end(), {v.x.raw(), v.y.raw(), v.z.raw()}); };
    add(ball.position);
    const FQuat& q = ball.rotation;
    values.insert(values.end(), {q.x.raw(), q.y.raw(), q.z.raw(), q.w.raw()});
    for (const FVector3& v : {ball.linearVelocity, ball.angularVelocity, ball.linearAccel, ball.angularAccel}) add(v);
    return values;
}

// 64-bit FNV-1a over whole numbers, lowest byte first.
class Digest {
public:
    void add(std::int64_t value) {
        // Eight bytes go in for each number, zero ones too. The mask cuts off the sign bits that
        // the shift of a negative number brings in, and the product wraps at 64 bits because the
        // hash is unsigned.
        for (int shift = 0; shift < 64; shift += 8) hash = (hash ^ (value >> shift & 0xFF)) * 0x100000001b3;
    }
    std::string text() const {
        // Sixteen digits and the closing zero. Leading zeros are printed, so each digest has the
        // same length.
        char digits[17];
        std::snprintf(digits, sizeof digits, "%016llx", static_cast<unsigned long long>(hash));
        return digits;
    }

private:
    // The usual start of 64-bit FNV-1a; with another one no digest would match earlier ones.
    std::uint64_t hash = 0xcbf29ce484222325;
};

struct Outcome {
    Json summary;             // what `tools/shot` prints
    std::vector<Json> trace;  // the periodic reports
};

// What the outcome shows of a report; null for a periodic one.
inline Json describeReport(const SimProgress& report) {
    const auto entry = [&](const char* kind) {
        return Json{{"kind", kind}, {"id", report.id}, {"time", report.timeElapsed.raw()}};
    };
    if (const auto* collision = dynamic_cast<const SimCollision*>(&report)) {
        Json json = entry("collision");
        // Both lists are set up even if one gets no hits, so a reader finds an empty array instead
        // of a missing key.
        json["ballBall"] = Json::array();
        json["ballRail"] = Json::array();
        for (const auto& hit : collision->ballBallCollisionResults)
            json["ballBall"].push_back({hit.simCollisionResult.ball1->id, hit.simCollisionResult.ball2->id});
        for (const auto& hit : collision->ballTableCollisionResults)
            json["ballRail"].push_back({hit.simCollisionResult.ball->id, hit.simCollisionResult.railId});
        return json;
    }
    if (const auto* pocketed = dynamic_cast<const SimBallPocketed*>(&report)) {
        Json json = entry("pocketed");
        json["ball"] = pocketed->pocketBall.simBall->id;
        json["pocket"] = pocketed->pocketInd;
        return json;
    }
    if (const auto* jumped = dynamic_cast<const SimBallJumpedOutOfTable*>(&report)) {
        Json json = entry("offTable");
        json["ball"] = jumped->jumpedBall.simBall->id;
        return json;
    }
    if (dynamic_cast<const SimExternalForceApplied*>(&report)) return entry("externalForce");
    if (dynamic_cast<const SimComplete*>(&report)) return entry("complete");
    // describeOutcome keeps periodic reports away from here, so a null in its list stands for a
    // kind of report that has no branch above.
    return {};
}

inline Outcome describeOutcome(const Json& shot, const SimProgressList& reports,
                               const PoolPhysicsSimulator& simulator) {
    Outcome outcome;
    Digest digest;
    Json others = Json::array(), balls = Json::array();
    for (const auto& report : reports) {
        // Events go to the summary in the order of the reports. They don't enter the digest, which
        // covers the periodic states alone.
        const auto* periodic = dynamic_cast<const SimPeriodicUpdate*>(report.get());
        if (!periodic) {
            others.push_back(describeReport(*report));
            continue;
        }
        // Id and time count too, so the same motion reported at other times gives another digest.
        digest.add(report->id);
        digest.add(report->timeElapsed.raw());
        Json states = Json::array();
        for (const auto& ball : periodic->balls) {
            // The same values go into the digest and the trace, so when two digests differ, the
            // traces show where.
            const auto values = motionOf(*ball.progressReportingSimBall);
            for (const std::int64_t value : values) digest.add(value);
            states.push_back(values);
        }
        outcome.trace.push_back({{"id", report->id}, {"time", report->timeElapsed.raw()}, {"balls", states}});
    }
    for (const BallMechanicalData& ball : simulator.ballsMechanicalData()) balls.push_back(toJson(ball));
    outcome.summary = {
        {"name", shot.at("name")}, {"steps", simulator.steps()}, {"periodicReports", outcome.trace.size()},
        {"digest", digest.text()}, {"reports", others},          {"balls", balls}};
    return outcome;
}

}  // namespace shotfile
