#include "game/online/models/GlobalGameData.h"

#include "engine/base/PerRun.h"
#include "engine/scene/Resources.h"
#include "engine/types/Json.h"
#include "engine/types/TypeDescription.h"
#include "game/online/models/CueBallProgressionItem.h"

void CueBallProgressionItem::MetaData::describe(TypeDescription<MetaData>& type) {
    type.field("orderId", &MetaData::orderId).field("name", &MetaData::name).field("color", &MetaData::color);
}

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

void GlobalGameData::describe(TypeDescription<GlobalGameData>& type) {
    type.field("maxPreviewLineLengthSettings", &GlobalGameData::maxPreviewLineLengthSettings)
        .field("houseCue", &GlobalGameData::houseCue)
        .field("houseCueBall", &GlobalGameData::houseCueBall);
}

const GlobalGameData& GlobalGameData::get() {
    struct House {
        House() {
            const auto file = resources().load<TextFile>("table/house");
            if (!file) throw Exception("there is no table/house.json");
            data = fromJson<GlobalGameData>(file->text, JsonSettings::standard, "table/house.json");
        }
        GlobalGameData data;
    };
    static PerRun<House> house;
    return house->data;
}

const MaxPreviewLineLengthSettings* CueBallProgressionItem::maxPreviewLineSettings() {
    return &GlobalGameData::get().maxPreviewLineLengthSettings;
}

Color CueBallProgressionItem::GetColor() const { return parseColor(metadata.color).value_or(Color::clear()); }
