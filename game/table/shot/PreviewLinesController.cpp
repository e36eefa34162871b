#include "game/table/shot/PreviewLinesController.h"

#include "engine/async/Clock.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"
#include "game/table/shot/PreviewLineConfig.h"
#include "game/table/shot/SimBasedPreviewLine.h"

void PreviewLinesController::describe(TypeDescription<PreviewLinesController>& type) {
    type.name("PreviewLinesController")
        .base<Component>()
        .field("simPreviewLine", &PreviewLinesController::simPreviewLine)
        .field("chalkAnimationCurve", &PreviewLinesController::chalkAnimationCurve)
        .field("lineLengthAnimationCurve", &PreviewLinesController::lineLengthAnimationCurve)
        .field("chalkAnimationRate", &PreviewLinesController::chalkAnimationRate)
        .field("chalkAnimationSaturation", &PreviewLinesController::chalkAnimationSaturation);
}

void PreviewLinesController::onWake() {
    SimBasedPreviewLine& sim = *simPreviewLine;
    sim.lines()[0]->setVariableLineLength(2, sim.lengths.cueBall);
    sim.lines()[1]->setVariableLineLength(0, sim.lengths.target);
    sim.lines()[2]->setVariableLineLength(0, sim.lengths.combo);
}

void PreviewLinesController::setLayer(int layer) { object().setLayerOfTree(layer); }
void PreviewLinesController::setCueSliderValue(float value) { simPreviewLine->setCueSliderValue(value); }

void PreviewLinesController::setLineAnimationParameters(const PreviewLineConfig& from, const PreviewLineConfig& to) {
    auto& lengths = simPreviewLine->lengths;
    lengths.target.startLineLengthAnimation(from.targetLineLength, to.targetLineLength);
    lengths.cueBall.startLineLengthAnimation(from.cueBallLineLength, to.cueBallLineLength);
    lengths.kick.startLineLengthAnimation(from.kickLineLength, to.kickLineLength);
    lengths.combo.startLineLengthAnimation(from.comboLineLength, to.comboLineLength);
    lengths.carom.startLineLengthAnimation(from.caromLineLength, to.caromLineLength);
    lengths.bank.startLineLengthAnimation(from.bankLineLength, to.bankLineLength);
}

void PreviewLinesController::setLineAnimationColor(Color color) {
    lineAnimationColor = lerp(Color::white(), color, chalkAnimationSaturation);
}

void PreviewLinesController::playNewLineAnimation() {
    if (!isActiveAndEnabled()) return applyNewLineInstantly();
    lineAnimationTime = 0;
}

void PreviewLinesController::applyNewLineInstantly() {
    lineAnimationTime.reset();
    applyLineTint(Color::white(), 0);
    applyVariableLineLengths(1);
}

void PreviewLinesController::onFrame() {
    if (!lineAnimationTime) return;
    *lineAnimationTime += chalkAnimationRate * gameClock().deltaTime();
    if (*lineAnimationTime >= 1) return applyNewLineInstantly();
    const float bloom = chalkAnimationCurve.evaluate(*lineAnimationTime);
    applyLineTint(lerp(Color::white(), lineAnimationColor, bloom * 1.9f), bloom);
    applyVariableLineLengths(lineLengthAnimationCurve.evaluate(*lineAnimationTime));
}

void PreviewLinesController::applyLineTint(Color tint, float bloom) {
    for (PreviewLine* const line : simPreviewLine->lines()) line->applyLineTint(tint, bloom);
}

void PreviewLinesController::applyVariableLineLengths(float progress) {
    auto& lengths = simPreviewLine->lengths;
    for (VariableLineLength* const length :
         {&lengths.target, &lengths.cueBall, &lengths.kick, &lengths.combo, &lengths.carom, &lengths.bank})
        length->setLerpValue(progress);
}
