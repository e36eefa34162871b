/*
 * Registers the bars, the pill picture and the slider components with the type system in a single
 * call; a further type needs a line of its own in registerBarsTypes() to be included.
 */
#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/bars/ProgressBars.h"
#include "game/ui/toolkit/bars/SliderWatchers.h"
#include "game/ui/toolkit/bars/TavSlider.h"

void registerBarsTypes() {
    registerType<RadialProgressBar>();
    registerType<SegmentedRadialProgressBar>();
    registerType<ComparisonProgressBar>();
    registerType<PillImage>();
    registerType<SliderRangeColorSetter>();
    registerType<SliderThresholdImageSetter>();
    registerType<SliderThresholdParameterSetter>();
    registerType<SliderValueToAnimatorFloat>();
    registerType<SliderValueChangedEvent>();
    registerType<SliderValueToText>();
    registerType<TavSlider>();
}
