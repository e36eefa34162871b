/*
 * Ties the six line limits to their JSON names. The numbers are taken as stored, in feet; nothing
 * is converted on reading, so the InYds methods of the type must be used wherever yards are
 * wanted.
 */
#include "game/online/models/MaxPreviewLineLengthSettings.h"

#include "engine/types/TypeDescription.h"

void MaxPreviewLineLengthSettings::describe(TypeDescription<MaxPreviewLineLengthSettings>& type) {
    type.field("maxTargetLineLength", &MaxPreviewLineLengthSettings::maxTargetLineLength)
        .field("maxCueBallLineLength", &MaxPreviewLineLengthSettings::maxCueBallLineLength)
        .field("maxKickLineLength", &MaxPreviewLineLengthSettings::maxKickLineLength)
        .field("maxComboLineLength", &MaxPreviewLineLengthSettings::maxComboLineLength)
        .field("maxBankLineLength", &MaxPreviewLineLengthSettings::maxBankLineLength)
        .field("maxCaromLineLength", &MaxPreviewLineLengthSettings::maxCaromLineLength);
}
