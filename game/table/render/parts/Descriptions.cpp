// The described forms of the small records of table parts.
#include "engine/audio/AudioClip.h"
#include "engine/base/TypeDescription.h"
#include "game/table/render/parts/AudioClipContainer.h"
#include "game/table/render/parts/TableComponentID.h"

// Data names a part type by these words, so the enumerators can be renamed or reordered freely,
// but changing a word here breaks the data that uses it.
void describe(EnumDescription<TablePartType>& type) {
    type.value("cornerPocket", TablePartType::cornerPocket)
        .value("sidePocket", TablePartType::sidePocket)
        .value("felt", TablePartType::felt)
        .value("bumper", TablePartType::bumper)
        .value("frame", TablePartType::frame);
}
// These words start with a capital, unlike the part types above, and must match the data in that
// form.
void describe(EnumDescription<TableLoadMethod>& type) {
    type.value("SetOfComponents", TableLoadMethod::SetOfComponents)
        .value("MainTableWithOptionalComponents", TableLoadMethod::MainTableWithOptionalComponents);
}

// The type field goes by the words of the enum above, such as "felt". For pocket parts idx is the
// number that TableComponent compares with the selected pocket.
void TableComponentID::describe(TypeDescription<TableComponentID>& type) {
    type.field("tableFolderName", &TableComponentID::tableFolderName)
        .field("tableAssetName", &TableComponentID::tableAssetName)
        .field("type", &TableComponentID::type)
        .field("stage", &TableComponentID::stage)
        .field("idx", &TableComponentID::idx)
        .field("isNonCustomizable", &TableComponentID::isNonCustomizable);
}
void AudioClipContainer::describe(TypeDescription<AudioClipContainer>& type) {
    type.field("clip", &AudioClipContainer::clip)
        .field("delay", &AudioClipContainer::delay)
        .field("volume", &AudioClipContainer::volume);
}
