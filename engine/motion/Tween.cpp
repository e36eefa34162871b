/*
 * Pairs the eases and loop types with their names as texts, for code that goes by type
 * descriptions.
 */
#include "engine/motion/Tween.h"

#include "engine/types/TypeDescription.h"

// Nothing ties this list to the enum: a new ease without an entry here compiles, but gets no name.
// The names are literals of their own, so renaming an enumerator leaves them as they are.
void describe(EnumDescription<Ease>& type) {
    type.value("Linear", Ease::Linear).value("Flash", Ease::Flash);
    type.value("InSine", Ease::InSine).value("OutSine", Ease::OutSine).value("InOutSine", Ease::InOutSine);
    type.value("InQuad", Ease::InQuad).value("OutQuad", Ease::OutQuad).value("InOutQuad", Ease::InOutQuad);
    type.value("InCubic", Ease::InCubic).value("OutCubic", Ease::OutCubic).value("InOutCubic", Ease::InOutCubic);
    type.value("InQuart", Ease::InQuart).value("OutQuart", Ease::OutQuart).value("InOutQuart", Ease::InOutQuart);
    type.value("InQuint", Ease::InQuint).value("OutQuint", Ease::OutQuint).value("InOutQuint", Ease::InOutQuint);
    type.value("InExpo", Ease::InExpo).value("OutExpo", Ease::OutExpo).value("InOutExpo", Ease::InOutExpo);
    type.value("InCirc", Ease::InCirc).value("OutCirc", Ease::OutCirc).value("InOutCirc", Ease::InOutCirc);
    type.value("InElastic", Ease::InElastic).value("OutElastic", Ease::OutElastic);
    type.value("InOutElastic", Ease::InOutElastic);
    type.value("InBack", Ease::InBack).value("OutBack", Ease::OutBack).value("InOutBack", Ease::InOutBack);
    type.value("InBounce", Ease::InBounce).value("OutBounce", Ease::OutBounce).value("InOutBounce", Ease::InOutBounce);
}

// Covers all three loop types; a fourth would need its entry here too.
void describe(EnumDescription<LoopType>& type) {
    type.value("Restart", LoopType::Restart).value("Yoyo", LoopType::Yoyo).value("Incremental", LoopType::Incremental);
}
