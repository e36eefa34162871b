/*
 * Loads the house equipment from its JSON resource into a kept object, and chooses the aim line
 * limits: those last read from game data if it brought any, otherwise the house's own.
 */
#include "game/online/models/HouseEquipment.h"

#include "engine/base/Exception.h"
#include "engine/base/PerRun.h"
#include "engine/scene/Resources.h"
#include "engine/types/Json.h"
#include "engine/types/TypeDescription.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalGameData.h"

void HouseEquipment::describe(TypeDescription<HouseEquipment>& type) {
    type.field("maxPreviewLineLengthSettings", &HouseEquipment::maxPreviewLineLengthSettings)
        .field("houseCue", &HouseEquipment::houseCue)
        .field("houseCueBall", &HouseEquipment::houseCueBall);
}

const HouseEquipment& HouseEquipment::get() {
    struct House {
        House() {
            const auto file = resources().load<TextFile>("table/house");
            // Without the file there would be only zero limits and null pointers to hand out, so
            // loading stops here.
            if (!file) throw Exception("there is no table/house.json");
            equipment = fromJson<HouseEquipment>(file->text, JsonSettings::standard, "table/house.json");
        }
        HouseEquipment equipment;
    };
    static PerRun<House> house;
    return house->equipment;
}

// Never returns null. The result points into kept storage, so a later call that finds new game
// data can change or end what an earlier pointer shows.
const MaxPreviewLineLengthSettings* CueBallProgressionItem::maxPreviewLineSettings() {
    struct Read {
        // Holding the source keeps its address from being reused, so comparing pointers is enough
        // to notice new data.
        std::shared_ptr<const GlobalGameData> from;
        std::optional<MaxPreviewLineLengthSettings> settings;
    };
    static PerRun<Read> read;
    // The settings are read once for each new data object. While there is no current data, the
    // last ones read stay in force.
    if (const auto data = currentGameData(); data && data != read->from)
        *read = {data, data->maxPreviewLineLengthSettings()};
    return read->settings ? &*read->settings : &HouseEquipment::get().maxPreviewLineLengthSettings;
}
