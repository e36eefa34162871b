#include "engine/canvas/Looks.h"

#include <algorithm>

#include "engine/math/Color.h"
#include "engine/scene/TemplateNames.h"
#include "engine/scene/TemplateText.h"
#include "engine/types/JsonWriter.h"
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

bool has(std::string_view names, std::string_view name) { return std::ranges::count(namesIn(names), name) > 0; }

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

struct Member {
    Owner& owner;
    const Field& field;
    void* self() const { return dynamic_cast<void*>(&owner); }
};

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
    if (!found.field) throw Exception(object.name + " has no field \"" + std::string(name) + "\" for a look to change");
    return {*found.owner, *found.field};
}

// No tween for values of another type.
template<class V>
Tween blend(const Owner& owner, const Member& member, std::string_view text, const NamesBelow& names, float seconds) {
    if (member.field.type != &valueType<V>()) return {};
    V to{};
    readTemplateValue(*member.field.type, &to, text, names);
    return startTween<V>(
        owner, [member] { return member.field.get<V>(member.self()); },
        [member](const V& value) { member.field.set(member.self(), value); }, {}, to, seconds,
        {.ease = Ease::OutCubic, .alsoOwnedBy = &member.owner});
}

}  // namespace

void Looks::Change::describe(TypeDescription<Change>& type) {
    type.field("target", &Change::target)
        .field("field", &Change::field)
        .field("value", &Change::value)
        .field("original", &Change::original);
}

void Looks::describe(TypeDescription<Looks>& type) {
    type.name("Looks")
        .base<Component>()
        .property("look", &Looks::look, &Looks::setLook)  // first: a copy knows no looks yet, and changes nothing
        .field("looks", &Looks::looks)
        .property("moreLooks", &Looks::noLooks, &Looks::addLooks)
        .field("applied", &Looks::applied, notInTemplates)
        .field("seconds", &Looks::seconds)
        .operation("setLook", &Looks::setLook)
        .operation("addLook", &Looks::add)
        .operation("removeLook", &Looks::remove);
}

void Looks::addLooks(Table more) {
    for (auto& [name, lines] : more) looks[name].insert(looks[name].end(), lines.begin(), lines.end());
    if (!more.empty()) refresh(true);
}

void Looks::setLook(std::string names) {
    if (names == chosen) return;
    for (const std::string& name : namesIn(names)) {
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

void Looks::showState(const std::string& name, bool isShown, bool instant) {
    if (!knows(name) || (!instant && has(states, name) == isShown)) return;
    states = with(states, name, isShown);
    refresh(instant);
}

void Looks::onTemplateLoaded() {
    std::vector<Change> all;
    for (const auto& [name, lines] : looks) collect(lines, all);
    for (const Change& change : all) memberAt(object(), change.target, change.field);
}

void Looks::collect(const std::vector<std::string>& lines, std::vector<Change>& changes) {
    for (const std::string& line : lines) {
        std::string target;
        for (TemplateCursor rest(line); !rest.atEnd();) {
            const std::string word(rest.word());
            if (word.empty()) throw Exception("a look can't be read: " + line);
            if (!rest.take("=")) {
                target = word;
                continue;
            }
            const Change change{target, word, std::string(rest.value()), {}};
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
    std::vector<Change> writes;
    for (const Change& old : applied)
        if (!among(wanted, old)) writes.push_back({old.target, old.field, old.original, {}});
    for (Change& change : wanted) {
        const Change* const old = among(applied, change);
        change.original = old ? old->original : settledValue(change);
        if (!old || old->value != change.value) writes.push_back(change);
    }
    applied = std::move(wanted);
    for (const Change& change : writes) write(change, instant);
}

// The field's value, or the one to which it is on its way.
std::string Looks::settledValue(const Change& change) const {
    for (const Blend& running : blends)
        if (running.change.isOf(change) && running.tween.isActive()) return running.change.value;
    const Member member = memberAt(object(), change.target, change.field);
    const JsonSettings settings;
    JsonWriter text(settings);
    member.field.look(member.self(), [&](const void* value) { text.value(*member.field.type, value); });
    return text.take();
}

void Looks::write(const Change& change, bool instant) {
    std::erase_if(blends, [&](const Blend& running) {
        if (running.change.isOf(change)) running.tween.kill();
        return !running.tween.isActive();
    });
    const Member member = memberAt(object(), change.target, change.field);
    const NamesBelow names(object());
    if (!instant && seconds > 0 && isSeen && isActiveAndEnabled())
        for (const auto start : {blend<float>, blend<Color>, blend<Vec2>})
            if (const Tween tween = start(*this, member, change.value, names, seconds); tween.isActive())
                return blends.push_back({change, tween});
    member.field.change(member.self(),
                        [&](void* value) { readTemplateValue(*member.field.type, value, change.value, names); });
}
