// The described fields of this folder, under the names that the server uses.
#include "engine/base/TypeDescription.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/Rules.h"
#include "game/online/models/User.h"

void Rules::describe(TypeDescription<Rules>& type) {
    type.field("call8Ball", &Rules::call8Ball)
        .field("call9Ball", &Rules::call9Ball)
        .field("callAllShots", &Rules::callAllShots)
        .field("cushionShot8Ball", &Rules::cushionShot8Ball)
        .field("cushionShot9Ball", &Rules::cushionShot9Ball)
        .field("cushionShotAll", &Rules::cushionShotAll)
        .field("continueOnPocket8BallAndScratch", &Rules::continueOnPocket8BallAndScratch)
        .field("continueOnPocket8BallAndFoul", &Rules::continueOnPocket8BallAndFoul);
}

// The quoted names are the contract with the server, while the member pointers follow the C++
// side, so a member can be renamed as long as its string stays. time is kept as sent:
// addedSeconds() takes plainTime off later, so a time of 34 means 4 more seconds for each shot.
void CueProgressionItem::describe(TypeDescription<CueProgressionItem>& type) {
    type.field("cueId", &CueProgressionItem::cueId)
        .field("level", &CueProgressionItem::level)
        .field("power", &CueProgressionItem::power)
        .field("spin", &CueProgressionItem::spin)
        .field("stickAngle", &CueProgressionItem::stickAngle)
        .field("time", &CueProgressionItem::time);
}

// Qualified by the cue ball's struct because CueProgressionItem has a MetaData too; the two are
// separate types, and this one has a color.
void CueBallProgressionItem::MetaData::describe(TypeDescription<MetaData>& type) {
    type.field("orderId", &MetaData::orderId).field("name", &MetaData::name).field("color", &MetaData::color);
}

// These are the lengths for one cue ball. Apart from displayCurveLine, each line field has a
// counterpart with a "max" prefix in MaxPreviewLineLengthSettings.
void CueBallProgressionItem::describe(TypeDescription<CueBallProgressionItem>& type) {
    type.field("cueBallId", &CueBallProgressionItem::cueBallId)
        .field("targetLineLength", &CueBallProgressionItem::targetLineLength)
        .field("cueBallLineLength", &CueBallProgressionItem::cueBallLineLength)
        .field("displayCurveLine", &CueBallProgressionItem::displayCurveLine)
        .field("kickLineLength", &CueBallProgressionItem::kickLineLength)
        .field("bankLineLength", &CueBallProgressionItem::bankLineLength)
        .field("comboLineLength", &CueBallProgressionItem::comboLineLength)
        .field("caromLineLength", &CueBallProgressionItem::caromLineLength)
        .field("metadata", &CueBallProgressionItem::metadata);
}

// Six limits, one for each kind of line: maxKickLineLength goes with kickLineLength, and so on. A
// new kind of line needs a field here as well as in CueBallProgressionItem to keep the pairs
// complete.
void MaxPreviewLineLengthSettings::describe(TypeDescription<MaxPreviewLineLengthSettings>& type) {
    type.field("maxTargetLineLength", &MaxPreviewLineLengthSettings::maxTargetLineLength)
        .field("maxCueBallLineLength", &MaxPreviewLineLengthSettings::maxCueBallLineLength)
        .field("maxKickLineLength", &MaxPreviewLineLengthSettings::maxKickLineLength)
        .field("maxComboLineLength", &MaxPreviewLineLengthSettings::maxComboLineLength)
        .field("maxBankLineLength", &MaxPreviewLineLengthSettings::maxBankLineLength)
        .field("maxCaromLineLength", &MaxPreviewLineLengthSettings::maxCaromLineLength);
}

// The limits sit beside the house cue and cue ball under separate keys, so none of the three is
// merged into another.
void GlobalGameData::describe(TypeDescription<GlobalGameData>& type) {
    type.field("maxPreviewLineLengthSettings", &GlobalGameData::maxPreviewLineLengthSettings)
        .field("houseCue", &GlobalGameData::houseCue)
        .field("houseCueBall", &GlobalGameData::houseCueBall);
}

void ClientSettings::describe(TypeDescription<ClientSettings>& type) {
    type.field("aimSensitivity", &ClientSettings::aimSensitivity)
        .field("perspectiveState", &ClientSettings::perspectiveState);
}

// The settings stay grouped under "clientSettings"; their own keys come from
// ClientSettings::describe() and don't mix with id and name.
void User::describe(TypeDescription<User>& type) {
    type.field("id", &User::id).field("name", &User::name).field("clientSettings", &User::clientSettings);
}
