#include "engine/types/TypeDescription.h"
#include "game/features/profiles/widgets/ImagePicker.h"

void registerProfilesTypes() { registerType<ImagePicker>(); }
