// Builds the objects that a template describes. First all objects and components are made, then their fields are set
// and their events wired, since these may refer to anything in the file. All mistakes are found in one go.
#pragma once
#include <optional>
#include <unordered_map>

#include "engine/scene/Template.h"
#include "engine/scene/TemplateNames.h"
#include "engine/scene/TemplateText.h"

struct Field;

class TemplateLoader final : TemplateNames {
public:
    explicit TemplateLoader(std::string file) : file(std::move(file)) {}
    void load(std::string_view text, Template& into);
    void loadRecord(std::string_view text, const TypeInfo& type, void* record);

private:
    struct Member {  // a field that is still to be set, or an event to be wired
        int line;
        Object* object = nullptr;  // in whose block the line stands; none in a record
        Owner* owner = nullptr;    // the object, or one of its components; none in a record
        const TypeInfo* type = nullptr;
        void* self = nullptr;  // what has the field
        const Field* field = nullptr;
        std::string_view text = {};
        bool isWiring = false;
    };

    // Notes a failure as a problem of this line.
    template<class Step>
    void attempt(int line, const Step& step);
    std::vector<TemplateLine> split(std::string_view text);
    void throwProblems();

    // The tree.
    void readObject(const TemplateLine& line, Object* parent, bool isWidget);
    void readBlock(const TemplateLine& line, Object& object, bool isWidget);
    void readStatement(const TemplateLine& line, Object& object, bool isWidget);
    struct Subject {
        Object* object;
        Component* component;  // none: the object and all that it holds
    };
    static std::optional<Subject> subjectBelow(std::string_view head, Object& object);
    Subject subjectOfLine(std::string_view head, Object& object, bool isWidget);
    static Subject ownerOfMember(std::string_view head, Object& object);
    Component& componentFor(std::string_view name, Object& object, bool isWidget);
    Object& makeObject(std::string_view name, const TemplateLine& line, Object* parent);
    Object& useWidget(const std::string& path, std::string_view name, Object* parent);
    Object& attach(std::shared_ptr<Object> object, Object* parent, int line);
    void tellComponents();

    // Fields and events.
    void readMembers(TemplateCursor rest, int line, Object& object, Component* component);
    void readMember(std::string_view name, TemplateCursor& rest, int line, Object& object, Component* component);
    void addMember(std::string_view name, TemplateCursor& rest, Member member);
    void apply(const Member& member);
    void wire(const Member& member, void* event);

    // What lines and values refer to.
    Object& objectAt(std::string_view path) const override;

    const std::string file;
    Template* result = nullptr;
    std::vector<Member> members;
    std::vector<TemplateProblem> problems;
    std::unordered_map<const Object*, int> lines;
    Object* here = nullptr;  // the object in whose block the present member stands
};
