/*
 * Turns a cue ball's catalogue entry into gauges, texts and pictures. CueBallAttributesController
 * takes the item in setData, and updateUI hands it on to six gauges, which convert percentages
 * into inches. The 3D model loads apart from that, as it can arrive late, fail or be overtaken by
 * another choice. Inventory and favourites events lead back to updateUI, so the panel follows
 * changes made elsewhere. BallAttributesController works without the panel and shows up to three
 * rows by the level the inventory service gives.
 */
#include "game/features/inventory/widgets/CueBallAttributes.h"

#include <cmath>

#include "engine/canvas/Image.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "engine/data/NumberText.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Resources.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/collections/Collections.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/events/EventHub.h"
#include "game/core/text/LocManager.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/widgets/UIBall3D.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/MaxPreviewLineLengthSettings.h"
#include "game/online/models/RecordHelpers.h"
#include "game/table/effects/UIBallMeshController.h"
#include "game/table/modes/PoolGameSettings.h"
#include "game/ui/toolkit/bars/ProgressBars.h"
#include "game/ui/widgets/ItemLoaders.h"
#include "game/ui/widgets/WebImage.h"

using enum CueBallAttributes;

// Further down, enumName results become part of look names, text keys and icon paths, so renaming
// an attribute also touches those assets.
void describe(EnumDescription<CueBallAttributes>& type) {
    type.value("TargetLineLength", TargetLineLength).value("CueBallLineLength", CueBallLineLength);
    type.value("CurveLineLength", CurveLineLength).value("BankShotLength", BankShotLength);
    type.value("MeterSpeedReduction", MeterSpeedReduction).value("PullBackSpeed", PullBackSpeed);
    type.value("MeterForgiveness", MeterForgiveness).value("ComboLineLength", ComboLineLength);
    type.value("CaromLineLength", CaromLineLength).value("KickLineLength", KickLineLength);
}

// ---- a gauge ----

void CueBallAttributeController::describe(TypeDescription<CueBallAttributeController>& type) {
    using C = CueBallAttributeController;
    // The slider alone may be missing. Such a gauge still shows its ring and label, and
    // updateRadialProgress stops before the drawing part.
    type.name("CueBallAttributeController")
        .base<Component>()
        .field("radialProgressBar", &C::radialProgressBar, required)
        .field("radialProgressBarLabel", &C::radialProgressBarLabel, required)
        .field("slider", &C::slider);
}

void CueBallAttributeController::setData(const CueBallProgressionItem& cueBall, CueBallAttributes attribute) {
    const MaxPreviewLineLengthSettings* const settings = CueBallProgressionItem::maxPreviewLineSettings();
    // Without settings, the lengths a default-made record holds are used, so the gauges can still
    // be drawn.
    const MaxPreviewLineLengthSettings most = settings ? *settings : MaxPreviewLineLengthSettings();
    // Each row pairs the greatest length in feet with this ball's percentage of it. An attribute
    // without a row, such as CurveLineLength, leaves the gauge as it was last drawn.
    const std::tuple<CueBallAttributes, float, int> lines[] = {
        {TargetLineLength, most.maxTargetLineLength, cueBall.targetLineLength},
        {CueBallLineLength, most.maxCueBallLineLength, cueBall.cueBallLineLength},
        {BankShotLength, most.maxBankLineLength, cueBall.bankLineLength},
        {ComboLineLength, most.maxComboLineLength, cueBall.comboLineLength},
        {CaromLineLength, most.maxCaromLineLength, cueBall.caromLineLength},
        {KickLineLength, most.maxKickLineLength, cueBall.kickLineLength}};
    for (const auto& [line, feet, percent] : lines)
        if (line == attribute) updateRadialProgress(feet, percent);
}

// With 3 feet at most and 50 percent, the line is 1.5 feet, or 18 inches. The ring and label work
// in whole inches, while the slider uses the unrounded feet.
void CueBallAttributeController::updateRadialProgress(float maxLineLengthInFeet, int lineLengthPercent) {
    const float feet = static_cast<float>(lineLengthPercent) * maxLineLengthInFeet / 100;
    // In the default rounding mode halves go to the even number: 10.5 becomes 10 and 11.5 becomes
    // 12.
    const auto inches = static_cast<int>(std::nearbyint(feet * 12));
    // The end of the ring is never below 24 inches, so short lines look short: 18 inches fill
    // three quarters. From 24 inches on the ring is full, since the end grows with the value.
    radialProgressBar->UpdateProgress(static_cast<float>(inches), std::max(inches, MAXIMUM_UI_PREVIEW_LINE_IN_INCHES),
                                      object().isActive());
    radialProgressBarLabel->setText(localized("cueball-details.inches", {{"value", std::to_string(inches)}}));
    if (auto* const looks = getComponent<Looks>()) looks->show("empty", inches == 0);
    if (!slider) return;
    const PoolGameSettings* const game = PoolGameSettings::instance();
    const int tableSize = game ? game->tableSizeToUse : PoolGameSettings::DEFAULT_TABLE_SIZE;
    // A table size of 8 gives 75 units per foot. The division is in whole numbers, so a remainder
    // is dropped before the cast.
    const auto unitsPerFoot = static_cast<float>(MAXIMUM_POSSIBLE_UI_PREVIEW_LINE_IN_UNITS / tableSize);
    // Taking the slider's own width as its maximum makes one step of value one unit of length.
    // This must come before the tween, whose target is capped by maxValue.
    slider->setMaxValue(rectOf(*slider).rect().width);
    // An earlier tween may still be running when new data comes. Left alive, it would go on
    // writing its old target into the same slider.
    drawing.kill();
    // At 75 units per foot, 1.5 feet aim for 112.5, or for the slider's width if that is less. A
    // hidden slider gets no duration, as nobody would see it move.
    drawing = tween(*slider, &Slider::value, &Slider::setValue, std::min(feet * unitsPerFoot, slider->maxValue()),
                    slider->object().isActive() ? 0.3f : 0, {.ease = Ease::OutCubic});
}

// Splits the range into thirds, rounded down. With a highest value of 10 the third is 3, so up to
// 3 is low, up to 6 medium, and from 7 high. With a highest value of 2 the third is 0, so 0 is low
// and 1 is already high.
void CueBallAttributeController::updateHighLowProgress(int attributeStat, int highestAttributeStat) {
    constexpr const char* words[] = {"cueball-details.low", "cueball-details.medium", "cueball-details.high"};
    const int third = highestAttributeStat / 3;
    const int step = attributeStat <= third ? 0 : attributeStat <= 2 * third ? 1 : 2;
    // One is added so that even the low step fills a third of the ring.
    radialProgressBar->UpdateProgress(static_cast<float>(step + 1), 3, false);
    radialProgressBarLabel->setText(localized(words[step]));
}

// ---- the panel ----

void CueBallAttributesController::describe(TypeDescription<CueBallAttributesController>& type) {
    using C = CueBallAttributesController;
    type.name("CueBallAttributesController")
        .base<CueBallFace>()
        .field("looks", &C::looks, required)
        .field("statDescriptionLabel", &C::statDescriptionLabel, required)
        .field("cueBallAttribute", &C::cueBallAttribute, required)
        .field("targetBallAttribute", &C::targetBallAttribute, required)
        .field("kickShotAttribute", &C::kickShotAttribute, required)
        .field("bankShotAttribute", &C::bankShotAttribute, required)
        .field("comboShotAttribute", &C::comboShotAttribute, required)
        .field("caramShotAttribute", &C::caramShotAttribute, required)
        .field("uiCueBallMeshController", &C::uiCueBallMeshController, required)
        .field("turningBall", &C::turningBall, required)
        .field("ballOnCloth", &C::ballOnCloth, required)
        .field("onEquipEvent", &C::onEquipEvent)
        .field("onLoadBall", &C::onLoadBall)
        .operation("explain", &C::explain)
        .operation("toggleFavorite", &C::toggleFavorite);
}

void CueBallAttributesController::onWake() {
    CueBallFace::onWake();
    // Without the hub neither subscription is made, and the panel is redrawn only by direct calls.
    if (EventHub::instanceInvalid()) return;
    // The parameter is generic, so one lambda serves both event types. The event's content is not
    // needed, as updateUI reads everything afresh.
    const auto update = [this](const auto&) { updateUI(); };
    EventHub::instance()->subscribe<InventoryCueBallUpdatedEvent>(*this, update);
    EventBusRef::instance()->eventBus().subscribe<FavoriteCueBallsChanged>(*this, update);
}

// A null item leaves the panel on the ball it had. The pictures are loaded only for a different
// ball, but updateUI runs each time, since the count may have changed for the same one.
void CueBallAttributesController::setData(std::shared_ptr<CueBallProgressionItem> item, bool update3DCueBall) {
    if (!item) return;
    if (!progressionItem() || progressionItem()->cueBallId != item->cueBallId) {
        showCueBall(item).done();
        PoolUIUtil::loadCueBallImageSetDefaultOnFail(item->cueBallId, *ballOnCloth).done();
        // No spinner if the model already in place is this ball's, as after switching away and
        // back before another model was loaded.
        looks->show("spinner", current3DCueBall != item->cueBallId);
        // An explanation of the curve would make no sense for a ball that shows none, so it is
        // closed. Other explanations stay open from ball to ball.
        if (explained == CurveLineLength && !item->displayCurveLine) updateState({});
    }
    updateUI();
    if (update3DCueBall) update3DBall();
}

void CueBallAttributesController::updateUI() {
    if (!progressionItem()) return;
    const CueBallProgressionItem& cueBall = *progressionItem();
    const std::string quantity = std::to_string(cueBallQuantity(cueBall.cueBallId));
    countField->setText(cueBall.refillType == RefillType::unlimited
                            ? localized("inventory.cueBall.unlimited")
                            : localized("cueball-details.quantity", {{"value", quantity}}));
    looks->show("favorite", isFavorite());
    // The curve has no gauge among the six below; this look alone tells whether the ball has it.
    looks->show("curved", cueBall.displayCurveLine);
    cueBallAttribute->setData(cueBall, CueBallLineLength);
    targetBallAttribute->setData(cueBall, TargetLineLength);
    comboShotAttribute->setData(cueBall, ComboLineLength);
    caramShotAttribute->setData(cueBall, CaromLineLength);
    kickShotAttribute->setData(cueBall, KickLineLength);
    bankShotAttribute->setData(cueBall, BankShotLength);
}

// Compares with the ball being fetched, if there is one, otherwise with the one in place. While A
// is in place and B loads, asking for B does nothing, but asking for A starts a new load, and B's
// result is then dropped in set3DBall.
void CueBallAttributesController::update3DBall() {
    if (!progressionItem()) return;
    const std::string& id = progressionItem()->cueBallId;
    if (id != (current3DCueBallFetching.empty() ? current3DCueBall : current3DCueBallFetching)) set3DBall(id).forget();
}

// Without its model the ball stays a picture.
Task<> CueBallAttributesController::set3DBall(std::string cueBallId) {
    // Marks this request as the newest and must be set before the wait, because the check after it
    // relies on this mark. The id is a parameter by value, as the coroutine can outlast the item
    // it came from.
    current3DCueBallFetching = cueBallId;
    turningBall->resetAutoRotationNow();
    bool isLoaded = true;
    try {
        co_await uiCueBallMeshController->setup3DCueBall(cueBallId);
    } catch (const Exception&) {
        // The failure goes no further. current3DCueBall keeps its old value, so a later
        // update3DBall for this ball tries again.
        isLoaded = false;
    }
    // During the wait the panel may have gone or another ball may have been asked for. In the
    // second case the fields below belong to the newer request and must not be touched.
    if (!isAlive() || current3DCueBallFetching != cueBallId) co_return;
    current3DCueBallFetching.clear();
    if (isLoaded) current3DCueBall = cueBallId;
    looks->show("spinner", current3DCueBall != progressionItem()->cueBallId);
    // Raised after a failed load too, so a listener cannot take it as proof that the model is
    // there. An overtaken request raises nothing.
    onLoadBall.raise();
}

void CueBallAttributesController::explain(CueBallAttributes attribute) {
    updateState(explained == attribute ? std::nullopt : std::optional(attribute));
}

void CueBallAttributesController::updateState(std::optional<CueBallAttributes> attribute) {
    // The old look has to go before explained is overwritten, since its name comes from the old
    // value.
    if (explained) looks->remove(enumName(*explained));
    explained = attribute;
    if (explained) looks->add(enumName(*explained));
    looks->show("explaining", explained.has_value());
    // The key ends in the attribute's name in lower case, so each attribute that can be explained
    // needs a text under that key.
    statDescriptionLabel->setText(explained ? localized("cueball-details.description-" + toLower(enumName(*explained)))
                                            : "");
}

void CueBallAttributesController::onEquip() {
    updateState({});
    onEquipEvent.raise();
}

// False without an item. toggleFavorite then calls onFavorite(true), which returns at once, so
// nothing is stored.
bool CueBallAttributesController::isFavorite() const {
    return progressionItem() && holds(currentClientSettings().favoriteCueBalls, progressionItem()->cueBallId);
}

// Draws nothing itself: the event published at the end comes back to updateUI through the
// subscription made in onWake.
void CueBallAttributesController::onFavorite(bool on) {
    if (!progressionItem()) return;
    std::vector<std::string>& favorites = editableClientSettings().favoriteCueBalls;
    // Erasing first keeps the id in the list at most once, even if it is switched on twice.
    // Switching it on again moves it to the end.
    std::erase(favorites, progressionItem()->cueBallId);
    if (on) favorites.push_back(progressionItem()->cueBallId);
    saveClientSettings();
    // Published after the list is changed and saved, so listeners that read the settings find the
    // new state.
    EventBusRef::instance()->eventBus().publish(FavoriteCueBallsChanged{});
}

// ---- the short form ----

void describe(EnumDescription<BallAttributesController::AttributeDescriptionFormat>& type) {
    using enum BallAttributesController::AttributeDescriptionFormat;
    type.value("SHORT", SHORT).value("LONG", LONG);
}

void BallAttributesController::describe(TypeDescription<BallAttributesController>& type) {
    using C = BallAttributesController;
    // Any of the three rows may be left out of a layout; setAttribute counts a missing one as
    // level 0.
    type.name("BallAttributesController")
        .base<Component>()
        .field("descriptionFormat", &C::descriptionFormat)
        .field("attributesContainer", &C::attributesContainer, required)
        .field("windAttributeContainer", &C::windAttributeContainer)
        .field("spinAttributeContainer", &C::spinAttributeContainer)
        .field("powerAttributeContainer", &C::powerAttributeContainer);
}

void BallAttributesController::setCueBallProgressionItem(std::shared_ptr<CueBallProgressionItem> item) {
    if (!item) return;
    cueBall = std::move(item);
    refreshUI();
}

// Needs a cue ball set beforehand, since the rows read it directly. The levels are summed to
// decide on the container: 0, 2 and 0 give 2 and show it, while three zeros hide it with its
// heading and all.
void BallAttributesController::refreshUI() {
    const int totalAttributeLevels = setAttribute(CueBallLineLength, windAttributeContainer.get()) +
                                     setAttribute(CurveLineLength, spinAttributeContainer.get()) +
                                     setAttribute(TargetLineLength, powerAttributeContainer.get());
    attributesContainer->setActive(totalAttributeLevels > 0);
}

int BallAttributesController::setAttribute(CueBallAttributes attribute, Object* row) {
    if (!row) return 0;
    const int level = inventoryService().getCueBallAttributeLevel(cueBall->cueBallId, attribute);
    row->setActive(level > 0);
    row->getComponentInChildren<Text>(true)->setText(getLabelForAttribute(attribute));
    // Level 2 of TargetLineLength leads to Images/stat-icons/TargetLineLength2. If there is no
    // such sprite, the image keeps the one it had.
    const std::string icon = formatText("Images/stat-icons/{0}{1}", enumName(attribute), level);
    if (resources().exists<Sprite>(icon))
        row->getComponentInChildren<Image>(true)->setSprite(resources().load<Sprite>(icon));
    return level;
}

// The curve gets a plain word without a number. For 50 percent the short form formats 0.5 as a
// percentage, while the long form puts 50 into a translated sentence. Whatever is neither curve
// nor target line reads cueBallLineLength, so a fourth kind of row would need its own case here.
std::string BallAttributesController::getLabelForAttribute(CueBallAttributes attribute) const {
    if (attribute == CurveLineLength) return localized("cueball-details.curve");
    const int percent = attribute == TargetLineLength ? cueBall->targetLineLength : cueBall->cueBallLineLength;
    if (descriptionFormat == AttributeDescriptionFormat::SHORT) return formatNumber(percent / 100.0, "P0");
    return localized("cueball-details.long-" + toLower(enumName(attribute)), {{"value", std::to_string(percent)}});
}
