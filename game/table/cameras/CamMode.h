// How the player looks at the table.
#pragma once

template<class E>
class EnumDescription;

enum class CamMode {
    TwoD,    // always from above
    ThreeD,  // along the cue
    Hybrid   // aims from above, watches the shot from the side
};
void describe(EnumDescription<CamMode>& type);
