#include "engine/canvas/WorldTexts.h"

#include <algorithm>
#include <unordered_map>

#include "engine/base/PerRun.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasChanges.h"
#include "engine/canvas/Role.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/text/GlyphAtlas.h"
#include "engine/graphics/Drawing.h"
#include "engine/scene/SceneChanges.h"

namespace {

struct WorldText {
    Text* text;
    std::vector<CanvasBatch> batches;
};

struct WorldTexts {
    std::vector<WorldText> all;
    unsigned tree = 0, graphics = 0;
    int glyphs = 0;
};
PerRun<WorldTexts> known;

// Remembers its answers, since most texts stand below the same few objects.
bool hasCanvas(const Object* object, std::unordered_map<const Object*, bool>& answers) {
    if (!object) return false;
    const auto [answer, isNew] = answers.try_emplace(object);
    if (!isNew) return answer->second;
    const auto isCanvas = [](const auto& part) { return roleOf<Canvas>(*part) != nullptr; };
    const bool found = std::ranges::any_of(object->components(), isCanvas) || hasCanvas(object->parent(), answers);
    return answers[object] = found;
}

void collect() {
    known->all.clear();
    std::unordered_map<const Object*, bool> answers;
    for (Text* const text : Text::all())
        if (text->isActiveAndEnabled() && !hasCanvas(&text->object(), answers)) known->all.push_back({text, {}});
}

}  // namespace

void prepareWorldTexts() {
    WorldTexts& texts = *known;
    const int glyphs = GlyphAtlas::shared().generation();
    const bool isNewTree = texts.tree != sceneChanges.tree;
    if (isNewTree) collect();
    const bool isChanged = isNewTree || texts.graphics != canvasChanges().graphics || texts.glyphs != glyphs;
    texts.tree = sceneChanges.tree;
    texts.graphics = canvasChanges().graphics;
    texts.glyphs = glyphs;
    if (!isChanged) return;
    for (WorldText& text : texts.all) {
        BatchBuilder builder(text.batches);
        const UiMesh& mesh = text.text->mesh();
        builder.add(mesh, {}, mesh.bounds(), Color::white(), text.text->material());
        updateGlyphTextures();
        builder.finish();
    }
}

void addWorldTexts(const Camera&, std::vector<DrawItem>& items) {
    for (const WorldText& text : known->all) {
        for (const CanvasBatch& batch : text.batches) {
            DrawItem& item = items.emplace_back();
            item.mesh = batch.mesh.get();
            item.material = batch.material.get();
            item.block = &batch.values;
            item.world = text.text->transform().toWorld();
            item.layer = text.text->object().layer;
        }
    }
}
