// A control that lies over the table turns pale while a ball is behind it.
#pragma once
#include <vector>

#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

class CanvasGroup;

class SeeThroughControl : public Component {
public:
    static void describe(TypeDescription<SeeThroughControl>& type);

protected:
    void onLate() override;

private:
    bool coversBall() const;

    std::vector<Ref<CanvasGroup>> groups;
    Ref<Object> solidWhile;  // it is active; may be absent
    float paleAlpha = 0.3f;
};
