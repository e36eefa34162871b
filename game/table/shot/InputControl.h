// What can be touched and dragged over the cloth: balls, and the rings of the layout editor.
#pragma once
#include <functional>

#include "engine/canvas/PointerEvents.h"
#include "engine/math/Ray.h"

class Camera;
class PhysicsManager;

class InputControl : public Component,
                     public PointerDownHandler,
                     public DragHandler,
                     public PointerUpHandler,
                     public PointerClickHandler {
public:
    static void describe(TypeDescription<InputControl>& type);

    void init(PhysicsManager* physicsManager, float radius, bool allowAllInputs, std::function<void(Object&)> onClick);

    void onPointerDown(PointerEvent& event) override;
    void onDrag(PointerEvent& event) override;
    void onPointerUp(PointerEvent& event) override;
    void onPointerClick(PointerEvent& event) override;

protected:
    void onFirstFrame() override;
    virtual bool isInsideBoundary(Vec3 position, float radius) const;
    virtual void onUpdatingPosition() {}
    virtual Transform& inputObjectTransform() const { return transform(); }
    virtual PhysicsManager* table() const { return physicsManager.get(); }
    static std::optional<Vec3> pointOnTable(const PhysicsManager& table, const Ray& ray);

    float objectRadius = 0;
    bool allowAllInputs = false;  // without it the object can only be tapped
    float yOffsetFromTable = 0;

private:
    Ref<PhysicsManager> physicsManager;
    std::function<void(Object&)> mouseClickCb;
    Vec3 offset;  // from the pointer to the object, on the cloth
    bool ignoreDragging = false;
};
