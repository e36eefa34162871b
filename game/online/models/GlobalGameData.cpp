#include "game/online/models/GlobalGameData.h"

#include "engine/base/PerRun.h"
#include "engine/data/Json.h"
#include "engine/scene/Resources.h"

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
