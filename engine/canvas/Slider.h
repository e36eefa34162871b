// A value that is dragged between two ends.
#pragma once
#include <optional>

#include "engine/canvas/Selectable.h"

class RectTransform;

enum class SliderDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom };

// A value set by code notifies when it changes, and only then.
class Slider : public Selectable, public BeginDragHandler, public DragHandler {
public:
    static void describe(TypeDescription<Slider>& type);

    Event<float> onValueChanged;
    // Both are moved by their anchors, so their parents say how far they go.
    Ref<RectTransform> fillRect, handleRect;
    SliderDirection direction = SliderDirection::LeftToRight;
    bool wholeNumbers = false;

    float minValue() const { return lowest; }
    void setMinValue(float value);
    float maxValue() const { return highest; }
    void setMaxValue(float value);
    float value() const { return current; }
    void setValue(float value);
    void setValueWithoutNotify(float value);
    float normalizedValue() const;  // 0 to 1

    void onPointerDown(PointerEvent& event) override;
    void onPointerUp(PointerEvent& event) override;
    void onBeginDrag(PointerEvent& event) override;
    bool wantsDrag(const PointerEvent& event) const override;  // not one across its way: the list below may scroll
    void onDrag(PointerEvent& event) override;

protected:
    void onEnabled() override;
    virtual void showValue();

private:
    bool change(float value);
    void follow(const PointerEvent& event);
    bool isHorizontal() const;
    float lowest = 0, highest = 1, current = 0;
    std::optional<float> valueBeforePress;  // until a drag begins
};
