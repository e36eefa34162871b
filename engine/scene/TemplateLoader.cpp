/*
 * Turns the text of a template, scene or record into objects and values in two passes. The first
 * walks the nested lines, makes objects and components at once and only notes fields and wires as
 * Members; the second applies the Members, so a line may refer to an object further down. In a
 * template or scene the components are then checked and told. Failures gather in `problems` by way
 * of attempt, and load calls throwProblems after each pass, so that no pass builds on a broken
 * one. Members, problems and lines are not cleared, so a loader serves one text.
 */
#include "engine/scene/TemplateLoader.h"

#include <algorithm>
#include <numeric>

#include "engine/scene/RectTransform.h"
#include "engine/scene/Resources.h"
#include "engine/scene/SceneLife.h"
#include "engine/scene/TreeCopy.h"
#include "engine/types/JsonException.h"
#include "engine/types/TypeDescription.h"

namespace {

using std::string;
using std::string_view;

string quoted(string_view text) { return '"' + string(text) + '"'; }

// The files that are being loaded, each because the one before it uses it.
std::vector<string_view>& loadingFiles() {
    // The views point into the `file` of the loaders at work. LoadingFile takes each off again
    // before its loader goes, also when the load throws.
    static std::vector<string_view> all;
    return all;
}
struct LoadingFile {
    explicit LoadingFile(const string& file) { loadingFiles().push_back(file); }
    ~LoadingFile() { loadingFiles().pop_back(); }
};

void checkRequiredFields(const Component& component) {
    for (const Field& field : typeOf(component).fields()) {
        if (!field.isRequired) continue;
        // The cast to void gives the address of the complete object, from which fields are
        // reached; a Component pointer may point to a part inside it.
        field.look(dynamic_cast<const void*>(&component), [&](const void* value) {
            const auto* const reference = dynamic_cast<const ReferenceType*>(field.type);
            if (reference ? !reference->get(value) : field.type->isEmpty(value))
                throw Exception(typeOf(component).title() + " can't do without " + string(field.name));
        });
    }
}

// Whether the line of an object gives a field that only rectangles have.
bool placesRectangle(const TemplateLine& line) {
    // The keyword and the name have no = behind them and are passed over. Values are skipped
    // whole, so that a word inside one isn't taken for a field.
    for (TemplateCursor rest(line.text); !rest.atEnd();) {
        const string_view name = rest.word();
        if (!rest.take("=") && !rest.take("->")) continue;
        if (name == "anchor" || name == "at" || name == "size") return true;
        rest.value();
    }
    return false;
}

}  // namespace

template<class Step>
void TemplateLoader::attempt(int line, const Step& step) {
    try {
        step();
    } catch (const TemplateProblem& problem) {
        problems.push_back(problem);
    } catch (const JsonException& failure) {
        problems.push_back({line + failure.line() - 1, failure.problem()});
    } catch (const std::exception& failure) {
        problems.push_back({line, failure.what()});
    }
}

std::vector<TemplateLine> TemplateLoader::split(string_view text) {
    std::vector<TemplateLine> all;
    attempt(1, [&] { all = readTemplateLines(text); });
    // Without lines there is nothing to go on with, so these mistakes are thrown by themselves.
    throwProblems();
    return all;
}

void TemplateLoader::throwProblems() {
    if (problems.empty()) return;
    // Problems were noted pass by pass; this puts them in the order of the file, and those of one
    // line stay as they were found.
    std::ranges::stable_sort(problems, {}, &TemplateProblem::line);
    throw TemplateError(file, std::move(problems));
}

void TemplateLoader::load(string_view text, Template& into) {
    result = &into;
    // Must come before LoadingFile adds this file, or each file would find itself. A widget that
    // leads back to a file still being loaded would otherwise never end.
    if (std::ranges::count(loadingFiles(), file)) throw Exception(file + " uses itself");
    const LoadingFile loading(file);
    const std::vector<TemplateLine> all = split(text);
    if (all.empty() && !into.isScene) problems.push_back({1, "the file is empty"});
    for (const TemplateLine& line : all)
        attempt(line.number, [&] {
            if (&line != &all.front() && !into.isScene)
                throw Exception("a template has one object at the left; only scenes have several");
            const string_view keyword = TemplateCursor(line.text).word();
            if (keyword == "object" || keyword == "use") return readObject(line, nullptr, false);
            throw Exception("a template begins with an object, not with " + string(keyword) +
                            ":  object Name  or  use path/to/widget as Name");
        });
    // An object that failed to be made would bring further mistakes in the fields that refer to
    // it, so nothing is applied after a failure.
    throwProblems();
    // Stable, so that both groups keep the order of the file: a=1, b -> c, d=2 is applied as a, d,
    // b.
    std::ranges::stable_partition(members, std::not_fn(&Member::isWiring));  // wires are checked against the values
    for (const Member& member : members) attempt(member.line, [&] { apply(member); });
    throwProblems();
    tellComponents();
    throwProblems();
}

void TemplateLoader::loadRecord(string_view text, const TypeInfo& type, void* record) {
    const std::vector<TemplateLine> all = split(text);
    if (all.empty()) throw TemplateError(file, {{1, "a record begins with:  record " + type.title()}});
    const TemplateLine& first = all.front();
    attempt(first.number, [&] {
        TemplateCursor rest(first.text);
        const bool isRecord = rest.word() == "record";
        const string_view name = rest.word();
        if (!isRecord || (name != type.fullName() && name != type.shortName()))
            throw Exception("a record begins with:  record " + type.title());
        if (all.size() > 1) throw TemplateProblem{all[1].number, "the fields of a record stand deeper than its name"};
    });
    for (const TemplateLine& line : first.below)
        attempt(line.number, [&] {
            for (TemplateCursor rest(line.text); !rest.atEnd();) {
                const string_view name = rest.word();
                addMember(name, rest, {.line = line.number, .type = &type, .self = record});
            }
        });
    // Applied even when some lines could not be read, so that all mistakes are reported together.
    // The record may therefore be partly changed when the exception is thrown.
    for (const Member& member : members) attempt(member.line, [&] { apply(member); });
    throwProblems();
}

// ---- the tree ----

void TemplateLoader::readObject(const TemplateLine& line, Object* parent, bool isWidget) {
    TemplateCursor rest(line.text);
    const bool isUse = rest.word() == "use";
    string_view name = withoutQuotes(rest.word());
    if (name.empty()) throw Exception(isUse ? "the path of the widget is missing" : "the object has no name");

    Object* object = nullptr;
    if (isUse) {
        const string path(name);
        // Without "as" the last part of the path is the name: ui/Button gives Button. In a path
        // without a slash, npos + 1 is 0 and the whole path stays.
        name = name.substr(name.rfind('/') + 1);
        if (rest.take("as ")) name = withoutQuotes(rest.word());
        object = &useWidget(path, name, parent);
        // Replaces the 0 noted by attach, so that problems inside the widget are reported at the
        // line that uses it.
        lines[object] = line.number;
        isWidget = true;
    } else if (const std::size_t slash = name.rfind('/'); parent && slash != name.npos) {
        object = &childAt(*parent, name);
    } else if (isWidget && parent) {
        // Only the lines below count as content, not fields on the line itself. childAt is called
        // for its exception, which lists the children that are there.
        object = parent->findChild(name);
        // a new object with nothing in it is a name that was mistyped
        if (!object && line.below.empty()) childAt(*parent, name);
    }
    // Nothing in a new object comes from a widget, so component lines in its block add components
    // instead of changing those found.
    if (!object) {
        object = &makeObject(name, line, parent);
        isWidget = false;
    }
    // Has an attempt of its own, so that the block is still read when a field on this line is
    // wrong.
    attempt(line.number, [&] { readMembers(rest, line.number, *object, nullptr); });
    readBlock(line, *object, isWidget);
}

// Label text=Hello: a child of a widget, unless the widget has a component of that name.
static Object* changedChild(const Object& widget, string_view name, const TemplateCursor& rest) {
    const TypeInfo* const type = findType(name);
    if (rest.isNext("=") || rest.isNext("->") || (type && findComponent(widget, *type))) return nullptr;
    return widget.findChild(withoutQuotes(name));
}

void TemplateLoader::readBlock(const TemplateLine& block, Object& object, bool isWidget) {
    for (const TemplateLine& line : block.below)
        attempt(line.number, [&] {
            TemplateCursor rest(line.text);
            const string_view keyword = rest.word();
            if (keyword == "object" || keyword == "use") return readObject(line, &object, isWidget);
            if (Object* const child = isWidget ? changedChild(object, keyword, rest) : nullptr) {
                readMembers(rest, line.number, *child, nullptr);
                return readBlock(line, *child, true);
            }
            readStatement(line, object, isWidget);
        });
}

// Text color=#fff        a component, new or of a widget
// Text.color = #fff      one member of a component that is there
// Body/Title text=Hello  something below this object
void TemplateLoader::readStatement(const TemplateLine& line, Object& object, bool isWidget) {
    TemplateCursor rest(line.text);
    string_view head = rest.word();
    string_view member;
    const bool hasMember = rest.isNext("=") || rest.isNext("->");
    if (hasMember) {
        // Text.color gives the member color and the head Text; a plain color gives an empty head,
        // which stands for the object itself.
        const std::size_t dot = head.rfind('.');
        member = head.substr(dot == head.npos ? 0 : dot + 1);
        head = dot == head.npos ? "" : head.substr(0, dot);
    }

    const auto [where, component] = hasMember ? ownerOfMember(head, object) : subjectOfLine(head, object, isWidget);
    // Moves `rest` past the first field. What follows on the line goes to the same owner:
    // Text.color=#fff size=12 sets both on the Text.
    if (hasMember) readMember(member, rest, line.number, *where, component);
    readMembers(rest, line.number, *where, component);
    if (hasMember && !line.below.empty())
        throw TemplateProblem{line.below.front().number, "nothing can stand below a single field"};
    // The object was there before this line, so its block is read like that of a widget: a
    // component named there is looked for before a new one is made.
    if (!component) return readBlock(line, *where, true);
    for (const TemplateLine& below : line.below)
        attempt(below.number, [&] {
            if (!below.below.empty())
                throw TemplateProblem{below.below.front().number, "nothing can stand below a field"};
            readMembers(TemplateCursor(below.text), below.number, *where, component);
        });
}

// Body/Title, Title:Text
std::optional<TemplateLoader::Subject> TemplateLoader::subjectBelow(string_view head, Object& object) {
    const TemplatePath target(head);
    // A word without colon or slash is left to the caller, for whom it may be a component or a
    // child. Title:Text gives the Text of the child Title, and :Text that of the object itself.
    if (!target.hasComponent && target.path.find('/') == head.npos) return {};
    Object& below = childAt(object, target.path);
    return Subject{&below, target.hasComponent ? &componentOf(below, target.component) : nullptr};
}

// What a line begins with that sets fields beside or below it.
TemplateLoader::Subject TemplateLoader::subjectOfLine(string_view head, Object& object, bool isWidget) {
    if (const auto below = subjectBelow(head, object)) return *below;
    return {&object, &componentFor(head, object, isWidget)};
}

// What stands before the dot of a single member: nothing, a child or a component that is there.
TemplateLoader::Subject TemplateLoader::ownerOfMember(string_view head, Object& object) {
    if (head.empty()) return {&object, nullptr};
    if (const auto below = subjectBelow(head, object)) return *below;
    // The name of a type means the component, even if a child is called the same. Unlike
    // componentFor, this makes nothing: a missing component is a mistake.
    if (Object* const child = findType(head) ? nullptr : object.findChild(withoutQuotes(head))) return {child, nullptr};
    return {&object, &componentOf(object, head)};
}

Component& TemplateLoader::componentFor(string_view name, Object& object, bool isWidget) {
    const TypeInfo& type = componentType(name);
    // makeObject has already given the object its transform, so a transform line changes that one.
    // Other components are reused only in widgets; elsewhere two Text lines make two of them.
    if (type.isA(typeOf<Transform>()) || isWidget)
        if (Component* const found = findComponent(object, type)) return *found;
    const auto made = std::static_pointer_cast<Component>(type.create());
    if (!made) throw Exception(string(name) + " is only the base of other components");
    SceneLife::current().add(object, made);
    return *made;
}

Object& TemplateLoader::makeObject(string_view name, const TemplateLine& line, Object* parent) {
    // The kind of transform must be known before the object is made, so the lines below are looked
    // through in advance. A transform named there wins over the guess from the fields or the
    // parent; among several, the last one counts.
    const TypeInfo* transform = &typeOf<Transform>();
    if (placesRectangle(line) || (parent && dynamic_cast<RectTransform*>(&parent->transform())))
        transform = &typeOf<RectTransform>();
    for (const TemplateLine& below : line.below)
        if (const TypeInfo* const type = findType(TemplateCursor(below.text).word()))
            if (type->isA(typeOf<Transform>())) transform = type;
    auto place = std::static_pointer_cast<Component>(transform->create());
    return attach(SceneLife::current().createLoose(string(name), std::move(place)), parent, line.number);
}

Object& TemplateLoader::useWidget(const string& path, string_view name, Object* parent) {
    const std::shared_ptr<Template> widget = resources().load<Template>(path);
    if (!widget) throw Exception("there is no template " + path + suggestion(path, resources().list<Template>()));
    result->widgets.push_back(widget);
    // The lines below the use change this copy, so the loaded widget stays as it is for others.
    std::shared_ptr<Object> copy = TreeCopy().copy(widget->root());
    copy->name = name;
    return attach(std::move(copy), parent, 0);
}

Object& TemplateLoader::attach(std::shared_ptr<Object> object, Object* parent, int line) {
    // Taken before the pointer is moved away; the object itself stays where it is, owned by its
    // parent or by the template.
    Object& made = *object;
    lines[&made] = line;
    if (parent)
        SceneLife::current().adopt(std::move(object), parent, nullptr);
    else
        result->trees.push_back(std::move(object));
    return made;
}

void TemplateLoader::tellComponents() {
    const auto tell = [&](auto& self, Object& object, int line) -> void {
        if (const auto known = lines.find(&object); known != lines.end()) line = known->second;
        for (const auto& part : object.components())
            attempt(line, [&] {
                checkRequiredFields(*part);
                part->onTemplateLoaded();
            });
        for (int i = 0; i < object.childCount(); ++i) self(self, *object.child(i), line);
    };
    for (const auto& tree : result->trees) tell(tell, *tree, 1);
}

// ---- fields and events ----

void TemplateLoader::readMembers(TemplateCursor rest, int line, Object& object, Component* component) {
    // Each turn moves the cursor past a field or throws, which is what ends the loop.
    while (!rest.atEnd()) {
        const string_view name = rest.word();
        readMember(name, rest, line, object, component);
    }
}

void TemplateLoader::readMember(string_view name, TemplateCursor& rest, int line, Object& object,
                                Component* component) {
    Member member{.line = line, .object = &object, .owner = component};
    if (!component) {
        // With neither sign behind the name, addMember throws before it needs the type, which
        // isn't known yet.
        if (!rest.isNext("=") && !rest.isNext("->")) return addMember(name, rest, member);
        member.owner = findMember(object, name).owner;
        if (!member.owner)
            throw Exception(object.name + " and its components have no field " + quoted(name) +
                            "; it has: active layer tag" + fieldsOf(typeOf(object.transform())));
    }
    // The type is that of the actual object, not of Owner, and `self` is the start of that same
    // object, so the two fit together.
    member.type = &typeOf(*member.owner);
    member.self = dynamic_cast<void*>(member.owner);
    addMember(name, rest, member);
}

void TemplateLoader::addMember(string_view name, TemplateCursor& rest, Member member) {
    member.isWiring = rest.take("->");
    if (!member.isWiring && !rest.take("="))
        throw Exception(string(name) +
                        " stands alone; a field is set with = and an event wired with ->, and a text with "
                        "blanks needs quotes");
    member.text = rest.value();
    if (member.text.empty()) throw Exception("nothing is given for " + string(name));
    // A wire may also set a field. In  clicked -> Door.isOpen = true  the first value is
    // Door.isOpen, and the view is stretched to the end of the second, taking in what lies
    // between. Both must be views of the same text.
    if (member.isWiring && rest.take("=")) {
        const string_view value = rest.value();
        member.text = {member.text.data(), value.data() + value.size()};
    }
    member.field = templateField(*member.type, name);
    if (!member.field || !member.field->canBeSet())
        throw Exception(member.type->title() + " has no field " + quoted(name) + "; it has:" + fieldsOf(*member.type));
    if (member.isWiring && member.field->type->kind != ValueKind::event)
        throw Exception(string(name) + " is no event but " + member.field->type->title() + ": set it with =");
    // When the type has a key field for this text, that field is set in place of the named one,
    // without the first character of the text.
    if (const Field* const key = member.type->keyFieldFor(*member.field, member.text)) {
        member.field = key;
        member.text.remove_prefix(1);
    }
    members.push_back(member);
}

void TemplateLoader::apply(const Member& member) {
    // Must be set before the value is read, since objectAt and wire start from it.
    here = member.object;
    const Field& field = *member.field;
    try {
        field.change(member.self, [&](void* value) {
            if (member.isWiring) return wire(member, value);
            // Gives how many characters were used. A rest means that the text was more than one
            // value, so it is refused instead of dropped.
            const std::size_t length = readTemplateValue(*field.jsonType, value, member.text, *this);
            if (length == member.text.size()) return;
            throw Exception("nothing can follow " + string(member.text.substr(0, length)) +
                            " here; a text with brackets, commas or = in it needs quotes");
        });
    } catch (const JsonException& failure) {
        // Turned into a problem here, where the name of the field is known; attempt would note
        // only the line.
        throw TemplateProblem{member.line + failure.line() - 1, string(field.name) + ": " + failure.problem()};
    } catch (const std::exception& failure) {
        throw Exception(string(field.name) + ": " + failure.what());
    }
}

void TemplateLoader::wire(const Member& member, void* event) {
    // The cast holds because addMember lets only fields of the kind event become wires.
    const auto& type = static_cast<const EventType&>(*member.field->type);
    const OperationTarget target = operationTarget(member.text, *here, *member.owner);
    type.wired(event).add(*target.owner, target.operation, type.argument, *this);
}

// ---- what lines and values refer to ----

Object& TemplateLoader::objectAt(string_view path) const {
    // Must stay first: a record has no `result` either, and the lines below use it.
    if (!here) throw Exception("a record can't refer to objects");
    // "." leaves an empty path, which is the object itself; ./Icon leaves Icon, a child of it.
    // Other paths start at the top of the file.
    if (path == "." || path.starts_with("./"))
        return childAt(*here, path.substr(std::min<std::size_t>(path.size(), 2)));
    if (path.starts_with('/')) path.remove_prefix(1);
    if (result->trees.size() == 1 && path.empty()) return result->root();
    const string_view first = path.substr(0, path.find('/'));
    // In a scene the first part picks the tree: Menu/Play looks for Play below Menu. For Menu
    // alone, min(4, 5) keeps substr within the text and leaves an empty path, the tree itself. In
    // a template the path begins below the root, whose name is left out.
    if (result->isScene) {
        for (const auto& tree : result->trees)
            if (tree->name == first) return childAt(*tree, path.substr(std::min(path.size(), first.size() + 1)));
        string all;
        for (const auto& tree : result->trees) (all += ' ') += tree->name;
        throw Exception("there is no object " + quoted(first) + " in the scene, which has:" + all);
    }
    return childAt(result->root(), path);
}
