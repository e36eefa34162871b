// A cue ball: how much of the aim lines it shows, in percent of the longest, and how it eases the power meter.
#pragma once
#include <string>

#include "engine/math/Color.h"
#include "engine/types/Described.h"
#include "game/online/models/MaxPreviewLineLengthSettings.h"
#include "game/online/models/ModelEnums.h"

struct CueBallProgressionItem {
    static void describe(TypeDescription<CueBallProgressionItem>& type);

    struct MetaData {
        static void describe(TypeDescription<MetaData>& type);
        static constexpr const char* BASIC_CUE_BALL_NAME = "Standard";
        int orderId = 0;
        std::string name, color;  // such as "#ffffff"
    };

    std::string cueBallId;  // names the ball's mesh
    CardType cardType{};
    RefillType refillType{};
    int targetLineLength = 0, cueBallLineLength = 0;
    bool displayCurveLine = false;
    int kickLineLength = 0, bankLineLength = 0, comboLineLength = 0, caromLineLength = 0;
    MetaData metadata;
    float meterSpeedReductionV2 = 0;
    int meterSweetSpotSize = 0, meterHitSize = 0, pullBackSpeedV2 = 0;
    std::string acquiredByCategory;

    std::string getName() const;
    Color GetColor() const;  // see-through black when the text is no colour
    int meterSweetSpot() const { return meterSweetSpotSize; }
    float meterSpeedReduction01() const { return meterSpeedReductionV2 * 0.01f; }
    float meterSweetSpotSize01() const { return static_cast<float>(meterSweetSpotSize) * 0.01f; }
    float pullBackSpeed01() const { return static_cast<float>(pullBackSpeedV2) * 0.01f; }

    // The lengths that 100 percent stand for.
    static const MaxPreviewLineLengthSettings* maxPreviewLineSettings();
};
