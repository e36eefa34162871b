// A loaded template: real objects that belong to no scene and never wake. Code may read names, fields and rectangles
// from them; `instantiate` puts copies into the scene. How templates are written stands in
// content/templates/README.md.
#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Object.h"
#include "engine/types/Described.h"

class TypeInfo;

class Template {
public:
    static void describe(TypeDescription<Template>& type);
    // Throws a TemplateError that names every mistake with its line. `file` stands in messages.
    static std::shared_ptr<Template> fromText(std::string_view text, std::string file = "template");
    // A scene holds several objects, or none; its references begin with the name of one of them.
    static std::shared_ptr<Template> sceneFromText(std::string_view text, std::string file = "scene");

    Object& root() const { return *trees.front(); }
    std::vector<std::shared_ptr<Object>> takeTrees() { return std::move(trees); }

private:
    friend class TemplateLoader;
    bool isScene = false;
    std::vector<std::shared_ptr<Object>> trees;
    std::vector<std::shared_ptr<Template>> widgets;  // stay loaded for the next one who uses them
};

// Copies an object of a template or of a scene with all below it: names, flags, described fields, and what templates
// wired. References inside the tree point into the copy. It wakes inside the call, under its parent, if that is active.
Object* instantiate(const Object& source, Object* parent = nullptr, bool keepWorldPose = false);
// Throws when there is no template.
Object* instantiate(const std::shared_ptr<Template>& source, Object* parent = nullptr, bool keepWorldPose = false);
// Copies the component's object and gives the component of the copy.
template<std::derived_from<Component> T>
T* instantiate(const T& source, Object* parent = nullptr, bool keepWorldPose = false);

// Gives the text for @section.key in the language of the game; templates show the key where there is none.
using TemplateTexts = std::function<std::optional<std::string>(std::string_view key)>;
void setTemplateTexts(TemplateTexts texts);

// Reads a file that begins with `record <Type>` into an object of that class.
void readRecord(const TypeInfo& type, void* record, std::string_view text, const std::string& file);

Component* instantiateComponent(const Component& source, Object* parent, bool keepWorldPose);
template<std::derived_from<Component> T>
T* instantiate(const T& source, Object* parent, bool keepWorldPose) {
    return static_cast<T*>(instantiateComponent(source, parent, keepWorldPose));
}
