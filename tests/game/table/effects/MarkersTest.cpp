/*
 * Checks the marks and texts laid over the table: markers for calling a pocket, the ring of a
 * streak, the target on the felt, floating texts and the preview of a cue ball. Apart from the
 * preview, they are instantiated from the game's own templates through marker(). A test then gives
 * its commands, lets headless time pass so that animations can run, and reads what would be seen
 * or reported, such as renderers, shader values, the alpha of texts or the numbers handed to a
 * callback.
 */
#include "engine/canvas/Text.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/input/Input.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/effects/CallPocketController.h"
#include "game/table/effects/GenericTextEffect.h"
#include "game/table/effects/PocketRingController.h"
#include "game/table/effects/TargetRingController.h"
#include "game/table/effects/UIBallMeshController.h"
#include "game/table/render/shaders/BlockPropertyController.h"
#include "tests/game/table/physics/TableTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct TestEngine : PoolEngineManager {
    // Lets a test switch taps off for the markers in the middle of its run.
    bool ignores = false;
    Task<std::shared_ptr<RuzuDuzuGameManager>> setupGame(std::shared_ptr<const AdapterConfig>) override {
        co_return nullptr;
    }
    bool ignorePointerEventCallbacks() override { return ignores; }
};

class MarkersTest : public TableTest {
protected:
    // Creates an instance of the named template in the scene and returns its component T, which
    // must sit on the root object. T can't be deduced, so callers name it.
    template<class T>
    static T& marker(const std::string& name) {
        return *instantiate(resources().load<Template>("Prefabs/PoolAssets/" + name))->getComponent<T>();
    }
};

TEST_F(MarkersTest, ATapCallsThePocketWhoseMiddleIsNearest) {
    auto& camera = createObject("Camera")->addComponent<Camera>();
    camera.object().tag = "MainCamera";
    camera.transform().setPosition({0, 3, 0});
    // The camera looks straight down from a height of 3. World up would be parallel to that view,
    // so forward serves as its upper edge.
    camera.transform().setRotation(lookRotation({0, -1, 0}, Vec3::forward()));
    auto& engine = createObject("Engine")->addComponent<TestEngine>();
    std::vector<int> called;
    const auto addMarker = [&](int pocket) -> CallPocketController& {
        auto& added = marker<CallPocketController>("CallPocketVFX").init(*table->pocketListeners[pocket], engine);
        added.activate(true, [&](int id) { called.push_back(id); });
        return added;
    };
    auto &first = addMarker(3), &second = addMarker(4);
    const auto isSeen = [](const auto& shown) {
        return shown.template getComponentInChildren<MeshRenderer>()->enabled();
    };
    EXPECT_FALSE(isSeen(first)) << "it flashes before it fades in";
    const Vec3 place = first.transform().position();
    second.transform().setPosition(place + Vec3{0.1f, 0, 0});  // their areas overlap
    frames();
    // Touches the screen where the camera shows the given point and lets go a frame later. The
    // exchange returns the calls of this tap and empties the list, so that the next tap is judged
    // alone.
    const auto tap = [&](Vec3 where) {
        gameInput().touch(1, xy(camera.worldToScreen(where)));
        frames();
        gameInput().releaseTouch(1);
        frames(2);
        return std::exchange(called, {});
    };
    // With the markers 0.1 apart, this tap is 0.02 from the first middle and 0.12 from the second.
    // The next one is 0.07 from the first and 0.03 from the second, so the second pocket is called
    // although the areas overlap.
    EXPECT_THAT(tap(place + Vec3{-0.02f, 0, 0}), ElementsAre(first.id()));
    EXPECT_THAT(tap(place + Vec3{0.07f, 0, 0}), ElementsAre(second.id()));
    engine.ignores = true;
    EXPECT_THAT(tap(place), IsEmpty());
    engine.ignores = false;

    first.activate(true);  // called: it stays lit and takes no more taps
    second.activate(false);
    // Time for the fades to end. The tap that follows lands on the lit marker itself and still
    // calls nothing.
    headless.run(4);
    EXPECT_THAT(tap(place), IsEmpty());
    EXPECT_TRUE(isSeen(first));
}

TEST_F(MarkersTest, AStreakLightsItsArcs) {
    auto& ring = marker<PocketRingController>("PocketRing");
    const auto& block = *ring.getComponentInChildren<BlockPropertyController>();
    // Returns six values: the four arcs packed into one shader vector, the fifth arc and the
    // highlight. The wait of 2.1 seconds lets the change finish, since the values are compared
    // exactly.
    const auto arcs = [&](int streak) {
        ring.setStreakNumber(streak);
        headless.run(2.1f);
        const Vec4 first =
            const_cast<BlockPropertyController&>(block).block().getVector(propertyId("_RingIntensities0"));
        return std::vector{first.x,
                           first.y,
                           first.z,
                           first.w,
                           block.getFloat(propertyId("_RingIntensities1")),
                           block.getFloat(propertyId("_Highlight"))};
    };
    // A streak of 3 lights three of the five arcs. One of 9 exceeds them and lights all, with the
    // highlight. The negative one comes last on the same ring, so it also shows that lit arcs go
    // out.
    EXPECT_THAT(arcs(3), ElementsAre(1, 1, 1, 0, 0, 0));
    EXPECT_THAT(arcs(9), ElementsAre(1, 1, 1, 1, 1, 1));
    EXPECT_THAT(arcs(-3), ElementsAre(0, 0, 0, 0, 0, 0));
}

TEST_F(MarkersTest, TextsOfOneMomentDontReplaceEachOther) {
    auto& effect = marker<GenericTextEffect>("GenericTextEffect");
    // Lists the texts that are at least faintly visible, in the order of the children.
    const auto seen = [&] {
        std::vector<std::string> texts;
        for (Text* const text : effect.object().getComponentsInChildren<Text>())
            if (text->alpha() > 0) texts.push_back(text->shownText());
        return texts;
    };
    const Promise<> first = effect.startAnimation("Bank Shot!", GenericTextEffectAnim::DEFAULT);
    const Promise<> second = effect.startAnimation("Foul", {0.3f, 0, 0}, GenericTextEffectAnim::NEGATIVE);
    headless.run(0.3f);
    // Both are visible at once, because the second was started elsewhere and in another style
    // instead of taking the first one's place.
    EXPECT_THAT(seen(), ElementsAre("Bank Shot!", "Foul"));
    EXPECT_TRUE(headless.runUntil(all(first, second)));
    headless.run(3);
    EXPECT_THAT(seen(), IsEmpty());
    effect.startAnimation("8", GenericTextEffectAnim::SHRINK_IN).done();
    headless.run(0.5f);
    EXPECT_THAT(seen(), ElementsAre("8"));
    EXPECT_EQ(effect.object().childCount(), 6);  // two templates and, of each, the two texts from before
}

TEST_F(MarkersTest, TextsAtOnePocketAreReadOneAfterTheOther) {
    auto& effect = marker<GenericTextEffect>("GenericTextEffect");
    std::set<std::string> read;
    for (const char* const text : {"Combo Shot!", "Carom Shot!"})
        effect.startAnimation(text, GenericTextEffectAnim::DEFAULT).done();
    // Looks 40 times, every 0.1 seconds. One text may fade out while the other fades in, as long
    // as no two are above a quarter of full alpha at once.
    for (int moment = 0; moment < 40; ++moment) {
        headless.run(0.1f);
        std::vector<std::string> legible;
        for (Text* const text : effect.object().getComponentsInChildren<Text>())
            if (text->alpha() > 0.25f) legible.push_back(text->shownText());
        EXPECT_LE(legible.size(), 1u) << moment;
        read.insert(legible.begin(), legible.end());
    }
    // The set is sorted by name, so this proves that both texts were readable at some moment, not
    // which came first.
    EXPECT_THAT(read, ElementsAre("Carom Shot!", "Combo Shot!"));
}

class TargetRingTest : public MarkersTest {
protected:
    // The numbers are widths, counted outwards: 0.25, then 0.125 twice, which puts the outer edges
    // at 0.25, 0.375 and 0.5. The height of 5 is deliberate, as the ring is expected to lie at
    // height 0 all the same.
    TargetRingTest() {
        ring.setNumRings(3);
        for (const auto& [index, width] : {std::pair(0, 0.25f), {1, 0.125f}, {2, 0.125f}})
            ring.setRingRadius(index, width);
        ring.setPosition({0.1f, 5, 0.1f});
    }
    // Asks for a point at the given distance along x from the middle. Its height of 0.7 must not
    // matter.
    std::optional<int> ringAt(float distance) const { return ring.getRingIndex({0.1f + distance, 0.7f, 0.1f}); }
    TargetRingController& ring = marker<TargetRingController>("FeltBonus");
};

TEST_F(TargetRingTest, KnowsTheRingOfAPoint) {
    EXPECT_EQ(ring.position().y, 0);
    const std::pair<float, std::optional<int>> cases[] = {{0, 0},      {0.24f, 0}, {0.3f, 1},
                                                          {0.374f, 1}, {0.45f, 2}, {0.51f, {}}};
    for (const auto& [distance, expected] : cases) EXPECT_EQ(ringAt(distance), expected) << distance;
    // Without rings even the middle belongs to none, and more than six are cut down to six.
    ring.setNumRings(0);
    EXPECT_EQ(ringAt(0), std::nullopt);
    ring.setNumRings(9);
    EXPECT_EQ(ring.numRings(), 6);
}

TEST_F(TargetRingTest, TellsWhichBallsRestOnItWhileItIsShown) {
    putBalls({onCloth(0.1f, 0.1f), onCloth(0.55f, 0.1f), onCloth(0.9f, 0.1f), onCloth(0.1f, 0.12f)});
    balls[3]->setPosition({0.1f, -0.1f, 0.12f});  // below the cloth
    // Measured from the middle, ball 0 lies at 0 in ring 0, ball 1 at 0.45 in ring 2 and ball 2 at
    // 0.8 outside. Ball 3 is near the middle but below the cloth, so it doesn't count. The order
    // given here is the order of the reports, hence 2 before 0.
    ring.setBallsToTrack({balls[2].get(), balls[1].get(), balls[3].get(), balls[0].get()});
    std::vector<int> rings;
    const auto note = [&](int index) { rings.push_back(index); };
    // The ring isn't shown yet, so nothing is reported, although two balls already rest on it.
    ring.onEnd(note);
    EXPECT_THAT(rings, IsEmpty());

    ring.animateOn(false);
    headless.run(1);
    ring.onEnd(note);
    EXPECT_THAT(rings, ElementsAre(2, 0));
    EXPECT_EQ(ring.getRingIndex(), 2);
    // Ball 1 gave the answer 2. Once it is destroyed it is passed over, though it was among the
    // tracked balls, and ball 0 answers with ring 0.
    destroy(&balls[1]->object());
    EXPECT_EQ(ring.getRingIndex(), 0);
}

TEST_F(MarkersTest, OfTwoCueBallsTheLatestIsShown) {
    auto& shown = createObject("Preview")->addComponent<UIBallMeshController>();
    // The first request is overtaken at once by the second. It has to finish without a failure and
    // without adding a model of its own.
    const Task<> missing = shown.setup3DCueBall("cueball_99"), plain = shown.setup3DCueBall("cueball_1");
    EXPECT_TRUE(headless.runUntil(plain));
    EXPECT_EQ(missing.status(), TaskStatus::finished);  // overtaken, so nobody misses it
    ASSERT_EQ(shown.object().childCount(), 1);
    EXPECT_EQ(shown.object().child(0)->name, "CueBall");

    shown.initAndSetup3DCueBall("cueball_99").forget();
    frames(10);
    // This time no later request overtakes it, so the missing ball is reported, exactly once.
    EXPECT_EQ(headless.takeFailures().size(), 1u);
    EXPECT_EQ(shown.object().childCount(), 1);  // still the plain one
}

}  // namespace
