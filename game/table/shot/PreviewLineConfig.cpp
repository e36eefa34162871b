/*
 * Turns the percentages of a cue ball into lengths of the preview lines by taking each as a share
 * of a common maximum. The constructor does the sum, longest() runs it for an imagined cue ball
 * with every length at 100, and lengths() repacks the result for the path simulation. A length
 * that the constructor does not reach keeps its 0.
 */
#include "game/table/shot/PreviewLineConfig.h"

#include "engine/math/Numbers.h"
#include "game/online/models/CueBallProgressionItem.h"

PreviewLineConfig::PreviewLineConfig(const CueBallProgressionItem& cueBall, bool disableKickAndDynamicPreviewLine) {
    const auto maxima = CueBallProgressionItem::maxPreviewLineSettings();
    // Without the maxima nothing can be worked out, so all lengths stay 0 and the curve flag stays
    // false.
    if (!maxima) return;
    // A maximum of 2 with a percentage of 50 gives 2 * (50 * 0.01) = 1. Percentages are not
    // clamped, so one above 100 exceeds the maximum.
    const auto share = [](float longest, int percentage) { return longest * (percentage * 0.01f); };
    targetLineLength = share(maxima->maxTargetLineLengthInYds(), cueBall.targetLineLength);
    cueBallLineLength = share(maxima->maxCueBallLineLengthInYds(), cueBall.cueBallLineLength);
    comboLineLength = share(maxima->maxComboLineLengthInYds(), cueBall.comboLineLength);
    bankLineLength = share(maxima->maxBankLineLengthInYds(), cueBall.bankLineLength);
    caromLineLength = share(maxima->maxCaromLineLengthInYds(), cueBall.caromLineLength);
    // The kick line and the curve flag have to stay below this return, which is what leaves them
    // at 0 and false when they are disabled.
    if (disableKickAndDynamicPreviewLine) return;
    kickLineLength = share(maxima->maxKickLineLengthInYds(), cueBall.kickLineLength);
    displayCurveLine = cueBall.displayCurveLine;
}

PreviewLineConfig PreviewLineConfig::longest() {
    CueBallProgressionItem all;
    // A new kind of line must be added to this list too, or it keeps the default percentage of the
    // item.
    for (auto length : {&CueBallProgressionItem::targetLineLength, &CueBallProgressionItem::cueBallLineLength,
                        &CueBallProgressionItem::kickLineLength, &CueBallProgressionItem::bankLineLength,
                        &CueBallProgressionItem::comboLineLength, &CueBallProgressionItem::caromLineLength})
        all.*length = 100;
    return {all, false};
}

PreviewLineLengths PreviewLineConfig::lengths() const {
    return {.targetLine = targetLineLength,
            .cueBallLine = cueBallLineLength,
            .kickLine = kickLineLength,
            .comboLine = comboLineLength,
            .caromLine = caromLineLength,
            .bankLine = bankLineLength};
}

bool PreviewLineConfig::Equals(const PreviewLineConfig& other) const {
    return approximately(targetLineLength, other.targetLineLength) &&
           approximately(cueBallLineLength, other.cueBallLineLength) &&
           approximately(kickLineLength, other.kickLineLength) &&
           approximately(comboLineLength, other.comboLineLength) &&
           approximately(caromLineLength, other.caromLineLength) &&
           approximately(bankLineLength, other.bankLineLength) && displayCurveLine == other.displayCurveLine;
}
