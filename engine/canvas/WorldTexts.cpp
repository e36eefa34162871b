/*
 * Gathers the active texts outside canvases, keeps batches for each and hands them out as draw
 * items. prepareWorldTexts runs before addWorldTexts: it compares change counters and renews the
 * shared `known` list or its batches when one differs. The items point into those batches, so they
 * hold only until the next preparation.
 */
#include "engine/canvas/WorldTexts.h"

#include "engine/base/PerRun.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasChanges.h"
#include "engine/canvas/Role.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/text/GlyphAtlas.h"
#include "engine/graphics/Drawing.h"
#include "engine/scene/Scene.h"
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

void collect(const Object& tree) {
    // An inactive object hides its whole subtree, and one with a Canvas ends the walk in the same
    // way.
    if (!tree.isActiveSelf()) return;
    for (const auto& part : tree.components())
        if (roleOf<Canvas>(*part)) return;
    eachRole<Text>(tree, [](Text& text) { known->all.push_back({&text, {}}); });
    for (int i = 0; i < tree.childCount(); ++i) collect(*tree.child(i));
}

}  // namespace

void prepareWorldTexts() {
    WorldTexts& texts = *known;
    // Read before the batches are built: if the atlas is emptied meanwhile, the stored number is
    // already out of date and the next call builds them all again.
    const int glyphs = GlyphAtlas::shared().generation();
    const bool isNewTree = texts.tree != sceneChanges.tree;
    if (isNewTree) {
        texts.all.clear();
        for (const Object* const root : allRoots()) collect(*root);
    }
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
