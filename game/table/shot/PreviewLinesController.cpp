/*
 * Governs the lines of SimBasedPreviewLine: how long they may grow, how they are tinted, and
 * whether they show a standard preview instead of the simulated one. For the animation,
 * setLineAnimationParameters() and setLineAnimationColor() come first, then playNewLineAnimation()
 * starts the clock. From there onFrame() drives the tint and the lengths until
 * applyNewLineInstantly() sets the final state. The optional lineAnimationTime is the whole state
 * of the animation: while it is empty, onFrame() does nothing.
 */
#include "game/table/shot/PreviewLinesController.h"

#include "engine/async/Clock.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/shot/PreviewLineConfig.h"
#include "game/table/shot/SimBasedPreviewLine.h"
#include "game/table/shot/StandardPreviewLineTracer.h"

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
    // The lines hold pointers to these lengths, so the values that applyVariableLineLengths() sets
    // later reach them by themselves. The numbers tie this to the order of lines() and of the
    // segments in each line.
    sim.lines()[0]->setVariableLineLength(2, sim.lengths.cueBall);
    sim.lines()[1]->setVariableLineLength(0, sim.lengths.target);
    sim.lines()[2]->setVariableLineLength(0, sim.lengths.combo);
}

void PreviewLinesController::draw(const StandardPreviewLineData& data) {
    using Paths = PartialPoolPhysicsSimulationData;
    // An absent line becomes an empty path, not one with two equal points.
    const auto ends = [](const std::optional<StandardPreviewLineSegmentData>& line) {
        return line ? Paths::Points{line->lineSegment.startingPoint, line->lineSegment.endingPoint} : Paths::Points();
    };
    // Built afresh for each call and handed over as a shared pointer, in the form the simulation
    // would have delivered.
    const auto paths = std::make_shared<Paths>();
    paths->cueballPositions = ends(data.aimLine);
    paths->kickLinePositions = ends(data.kickLine);
    paths->cueballReflectionPositions = ends(data.cueballDeflectionLine);
    paths->targetBallPositions = ends(data.targetLine);
    // Bank and carom lines share one path, and the bank line wins if both are there. The collision
    // type below follows the same order, so the two must be changed together.
    paths->targetBallReflectionPositions = ends(data.bankLine ? data.bankLine : data.caromLine);
    paths->comboBallPositions = ends(data.comboLine);
    paths->cueballHitTargetBallOrRail = data.aimLine && data.aimLine->hitPoint;
    if (data.bankLine || data.caromLine)
        paths->targetBallCollisionType = data.bankLine ? Paths::CollisionType::Rail : Paths::CollisionType::Ball;
    // Without a listener the target ball stays unset, though its line is still drawn.
    if (data.targetLine && data.targetLine->ballListener)
        paths->targetPoolBall = data.targetLine->ballListener->poolBall;
    // Hidden first, so that nothing of the previous preview stays beside the standard lines.
    simPreviewLine->hide();
    simPreviewLine->drawStandardLine(paths);
}

void PreviewLinesController::setLayer(int layer) { object().setLayerOfTree(layer); }
void PreviewLinesController::setCueSliderValue(float value) { simPreviewLine->setCueSliderValue(value); }

void PreviewLinesController::setLineAnimationParameters(const PreviewLineConfig& from, const PreviewLineConfig& to) {
    // Only the two ends of each animation are set here; where a line stands between them comes
    // from applyVariableLineLengths().
    auto& lengths = simPreviewLine->lengths;
    lengths.target.startLineLengthAnimation(from.targetLineLength, to.targetLineLength);
    lengths.cueBall.startLineLengthAnimation(from.cueBallLineLength, to.cueBallLineLength);
    lengths.kick.startLineLengthAnimation(from.kickLineLength, to.kickLineLength);
    lengths.combo.startLineLengthAnimation(from.comboLineLength, to.comboLineLength);
    lengths.carom.startLineLengthAnimation(from.caromLineLength, to.caromLineLength);
    lengths.bank.startLineLengthAnimation(from.bankLineLength, to.bankLineLength);
}

void PreviewLinesController::setLineAnimationColor(Color color) {
    // Mixes the colour with white. At a saturation of 0.65, a pure red of (1, 0, 0) becomes (1,
    // 0.35, 0.35).
    lineAnimationColor = lerp(Color::white(), color, chalkAnimationSaturation);
}

void PreviewLinesController::playNewLineAnimation() {
    // An inactive component gets no frames, so an animation started now would not advance. The new
    // lengths are therefore applied at once.
    if (!isActiveAndEnabled()) return applyNewLineInstantly();
    lineAnimationTime = 0;
}

void PreviewLinesController::applyNewLineInstantly() {
    // Clearing the time also ends an animation that is still running, which would otherwise
    // overwrite the tint and lengths in the next frame.
    lineAnimationTime.reset();
    applyLineTint(Color::white(), 0);
    applyVariableLineLengths(1);
}

void PreviewLinesController::onFrame() {
    // The time runs from 0 to 1, not in seconds: at a rate of 1.5 the animation lasts 1 / 1.5, or
    // about 0.67 seconds.
    if (!lineAnimationTime) return;
    *lineAnimationTime += chalkAnimationRate * gameClock().deltaTime();
    // The end does not come from the curves, so the lines finish at exactly white, no bloom and
    // full progress, even if a curve ends elsewhere.
    if (*lineAnimationTime >= 1) return applyNewLineInstantly();
    const float bloom = chalkAnimationCurve.evaluate(*lineAnimationTime);
    // The factor makes the colour come in faster than the bloom: a curve value of 0.5 gives a tint
    // weight of 0.95.
    applyLineTint(lerp(Color::white(), lineAnimationColor, bloom * 1.9f), bloom);
    applyVariableLineLengths(lineLengthAnimationCurve.evaluate(*lineAnimationTime));
}

void PreviewLinesController::applyLineTint(Color tint, float bloom) {
    for (PreviewLine* const line : simPreviewLine->lines()) line->applyLineTint(tint, bloom);
}

void PreviewLinesController::applyVariableLineLengths(float progress) {
    auto& lengths = simPreviewLine->lengths;
    // Kick, carom and bank lengths advance too, although onWake() ties only the other three to
    // segments.
    for (VariableLineLength* const length :
         {&lengths.target, &lengths.cueBall, &lengths.kick, &lengths.combo, &lengths.carom, &lengths.bank})
        length->setLerpValue(progress);
}
