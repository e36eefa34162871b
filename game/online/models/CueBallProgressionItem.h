// A cue ball: how much of the aim lines it shows, in percent of the longest.
#pragma once
#include <memory>
#include <string>

#include "engine/math/Color.h"
#include "engine/types/Described.h"
#include "game/online/models/MaxPreviewLineLengthSettings.h"

struct CueBallProgressionItem {
    static void describe(TypeDescription<CueBallProgressionItem>& type);

    struct MetaData {
        static void describe(TypeDescription<MetaData>& type);
        int orderId = 0;
        std::string name, color;  // such as "#ffffff"
    };

    std::string cueBallId;  // names the ball's mesh
    int targetLineLength = 0, cueBallLineLength = 0, kickLineLength = 0;
    int bankLineLength = 0, comboLineLength = 0, caromLineLength = 0;
    bool displayCurveLine = false;
    MetaData metadata;

    Color GetColor() const;  // see-through black when the text is no colour

    // The lengths that 100 percent stand for.
    static const MaxPreviewLineLengthSettings* maxPreviewLineSettings();
};
