// What can be touched and dragged over the cloth: balls, and the rings of the layout editor.
#pragma once
#include <functional>
#include <optional>

#include "engine/canvas/PointerEvents.h"
#include "engine/math/Ray.h"

class PhysicsManager;

class InputControl : public Component,
                     public PointerDownHandler,
                     public DragHandler,
                     public PointerUpHandler,
                     public PointerClickHandler {
public:
    static void describe(TypeDescription<InputControl>& type);

    // Without dragging the object can only be tapped.
    void init(PhysicsManager& physicsManager, float radius, bool allowDragging,
              std::function<void(Object&)> onClick = {});

    void onPointerDown(PointerEvent& event) override;
    void onDrag(PointerEvent& event) override;
    void onPointerUp(PointerEvent& event) override;
    void onPointerClick(PointerEvent& event) override;

protected:
    virtual bool canBeDragged() const { return isDraggable; }
    virtual bool isInsideBoundary(Vec3 position, float radius) const;
    virtual void onUpdatingPosition() {}
    virtual void onDropped() {}
    virtual Transform& inputObjectTransform() const { return transform(); }

    Ref<PhysicsManager> physicsManager;

private:
    std::optional<Vec3> onTable(const Ray& ray) const;
    std::optional<Vec3> onTable(const PointerEvent& event) const;

    float objectRadius = 0, yOffsetFromTable = 0;
    bool isDraggable = false;
    std::function<void(Object&)> mouseClickCb;
    Vec3 offset;  // from the pointer to the object, on the cloth
};
