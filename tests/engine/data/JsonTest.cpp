/*
 * Round-trips one Cue through fromJson and toJson and expects the very same text back, so field
 * order and number spelling count too. The describe functions supply the names that the text uses
 * for fields and enum values.
 */
#include <gtest/gtest.h>

#include "engine/data/Json.h"

namespace {

enum class ChestKind { gold, wins };
void describe(EnumDescription<ChestKind>& type) {
    type.value("gold", ChestKind::gold).value("_500Wins", ChestKind::wins);
}

struct Finish {
    std::string name;
    float shine = 0;
    static void describe(TypeDescription<Finish>& type) {
        type.field("name", &Finish::name).field("shine", &Finish::shine);
    }
};
struct Cue {
    int power = 5;
    std::optional<Finish> finish;
    ChestKind from = ChestKind::gold;
    std::vector<Cue> parts;
    static void describe(TypeDescription<Cue>& type) {
        type.field("power", &Cue::power)
            .field("finish", &Cue::finish)
            .field("from", &Cue::from)
            .field("parts", &Cue::parts);
    }
};

TEST(Json, First) {
    // Apart from the empty parts, the values here differ from Cue's defaults, so a field lost in
    // reading would show.
    const char* text = R"({"power":7,"finish":{"name":"Oak","shine":0.25},"from":"_500Wins","parts":[]})";
    EXPECT_EQ(toJson(fromJson<Cue>(text)), text);
}
}  // namespace
