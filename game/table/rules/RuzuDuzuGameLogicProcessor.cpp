/*
 * Sorts a pocketed ball into combination, carom, kick or bank by reading the recorded collisions
 * of a shot in the order they happened. The combination and carom tests share one search for the
 * last ball contact before the pot, and the kick and bank tests look for a rail contact and a cue
 * ball contact in the right order. The cushion test works apart from these: it walks the log once
 * and builds records of the cue ball's rail contacts as it goes. Nothing is kept between calls,
 * but pockets and rails are looked up through the running match.
 */
#include "game/table/rules/RuzuDuzuGameLogicProcessor.h"

#include <algorithm>
#include <optional>
#include <set>

#include "game/table/driver/PoolEngineManager.h"
#include "game/table/driver/RailHighlighter.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/RuzuDuzuGameManager.h"

namespace {

using Nodes = RuzuDuzuGameLogicProcessor::Nodes;
using BallHitBall = BallCollisionEventRecorder::BallHitBallEvent;
using BallHitRail = BallCollisionEventRecorder::BallHitRailEvent;
using BallHitPocket = BallCollisionEventRecorder::BallHitPocketEvent;

constexpr int cueBall = RuzuDuzuGameLogic::cueBallId;

// Null when the node is another kind of event, so callers test the result before use. The pointer
// is valid only as long as the node is.
template<class E>
const E* as(const std::shared_ptr<const BallCollisionEventRecorder::Node>& node) {
    return dynamic_cast<const E*>(node.get());
}

// Null while no manager is registered or the manager has no engine.
PoolEngineManager* engine() {
    const RuzuDuzuGameManager* manager = RuzuDuzuGameManager::instance();
    return manager ? manager->poolEngineManager.get() : nullptr;
}

// Needs an engine. `isAwayFromPocket` tests for one first, and `isCushionShot` returns before it
// calls any helper that gets here.
bool isNearPocket(const FVector3& position, int pocketId) {
    return engine()->getPocket(pocketId)->isNear(position.to<Vec3>());
}
// False without an engine, so `isBankShot` and `isKickShot` then find nothing.
bool isAwayFromPocket(const FVector3& position, int pocketId) { return engine() && !isNearPocket(position, pocketId); }

bool touchedEachOther(const std::shared_ptr<const BallCollisionEventRecorder::Node>& node, int ball1, int ball2) {
    const auto* contact = as<BallHitBall>(node);
    return contact && contact->containsBall(ball1) && contact->containsBall(ball2);
}
// Starting from the end is allowed and gives the end again, which lets callers pass on a failed
// search unchecked.
auto firstContact(const Nodes& events, int ball1, int ball2, Nodes::const_iterator from) {
    return std::find_if(from, events.end(), [&](const auto& node) { return touchedEachOther(node, ball1, ball2); });
}
bool wasTouchedByCueBall(const Nodes& events, int ballId) {
    return firstContact(events, ballId, cueBall, events.begin()) != events.end();
}

// Whether an object ball was the last that touched this one before it dropped.
bool wasSentInByObjectBall(const Nodes& events, int pocketedBallId) {
    if (pocketedBallId == cueBall) return false;
    const auto pot = std::ranges::find_if(events, [&](const auto& node) {
        const auto* pocketed = as<BallHitPocket>(node);
        return pocketed && pocketed->ball.id == pocketedBallId;
    });
    if (pot == events.end()) return false;
    // The reversed iterator begins just before the pot, so contacts after the drop don't count.
    // With the cue ball on 3, then 3 on 5, then 5 pocketed, the search for 5 stops at 3 on 5. The
    // other ball is 3, not the cue ball, so the result is true.
    const auto last = std::find_if(std::reverse_iterator(pot), events.rend(), [&](const auto& node) {
        const auto* contact = as<BallHitBall>(node);
        return contact && contact->containsBall(pocketedBallId);
    });
    return last != events.rend() && as<BallHitBall>(*last)->getOtherBall(pocketedBallId) != cueBall;
}

// Whether a ball that leaves the rail can go to the pocket.
bool railFacesPocket(int railId, int pocketId) {
    const auto& rails = engine()->railHighlighters;
    const Vec3 center = engine()->getPocket(pocketId)->pocketCenter();
    // On a table without highlighters every rail counts as facing the pocket.
    return rails.empty() || std::ranges::any_of(rails, [&](const Ref<RailHighlighter>& rail) {
               return rail->railId == railId && rail->isFacing(center);
           });
}

// The cue ball off one rail, and every ball that was set moving after it.
struct CueballCollisionRecord {
    int railId;
    FVector3 position;
    // Empty until the cue ball hits a ball after this rail. From then on the cue ball is in it
    // too.
    std::set<int> collidedBalls;

    // The first contact must involve the cue ball, and later ones must share a ball with the set.
    // The cue ball on 4 gives {cue ball, 4}, then 4 on 7 adds 7, while 2 on 9 is refused.
    bool takes(const BallHitBall& contact) {
        const bool isLinked = collidedBalls.empty() ? contact.containsBall(cueBall)
                                                    : collidedBalls.contains(contact.ball.id) ||
                                                          collidedBalls.contains(contact.hitBallId);
        if (isLinked) collidedBalls.insert({contact.ball.id, contact.hitBallId});
        return isLinked;
    }
    // The cue ball is ruled out by name because it is a member of its own set.
    bool isKickShot(const BallHitPocket& pot) const {
        return pot.ball.id != cueBall && collidedBalls.contains(pot.ball.id) && !isNearPocket(position, pot.pocketId) &&
               railFacesPocket(railId, pot.pocketId);
    }
};

// A rail hit counts only for a ball that ends up in `pocketed`, and the rail is judged against the
// pocket that ball fell into.
bool isBankIntoPocket(const BallHitRail& contact, const std::vector<PocketedBall>& pocketed) {
    const auto pot = std::ranges::find(pocketed, contact.ball.id, &PocketedBall::ballId);
    return pot != pocketed.end() && railFacesPocket(contact.railId, pot->pocketId) &&
           !isNearPocket(contact.ball.position, pot->pocketId);
}

}  // namespace

bool RuzuDuzuGameLogicProcessor::isComboShot(const Nodes& events, int pocketedBallId) {
    return wasSentInByObjectBall(events, pocketedBallId) && !wasTouchedByCueBall(events, pocketedBallId);
}
// Differs from a combination only in the cue ball's touch, so no pot is both. If the cue ball hits
// 5, and 5 glances off 3 and drops, the last contact is with 3 and this is a carom.
bool RuzuDuzuGameLogicProcessor::isCaromShot(const Nodes& events, int pocketedBallId) {
    return wasSentInByObjectBall(events, pocketedBallId) && wasTouchedByCueBall(events, pocketedBallId);
}

bool RuzuDuzuGameLogicProcessor::isBankShot(const Nodes& events, int pocketedBallId, int pocketId) {
    if (pocketedBallId == cueBall) return false;
    const std::set<int>& farRails = PocketListener::nonAdjacentRailsForPocket.at(pocketId);
    // Rail hits before the cue ball's first touch are skipped. Without such a touch the range is
    // empty and the answer is false.
    const auto hit = firstContact(events, pocketedBallId, cueBall, events.begin());
    return std::any_of(hit, events.end(), [&](const auto& node) {
        const auto* rail = as<BallHitRail>(node);
        return rail && rail->ball.id == pocketedBallId && farRails.contains(rail->railId) &&
               isAwayFromPocket(rail->ball.position, pocketId);
    });
}

bool RuzuDuzuGameLogicProcessor::isKickShot(const Nodes& events, int pocketedBallId, int pocketId) {
    if (pocketedBallId == cueBall) return false;
    const auto offRail = std::ranges::find_if(events, [&](const auto& node) {
        const auto* rail = as<BallHitRail>(node);
        return rail && rail->ball.id == cueBall && isAwayFromPocket(rail->ball.position, pocketId);
    });
    // If no rail contact was found, `offRail` is the end and the search from there fails, so the
    // answer is false.
    return firstContact(events, pocketedBallId, cueBall, offRail) != events.end();
}

// The order decides when several fit: a ball that meets both the kick and the bank test is
// reported as a kick.
PocketCongratulateType RuzuDuzuGameLogicProcessor::kindOfPot(const Nodes& events, PocketedBall pot) {
    if (isComboShot(events, pot.ballId)) return PocketCongratulateType::COMBO;
    if (isCaromShot(events, pot.ballId)) return PocketCongratulateType::CAROM;
    if (isKickShot(events, pot.ballId, pot.pocketId)) return PocketCongratulateType::KICK;
    if (isBankShot(events, pot.ballId, pot.pocketId)) return PocketCongratulateType::BANK;
    return PocketCongratulateType::NONE;
}

bool RuzuDuzuGameLogicProcessor::isCushionShot(const Nodes& allCollisionEvents,
                                               const std::vector<PocketedBall>& pocketedDuringShot) {
    // The helpers below use the engine unchecked, so this return must stay ahead of them.
    if (pocketedDuringShot.empty() || !engine()) return true;
    std::vector<CueballCollisionRecord> cueBallRails;  // the latest first
    for (const auto& node : allCollisionEvents) {
        if (const auto* rail = as<BallHitRail>(node)) {
            if (rail->ball.id == cueBall) {
                // Put in front, so that the next ball contact is offered to the latest rail first.
                cueBallRails.insert(cueBallRails.begin(), {rail->railId, rail->ball.position, {}});
            } else if (isBankIntoPocket(*rail, pocketedDuringShot)) {
                return true;
            }
        } else if (const auto* contact = as<BallHitBall>(node)) {
            // Run for its side effect: the first record that takes the contact ends the search,
            // and older ones don't see it. After rail A, cue ball on 4, rail B and cue ball on 5,
            // a contact of 4 with 7 is refused by B and goes to A.
            std::ranges::find_if(cueBallRails, [&](auto& record) { return record.takes(*contact); });
        } else if (const auto* pot = as<BallHitPocket>(node)) {
            if (std::ranges::any_of(cueBallRails, [&](const auto& record) { return record.isKickShot(*pot); }))
                return true;
        }
    }
    return false;
}
