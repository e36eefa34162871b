// One canvas that fills a screen of 1080 x 1920 pixels.
#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "tests/support/ScreenTest.h"

class CanvasFixture : public ScreenTest {
protected:
    // The members below are already built when this body runs, so the frame sees the canvas at the
    // new resolution.
    CanvasFixture() {
        Screen::setResolution(1080, 1920, false);
        frames();
    }

    // In the middle of its parent; the canvas unless another one is given.
    Object& add(std::string name, Vec2 size, Vec2 position = {}, Object* parent = nullptr) {
        Object& object = *createObject(std::move(name), parent ? parent : &root);
        auto& place = object.addComponent<RectTransform>();
        place.setSizeDelta(size);
        place.setAnchoredPosition(position);
        return object;
    }
    template<class T>
    T& add(std::string name, Vec2 size, Vec2 position = {}, Object* parent = nullptr) {
        return add(std::move(name), size, position, parent).template addComponent<T>();
    }
    // The cast is unchecked: the object must have a RectTransform as its transform, as those made
    // by add do.
    static RectTransform& rect(const Object& object) { return static_cast<RectTransform&>(object.transform()); }

    Object& root = *createObject("UI");
    // The comma puts the RectTransform on the object before the Canvas. Both members depend on
    // this order, since root must exist before anything can be added to it.
    Canvas& canvas = (root.addComponent<RectTransform>(), root.addComponent<Canvas>());
};
