// The drag of one finger or of the mouse, for views that turn what they show.
#pragma once
#include <functional>
#include <optional>

#include "engine/base/Event.h"
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

class InputDrag : public Component {
public:
    static void describe(TypeDescription<InputDrag>& type);

    Event<> onDragBeginEvent, onDragUpdatedEvent, onDragEndEvent;  // the second in every frame, moving or not
    std::function<bool()> conditionsDelegate;                      // a drag begins only when it says so
    bool blockingUI = true;                                        // none begins on the interface

    bool isDragging() const { return dragging; }
    std::optional<Vec2> previousMousePosition() const { return previous; }  // in the last frame
    static std::optional<Vec2> getMousePosition();                          // none while nothing is pressed
    static bool isOverSceneObject(const Object& object);
    void reset() { dragging = false; }

protected:
    void onFrame() override;
    void onFocus(bool) override { reset(); }

private:
    bool canBegin() const;
    bool dragging = false;
    std::optional<Vec2> previous;
};
