// The computer's searches, on small layouts of the real table. Pockets 0 to 2 lie along one long rail, 3 to 5 along the
// other.
#include "engine/base/Random.h"
#include "game/table/ai/search/PhysicsSimUtils.h"
#include "game/table/ai/search/PoolAICalculator.h"
#include "game/table/physics/BallListener.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameLogic.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"
#include "tests/game/table/driver/TableMatch.h"

using namespace PhysicsSimUtils;

namespace {

using Layout = std::map<int, Vec2>;  // x and z by ball; the others are down
// The second coordinate of a Vec2 becomes z, as y is the height.
Vec3 onTable(Vec2 place) { return {place.x, 0.035f, place.y}; }

// The first player is to shoot, and has the solids.
class Search : public TableMatch {
protected:
    // Brings the match to an ordinary turn: past the break, the cue ball where it lies and the
    // types of ball given out. Planned misses are switched off, so that a test which wants them
    // must ask.
    Search() {
        sharedRandom().seed(1);
        setUp("table/Engine8Ball", "match-1");
        startTurn();
        engine->gameState()->setInBreak(false);
        engine->gameState()->cueBallInHand = false;
        AightRuzuDuzuGameLogic::gameState()->playersHasBallType = true;
        shooter().setIsStripes(false);
        missKicksAndBanks(false);
    }

    static AightRuzuDuzuPlayer& shooter() { return *AightRuzuDuzuPlayer::mainPlayer(); }
    // Each chance is either 0 or 100 percent, so no draw can change the outcome. The whole bot
    // configuration is replaced, not only these chances.
    static void missKicksAndBanks(bool misses) {
        const std::vector<int> pcts(4, misses ? 100 : 0);
        shooter().botConfig = std::make_shared<MatchBotConfig>();
        shooter().botConfig->aiRulesConfig.bankShotMissPcts = pcts;
        shooter().botConfig->aiRulesConfig.kickShotConfig = {pcts, pcts};
    }

    // Puts every ball where the layout says and returns a new context made from that state.
    // Calling it again moves the same balls, so an older context no longer describes the table,
    // except for what both layouts share.
    AICalcContextPtr lay(Layout layout) {
        // An insert changes nothing if the layout already has ball 8, so a test can place the
        // black itself.
        layout.insert({8, {-1.15f, 0.3f}});  // out of the way
        for (const Ref<PoolBall>& ball : engine->poolBalls) {
            const bool isUp = layout.contains(ball->id);
            // Balls that are down lie below the table, each at a z of its own, so that they
            // neither touch one another nor stand in the way.
            const Vec3 place = isUp ? onTable(layout.at(ball->id)) : Vec3{0, -1, static_cast<float>(ball->id)};
            ball->setMechanicalData({ball->id, isUp ? -1 : 4, FVector3::from(place), ball->fRotation()});
        }
        return engine->aiManager->makeContext(std::make_shared<CalcQuery>(RuzuDuzuPlayer::mainPlayer()));
    }
    // So far from a pocket, on the line to the middle of the table.
    Vec2 before(int pocket, float way) const {
        // A larger way is further from the pocket: before(2, 0.9f) and before(2, 0.4f) are in one
        // line with pocket 2, half a unit apart. A way of 0 is the target itself.
        const Vec3 target = engine->getPocket(pocket)->target();
        return Vec2{target.x, target.z} - normalize(Vec2{target.x, target.z}) * way;
    }

    // The workers run tasks immediately in this fixture, so one frame is enough. A search that is
    // still not finished throws, which names the trouble instead of hanging the test.
    template<class T>
    T await(const Task<T>& search) {
        frames();
        if (search.status() != TaskStatus::finished) throw Exception("A search has to end within a frame of a test");
        return search.toPromise().value();
    }
    TrialVerdict verdictOn(const ShotPtr& shot, const AICalcContextPtr& context) {
        return await(doesShotPocketValidBalls(shot, context->shotContext));
    }
    // A pot that comes about as a wild shot does not count.
    bool potsAtSomeForce(const ShotPtr& shot, const AICalcContextPtr& context) {
        const PocketedShotPtr pot =
            await(checkIfShotCanPocketAtDifferentPower(shot, context->shotContext)).pocketedShot;
        return pot && !pot->isAWildShot();
    }
    // The place is where the cue ball is aimed, not where the object ball is to go.
    static ShotPtr shotAt(const AICalcContextPtr& context, Vec2 place, float force) {
        const ShotPtr shot = context->makeShot(onTable(place), ShotType::Straight);
        shot->setShotImpulse(force, true);
        return shot;
    }
    const PoolAICalculator& calculator() const { return engine->aiManager->aiCalculator(); }
};

}  // namespace

TEST_F(Search, GeometrySeesThePotsThatAreThere) {
    const Vec2 side = before(1, 0);
    const struct {
        const char* name;
        Layout layout;
        int pocket;
        // Empty means that there is no pot. The search then still returns a shot, but one of type
        // Unknown, and possibleShots stays empty.
        std::optional<ShotType> found;  // for ball 1 and that pocket
        bool underCushionRule = false;
    } cases[] = {
        {"in line", {{0, before(2, 0.9f)}, {1, before(2, 0.4f)}}, 2, ShotType::Straight},
        {"the cushion rule", {{0, before(2, 0.9f)}, {1, before(2, 0.4f)}}, 2, {}, true},
        {"a cut backwards", {{0, before(2, 0.2f)}, {1, before(2, 0.6f)}}, 2, {}},
        {"a stripe before the pocket", {{0, before(2, 1.1f)}, {1, before(2, 0.8f)}, {9, before(2, 0.5f)}}, 2, {}},
        {"a stripe in the way", {{0, before(2, 1.1f)}, {9, before(2, 0.8f)}, {1, before(2, 0.4f)}}, 2, {}},
        {"a solid in the way", {{0, before(2, 1.1f)}, {2, before(2, 0.8f)}, {1, before(2, 0.4f)}}, 2, ShotType::Combo},
        {"the side pocket from in front", {{0, before(1, 0.8f)}, {1, before(1, 0.3f)}}, 1, ShotType::Straight},
        {"the side pocket along its rail", {{0, {1, side.y * 0.9f}}, {1, {0.7f, side.y * 0.92f}}}, 1, {}},
    };
    // The same place in the line can help or hinder. A stripe at 0.8 between the cue ball at 1.1
    // and ball 1 at 0.4 leaves no pot, while a solid there belongs to the shooter and makes a
    // combination. In the backward cut the cue ball, at 0.2, is nearer to the pocket than the ball
    // at 0.6.
    for (const auto& [name, layout, pocket, found, underCushionRule] : cases) {
        SCOPED_TRACE(name);
        const auto context = lay(layout);
        // One pocket and one ball are left to search, so there can be one possible shot or none.
        context->targets = {engine->getPocket(pocket)};
        context->targetPoolBalls = {engine->getBallById(1)};
        context->shotContext->playCushionShot = underCushionRule;
        const ShotPtr best = calculator().findBestShot(*context);
        EXPECT_EQ(best->shotType, found.value_or(ShotType::Unknown));
        EXPECT_EQ(context->shotContext->possibleShots.size(), found ? 1u : 0u);
        // The geometry only proposes; here the simulation has to confirm that the ball really
        // drops.
        if (found) EXPECT_TRUE(potsAtSomeForce(best, context));
        // A search must leave every ball cast again, or the next one would not see it.
        for (const Ref<PoolBall>& ball : engine->poolBalls) EXPECT_TRUE(ball->isCast());
    }
}

TEST_F(Search, WithBallInHandItLinesUpBehindABall) {
    // Set before lay, so that the context is made with the ball in hand.
    engine->gameState()->cueBallInHand = true;
    const auto context = lay({{0, {-1, 0}}, {1, before(2, 0.3f)}, {9, before(2, 0.65f)}});
    context->targets = {engine->getPocket(2)};
    // The place is drawn at random, hence the twenty tries. 0.0699 is a hair under 0.07, twice the
    // height of a ball's centre, so the cue ball may touch a ball but not overlap it.
    for (int draw = 0; draw < 20; ++draw) {
        const ShotPtr shot = calculator().findBestShot(*context);
        for (const int id : {1, 9})
            EXPECT_GT(distance(shot->cueBallPosition, engine->getBallById(id)->position()), 0.0699f);
        EXPECT_TRUE(potsAtSomeForce(shot, context));
    }
}

TEST_F(Search, AimsPastTheNearestBallOrRoundWhatHidesOne) {
    // Ball 9 is only 0.04 off the line from the cue ball to ball 1, less than the 0.07 at which
    // balls touch, so the straight way is blocked but a slightly turned one is open.
    const auto context = lay({{0, {-0.5f, 0}}, {9, {0, 0.04f}}, {1, {0.5f, 0}}});
    EXPECT_FALSE(PoolAICalculator::getBallBeingAimedAt(*calculator().findDefaultShot(*context, true)));

    const PoolBall& hidden = *engine->getBallById(1);
    const auto direction = PoolAICalculator::getValidDirectionToAimAtBall(hidden, context->initialCueBallPosition);
    ASSERT_TRUE(direction);
    // The direction is relative to the cue ball, so it is added to its position to get a point to
    // aim at.
    const ShotPtr round = context->makeShot(context->initialCueBallPosition + *direction, ShotType::Unknown);
    EXPECT_EQ(PoolAICalculator::getBallBeingAimedAt(*round), hidden.listener.get());

    // Now ball 9 stands on the line and just 0.2 away, and covers ball 1 completely. The old
    // context still serves, because the cue ball lies in the same place in both layouts.
    lay({{0, {-0.5f, 0}}, {9, {-0.3f, 0}}, {1, {0.5f, 0}}});
    EXPECT_FALSE(PoolAICalculator::getValidDirectionToAimAtBall(hidden, context->initialCueBallPosition));
}

TEST_F(Search, JudgesATrialByTheRules) {
    // All three are on the line to side pocket 1, so a straight shot from the first drives a ball
    // at either of the others towards the pocket.
    const Vec2 behind = before(1, 0.6f), near = before(1, 0.2f), jaws = before(1, 0.02f);
    const struct {
        const char* name;
        int ball;
        Vec2 cueBall, place;
        float force;
        // A pot and a foul are separate: if the cue ball follows a solid into the pocket, both are
        // true. With the black that same accident counts as no pot at all.
        bool pots, isFoul, isOnBlack = false;
    } cases[] = {
        {"a pot needs no cushion", 1, behind, near, 0.2f, true, false},
        {"nothing reaches a cushion", 1, {0, 0}, {0.15f, 0}, 0.05f, false, true},
        {"a ball does", 1, {0.5f, 0}, {0.8f, 0}, 0.4f, false, false},
        {"no ball is hit", 1, {-1, 0}, {1, 0}, 0.04f, false, true},
        {"a stripe", 9, behind, near, 0.2f, false, true},
        {"the cue ball follows", 1, behind, jaws, 0.4f, true, true},
        {"the black too early", 8, behind, near, 0.2f, false, true},
        {"the black in the end", 8, behind, near, 0.2f, true, false, true},
        {"the black and the cue ball", 8, behind, jaws, 0.4f, false, true, true},
    };
    for (const auto& [name, ball, cueBall, place, force, pots, isFoul, isOnBlack] : cases) {
        // Set before the context is made. It says that the shooter has only the black left.
        shooter().isBlack = isOnBlack;
        const auto context = lay({{0, cueBall}, {ball, place}});
        const TrialVerdict verdict = verdictOn(shotAt(context, place, force), context);
        EXPECT_EQ(verdict.pocketedShot != nullptr, pots) << name;
        EXPECT_EQ(verdict.isFoul, isFoul) << name;
    }
}

TEST_F(Search, FindsAForceOrLeavesTheShotAsItWas) {
    const auto context = lay({{0, before(1, 0.8f) + Vec2{0.2f, 0}}, {1, before(1, 0.3f)}});
    // Ball 1 is 0.3 from the pocket, and 0.3 + 0.07 = 0.37 is where the centre of the cue ball
    // must be when it touches ball 1 from straight behind. The first shot has the right aim and
    // too little force; the second is aimed elsewhere, and no force can help it.
    const ShotPtr tooSoft = shotAt(context, before(1, 0.37f), 0.05f), wide = shotAt(context, {0.7f, 0}, 0.05f);
    tooSoft->targetBall = wide->targetBall = engine->getBallById(1);
    EXPECT_TRUE(await(checkIfShotCanPocketAtDifferentPower(tooSoft, context->shotContext)).pocketedShot);
    const float found = tooSoft->shotImpulse;
    await(alterShotToSinkBallWithMinForce(context->shotContext, tooSoft, false));
    // The first search is content with a force that pots; this one goes on to a smaller force,
    // which must still pot.
    EXPECT_LT(tooSoft->shotImpulse, found);
    EXPECT_TRUE(verdictOn(tooSoft, context).pocketedShot);

    EXPECT_FALSE(await(checkIfShotCanPocketAtDifferentPower(wide, context->shotContext)).pocketedShot);
    // A search that fails must put the old force back, so the comparison is exact.
    EXPECT_EQ(wide->shotImpulse, 0.05f);

    // The force of 1 is only a start. What counts is that the cue ball comes to rest within 0.02
    // of the point it was aimed at.
    const ShotPtr roll = await(findPowerToMoveCueBallToDesiredPos(context->shotContext, shotAt(context, {0.7f, 0}, 1)));
    EXPECT_LT(distance(finalPosition(*await(runTrial(roll, context->shotContext)), 0), roll->aimPoint()), 0.02f);
}

TEST_F(Search, APlannedMissStaysOutButNotFromTheJaws) {
    // From 0.7 and 0.4 a planned miss can stay out, but a ball 0.05 from the target lies in the
    // jaws and drops all the same.
    for (const auto& [way, drops] : {std::pair(0.7f, false), {0.4f, false}, {0.05f, true}}) {
        for (const bool isWide : {false, true}) {
            if (drops && isWide) continue;
            // The cue ball is moved 0.15 sideways, so that the pot is a cut and not a straight
            // line.
            const auto context = lay({{0, before(2, 1.1f) + Vec2{0, 0.15f}}, {1, before(2, way)}});
            context->targets = {engine->getPocket(2)};
            // The miss is made out of a shot that does pot, so the pot has to be found and tried
            // first.
            const PocketedShotPtr pot = verdictOn(calculator().findBestShot(*context), context).pocketedShot;
            ASSERT_TRUE(pot) << way;
            const ShotPtr miss = await(calculator().alterShotToMissPocket(context, pot, isWide));
            const TrialPtr trial = await(runTrial(miss, context->shotContext));
            EXPECT_EQ(isInPocket(trial->ballsStateAfterShot, 1), drops) << way;
            // A miss must still meet the shooter's own ball first.
            EXPECT_EQ(firstBallHit(*trial), 1) << way;
        }
    }
}

TEST(CushionGeometry, TheFirstAimIsThatOfAMirror) {
    // The cushion is at z = -0.5, so the points are 0.7 and 0.6 away from it. A mirror divides the
    // distance of 1 in x as 7 to 6: 0.5 - 0.7 / 1.3 = -1/26. The bounds lie 7/13 to either side of
    // it, at -15/26 and at 0.5, straight across from the first point.
    const CushionPoints points = getAimPoints({0.5f, 0, 0.2f}, {-0.5f, 0, 0.1f}, {0, 0, 1}, {{}, {1, 1, 0.5f}});
    EXPECT_TRUE(equal(points.aimPoint, {-1 / 26.f, 0, -0.5f}));
    EXPECT_TRUE(equal(points.boundPoint1, {-15 / 26.f, 0, -0.5f}));
    EXPECT_TRUE(equal(points.boundPoint2, {0.5f, 0, -0.5f}));
}

TEST_F(Search, BanksAnOpenBallAndKicksAtAHiddenOne) {
    // Ball 1 lies open in the first layout, so it is banked off a cushion. In the second, ball 9
    // stands between it and the cue ball, so the cue ball itself has to take the cushion.
    const std::pair<ShotType, Layout> cases[] = {
        {ShotType::Bank, {{0, {0.5f, 0.3f}}, {1, {0.3f, -0.2f}}}},
        {ShotType::Kick, {{0, before(2, 1.3f)}, {9, before(2, 0.8f)}, {1, before(2, 0.25f)}}}};
    for (const auto& [kind, layout] : cases) {
        for (const bool misses : {false, true}) {
            SCOPED_TRACE(std::to_string(static_cast<int>(kind)) + (misses ? ", meant to miss" : ""));
            missKicksAndBanks(misses);
            const auto context = lay(layout);
            const ShotPtr shot = await(calculator().getKickOrBankShot(context));
            ASSERT_TRUE(shot);
            EXPECT_EQ(shot->shotType, kind);
            const TrialVerdict verdict = verdictOn(shot, context);
            EXPECT_FALSE(verdict.isFoul);
            // The chance of a miss is 0 or 100 percent, so the pot must be there exactly when no
            // miss was meant. Either way the shot has to be legal.
            EXPECT_EQ(verdict.pocketedShot && !verdict.pocketedShot->isAWildShot(), !misses);
        }
    }
}

TEST_F(Search, SnookeredItStillHitsItsBall) {
    // Ball 9 covers ball 1 from 0.2 away, so the cue ball has no direct way to it.
    const auto context = lay({{0, {-0.6f, 0}}, {9, {-0.4f, 0}}, {1, {0.6f, 0}}});
    const ShotPtr shot = await(calculator().getAnyNonFoulOrFoulShotAsync(context, calculator().findBestShot(*context)));
    ASSERT_TRUE(shot);
    EXPECT_FALSE(verdictOn(shot, context).isFoul);
}

TEST_F(Search, ASafetyLeavesTheBallHidden) {
    int found = 0;
    // Ball 9 moves along with ball 1, always 0.4 further in x, while the cue ball and ball 10 stay
    // where they are.
    for (float x = -0.6f; x < 0.7f; x += 0.1f) {
        const auto context = lay({{0, {-0.8f, 0.3f}}, {1, {x, -0.2f}}, {9, {x + 0.4f, 0}}, {10, {0.2f, 0.35f}}});
        const ShotPtr safety =
            await(calculator().getStrategicallyMissedKickOrBankShot(context, engine->getBallById(1)));
        // Not every layout has a safety. The count below makes sure that at least one had, or the
        // test would pass without checking anything.
        if (!safety) continue;
        ++found;
        const TrialPtr trial = await(runTrial(safety, context->shotContext));
        EXPECT_EQ(firstBallHit(*trial), 1);
        // The table is laid again as the safety left it. A shot straight at ball 1 must then meet
        // another ball first, or none.
        Layout after;
        for (const int id : {0, 1, 9, 10}) after[id] = {finalPosition(*trial, id).x, finalPosition(*trial, id).z};
        EXPECT_NE(PoolAICalculator::getBallBeingAimedAt(*shotAt(lay(after), after[1], 1)),
                  engine->getBallById(1)->listener.get());
    }
    EXPECT_GT(found, 0);
}

TEST_F(Search, EndsWhenItsTimeIsUpOrItIsCancelled) {
    for (const bool isCancelled : {false, true}) {
        const auto context = lay({{0, {0.5f, 0.3f}}, {1, {0.3f, -0.2f}}});
        // Held workers do not start the search until finishWorkers, so the time is up or the
        // cancellation made before any of it has run.
        headless.setWorkers(WorkerMode::held);
        const Task<ShotPtr> search = calculator().getKickOrBankShot(context);
        isCancelled ? context->shotContext->calcQuery->cancel() : headless.run(8.1f);
        headless.finishWorkers();
        // Running out of time is a normal end with no shot. A cancelled search has no result, so
        // its value is not asked for.
        EXPECT_EQ(search.status(), isCancelled ? TaskStatus::cancelled : TaskStatus::finished);
        if (!isCancelled) EXPECT_FALSE(search.toPromise().value());
        search.forget();
        // Set back before the next round, because the other helpers count on immediate workers.
        headless.setWorkers(WorkerMode::immediate);
    }
}

TEST_F(Search, WhichOfTwoShotsIsBetter) {
    using enum ShotType;
    struct Kind {
        ShotType type;
        // The cosine is that of the hit angle, with 1 for a full hit. The way is the distance
        // still to go.
        float cosine, way;
    };
    // The type comes first: a poor straight shot beats an ideal combination or bank. Among
    // straight shots a shorter way can make up for a worse angle, but only so far: at half the
    // distance a cosine of 0.6 beats 0.9, and 0.4 does not.
    const struct {
        Kind one, other;
        bool isBetter;
    } pairs[] = {{{Straight, 0.1f, 2}, {Combo, 1, 0.1f}, true},     {{Bank, 1, 0.1f}, {Straight, 0.1f, 2}, false},
                 {{Straight, 0.9f, 2}, {Straight, 0.8f, 1}, true},  {{Straight, 0.6f, 1}, {Straight, 0.9f, 2}, true},
                 {{Straight, 0.4f, 1}, {Straight, 0.9f, 2}, false}, {{Combo, 0.6f, 1}, {Combo, 0.9f, 2}, true},
                 {{Kick, 0.9f, 1}, {Kick, 0.6f, 2}, false}};
    // A straight shot is measured from its ball to the pocket and the other kinds by their total
    // distance, so the way goes into the field that fits the type.
    const auto shot = [&](Kind kind) {
        ShotInfo made(RuzuDuzuPlayer::mainPlayer(), {}, Vec3::right(), kind.type);
        made.hitAngleCosine = kind.cosine;
        (kind.type == Straight ? made.targetBallToTargetDistance : made.totalDistanceToTarget) = kind.way;
        return made;
    };
    for (const auto& pair : pairs) {
        const ShotInfo other = shot(pair.other);
        // The difference of the pointers is the index of the pair, which tells which one failed.
        EXPECT_EQ(shot(pair.one).isBetterShot(&other), pair.isBetter) << &pair - pairs;
    }
}
