// What the table loader asks of a loaded piece, be it one part, a group of equal parts or a whole table.
#pragma once
#include <memory>
#include <vector>

#include "engine/graphics/Renderer.h"
#include "game/table/render/lighting/PlanarElements.h"
#include "game/table/render/parts/AudioClipContainer.h"
#include "game/table/render/parts/TableAnimationSelection.h"
#include "game/table/render/parts/TableComponentID.h"
#include "game/table/render/parts/TableSizeSettings.h"

class ShaderVariantCollection;
class TableLoader;
class Template;
class Transform;

class ITableComponent {
public:
    using Renderers = std::vector<Ref<Renderer>>;
    virtual ~ITableComponent() = default;

    virtual std::shared_ptr<TableSizeSettings> getTableSizeSettings() const = 0;
    virtual void addShaderVariantsToCollection(ShaderVariantCollection& collection) const = 0;
    // Where its renderers take their reflections from.
    virtual void setRefProbe(Transform* probe) = 0;
    virtual void applySlateGraphicsOverrides() const {}
    virtual std::vector<PlanarElements> getPlanarElements(bool /*includeShadows*/) { return {}; }
    virtual Renderers getRenderers() const = 0;
    virtual Renderers getRenderers(PlanarDynamicDir /*dir*/) const { return {}; }
    virtual Renderers getFadeableRenderers() const = 0;
    virtual std::vector<TableComponentID> getChildComponents() const { return {}; }

    virtual bool shouldAnimationRun(const TableAnimationSelection& /*selection*/) const { return false; }
    virtual bool doesAnimationSelectionMatch(const TableAnimationSelection& /*selection*/) const { return false; }
    virtual void runAnimation(const TableAnimationSelection& /*selection*/, bool /*allowSFX*/) {}
    virtual void preloadParticles() {}

    virtual void setTableLoader(TableLoader* /*loader*/) {}
    virtual void setIndex(int /*idx*/) {}
    virtual AudioClipContainer getSFX() const { return {}; }
    // Draws the cloth from both sides while reflections are baked.
    virtual void setTemporaryBackfaceCulling(bool /*enable*/) {}
    virtual std::shared_ptr<Template> GroupAnimationTemplate() const { return nullptr; }
    virtual bool requiresCutdownSlate() const { return false; }
    virtual bool hasAnimation() const { return false; }
};
