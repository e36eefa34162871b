// What players see and hear of what the balls do.
#include "engine/audio/Audio.h"
#include "engine/device/Device.h"
#include "game/core/sound/SoundManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/effects/CheapParticleSystemGroup.h"
#include "game/table/effects/EffectsController.h"
#include "game/table/effects/Screenshaker.h"
#include "game/table/physics/AimState.h"
#include "game/table/rules/GameState.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/rules/battle/BattleGameLogic.h"
#include "game/table/shot/NewCueStickController.h"
#include "game/ui/toolkit/UiSounds.h"
#include "tests/game/table/physics/TableTest.h"
#include "tests/game/table/rules/ToldShot.h"

namespace {

// The smallest state that can be created. Its clone is a fresh state, not a copy of this one.
struct TestState : GameState {
    std::shared_ptr<GameState> clone() const override { return std::make_shared<TestState>(); }
};
struct TestPlayer : RuzuDuzuPlayer {
    Ptr clone() const override { return nullptr; }
    void OnDeactivate() override {}
};
// A match whose hooks do nothing, so raising the table's shot events plays no rules. It hands out
// the same state object throughout.
struct TestMatch : RuzuDuzuGameManager {
    std::shared_ptr<GameState> state = std::make_shared<TestState>();
    void start() override {}
    void OnStartShot(const Player&) override {}
    void OnEndShot(const Player&, const MessageInfo*) override {}
    std::shared_ptr<GameState> currentGameState() const override { return state; }
};
struct TestEngine : PoolEngineManager {
    Task<std::shared_ptr<RuzuDuzuGameManager>> setupGame(std::shared_ptr<const AdapterConfig>) override {
        co_return nullptr;
    }
};

class EffectsControllerTest : public TableTest {
protected:
    // Four balls lie in a row at x = -0.8, -0.6, -0.4 and -0.2. The members declared below already
    // exist here, created in the order of their declaration, so the effects come after the engine
    // and the sounds. The engine gets its table before the match is initialized with both.
    EffectsControllerTest() {
        std::vector<Vec3> places;
        for (int i = 0; i < 4; ++i) places.push_back(onCloth(-0.8f + 0.2f * static_cast<float>(i), 0));
        putBalls(places);
        player->myTurn = true;
        RuzuDuzuPlayer::players() = {player};
        engine.physicsManager = table;
        match->initialize(*table, nullptr, engine);
        frames();
    }

    // Starts a shot of the given power without striking a ball. The stick merely carries the aim
    // state with that force, so its object is switched off before the stick is added. The player
    // must hold the stick before the event is raised.
    void shoot(float power) {
        Object& cue = *createObject("Cue");
        cue.setActive(false);
        auto& stick = cue.addComponent<NewCueStickController>();
        const auto aim = std::make_shared<AimState>();
        aim->forceApplied = power;
        stick.aimStateBeforeShot = aim;
        player->cueStickController = &stick;
        table->OnStartShot.raise(player);
    }
    // Sets the speed straight on the body, along x, so that an event raised with this listener
    // finds it there. Without a speed the ball is brought to a stop.
    BallListener& ball(int id, float speed = 0) {
        BallListener& listener = *balls[static_cast<std::size_t>(id)]->listener;
        listener.body().linearVelocity = FVector3::from(Vec3{speed, 0, 0});
        return listener;
    }
    // Names the last sound played. For a crowd sound it cuts the prefix and the ending:
    // "crowd_great_2" has its last underscore at 11, so five characters from 6 on remain, "great".
    // Other names come back whole.
    std::string reaction() const {
        const auto& played = gameAudio().played();
        if (played.empty()) return "none";
        const std::string name = played.back().name;
        return name.starts_with("crowd_") ? name.substr(6, name.rfind('_') - 6) : name;
    }

    std::shared_ptr<TestPlayer> player = std::make_shared<TestPlayer>();
    std::shared_ptr<TestMatch> match = makeOwner<TestMatch>();
    TestEngine& engine = createObject("Engine")->addComponent<TestEngine>();
    SoundManager& sounds = createObject("Sounds")->addComponent<SoundManager>();
    UiSounds& cues = sounds.object().addComponent<UiSounds>();
    EffectsController& effects =
        *make("use Prefabs/PoolAssets/TableEffects as Effects").getComponent<EffectsController>();
};

TEST_F(EffectsControllerTest, HarderPotsAreFeltMore) {
    // The expected shakes lie on a line from 0.3 at speed 0.4 to 1 at speed 5.5: for 2 that is 0.3
    // + 0.7 * 1.6 / 5.1 = 0.52. Below the range there is no shake, and above it the factor stays
    // at 1.
    const struct {
        float speed;
        std::optional<int> explosion;
        float shake;
    } cases[] = {{0.39f, {}, 0}, {0.4f, 0, 0.3f}, {2, 0, 0.52f}, {2.2f, 1, 0.55f}, {3.9f, 2, 0.78f}, {9, 2, 1}};
    for (const auto& [speed, explosion, shake] : cases) {
        EXPECT_EQ(EffectsController::getExplosionLevel(speed), explosion) << speed;
        EXPECT_NEAR(EffectsController::getShakeFactor(speed, 0.4f, 5.5f), shake, 0.01f) << speed;
    }
    const auto& shaker = *effects.getComponent<Screenshaker>();
    table->OnBallHitPocket.raise(ball(1, 2), *table->pocketListeners[3]);
    EXPECT_EQ(device().vibration.count, 0);
    // Speed 6 is beyond 5.5, so the trauma is full. It still is after 0.1 seconds, and after 1.7
    // it is gone, while the pot at speed 2 above didn't make the device vibrate.
    table->OnBallHitPocket.raise(ball(2, 6), *table->pocketListeners[3]);
    EXPECT_EQ(device().vibration.count, 1);
    EXPECT_EQ(shaker.trauma(), 1);
    headless.run(0.1f);
    EXPECT_EQ(shaker.trauma(), 1);
    headless.run(1.6f);
    EXPECT_EQ(shaker.trauma(), 0);
}

TEST_F(EffectsControllerTest, OnlyTheFirstContactOfAFullShotStrikesLightning) {
    const auto& lightning = *effects.getComponentInChildren<CheapParticleSystemGroup>();
    // Begins one shot and lets ball 0 hit ball 1 once per speed, writing x if lightning plays
    // right after the contact. The second that passes in between lets a flash end, or it would be
    // taken for a new one.
    const auto strikes = [&](float power, std::initializer_list<float> speeds) {
        std::string result;
        shoot(power);
        for (const float speed : speeds) {
            table->OnBallHitBall.raise(ball(0, speed), ball(1), {});
            result += lightning.isPlaying() ? 'x' : '-';
            headless.run(1);
        }
        return result;
    };
    // Both the power of the shot and the speed of the contact must suffice. In the third line the
    // first contact is too slow at 3.7 and uses up the chance, so the fast second one brings
    // nothing. In the last, power 0.9 is too little even at speed 5.
    EXPECT_EQ(strikes(1, {4, 5}), "x-");
    EXPECT_EQ(strikes(0.95f, {3.8f}), "x");
    EXPECT_EQ(strikes(1, {3.7f, 5}), "--");
    EXPECT_EQ(strikes(0.9f, {5}), "-");
}

TEST_F(EffectsControllerTest, TheCrowdKnowsTheGame) {
    // In a told shot "0-1" means ball 0 hits ball 1, "1|0" that ball 1 hits rail 0, and "1>3" that
    // it drops into pocket 3. The last case pots ball 1 and then ball 0 as well, which turns the
    // crowd.
    const struct {
        const char *shot, *reaction;
    } cases[] = {{"0-1 1>3", "polite"},    {"0-1 1|0 1>3", "great"},  // a bank
                 {"0|4 0-1 1>3", "great"},                            // a kick
                 {"0-2 2-1 1>3", "good"},                             // a combination
                 {"0-1 1-2 1>3", "good"},                             // a carom
                 {"0-1 1>3 0>2", "bad"}};
    for (const auto& [shot, expected] : cases) {
        table->OnStartShot.raise(player);
        BallCollisionEventRecorder log;
        for (const ToldEvent& event : tell(shot)) {
            using Log = BallCollisionEventRecorder;
            if (event.kind == '-') log.addEvent<Log::BallHitBallEvent>(bodyOf(event.ball), bodyOf(event.other));
            if (event.kind == '|') log.addEvent<Log::BallHitRailEvent>(bodyOf(event.ball), event.other);
            if (event.kind != '>') continue;
            // Logged before the crowd is asked, because it judges the pot by the log of the shot
            // so far. With two pots it is asked twice, and reaction() returns the later answer.
            log.addEvent<Log::BallHitPocketEvent>(bodyOf(event.ball), event.other);
            table->OnBallHitPocket.raise(ball(event.ball), *table->pocketListeners[event.other]);
            effects.playCrowdReaction(ball(event.ball), event.other, log);
        }
        EXPECT_EQ(reaction(), expected) << shot;
    }
}

TEST_F(EffectsControllerTest, TheCrowdRegretsACloseMiss) {
    const Vec3 mouth = table->pocketListeners[4]->target();
    // Plays a shot in which ball 1 moves and comes to rest at the given distance from the middle
    // of pocket 4, without being potted.
    const auto endsAt = [&](float distance, const RuzuDuzuPlayer::Ptr& shooter) {
        // The list of played sounds grows through the whole test, so only a new entry counts as a
        // reaction. Otherwise the "bad" of the second shot would also be read after the third.
        const std::size_t before = gameAudio().played().size();
        table->OnStartShot.raise(shooter);
        table->OnBallStartMove.raise(ball(1), {}, {1, 0, 0}, {});
        balls[1]->setPosition(mouth + Vec3{distance, 0, 0});
        table->OnEndShot.raise(shooter);
        return gameAudio().played().size() > before ? reaction() : "none";
    };
    EXPECT_EQ(endsAt(0.11f, player), "none");
    EXPECT_EQ(endsAt(0.09f, player), "bad");
    const auto fighter = std::make_shared<BattlePoolPlayer>(0);
    // It is his turn, like the first player's, so the silence can't come from that.
    fighter->myTurn = true;
    EXPECT_EQ(endsAt(0.09f, fighter), "none") << "the rules of battles ask for it themselves";
}

}  // namespace
