/*
 * Turns named sets of field changes on and off for an object and what lies below it, and puts the
 * former values back. setLook and showState each keep their own list of names; refresh gathers the
 * lines of the looks in either list, compares them with the changes already applied and writes the
 * differences. New values come from read, which parses the text, former ones from settledValue;
 * write then sets the field at once or starts a blend towards the value. onTemplateLoaded tries
 * the whole table on a copy.
 */
#include "engine/canvas/Looks.h"

#include <algorithm>

#include "engine/math/Color.h"
#include "engine/scene/TemplateNames.h"
#include "engine/scene/TemplateText.h"
#include "engine/scene/TreeCopy.h"
#include "engine/types/FieldValue.h"
#include "engine/types/JsonException.h"
#include "engine/types/TypeDescription.h"

namespace {

std::vector<std::string> namesIn(std::string_view names) {
    std::vector<std::string> all;
    for (TemplateCursor rest(names); !rest.atEnd();) {
        all.emplace_back(rest.word());
        if (all.back().empty()) throw Exception("looks are named by words with blanks between them");
    }
    return all;
}

// Whole names are compared: "hot" is not found in "hotter".
bool has(std::string_view names, std::string_view name) { return std::ranges::count(namesIn(names), name) > 0; }

// Drops the name wherever it occurs, then puts it in front if it is wanted: "a b" with b gives "b
// a", without a it gives "b". The order doesn't decide which look wins, as refresh goes through
// the table.
std::string with(std::string_view names, const std::string& name, bool isIn) {
    std::string result = isIn ? name : "";
    for (const std::string& other : namesIn(names))
        if (other != name) result += (result.empty() ? "" : " ") + other;
    return result;
}

class NamesBelow final : public TemplateNames {
public:
    explicit NamesBelow(Object& root) : root(root) {}
    Object& objectAt(std::string_view path) const override { return childAt(root, path); }

private:
    Object& root;
};

// Only refers to a component, so it is looked up anew for each read and write; a running blend
// alone holds on to it.
struct Member {
    Owner& owner;
    const Field& field;
    // Fields are given the address of the whole object, which can differ from that of its Owner
    // part.
    void* self() const { return dynamic_cast<void*>(&owner); }
};

// A copy of the widget would give a reference back that leads into the original.
bool canKeep(const Field& field) {
    return field.canBeSet() && field.makeValue && field.type->kind != ValueKind::reference;
}

// Label:Text names a component; Label, or nothing, the first one from there down that has the field.
Member memberAt(Object& root, std::string_view target, std::string_view name) {
    const TemplatePath path(target);
    Object& object = childAt(root, path.path);
    FoundMember found;
    if (path.hasComponent) {
        Component& component = componentOf(object, path.component);
        found = {&component, templateField(typeOf(component), name)};
    } else {
        found = findMember(object, name);
    }
    if (!found.field || !canKeep(*found.field))
        throw Exception(object.name + " has no field \"" + std::string(name) + "\" for a look to change");
    return {*found.owner, *found.field};
}

// No tween for values of another type.
template<class V>
Tween blend(const Owner& owner, const Member& member, const void* to, float seconds) {
    // The cast of `to` below relies on this check. The empty tween is not active, so write goes on
    // to the next type.
    if (member.field.type != &valueType<V>()) return {};
    return startTween<V>(
        owner, [member] { return member.field.get<V>(member.self()); },
        [member](const V& value) { member.field.set(member.self(), value); }, {}, *static_cast<const V*>(to), seconds,
        {.ease = Ease::OutCubic, .alsoOwnedBy = &member.owner});
}

}  // namespace

// A value with the field it is meant for, which may be the key field instead of the one that the
// change names.
struct Looks::Value {
    static void describe(TypeDescription<Value>&) {}
    // Not in JSON: copies of the widget share it.
    const Field* field = nullptr;
    std::shared_ptr<void> value;
};

// The original is described too, so that a copy made while a look is shown can still go back.
void Looks::Change::describe(TypeDescription<Change>& type) {
    type.field("target", &Change::target)
        .field("field", &Change::field)
        .field("text", &Change::text)
        .field("original", &Change::original);
}

// The order matters further down as well: setTable replaces what addLooks has added and clears
// areTried, so "looks" stands before both.
void Looks::describe(TypeDescription<Looks>& type) {
    type.name("Looks")
        .base<Component>()
        .property("look", &Looks::look, &Looks::setLook)  // first: a copy knows no looks yet, and changes nothing
        .property("looks", &Looks::table, &Looks::setTable)
        .property("moreLooks", &Looks::noLooks, &Looks::addLooks)
        .field("areTried", &Looks::areTried, notInTemplates)
        .field("applied", &Looks::applied, notInTemplates)
        .field("seconds", &Looks::seconds)
        .operation("setLook", &Looks::setLook)
        .operation("addLook", &Looks::add)
        .operation("removeLook", &Looks::remove);
}

// Doesn't refresh: while a copy is being filled, `applied` is not there yet, and values already
// changed by a look would be taken for originals.
void Looks::setTable(Table all) {
    looks = std::move(all);
    areTried = false;
}

void Looks::addLooks(Table more) {
    if (more.empty()) return;
    // Added lines go behind those that the look has, so on the same field they win in collect.
    for (auto& [name, lines] : more) looks[name].insert(looks[name].end(), lines.begin(), lines.end());
    areTried = false;
    refresh(true);
}

void Looks::setLook(std::string names) {
    if (names == chosen) return;
    for (const std::string& name : namesIn(names)) {
        // With an empty table any name is accepted, as the look may be set before the table.
        // Otherwise an unknown name throws before `chosen` changes.
        if (looks.empty() || knows(name)) continue;
        std::string known;
        for (const std::string& other : this->names()) known += ' ' + other;
        throw Exception(object().name + " has no look \"" + name + "\"; it has:" + known);
    }
    chosen = std::move(names);
    refresh(false);
}

void Looks::show(const std::string& name, bool isShown) {
    if (has(chosen, name) != isShown) setLook(with(chosen, name, isShown));
}

std::vector<std::string> Looks::names() const {
    std::vector<std::string> all;
    for (const auto& [name, lines] : looks) all.push_back(name);
    return all;
}

bool Looks::shows(std::string_view name) const { return has(chosen, name) || has(states, name); }

// Unlike setLook, it passes over names that the table lacks. An instant call refreshes even if the
// state is already as asked.
void Looks::showState(const std::string& name, bool isShown, bool instant) {
    if (!knows(name) || (!instant && has(states, name) == isShown)) return;
    states = with(states, name, isShown);
    refresh(instant);
}

// Each change is made once, on a copy: some values are only refused by the field that they are given to.
void Looks::onTemplateLoaded() {
    // Tried once per table; setTable and addLooks, if it adds anything, ask for another trial.
    if (std::exchange(areTried, true)) return;
    TreeCopy copy;
    // Owns the copy, so it has to outlive `trial`.
    const std::shared_ptr<Object> tree = copy.copy(object());
    auto& trial = dynamic_cast<Looks&>(*copy.counterpart(this));
    for (const auto& [name, lines] : looks) {
        std::vector<Change> changes;
        collect(lines, changes);
        for (const Change& change : changes) {
            try {
                trial.write({change, trial.read(change)}, true);
            } catch (const Exception& problem) {
                const auto* const value = dynamic_cast<const JsonException*>(&problem);
                throw Exception("look " + name + ", " + change.field + ": " +
                                (value ? value->problem() : problem.message()));
            }
        }
    }
}

void Looks::collect(const std::vector<std::string>& lines, std::vector<Change>& changes) {
    for (const std::string& line : lines) {
        // A word without "=" is the target of the fields after it, up to the next such word or the
        // end of the line: in "Label size=20 Icon alpha=0" size belongs to Label and alpha to
        // Icon.
        std::string target;
        for (TemplateCursor rest(line); !rest.atEnd();) {
            const std::string word(rest.word());
            if (word.empty()) throw Exception("a look can't be read: " + line);
            if (!rest.take("=")) {
                target = word;
                continue;
            }
            const Change change{target, word, std::string(rest.value())};
            // The last change of a field wins, also across looks, since refresh collects them all
            // into one list.
            std::erase_if(changes, [&](const Change& other) { return other.isOf(change); });
            changes.push_back(change);
        }
    }
}

void Looks::refresh(bool instant) {
    std::vector<Change> wanted;
    for (const auto& [name, lines] : looks)
        if (shows(name)) collect(lines, wanted);
    const auto among = [](std::vector<Change>& all, const Change& change) {
        const auto found = std::ranges::find_if(all, [&](const Change& other) { return other.isOf(change); });
        return found == all.end() ? nullptr : &*found;
    };
    // Changes wake objects, whose code may choose looks in turn: all is noted before anything is written.
    std::vector<Write> writes;
    for (const Change& old : applied)
        if (!among(wanted, old)) writes.push_back({old, old.original});
    for (Change& change : wanted) {
        const Change* const old = among(applied, change);
        // The original is from before any look. If a field holds 10, one look makes it 20 and the
        // next 30, the original stays 10.
        change.original = old ? old->original : settledValue(change);
        if (!old || old->text != change.text) writes.push_back({change, read(change)});
    }
    // Set before writing, so that a refresh started by a write compares with the new state.
    applied = std::move(wanted);
    for (Write& next : writes) write(std::move(next), instant);
}

// What the field holds, or is on its way to. Of words in the player's language it is their key.
Looks::ValuePointer Looks::settledValue(const Change& change) const {
    // A look taken away may still be blending from 20 back to 10. Shown again at 14, it must note
    // 10 as the original, not 14.
    for (const Write& running : blends)
        if (running.change.isOf(change) && running.blend.isActive()) return running.value;
    const Member member = memberAt(object(), change.target, change.field);
    const Field* const key = typeOf(member.owner).keyFieldFor(member.field, "@");
    const Field& field = key && !key->get<std::string>(member.self()).empty() ? *key : member.field;
    return std::make_shared<Value>(Value{&field, copyOfField(field, member.self())});
}

// What the text leaves out stays as it is.
Looks::ValuePointer Looks::read(const Change& change) const {
    const Member member = memberAt(object(), change.target, change.field);
    const Field* const key = typeOf(member.owner).keyFieldFor(member.field, change.text);
    const Field& field = key ? *key : member.field;
    // Text that goes to the key field loses its first character, the mark: "@title" gives "title".
    const std::string_view text = std::string_view(change.text).substr(key ? 1 : 0);
    const std::shared_ptr<void> value = copyOfField(field, member.self());
    // The value has to use up the whole text; anything left over is an error.
    if (readTemplateValue(*field.jsonType, value.get(), text, NamesBelow(object())) != text.size())
        throw Exception(change.field + " can't be " + change.text);
    return std::make_shared<Value>(Value{&field, value});
}

void Looks::write(Write next, bool instant) {
    // An older blend of the same field is stopped first, or it would go on overwriting the new
    // value. Finished ones are dropped on the way.
    std::erase_if(blends, [&](Write& running) {
        if (running.change.isOf(next.change)) running.blend.kill();
        return !running.blend.isActive();
    });
    const Member member = memberAt(object(), next.change.target, next.change.field);
    const void* const value = next.value->value.get();
    // At most one of the three fits the field's type. The write is kept with its blend, so
    // settledValue can find where it leads.
    if (!instant && seconds > 0 && isSeen && isActiveAndEnabled())
        for (const auto start : {blend<float>, blend<Color>, blend<Vec2>})
            if ((next.blend = start(*this, member, value, seconds)).isActive())
                return blends.push_back(std::move(next));
    // Reached by instant writes, unseen or inactive widgets and types that can't blend.
    setField(*next.value->field, member.self(), value);
}
