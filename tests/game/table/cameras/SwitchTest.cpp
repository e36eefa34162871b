/*
 * Follows a change of camera sequence through its four callbacks and shows how the blend decides
 * when the old view is left. The fixture builds a studio of two sequences, Above and Behind, which
 * write their callbacks to one shared list. Each test starts with Above active and the list empty.
 * The last test uses the same studio to see how the cue's height follows the active view.
 */
#include "engine/rig/VirtualCamera.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/app/GameTypes.h"
#include "game/app/TableServices.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/cameras/PoolCameraSequence.h"
#include "game/table/modes/PoolGameSettings.h"
#include "game/table/render/cue/Cue3DController.h"
#include "game/table/render/loading/AssetSource.h"
#include "tests/support/HeadlessTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// At file scope because the sequences are created from text and know nothing of the fixture. It
// outlives a test, so the fixture's constructor has to empty it.
std::vector<std::string> calls;

class ToldSequence : public PoolCameraSequence {
public:
    static void describe(TypeDescription<ToldSequence>& type) { type.name("ToldSequence").base<PoolCameraSequence>(); }
    void beforeEnter() override { tell("beforeEnter"); }
    void onEnter() override { tell("onEnter"); }
    void beforeExit() override { tell("beforeExit"); }
    void onExit() override { tell("onExit"); }

private:
    void tell(const std::string& what) { calls.push_back(object().name + "." + what); }
};

class SwitchTest : public HeadlessTest {
protected:
    SwitchTest() {
        registerGameTypes();
        // The studio's text below names ToldSequence, so the type must be known before make reads
        // it.
        registerTypes<ToldSequence>();
        createTableServices();
        make(R"(
object Studio  tag=CameraStudio
  CameraStudioController  main=Eye  mainCamera=Eye  camera2DSequence=Above  cueBallCameraSequence=Behind
  object Eye
    Camera
    CameraRig  blendTime=0.5
  object Above
    ToldSequence
    VirtualCamera  priority=0
  object Behind
    ToldSequence
    VirtualCamera  priority=0
)");
        // No scene is loaded here, so the event is raised by hand before the first sequence is
        // chosen.
        scenes().onLoaded.raise(PoolGameSettings::instance()->playScene);
        cameras().setActiveCameraSequence(above()).done();
        // Choosing Above brings callbacks of its own; the frames let them pass before the list is
        // emptied, otherwise they would show up in the tests.
        frames(5);
        calls.clear();
    }

    PoolCameraSequence& above() { return find<PoolCameraSequence>("/Studio/Above"); }
    PoolCameraSequence& behind() { return find<PoolCameraSequence>("/Studio/Behind"); }
    static PoolCameraManager& cameras() { return *PoolCameraManager::instance(); }
};

}  // namespace

TEST_F(SwitchTest, AViewIsLeftWhenTheBlendHasEnded) {
    const Promise<> change = cameras().setActiveCameraSequence(behind());
    EXPECT_THAT(calls, ElementsAre("Above.beforeExit", "Behind.beforeEnter", "Behind.onEnter"));
    // The studio's blend lasts 0.5 s: at 0.45 s onExit is still to come, and at 0.55 s it has been
    // called and the promise is settled.
    headless.run(0.45f);
    EXPECT_EQ(calls.size(), 3u);
    headless.run(0.1f);
    EXPECT_EQ(calls.back(), "Above.onExit");
    EXPECT_FALSE(change.isPending());

    calls.clear();
    // Asking for the view that is already active completes without a single callback.
    EXPECT_TRUE(headless.runUntil(cameras().setActiveCameraSequence(behind())));
    EXPECT_THAT(calls, IsEmpty());
}

TEST_F(SwitchTest, WhoeverTurnsBackInTheMiddleOfABlendStaysIn) {
    const Promise<> change = cameras().setActiveCameraSequence(behind());
    headless.run(0.2f);
    cameras().setActiveCameraSequence(above()).done();
    // Emptied after the turn back, so that only what the end of the blend brings is compared.
    // Above must not get an onExit although it was on its way out, and the promise of the
    // abandoned change must settle too.
    calls.clear();
    headless.run(1);
    EXPECT_FALSE(change.isPending());
    EXPECT_THAT(calls, ElementsAre("Behind.onExit"));
}

TEST_F(SwitchTest, TheCueIsHeldAsTheViewAsks) {
    // Answers any name with the same cue, in a task that is already complete when it is returned,
    // so no file is needed.
    struct OneCue : AssetSource {
        Task<std::shared_ptr<Template>> load(const std::string&, bool) override {
            const CompletionSource<std::shared_ptr<Template>> end;
            end.trySet(Template::fromText("object Stick\n  Cue3DMesh  offsetIn3D={isEnabled: true}", "cue"));
            return end.task();
        }
    };
    setAssetSource(std::make_shared<OneCue>());
    auto& cue = make("object Cue\n  Cue3DController").getComponent<Cue3DController>()->object();
    cue.getComponent<Cue3DController>()->setUserCue("cue_1");
    cue.getComponent<Cue3DController>()->setCueActive(true);
    const auto height = [&] {
        // The height is read after a frame, since the controller needs one to follow a change of
        // view.
        frames();
        return cue.child(0)->transform().position().y;
    };
    EXPECT_GT(height(), 0.08f);
    // The studio's sequences let the cue take its 3D offset; a CameraSequence2D makes it lie at
    // exactly 0.
    Object& top = make("object Top\n  CameraSequence2D\n  VirtualCamera  priority=0");
    cameras().setActiveCameraSequence(*top.getComponent<PoolCameraSequence>()).done();
    EXPECT_EQ(height(), 0);
}
