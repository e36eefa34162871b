/*
 * Registers the two components and adds the loaders that turn text files in the animations folder
 * into clips and controllers; the clips are named after their path, by which they are played.
 */
#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Resources.h"
#include "engine/types/TypeDescription.h"

void registerMotionTypes() {
    registerType<Animator>();
    registerType<ClipPlayer>();
    addResourceLoader<AnimationClip>("animations/", {".txt"}, [](const ResourceFile& file) {
        const auto clip = AnimationClip::fromText(file.read(), file.file);
        clip->name = file.path;
        return clip;
    });
    addResourceLoader<AnimatorController>("animations/", {".txt"}, [](const ResourceFile& file) {
        return AnimatorController::fromText(file.read(), file.file);
    });
}
