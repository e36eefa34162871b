// A state machine for animators, from a text file:
//
//     controller
//       use ui/ShowHide                        # all of another file; a state of the same name gets more lines
//       bool on
//       trigger press
//       state Off
//         Panel:CanvasGroup.alpha  0.2=0       # a clip of its own; its lines are those of clip files
//         at 0.2 -> Panel.setActive(false)
//         -> On  if on
//       state On  clip=Menu/On  speed=2        # or one from a file
//         behaviour OffStateBehaviour  delay=2
//         -> Off  if !on
//       any -> Pressed  if press
//       state Pressed  clip=Menu/Press
//         -> On  if ended on                   # all conditions must hold
//       layer Red  weight=0                    # states of its own; later layers write over earlier ones
//         state Tint
//           Icon.color  0=#ff0000
//
// Conditions: on, !on, ended (the clip, or a pass of a looped one), count=2, count!=2, count>2, count<2.
#pragma once
#include <set>

#include "engine/motion/AnimationClip.h"
#include "engine/motion/StateBehaviour.h"
#include "engine/scene/TemplateText.h"

class TypeInfo;

// 32 bits, the same in every run.
constexpr int parameterHash(std::string_view name) {
    std::uint32_t hash = 2166136261u;
    for (const char c : name) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619u;
    return static_cast<int>(hash);
}

struct AnimatorParameter {
    enum class Kind { Bool, Int, Float, Trigger };
    std::string name;
    int hash;
    Kind kind;
    double value;  // at the beginning
};

struct AnimatorCondition {
    enum class Test { isSet, isNotSet, equals, differs, isMore, isLess };
    std::size_t parameter;
    Test test;
    double value;
};

struct AnimatorTransition {
    int target = -1;
    bool whenEnded = false;
    std::vector<AnimatorCondition> conditions;
};

struct BehaviourTemplate {
    const TypeInfo* type;
    std::shared_ptr<StateBehaviour> filled;
    std::shared_ptr<StateBehaviour> create() const;  // a copy
};

struct AnimatorState {
    std::string name;
    std::shared_ptr<const AnimationClip> clip;  // none: it has ended at once
    float speed = 1;
    std::vector<BehaviourTemplate> behaviours;
    std::vector<AnimatorTransition> transitions;
};

struct AnimatorLayer {
    std::string name;
    float weight = 1;
    std::vector<AnimatorState> states;  // begins with the first one
    std::vector<BehaviourTemplate> behaviours;
    std::vector<AnimatorTransition> anyState;
};

class AnimatorController {
public:
    static void describe(TypeDescription<AnimatorController>& type);
    // Throws a TemplateError.
    static std::shared_ptr<AnimatorController> fromText(std::string_view text, std::string file = "controller");

    std::string file;
    std::vector<TemplateLine> lines;  // as they were read, for the controllers that use this one
    std::vector<AnimatorParameter> parameters;
    std::vector<AnimatorLayer> layers;

    const AnimatorParameter* find(int hash) const;
    // In order of the states, each once.
    std::vector<std::shared_ptr<const AnimationClip>> clips() const;
};
