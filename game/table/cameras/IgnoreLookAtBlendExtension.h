// Keeps what its virtual camera looks at out of blends.
#pragma once
#include "engine/scene/Component.h"

class IgnoreLookAtBlendExtension : public Component {
public:
    static void describe(TypeDescription<IgnoreLookAtBlendExtension>& type);

protected:
    void onWake() override;
};
