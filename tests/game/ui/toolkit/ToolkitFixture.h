// A canvas with what the toolkit's components need beside them.
#pragma once
#include "engine/scene/Template.h"
#include "game/app/GameTypes.h"
#include "game/ui/toolkit/DelayedActionDispatcher.h"
#include "tests/engine/canvas/CanvasFixture.h"

class ToolkitFixture : public CanvasFixture {
protected:
    ToolkitFixture() {
        registerGameTypes();
        createObject("Dispatcher")->addComponent<DelayedActionDispatcher>();
    }

    // An object "View" on the canvas, from the lines of a template that stand below its first.
    Object& show(const std::string& lines, Vec2 size = {400, 400}) {
        const auto source = Template::fromText("object View\n  RectTransform\n" + lines + "\n");
        rect(source->root()).setSizeDelta(size);
        return *instantiate(source, &root);
    }
    template<class T>
    T& show(const std::string& lines, Vec2 size = {400, 400}) {
        return *Ref(show(lines, size).getComponentInChildren<T>(true));
    }
};
