// The base of every scene-wide manager: `EventHub::instance()` is the hub that woke last.
#pragma once
#include "engine/base/PerRun.h"
#include "engine/scene/Scene.h"

template<class T>
class ComponentSingleton : public Component {
public:
    // Null while there is none: nothing is created here. Main thread only.
    static T* instance() { return *slot; }
    static bool instanceValid() { return instance(); }
    static bool instanceInvalid() { return !instance(); }

protected:
    // Managers with a callback of their own call these too.
    void onWake() override {
        *slot = static_cast<T*>(this);
        keepAcrossScenes(object());
    }
    void onDestroy() override { *slot = nullptr; }

private:
    static inline PerRun<T*> slot;
};
