/*
 * Each text gets a loader of its own; when it has mistakes, the exception leaves before the caller
 * holds a template, whereas a record is filled in place.
 */
#include "engine/scene/Template.h"

#include "engine/scene/TemplateLoader.h"
#include "engine/types/TypeDescription.h"

void Template::describe(TypeDescription<Template>& type) { type.name("Template"); }

std::shared_ptr<Template> Template::fromText(std::string_view text, std::string file) {
    const auto result = std::make_shared<Template>();
    TemplateLoader(std::move(file)).load(text, *result);
    return result;
}

std::shared_ptr<Template> Template::sceneFromText(std::string_view text, std::string file) {
    const auto result = std::make_shared<Template>();
    // Must be set before the load, which reads it to allow no object or several.
    result->isScene = true;
    TemplateLoader(std::move(file)).load(text, *result);
    return result;
}

void readRecord(const TypeInfo& type, void* record, std::string_view text, const std::string& file) {
    TemplateLoader(file).loadRecord(text, type, record);
}
