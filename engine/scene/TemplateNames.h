// How templates and animation clips find objects, components, fields and operations by name. What isn't there throws an
// Exception that says what is.
#pragma once
#include "engine/scene/ChecksWires.h"
#include "engine/scene/Object.h"
#include "engine/types/TemplateValues.h"

struct Field;

// Panel/Title:Text names a component, Panel/Title an object.
struct TemplatePath {
    explicit TemplatePath(std::string_view text);
    std::string_view path, component;
    bool hasComponent = false;
};

Object& childAt(Object& object, std::string_view path);
const TypeInfo& componentType(std::string_view name);
Component* findComponent(const Object& object, const TypeInfo& type);
Component& componentOf(const Object& object, std::string_view name);
std::string componentsOf(const Object& object);

// The words for "section.key" in the player's language; the key itself, with a warning, where there are none.
std::string templateText(std::string_view key);

// "; did you mean ...?", or nothing when all are quite different.
std::string suggestion(std::string_view name, const std::vector<std::string>& known);

// None where templates may not set it.
const Field* templateField(const TypeInfo& type, std::string_view name);
std::string fieldsOf(const TypeInfo& type);

struct FoundMember {
    Owner* owner = nullptr;
    const Field* field = nullptr;
};
// The object itself, then the components of its tree from the top down.
FoundMember findMember(Object& object, std::string_view name, bool isRoot = true);

class TemplateNames : public TemplateValues {
public:
    virtual Object& objectAt(std::string_view path) const = 0;

    Owner* reference(std::string_view path, const ReferenceType& wanted) const override;
    std::shared_ptr<void> asset(std::string_view path, const TypeInfo& type) const override;
    std::string text(std::string_view key) const override;

    struct OperationTarget {
        Owner* owner;
        std::string_view operation;
    };
    // Body:Panel.close names the component, Body.close the first one with that operation; close alone is looked for in
    // `self`, then in the object `here`, and Panel.close may name a component of `here`. Fields are found likewise.
    OperationTarget operationTarget(std::string_view text, Object& here, Owner& self) const;

protected:
    ~TemplateNames() = default;

private:
    // A component of `here` by its class name alone, where no object is called so.
    Component* componentCalled(std::string_view name, const Object& here) const;
    bool hasObject(std::string_view path) const;
};
