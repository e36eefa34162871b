/*
 * Drives a layered state machine in steps: each layer picks a transition from the parameter
 * values, then enters its target state or advances its present clip. Event listeners, clip events
 * and state behaviours run in the middle of a step and may replace the controller, stop playback
 * or disable the object. Such calls raise era, and the step compares it with the value it began
 * with and ends early when they differ. Layers dropped meanwhile wait in retired, because a call
 * further up the stack may still use them. Layers are made by the first step that has a
 * controller.
 */
#include "engine/motion/Animator.h"

#include <algorithm>

#include "engine/async/Wait.h"
#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/base/PerRun.h"
#include "engine/motion/ClipRun.h"
#include "engine/scene/TemplateNames.h"
#include "engine/types/TypeDescription.h"

// The controller goes through its setter, so that a change by name also drops the old layers; the
// fields are written directly.
void Animator::describe(TypeDescription<Animator>& type) {
    type.name("Animator")
        .base<Component>()
        .property("controller", &Animator::controller, &Animator::setController)
        .field("keepState", &Animator::keepState)
        .field("time", &Animator::time)
        .field("onTrigger", &Animator::onTrigger)
        .field("onState", &Animator::onState)
        .operation("setTrigger", &Animator::setTriggerNamed)
        .operation("setOn", &Animator::setOn)
        .operation("setOff", &Animator::setOff)
        .operation("restartClip", &Animator::restartClip)
        .operation("stopPlayback", &Animator::stopPlayback);
}

struct Animator::Layer {
    // Points into the controller's layers, so that vector must not change while a layer uses it.
    const AnimatorLayer* plan;
    // Index into plan->states and ofStates alike. It is -1 until a step enters state 0, and again
    // after the animator was disabled without keepState.
    int state = -1;
    float weight = 1;
    std::optional<ClipRun> run;  // none for a state without a clip
    Behaviours own;
    std::vector<Behaviours> ofStates;
};

// Both stand here and not in the header because destroying the layers needs the whole Layer type.
Animator::Animator() = default;
Animator::~Animator() = default;

void Animator::setController(std::shared_ptr<AnimatorController> controller) {
    // Setting the same controller again changes nothing, so the present state plays on. With
    // another one the parameter values stay: they are kept by hash, so a parameter of the same
    // name takes over what was set.
    if (machine == controller) return;
    machine = std::move(controller);
    ++era;
    for (auto& layer : layers) {
        if (layer->run) layer->run->stop();
        retired.push_back(std::move(layer));  // one of them may be running this call
    }
    layers.clear();
    // Weights are kept by layer index, which means another layer in another controller.
    weights.clear();
}

// ---- parameters ----

bool Animator::isKnown(const Parameter& parameter) const {
    // Without a controller every parameter but an empty name passes, so values can be set before
    // there is one. The set of reports is shared by all animators and keyed by file and hash.
    if (parameter.name && parameter.name->empty()) return false;
    if (!machine || machine->find(parameter.hash)) return true;
    static PerRun<std::set<std::pair<std::string, int>>> reported;
    if (reported->emplace(machine->file, parameter.hash).second)
        logWarning(machine->file + " has no parameter " +
                   (parameter.name ? std::string(*parameter.name) : std::to_string(parameter.hash)));
    return false;
}

void Animator::set(const Parameter& parameter, double value) {
    if (isKnown(parameter)) values[parameter.hash] = value;
}

void Animator::setTrigger(Parameter parameter) {
    if (!isKnown(parameter)) return;
    values[parameter.hash] = 1;
    const AnimatorParameter* const known = machine ? machine->find(parameter.hash) : nullptr;
    // Raised after the value is stored, so a listener already reads the trigger as set and can
    // reset it. A parameter given by hash gets its name from the controller, or an empty one if
    // there is no controller.
    onTrigger.raise(known ? known->name : std::string(parameter.name.value_or("")));
}

double Animator::get(const Parameter& parameter) const {
    if (!isKnown(parameter)) return 0;
    // A value that was set wins over the controller's default: with "int count=3" this gives 3
    // until count is set, even if it is then set to 0.
    if (const auto set = values.find(parameter.hash); set != values.end()) return set->second;
    const AnimatorParameter* const known = machine ? machine->find(parameter.hash) : nullptr;
    return known ? known->value : 0;
}

std::vector<std::string> Animator::parameterNames() const {
    std::vector<std::string> names;
    if (machine)
        for (const AnimatorParameter& parameter : machine->parameters) names.push_back(parameter.name);
    return names;
}

bool Animator::hasParameter(std::string_view name) const {
    return machine &&
           std::ranges::find(machine->parameters, name, &AnimatorParameter::name) != machine->parameters.end();
}

// Only calls that begin with "set" and have a bracket are checked. In "setOn(on)" the bracket is
// at 5 and the size is 9, so 2 characters from 6 are taken: "on". The last character is assumed to
// be the closing bracket.
void Animator::checkWire(std::string_view call) const {
    const std::size_t bracket = call.find('(');
    if (!machine || bracket == call.npos || !call.starts_with("set")) return;
    const std::string_view name = withoutQuotes(call.substr(bracket + 1, call.size() - bracket - 2));
    if (!hasParameter(name))
        throw Exception(machine->file + " has no parameter " + std::string(name) + suggestion(name, parameterNames()));
}

// ---- layers ----

int Animator::layerIndex(std::string_view name) const {
    if (machine)
        for (std::size_t i = 0; i < machine->layers.size(); ++i)
            if (machine->layers[i].name == name) return static_cast<int>(i);
    return -1;
}

float Animator::layerWeight(int layer) const {
    if (!machine || layer < 0 || layer >= static_cast<int>(machine->layers.size())) return 0;
    const auto set = weights.find(layer);
    return set == weights.end() ? machine->layers[static_cast<std::size_t>(layer)].weight : set->second;
}

void Animator::setLayerWeight(int layer, float weight) {
    // Compared with the weight in force, from the file or set earlier, so an equal one costs no
    // refresh.
    if (layer < 0 || layerWeight(layer) == weight) return;
    weights[layer] = weight;
    for (const auto& each : layers)
        if (each->run) each->run->refresh();
}

// The reference leads into the controller or to the static empty string; copy it if the controller
// may be replaced while it is used.
const std::string& Animator::stateName(int layer) const {
    static const std::string none;
    if (layer < 0 || layer >= static_cast<int>(layers.size())) return none;
    const Layer& chosen = *layers[static_cast<std::size_t>(layer)];
    return chosen.state < 0 ? none : chosen.plan->states[static_cast<std::size_t>(chosen.state)].name;
}

// Takes the name by value, since the coroutine outlives the caller's argument. It looks before it
// waits, so it ends at once if a layer is already there. As it looks once a frame, a state entered
// and left between two looks goes unnoticed.
Task<> Animator::reached(std::string state) {
    const auto isThere = [&] {
        for (int layer = 0; layer < std::ssize(layers); ++layer)
            if (stateName(layer) == state) return true;
        return false;
    };
    while (isAlive() && isActiveAndEnabled() && machine && !isStopped && !isThere()) co_await nextFrame();
}

// ---- playing ----

template<class Tell>
void Animator::tell(const Behaviours& behaviours, const Tell& tell) {
    const unsigned before = era;
    // Goes over a copy, whose shared pointers keep each behaviour alive during its own call. One
    // that throws is reported and the next is still told; only a changed era ends the round, and
    // callers have to compare era themselves afterwards.
    for (const auto& behaviour : Behaviours(behaviours)) {
        try {
            tell(*behaviour);
        } catch (...) {
            reportFailure(FailureKind::callback, std::current_exception(), object().name + ": state behaviour");
        }
        if (era != before) return;
    }
}

// Needs a controller. Each animator gets its own behaviour objects, in ofStates at the same index
// as their state. No state is entered yet: state stays -1 for animate to see.
void Animator::begin() {
    const auto createAll = [](const std::vector<BehaviourTemplate>& templates) {
        Behaviours made;
        for (const BehaviourTemplate& behaviour : templates) made.push_back(behaviour.create());
        return made;
    };
    for (const AnimatorLayer& plan : machine->layers) {
        auto layer = std::make_unique<Layer>();
        layer->plan = &plan;
        layer->own = createAll(plan.behaviours);
        for (const AnimatorState& state : plan.states) layer->ofStates.push_back(createAll(state.behaviours));
        layers.push_back(std::move(layer));
    }
}

bool Animator::fits(const AnimatorTransition& transition, const Layer& layer) const {
    using Test = AnimatorCondition::Test;
    // A state without a clip has no run and so counts as ended. If "ended" is the sole demand, the
    // list of conditions is empty and all_of is true.
    if (transition.whenEnded && layer.run && !layer.run->hasEndedPass()) return false;
    return std::ranges::all_of(transition.conditions, [this](const AnimatorCondition& condition) {
        const double value = get(machine->parameters[condition.parameter].hash);
        switch (condition.test) {
            case Test::isSet:
                return value != 0;
            case Test::isNotSet:
                return value == 0;
            case Test::equals:
                return value == condition.value;
            case Test::differs:
                return value != condition.value;
            case Test::isMore:
                return value > condition.value;
            default:
                return value < condition.value;
        }
    });
}

// The first transition that fits wins, in file order, with those from any state before the state's
// own. The layer must already be in a state.
const AnimatorTransition* Animator::choose(const Layer& layer) const {
    // A trigger is set back when a transition uses it, so a transition with one may enter its own
    // state anew.
    const auto usesTrigger = [this](const AnimatorCondition& condition) {
        return machine->parameters[condition.parameter].kind == AnimatorParameter::Kind::Trigger;
    };
    for (const AnimatorTransition& transition : layer.plan->anyState) {
        // a flag that stays set would enter the same state in every step
        if (transition.target == layer.state && std::ranges::none_of(transition.conditions, usesTrigger)) continue;
        if (fits(transition, layer)) return &transition;
    }
    for (const AnimatorTransition& transition : layer.plan->states[static_cast<std::size_t>(layer.state)].transitions)
        if (fits(transition, layer)) return &transition;
    return nullptr;
}

void Animator::enter(std::size_t index, int next) {
    Layer& layer = *layers[index];
    const unsigned before = era;
    if (layer.state >= 0)
        tell(layer.ofStates[static_cast<std::size_t>(layer.state)], [this](auto& b) { b.exited(*this); });
    else
        tell(layer.own, [this](auto& b) { b.machineEntered(*this); });
    // The old state's behaviours may have ended this step; writing the new state now would undo
    // the -1 that disabling has set.
    if (era != before) return;

    const AnimatorState& state = layer.plan->states[static_cast<std::size_t>(next)];
    // Set before listeners and behaviours are told, so that stateName gives them the new state.
    layer.state = next;
    std::shared_ptr<const AnimationClip> clip = state.clip;
    // An override may hold no clip; the state is then treated as one without a clip.
    if (const auto other = overrides.find(clip.get()); other != overrides.end()) clip = other->second;
    if (!clip)
        layer.run.reset();
    else if (!layer.run || layer.run->clip() != clip || layer.run->isOutdated())
        layer.run.emplace(clip, object());
    // At a negative speed the clip runs backwards, so it can't begin at 0.
    if (layer.run) layer.run->start(state.speed < 0 ? forever : 0);

    onState.raise(state.name);
    // Reached through the layer, which retired keeps alive even if a listener of onState has just
    // changed the controller.
    const Behaviours& behaviours = layer.ofStates[static_cast<std::size_t>(next)];
    if (era == before) tell(behaviours, [this](auto& b) { b.machineEntered(*this); });
    if (era == before) tell(behaviours, [this](auto& b) { b.entered(*this); });
    // A step of no time lets the clip take effect in the step that enters the state. The last
    // argument is false for weight 0: the clip runs but doesn't write.
    if (era == before && layer.run) layer.run->step(0, state.speed, layerWeight(static_cast<int>(index)) > 0);
}

void Animator::animate(float deltaTime) {
    retired.clear();
    if (!machine || isStopped) return;
    if (layers.empty()) begin();

    // All layers choose before anything happens, so that what events and behaviours set counts in the next step.
    std::vector<int> next;
    std::vector<int> used;
    for (const auto& layer : layers) {
        const AnimatorTransition* const transition = layer->state >= 0 ? choose(*layer) : nullptr;
        // Gives the state to enter, or -1 to stay: a transition's target, 0 for a layer that has
        // states but is in none, else -1.
        next.push_back(transition ? transition->target : layer->state < 0 && !layer->plan->states.empty() ? 0 : -1);
        if (!transition) continue;
        for (const AnimatorCondition& condition : transition->conditions) {
            const AnimatorParameter& parameter = machine->parameters[condition.parameter];
            if (parameter.kind == AnimatorParameter::Kind::Trigger) used.push_back(parameter.hash);
        }
    }
    // Set back after all layers have chosen, so one trigger can move several layers in the same
    // step, and before any callback, so one that sets it again isn't lost.
    for (const int trigger : used) values[trigger] = 0;

    const unsigned before = era;
    for (std::size_t i = 0; i < layers.size() && era == before; ++i) {
        Layer& layer = *layers[i];
        if (next[i] >= 0) {
            enter(i, next[i]);
        } else if (layer.state >= 0) {
            const auto state = static_cast<std::size_t>(layer.state);
            if (layer.run)
                layer.run->step(toTicks(deltaTime), layer.plan->states[state].speed,
                                layerWeight(static_cast<int>(i)) > 0);
            // Clip events in the step above may have changed era. A state isn't told updated in
            // the step that enters it.
            if (era == before) tell(layer.ofStates[state], [this](auto& b) { b.updated(*this); });
        }
    }
}

void Animator::onDisabled() {
    AnimatedComponent::onDisabled();
    if (keepState) return;  // what is due in the running step still comes: nothing is lost
    // Layers and behaviour objects stay, and exited isn't told; with state at -1 the next step
    // enters state 0 again. Layer weights that were set also stay.
    ++era;
    for (const auto& layer : layers) {
        layer->state = -1;
        if (layer->run) layer->run->stop();
    }
    values.clear();
    isStopped = false;
}

void Animator::onTemplateLoaded() {
    if (machine) ClipRun::check(machine->clips(), object());
}

// ---- set-up ----

void Animator::overrideClip(const AnimationClip& old, std::shared_ptr<const AnimationClip> clip) {
    // Looked up when a state is entered, so a clip that is already playing goes on. The key is a
    // bare address and doesn't keep the old clip alive.
    overrides[&old] = std::move(clip);
}

// Parameter values and set layer weights aren't copied.
void Animator::copySetupFrom(const Animator& other) {
    overrides = other.overrides;
    time = other.time;
    keepState = other.keepState;
    setController(other.machine);
}

// Starts the clips without entering the states again: no events of onState and no calls to
// behaviours. Layers that are in no state are passed over.
void Animator::restartClip() {
    isStopped = false;
    for (const auto& layer : layers)
        if (layer->run && layer->state >= 0)
            layer->run->start(layer->plan->states[static_cast<std::size_t>(layer->state)].speed < 0 ? forever : 0);
}

void Animator::stopPlayback() {
    isStopped = true;
    // Keeps a running step from advancing the remaining layers. States and values stay, which lets
    // restartClip go on from them.
    ++era;
    for (const auto& layer : layers)
        if (layer->run) layer->run->stop();
}
