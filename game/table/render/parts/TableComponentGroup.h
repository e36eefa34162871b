// The four corner pockets, or the two side pockets, as one part. The table loader makes it.
#pragma once
#include "engine/scene/Component.h"
#include "game/table/render/parts/ITableComponent.h"

// Plays on all children together; carried by the group's animation template.
class ITableGroupAnimation {
public:
    virtual ~ITableGroupAnimation() = default;
    // While this is true the group's runAnimation does nothing, so an implementation has to return
    // to false after its show, or the pockets never play again.
    virtual bool isAnimating() const = 0;
    virtual void startAnimation() = 0;
    virtual void setRefProbe(Transform* probe) = 0;
};

class TableComponentGroup : public Component, public ITableComponent {
public:
    static void describe(TypeDescription<TableComponentGroup>& type);

    void init(TablePartType componentType, int numChildren, const Template* templateRef);
    void createGroupObjects();
    void assignChild(int idx, ITableComponent* child);
    int assignNextChild(ITableComponent* child);  // the slot; throws when all are taken
    void runGroupAnimation();
    // Before init this is cornerPocket, the field's default.
    TablePartType componentType() const { return ownType; }

    std::shared_ptr<TableSizeSettings> getTableSizeSettings() const override;
    void addShaderVariantsToCollection(ShaderVariantCollection& collection) const override;
    void setRefProbe(Transform* probe) override;
    std::vector<PlanarElements> getPlanarElements(bool includeShadows) override;
    Renderers getRenderers() const override;
    Renderers getRenderers(PlanarDynamicDir dir) const override;
    Renderers getFadeableRenderers() const override;
    // Gives the same answer as doesAnimationSelectionMatch; whether a single child plays is that
    // child's own decision.
    bool shouldAnimationRun(const TableAnimationSelection& selection) const override;
    bool doesAnimationSelectionMatch(const TableAnimationSelection& selection) const override;
    void runAnimation(const TableAnimationSelection& selection, bool allowSFX) override;
    void preloadParticles() override;
    AudioClipContainer getSFX() const override;
    void setTemporaryBackfaceCulling(bool enable) override;
    std::shared_ptr<Template> GroupAnimationTemplate() const override { return groupAnimationTemplate; }
    bool requiresCutdownSlate() const override;
    bool hasAnimation() const override;

private:
    // Built anew on each call, so a child assigned a moment ago is already included.
    std::vector<ITableComponent*> present() const;
    // Its body stands in the .cpp, so it can be used only there. The function passed in takes one
    // child and returns that child's renderers.
    template<class F>
    Renderers joined(const F& of) const;

    TablePartType ownType = TablePartType::cornerPocket;
    // The index is the slot that assignNextChild returns. A null entry is a slot still free, and
    // only init changes the length.
    std::vector<Ref<ITableComponent>> children;
    // Kept after the show has been made, so that GroupAnimationTemplate can still answer.
    std::shared_ptr<Template> groupAnimationTemplate;
    // Empty if there was no template or its instance carries no ITableGroupAnimation. Whether it
    // is set decides between playing together and playing singly.
    Ref<ITableGroupAnimation> groupAnimation;
};
