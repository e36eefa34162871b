// The described fields of what moves, and how its files are loaded.
#include "engine/base/TypeDescription.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/motion/MotionTypes.h"
#include "engine/motion/Path.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Resources.h"

// Each string is the name under which the curve is described, here the same as the enumerator.
// Renaming an enumerator in code leaves the described name as it is, as long as the string stays.
void describe(EnumDescription<Ease>& type) {
    type.value("Linear", Ease::Linear).value("Flash", Ease::Flash);
    type.value("InSine", Ease::InSine).value("OutSine", Ease::OutSine).value("InOutSine", Ease::InOutSine);
    type.value("InQuad", Ease::InQuad).value("OutQuad", Ease::OutQuad).value("InOutQuad", Ease::InOutQuad);
    type.value("InCubic", Ease::InCubic).value("OutCubic", Ease::OutCubic).value("InOutCubic", Ease::InOutCubic);
    type.value("InQuart", Ease::InQuart).value("OutQuart", Ease::OutQuart).value("InOutQuart", Ease::InOutQuart);
    type.value("InQuint", Ease::InQuint).value("OutQuint", Ease::OutQuint).value("InOutQuint", Ease::InOutQuint);
    type.value("InExpo", Ease::InExpo).value("OutExpo", Ease::OutExpo).value("InOutExpo", Ease::InOutExpo);
    type.value("InCirc", Ease::InCirc).value("OutCirc", Ease::OutCirc).value("InOutCirc", Ease::InOutCirc);
    type.value("InElastic", Ease::InElastic).value("OutElastic", Ease::OutElastic);
    type.value("InOutElastic", Ease::InOutElastic);
    type.value("InBack", Ease::InBack).value("OutBack", Ease::OutBack).value("InOutBack", Ease::InOutBack);
    type.value("InBounce", Ease::InBounce).value("OutBounce", Ease::OutBounce).value("InOutBounce", Ease::InOutBounce);
}

void describe(EnumDescription<LoopType>& type) {
    type.value("Restart", LoopType::Restart).value("Yoyo", LoopType::Yoyo).value("Incremental", LoopType::Incremental);
}

// The described names begin with a capital, unlike the enumerators.
void describe(EnumDescription<TimeKind>& type) {
    type.value("Scaled", TimeKind::scaled).value("Unscaled", TimeKind::unscaled);
}

// Both go through setters because each of them measures the path anew; writing the points directly
// would leave the lengths of the old line. Either can be set first, since measuring uses the
// current state of both.
void Path::describe(TypeDescription<Path>& type) {
    type.property("points", &Path::points, &Path::setPoints).property("looped", &Path::isLooped, &Path::setLooped);
}

// These three are described by name alone, without fields. Clips and controllers get their content
// from text in the loaders below.
void AnimationClip::describe(TypeDescription<AnimationClip>& type) { type.name("AnimationClip"); }
void AnimatorController::describe(TypeDescription<AnimatorController>& type) { type.name("AnimatorController"); }
void StateBehaviour::describe(TypeDescription<StateBehaviour>& type) { type.name("StateBehaviour"); }

// `controller` is set through its setter, while the fields beside it are reached directly. The
// operation "setTrigger" leads to `setTriggerNamed`.
void Animator::describe(TypeDescription<Animator>& type) {
    type.name("Animator")
        .base<Component>()
        .property("controller", &Animator::controller, &Animator::setController)
        .field("keepState", &Animator::keepState)
        .field("time", &Animator::time)
        .field("onTrigger", &Animator::onTrigger)
        .field("onState", &Animator::onState)
        .operation("setTrigger", &Animator::setTriggerNamed)
        .operation("restartClip", &Animator::restartClip)
        .operation("stopPlayback", &Animator::stopPlayback);
}

// `play` and `stop` are overloaded, so a plain member pointer would be ambiguous; the helpers pick
// one by its parameters. `playOnly` has a single form and needs none. Stopping a single clip by
// name is not among the operations. `time` is inherited, not declared in ClipPlayer itself.
void ClipPlayer::describe(TypeDescription<ClipPlayer>& type) {
    type.name("ClipPlayer")
        .base<Component>()
        .field("clip", &ClipPlayer::clip)
        .field("clips", &ClipPlayer::clips)
        .field("playOnEnable", &ClipPlayer::playOnEnable)
        .field("time", &ClipPlayer::time)
        .operation("play", takingNothing(&ClipPlayer::play))
        .operation("play", taking<std::string>(&ClipPlayer::play))
        .operation("playOnly", &ClipPlayer::playOnly)
        .operation("stop", takingNothing(&ClipPlayer::stop));
}

void registerMotionTypes() {
    registerTypes<Animator, ClipPlayer>();
    // Both loaders share folder and ending and differ in the type they are added for.
    addResourceLoader<AnimationClip>("animations/", {".txt"}, [](const ResourceFile& file) {
        const auto clip = AnimationClip::fromText(file.read(), file.file);
        // Replaces any name set while reading. ClipPlayer finds clips by this name, so `play`
        // needs the path as it is given here.
        clip->name = file.path;
        return clip;
    });
    addResourceLoader<AnimatorController>("animations/", {".txt"}, [](const ResourceFile& file) {
        return AnimatorController::fromText(file.read(), file.file);
    });
}
