/*
 * Makes several parts answer as one: a call on the group goes to the children in its filled slots,
 * and their answers are joined, taken from the first of them, or true if one says so. init has to
 * come first, since it sets the number of slots and remembers the template of the shared show,
 * from which createGroupObjects then makes the show itself. Slots may stay empty, because the
 * forwarding goes through present(), which leaves them out. The show is optional and changes
 * runAnimation: with it the children are run together or not at all, without it each decides for
 * itself.
 */
#include "game/table/render/parts/TableComponentGroup.h"

#include <algorithm>

#include "engine/base/Exception.h"
#include "engine/graphics/Renderer.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"

void TableComponentGroup::describe(TypeDescription<TableComponentGroup>& type) {
    type.name("TableComponentGroup").base<Component>();
}

// A repeated call empties all slots again. A null template, or one whose root carries no
// ITableComponent, leaves the group without a template for the show. numChildren must not be
// negative, as the cast would turn it into a huge size.
void TableComponentGroup::init(TablePartType componentType, int numChildren, const Template* templateRef) {
    ownType = componentType;
    children.assign(static_cast<std::size_t>(numChildren), nullptr);
    const auto* const part = templateRef ? templateRef->root().getComponent<ITableComponent>() : nullptr;
    groupAnimationTemplate = part ? part->GroupAnimationTemplate() : nullptr;
}

void TableComponentGroup::createGroupObjects() {
    if (groupAnimationTemplate)
        groupAnimation = instantiate(groupAnimationTemplate, &object())->getComponent<ITableGroupAnimation>();
}

// An index outside the slots throws std::out_of_range, also a negative one, which the cast makes
// huge. A child that is already in the slot is replaced.
void TableComponentGroup::assignChild(int idx, ITableComponent* child) {
    children.at(static_cast<std::size_t>(idx)) = child;
}

// Takes the lowest empty slot: with 0 and 2 taken, the child goes to slot 1 and 1 is returned.
int TableComponentGroup::assignNextChild(ITableComponent* child) {
    const auto free = std::ranges::find_if(children, [](const auto& slot) { return !slot; });
    if (free == children.end())
        throw Exception("Tried to assign more than " + std::to_string(children.size()) + " children to " +
                        object().name);
    *free = child;
    return static_cast<int>(free - children.begin());
}

void TableComponentGroup::runGroupAnimation() {
    if (groupAnimation) groupAnimation->startAnimation();
}

// The order is that of the slots, so front() is the child in the lowest filled one. The pointers
// are meant for use at once; they don't follow later changes of the slots.
std::vector<ITableComponent*> TableComponentGroup::present() const {
    std::vector<ITableComponent*> all;
    for (const Ref<ITableComponent>& child : children)
        if (child) all.push_back(child.get());
    return all;
}

template<class F>
ITableComponent::Renderers TableComponentGroup::joined(const F& of) const {
    Renderers all;
    for (const ITableComponent* const child : present())
        for (const Ref<Renderer>& renderer : of(*child)) all.push_back(renderer);
    return all;
}

// The first child speaks for all, and an empty group gives null.
std::shared_ptr<TableSizeSettings> TableComponentGroup::getTableSizeSettings() const {
    const auto all = present();
    return all.empty() ? nullptr : all.front()->getTableSizeSettings();
}
AudioClipContainer TableComponentGroup::getSFX() const {
    const auto all = present();
    return all.empty() ? AudioClipContainer() : all.front()->getSFX();
}

void TableComponentGroup::addShaderVariantsToCollection(ShaderVariantCollection& collection) const {
    for (const ITableComponent* const child : present()) child->addShaderVariantsToCollection(collection);
}
void TableComponentGroup::setRefProbe(Transform* probe) {
    for (ITableComponent* const child : present()) child->setRefProbe(probe);
    // The show has renderers of its own that belong to no child, so it must be given the probe
    // separately.
    if (groupAnimation) groupAnimation->setRefProbe(probe);
}

// std::exchange hands the caller's flag to the first child only: for four children and true, they
// get true, false, false, false.
std::vector<PlanarElements> TableComponentGroup::getPlanarElements(bool includeShadows) {
    std::vector<PlanarElements> all;
    for (ITableComponent* const child : present())  // the shadows of one stand for all
        for (PlanarElements& elements : child->getPlanarElements(std::exchange(includeShadows, false)))
            all.push_back(std::move(elements));
    return all;
}

ITableComponent::Renderers TableComponentGroup::getRenderers() const {
    return joined([](const ITableComponent& child) { return child.getRenderers(); });
}
ITableComponent::Renderers TableComponentGroup::getRenderers(PlanarDynamicDir dir) const {
    return joined([dir](const ITableComponent& child) { return child.getRenderers(dir); });
}
ITableComponent::Renderers TableComponentGroup::getFadeableRenderers() const {
    return joined([](const ITableComponent& child) { return child.getFadeableRenderers(); });
}

// A group of pockets matches whatever the selection asks for; a group of another type matches only
// All. runAnimation doesn't consult this but asks the children.
bool TableComponentGroup::doesAnimationSelectionMatch(const TableAnimationSelection& selection) const {
    return selection.type == TableAnimationSelectionType::All || ownType == TablePartType::cornerPocket ||
           ownType == TablePartType::sidePocket;
}
bool TableComponentGroup::shouldAnimationRun(const TableAnimationSelection& selection) const {
    return doesAnimationSelectionMatch(selection);
}

void TableComponentGroup::runAnimation(const TableAnimationSelection& selection, bool /*allowSFX*/) {
    const std::vector<ITableComponent*> all = present();
    const bool isTogether = bool(groupAnimation);
    const auto matches = [&](ITableComponent* child) { return child->doesAnimationSelectionMatch(selection); };
    // A show in progress is not started over. One matching child is enough for all to play, and an
    // empty group has no match, so it never starts its show.
    if (isTogether && (groupAnimation->isAnimating() || std::ranges::none_of(all, matches))) return;
    bool allowSFX = true;  // one of them is heard for all
    for (ITableComponent* const child : all)
        if (isTogether || child->shouldAnimationRun(selection))
            child->runAnimation(selection, std::exchange(allowSFX, false));
    if (isTogether) runGroupAnimation();
}

void TableComponentGroup::preloadParticles() {
    for (ITableComponent* const child : present()) child->preloadParticles();
}
void TableComponentGroup::setTemporaryBackfaceCulling(bool enable) {
    for (ITableComponent* const child : present()) child->setTemporaryBackfaceCulling(enable);
}
// One child's need is enough; an empty group needs none.
bool TableComponentGroup::requiresCutdownSlate() const {
    return std::ranges::any_of(present(), [](ITableComponent* child) { return child->requiresCutdownSlate(); });
}
bool TableComponentGroup::hasAnimation() const {
    return groupAnimation ||
           std::ranges::any_of(present(), [](ITableComponent* child) { return child->hasAnimation(); });
}
