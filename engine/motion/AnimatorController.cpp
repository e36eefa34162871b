/*
 * Turns the text of a controller into parameters, layers and states whose transitions and
 * conditions refer to each other by index. It goes over the lines several times, in a fixed order:
 * lines of used controllers are merged in, then come the parameters, the base layer and the named
 * layers, since a condition can only name a parameter that was already read. A line that fails is
 * noted and reading goes on, so that one error at the end can tell of many. Behaviours are filled
 * in once while reading and copied later for each animator.
 */
#include "engine/motion/AnimatorController.h"

#include <algorithm>

#include "engine/motion/PlainValues.h"
#include "engine/scene/Resources.h"
#include "engine/scene/TemplateNames.h"
#include "engine/scene/TemplateText.h"
#include "engine/types/TypeDescription.h"

namespace {

// Serves for one reading: it fills the controller it was given and hands its list of problems over
// to the error it throws.
class ControllerReader {
public:
    ControllerReader(AnimatorController& controller) : controller(controller) {}

    void read(std::string_view text) {
        std::vector<TemplateLine> lines;
        attempt(1, [&] { lines = readTemplateLines(text); });
        // Without exactly one outer line there is nothing sensible to go through, so the later
        // passes are left out and this problem stands alone.
        if (problems.empty() && (lines.size() != 1 || lines.front().text != "controller"))
            problems.push_back({1, "the file begins with the word controller; all else stands deeper"});
        if (problems.empty()) {
            for (const TemplateLine& line : lines.front().below) attempt(line.number, [&] { take(line); });
            // From here on the gathered lines no longer change; the passes below hold references
            // into them.
            const auto& all = controller.lines;
            for (const TemplateLine& line : all) attempt(line.number, [&] { readParameter(line); });
            // States outside a named layer belong to this one. It has to exist before readLayer,
            // which fills a layer in place by its index.
            controller.layers.push_back({"Base", 1, {}, {}, {}});
            readLayer(all, 0);
            for (const TemplateLine& line : all) attempt(line.number, [&] { readNamedLayer(line); });
            // A file with named layers only shouldn't have an empty layer before them: if its
            // first layer is Red, Red moves from index 1 to 0. Transitions and conditions hold
            // indexes of states and parameters, not of layers, so they stay right.
            if (controller.layers.front().states.empty() && controller.layers.size() > 1)
                controller.layers.erase(controller.layers.begin());
        }
        if (!problems.empty()) throw TemplateError(controller.file, std::move(problems));
    }

private:
    template<class Step>
    void attempt(int line, const Step& step) {
        try {
            step();
        } catch (const TemplateError& failure) {  // of a clip's own file
            problems.push_back({line, failure.what()});
        } catch (const TemplateProblem& problem) {
            problems.push_back(problem);
        } catch (const std::exception& failure) {
            problems.push_back({line, failure.what()});
        }
    }

    static std::string_view keywordOf(const TemplateLine& line) { return TemplateCursor(line.text).word(); }

    static std::string_view nameOf(const TemplateLine& line) {
        TemplateCursor rest(line.text);
        rest.word();
        return withoutQuotes(rest.word());
    }

    // Gathers lines so that states of one name become one block. If a used file has "state On" and
    // this one has it again with another transition, that transition is put behind the lines
    // already there. The first block's heading stays, with its options. Other lines, named layers
    // among them, are simply added.
    void take(const TemplateLine& line) {
        if (keywordOf(line) == "use") return use(nameOf(line));
        const auto known = std::ranges::find_if(controller.lines, [&](const TemplateLine& other) {
            return keywordOf(line) == "state" && keywordOf(other) == "state" && nameOf(other) == nameOf(line);
        });
        if (known == controller.lines.end()) return controller.lines.push_back(line);
        known->below.insert(known->below.end(), line.below.begin(), line.below.end());
    }

    void use(std::string_view path) {
        constexpr int deepest = 16;
        // Static, because a controller that is used is read by a reader of its own; a member would
        // begin at 0 each time and a circle would never end.
        static int depth = 0;
        // Counts down in its destructor, so the depth is right again after an exception too.
        struct Level {
            Level() { ++depth; }
            ~Level() { --depth; }
        } const level;
        // The count includes this use: 16 within each other pass, the 17th throws.
        if (depth > deepest) throw Exception(std::string(path) + " uses itself");
        const auto used = resources().load<AnimatorController>(path);
        if (!used) throw Exception("there is no controller " + std::string(path));
        // The other controller has already put in the lines of those it uses, so no "use" is left
        // among them.
        for (const TemplateLine& line : used->lines) take(line);
    }

    void readParameter(const TemplateLine& line) {
        using Kind = AnimatorParameter::Kind;
        TemplateCursor rest(line.text);
        const std::string_view keyword = rest.word();
        // Trigger is also the outcome for every unknown word, which the next test sorts out.
        const Kind kind = keyword == "bool"    ? Kind::Bool
                          : keyword == "int"   ? Kind::Int
                          : keyword == "float" ? Kind::Float
                                               : Kind::Trigger;
        if (kind == Kind::Trigger && keyword != "trigger") {
            // These are left to readLayer and readNamedLayer. This pass sees every outer line
            // except "use", so it alone reports words that nobody knows.
            for (const char* const known : {"state", "layer", "any", "behaviour"})
                if (keyword == known) return;
            throw Exception("a controller has use, bool, int, float, trigger, state, any, behaviour and layer, not " +
                            std::string(keyword));
        }
        const std::string name(withoutQuotes(rest.word()));
        if (name.empty()) throw Exception("the parameter has no name");
        double value = 0;
        if (rest.take("="))
            value = kind == Kind::Bool ? readPlain<bool>(rest.value()) : readPlain<double>(rest.value());
        controller.parameters.push_back({name, parameterHash(name), kind, value});
    }

    void readNamedLayer(const TemplateLine& line) {
        TemplateCursor rest(line.text);
        if (rest.word() != "layer") return;
        AnimatorLayer layer;
        layer.name = withoutQuotes(rest.word());
        while (!rest.atEnd()) {
            // An option that fails leaves the whole layer out, since it is added only after this
            // loop.
            if (rest.word() != "weight" || !rest.take("=")) throw Exception("a layer has the option weight=");
            layer.weight = readPlain<float>(rest.value());
        }
        controller.layers.push_back(std::move(layer));
        readLayer(line.below, controller.layers.size() - 1);
    }

    void readLayer(const std::vector<TemplateLine>& lines, std::size_t index) {
        // This reference and those to single states are held during the whole reading, so no layer
        // may be added meanwhile.
        AnimatorLayer& layer = controller.layers[index];
        for (const TemplateLine& line : lines)  // transitions may name later states
            if (keywordOf(line) == "state") {
                TemplateCursor rest(line.text);
                rest.word();
                layer.states.emplace_back().name = withoutQuotes(rest.word());
            }
        // Both loops meet the state lines in the same order, so this counter finds the entry that
        // the first loop made for each.
        std::size_t state = 0;
        for (const TemplateLine& line : lines)
            attempt(line.number, [&] {
                TemplateCursor rest(line.text);
                const std::string_view keyword = rest.word();
                if (keyword == "state") {
                    // Counted up before readState runs: if the first state fails, the second still
                    // gets entry 1.
                    readState(line, layer, layer.states[state++]);
                } else if (keyword == "any") {
                    if (!rest.take("->")) throw Exception("write:  any -> State  if condition");
                    layer.anyState.push_back(readTransition(rest, layer));
                } else if (keyword == "behaviour") {
                    layer.behaviours.push_back(readBehaviour(rest));
                } else if (index > 0) {
                    throw Exception("a layer has state, any and behaviour, not " + std::string(keyword));
                }
            });
    }

    void readState(const TemplateLine& block, const AnimatorLayer& layer, AnimatorState& state) {
        TemplateCursor rest(block.text);
        // Skips the keyword and the name, which readLayer has already stored.
        rest.word();
        rest.word();
        while (!rest.atEnd()) {
            const std::string_view option = rest.word();
            const bool hasValue = rest.take("=");
            if (hasValue && option == "clip") {
                const std::string path(withoutQuotes(rest.value()));
                state.clip = resources().load<AnimationClip>(path);
                if (!state.clip) throw Exception("there is no clip " + path);
            } else if (hasValue && option == "speed") {
                state.speed = readPlain<float>(rest.value());
            } else {
                throw Exception("a state has the options clip= and speed=, not " + std::string(option));
            }
        }
        // Collects the lines that are neither transition nor behaviour, as a clip that belongs to
        // this state alone.
        const auto own = std::make_shared<AnimationClip>();
        for (const TemplateLine& line : block.below)
            attempt(line.number, [&] {
                TemplateCursor words(line.text);
                if (words.take("->")) {
                    state.transitions.push_back(readTransition(words, layer));
                } else if (words.isNext("behaviour ")) {
                    words.word();
                    state.behaviours.push_back(readBehaviour(words));
                } else if (words.isNext("clip ")) {
                    words.word();
                    own->readOptions(words);
                } else {
                    own->addLine(line);
                }
            });
        // With nothing of its own the state keeps the clip from its heading, or has none. A length
        // alone is enough for a clip, so a state can last for a time without moving anything.
        if (own->tracks.empty() && own->events.empty() && own->length == 0) return;
        if (state.clip) throw Exception("the state has a clip from a file and lines of its own");
        own->name = state.name;
        own->file = controller.file;
        // Done before the clip is handed to the state, which holds it as const.
        own->finish();
        state.clip = own;
    }

    // The cursor stands behind the arrow. Targets are looked up in the same layer only, so a
    // transition can't lead to another one.
    AnimatorTransition readTransition(TemplateCursor& rest, const AnimatorLayer& layer) {
        AnimatorTransition transition;
        const std::string_view target = withoutQuotes(rest.word());
        for (std::size_t i = 0; i < layer.states.size(); ++i)
            if (layer.states[i].name == target) transition.target = static_cast<int>(i);
        if (transition.target < 0) throw Exception("there is no state " + std::string(target));
        // At least one condition is demanded; without any, the transition would fit in every step.
        if (rest.word() != "if" || rest.atEnd())
            throw Exception("a transition says when:  -> State  if on  or  -> State  if ended");
        while (!rest.atEnd()) {
            const std::string_view condition = rest.value();
            // Not a parameter but a flag of the transition: "if ended on" gives whenEnded and one
            // condition, and both must hold. A parameter called ended can't be tested by its bare
            // name.
            if (condition == "ended")
                transition.whenEnded = true;
            else
                transition.conditions.push_back(readCondition(condition));
        }
        return transition;
    }

    AnimatorCondition readCondition(std::string_view text) const {
        using Test = AnimatorCondition::Test;
        // The search begins at 1 so that a leading "!" isn't taken for a comparison. In "count!=2"
        // the mark is at 5, the name is "count" and the value begins at 7; in "count>2" it begins
        // at 6. For "!on" there is no mark, so the name is the whole text until the "!" is cut
        // off.
        const std::size_t mark = text.find_first_of("=<>!", 1);
        std::string_view name = text.substr(0, mark);
        AnimatorCondition condition{0, Test::isSet, 0};
        if (mark != text.npos) {
            const bool differs = text.substr(mark).starts_with("!=");
            condition.test = differs             ? Test::differs
                             : text[mark] == '>' ? Test::isMore
                             : text[mark] == '<' ? Test::isLess
                                                 : Test::equals;
            condition.value = readPlain<double>(text.substr(mark + (differs ? 2 : 1)));
        } else if (name.starts_with('!')) {
            condition.test = Test::isNotSet;
            name.remove_prefix(1);
        }
        const auto found = std::ranges::find(controller.parameters, name, &AnimatorParameter::name);
        if (found == controller.parameters.end()) {
            std::string all;
            for (const AnimatorParameter& known : controller.parameters) (all += ' ') += known.name;
            throw Exception("there is no parameter " + std::string(name) + "; there are:" + all);
        }
        // An index stays right when the list is moved or copied; the order of the parameters must
        // not change after this.
        condition.parameter = static_cast<std::size_t>(found - controller.parameters.begin());
        return condition;
    }

    static BehaviourTemplate readBehaviour(TemplateCursor& rest) {
        const std::string name(rest.word());
        const TypeInfo* const type = findType(name);
        // Has to come before the cast below, which doesn't check the type itself.
        if (!type || !type->isA(typeOf<StateBehaviour>())) throw Exception("there is no state behaviour " + name);
        // This one object is a pattern: values are read from text once, so mistakes in them show
        // when the controller is read and not when a state is entered.
        BehaviourTemplate behaviour{type, std::static_pointer_cast<StateBehaviour>(type->create())};
        while (!rest.atEnd()) {
            const std::string_view fieldName = rest.word();
            const Field* const field = templateField(*type, fieldName);
            if (!field || !rest.take("="))
                throw Exception(name + " has no field " + std::string(fieldName) + "; it has:" + fieldsOf(*type));
            const std::string_view text = rest.value();
            // The cast to void* gives the address of the whole object, not of its StateBehaviour
            // part; the field needs that one, since it belongs to the actual type.
            field->change(dynamic_cast<void*>(behaviour.filled.get()),
                          [&](void* value) { readPlain(*field->jsonType, value, text); });
        }
        return behaviour;
    }

    AnimatorController& controller;
    std::vector<TemplateProblem> problems;
};

}  // namespace

void AnimatorController::describe(TypeDescription<AnimatorController>& type) { type.name("AnimatorController"); }

// Makes a new object and copies the pattern's fields into it, so that animators with the same
// controller don't share what their behaviours change.
std::shared_ptr<StateBehaviour> BehaviourTemplate::create() const {
    static const struct : Copier {
    } plain;
    const auto made = std::static_pointer_cast<StateBehaviour>(type->create());
    type->copy(dynamic_cast<void*>(made.get()), dynamic_cast<void*>(filled.get()), plain);
    return made;
}

std::shared_ptr<AnimatorController> AnimatorController::fromText(std::string_view text, std::string file) {
    const auto controller = std::make_shared<AnimatorController>();
    // Set before reading, because errors and the clips written within states take the file name
    // from here.
    controller->file = std::move(file);
    ControllerReader(*controller).read(text);
    return controller;
}

// Gives null for an unknown hash. The pointer leads into the list of parameters and holds only
// while that isn't changed.
const AnimatorParameter* AnimatorController::find(int hash) const {
    const auto found = std::ranges::find(parameters, hash, &AnimatorParameter::hash);
    return found == parameters.end() ? nullptr : &*found;
}

std::vector<std::shared_ptr<const AnimationClip>> AnimatorController::clips() const {
    std::vector<std::shared_ptr<const AnimationClip>> all;
    for (const AnimatorLayer& layer : layers)
        for (const AnimatorState& state : layer.states)
            if (state.clip && std::ranges::find(all, state.clip) == all.end()) all.push_back(state.clip);
    return all;
}
