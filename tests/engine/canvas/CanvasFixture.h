// A running application with one canvas that fills a screen of 1080 x 1920 pixels.
#pragma once
#include <gmock/gmock.h>

#include "engine/app/Application.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"

class CanvasFixture : public testing::Test {
protected:
    CanvasFixture() {
        Screen::setResolution(1080, 1920, false);
        frame();
    }

    void frame() { gameFrame().run(1.f / 60); }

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
        return add(std::move(name), size, position, parent).addComponent<T>();
    }
    static RectTransform& rect(const Object& object) { return static_cast<RectTransform&>(object.transform()); }

    void press(Vec2 at) { gameInput().touch(7, at), frame(); }
    void move(Vec2 to) { gameInput().moveTouch(7, to), frame(); }
    void lift() { gameInput().releaseTouch(7), frame(); }
    void tap(const Object& object) { press(screenPosition(rect(object))), lift(); }

    std::shared_ptr<Application> app = makeOwner<Application>(ApplicationSettings{true, {}, "content"});
    Object& root = *createObject("UI");
    Canvas& canvas = (root.addComponent<RectTransform>(), root.addComponent<Canvas>());
};
