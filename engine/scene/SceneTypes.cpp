/*
 * Registers the scene types and tells how templates and plain text files are loaded from the
 * content folder.
 */
#include "engine/scene/RectTransform.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"

void registerSceneTypes() {
    registerType<Object>();
    registerType<Transform>();
    registerType<RectTransform>();
    registerType<Template>();
    registerType<TextFile>();
    addResourceLoader<Template>("templates/", {".txt"},
                                [](const ResourceFile& file) { return Template::fromText(file.read(), file.file); });
    // The empty folder lets paths start at content/ itself. This loader only builds a string, so
    // it may run on a worker.
    addResourceLoader<TextFile>(
        "", {".txt", ".json", ".csv"},
        [](const ResourceFile& file) { return std::make_shared<TextFile>(TextFile{file.read()}); }, true);
}
