// Removes decoration that only the flight over the table shows, when that is over or was left out.
#pragma once
#include "engine/scene/Component.h"

class DestroyAfterFlyby : public Component {
public:
    static void describe(TypeDescription<DestroyAfterFlyby>& type);

protected:
    void onFrame() override;
};
