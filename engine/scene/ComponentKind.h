// What the engine knows of one class of components: how to make one, and which frame callbacks it has.
#pragma once
#include <concepts>
#include <memory>

#include "engine/scene/Component.h"

class ComponentKind {
public:
    std::shared_ptr<Component> (*make)() = nullptr;
    bool hasFixedStep = true, hasFrame = true, hasLate = true;

    template<class T>
    static const ComponentKind& of() {
        static constexpr ComponentKind kind = describe<T>();
        return kind;
    }

private:
    // True unless T inherits the empty callback; one that can't be named from here is an override too.
    template<class T>
    static constexpr ComponentKind describe() {
        ComponentKind kind;
        kind.make = [] { return std::shared_ptr<Component>(Component::create<T>()); };
        using Callback = void (Component::*)();
        kind.hasFixedStep = !requires {
            { &T::onFixedStep } -> std::same_as<Callback>;
        };
        kind.hasFrame = !requires {
            { &T::onFrame } -> std::same_as<Callback>;
        };
        kind.hasLate = !requires {
            { &T::onLate } -> std::same_as<Callback>;
        };
        return kind;
    }
};

template<class T>
std::shared_ptr<T> Component::create() {
    const Owner::Birth birth;
    const std::shared_ptr<T> component(new T);
    component->Component::ownKind = &ComponentKind::of<T>();
    return component;
}
