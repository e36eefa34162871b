/*
 * Runs the two pickers of the club forms, one for a location and one for a crest or photo. Each
 * starts from its load data, keeps the current choice in the screen, and raises onCanSave by
 * comparing that choice with the one it was opened with. Rows and crests don't keep the choice
 * themselves: a click goes to the screen, which then marks them anew. The choice leaves the screen
 * only through its save operation.
 */
#include "game/features/guilds/screens/GuildPickers.h"

#include "engine/types/TypeDescription.h"
#include "game/features/guilds/api/TemplatePaths.h"
#include "game/features/profiles/widgets/ImagePicker.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/StockClubLogo.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"
#include "game/ui/widgets/GuildPicController.h"

// ---- locations ----

namespace {

// Carries the picker, so that a row can both ask for the current choice and change it.
struct GuildLocationListItemData : LazyGeneralItemModel {
    GuildLocationListItemData(std::string clubLocation, GuildLocationSelectModalController& picker)
        : LazyGeneralItemModel("ui_pool_location_item"), clubLocation(std::move(clubLocation)), picker(&picker) {}

    std::string clubLocation;
    Ref<GuildLocationSelectModalController> picker;
};

}  // namespace

void GuildLocationSelectModalController::describe(TypeDescription<GuildLocationSelectModalController>& type) {
    using C = GuildLocationSelectModalController;
    type.name("GuildLocationSelectModalController")
        .base<UIScreen>()
        .field("adapter", &C::adapter, required)
        .field("onCanSave", &C::onCanSave)
        .operation("onSaveBtn", &C::onSaveBtn);
}

void GuildLocationSelectModalController::afterLoad() {
    UIScreen::afterLoad();
    const LoadData& data = loadData<LoadData>();
    std::vector<std::string> codes = GuildServiceApi::getClubLocations();
    if (data.showAnyOption) codes.insert(codes.begin(), "");
    // With the any option, codes A, B, C become "", A, B, C. A start at B gives index 2, and the
    // list scrolls to row 1, which leaves one row in view above it. A code that isn't found falls
    // back to index 0, so the list mustn't be empty.
    const auto start = std::ranges::find(codes, data.clubLocation);
    const int index = start == codes.end() ? 0 : static_cast<int>(start - codes.begin());
    // Goes before the rows are made, because each row compares itself with the choice when it is
    // filled.
    setSelectedClubLocation(codes[index]);

    std::vector<std::shared_ptr<GuildLocationListItemData>> rows;
    for (const std::string& code : codes) rows.push_back(std::make_shared<GuildLocationListItemData>(code, *this));
    adapter->data.ResetItems(rows);
    adapter->ScrollTo(std::max(index - 1, 0), false, true).done();
}

void GuildLocationSelectModalController::setSelectedClubLocation(std::string location) {
    selectedClubLocation = std::move(location);
    // The empty code, for any location, can always be saved, even if nothing changed. Opened with
    // B, choosing B again gives false and C gives true.
    onCanSave.raise(selectedClubLocation.empty() || selectedClubLocation != loadData<LoadData>().clubLocation);
    // The row chosen before has to lose its mark as well, so all are refreshed, not just the new
    // one.
    for (int row = 0; row < adapter->data.Count(); ++row) adapter->ForceUpdateViewsHolderIfVisible(row);
}

void pickGuildLocation(const Owner& owner, GuildLocationSelectModalController::LoadData data,
                       std::function<void(const std::string&)> onLocationSaved) {
    // The callback is copied, as the answer comes after this function has returned. The test is on
    // the box, not on the string inside, so a saved empty code still counts as an answer.
    runModal(TemplatePaths::GuildLocationSelect, std::move(data)).toPromise().done(owner, [=](const Box& answer) {
        if (answer) onLocationSaved(*answer.as<std::string>());
    });
}

void GuildLocationItem::describe(TypeDescription<GuildLocationItem>& type) {
    using C = GuildLocationItem;
    type.name("GuildLocationItem")
        .base<Component>()
        .field("location", &C::location, required)
        .field("onSelected", &C::onSelected)
        .field("onDeselected", &C::onDeselected)
        .operation("onItemClicked", &C::onItemClicked);
}

void GuildLocationItem::setData(LazyGeneralItemModel& model) {
    const auto& data = dynamic_cast<const GuildLocationListItemData&>(model);
    // setData runs again on each change of choice, so the label is set only for a new code. The
    // test for picker covers the first fill, when clubLocation is still empty and would equal the
    // code of the any row. It has to come before the two assignments.
    if (!picker || clubLocation != data.clubLocation) location->setLocation(data.clubLocation);
    picker = data.picker;
    clubLocation = data.clubLocation;
    (picker->getSelectedClubLocation() == clubLocation ? onSelected : onDeselected).raise();
}

void GuildLocationItem::onItemClicked() { picker->setSelectedClubLocation(clubLocation); }

// ---- crests ----

void showGuildLogo(GuildPicController& preview, const GuildLogoChoice& choice) {
    // A texture wins over an id. With neither, the lookup runs with an empty id.
    if (choice.texture) return preview.setTexture(choice.texture);
    const auto* const stock = currentGameData()->stockClubLogos.find(choice.stockLogoId);
    const StockClubLogo logo = stock ? **stock : StockClubLogo{StockClubLogo::defaultId, StockClubLogo::defaultBaseUrl};
    preview.setImageUrl(logo.getLogoUrl()).done();
}

void GuildLogoItem::describe(TypeDescription<GuildLogoItem>& type) {
    type.name("GuildLogoItem")
        .base<Component>()
        .field("logoImage", &GuildLogoItem::logoImage, required)
        .field("onSelected", &GuildLogoItem::onSelected)
        .field("onDeselected", &GuildLogoItem::onDeselected)
        .operation("onItemClicked", &GuildLogoItem::onItemClicked);
}

void GuildLogoSelectModalController::describe(TypeDescription<GuildLogoSelectModalController>& type) {
    using C = GuildLogoSelectModalController;
    type.name("GuildLogoSelectModalController")
        .base<UIScreen>()
        .field("logoPreview", &C::logoPreview, required)
        .field("clubCustomImagePicker", &C::clubCustomImagePicker, required)
        .field("itemTemplate", &C::itemTemplate, required)
        .field("onCanSave", &C::onCanSave)
        .operation("onCustomClubLogoBtn", &C::onCustomClubLogoBtn)
        .operation("onSaveLogoBtn", &C::onSaveLogoBtn);
}

// Builds one item per stock crest from the template, beside it under the same parent. select comes
// last, because it marks the items and so needs them all in the map.
void GuildLogoSelectModalController::afterLoad() {
    UIScreen::afterLoad();
    for (const auto& [id, logo] : currentGameData()->stockClubLogos) {
        GuildLogoItem& item = *instantiate(*itemTemplate, itemTemplate->object().parent());
        item.object().name = id;
        item.object().setActive(true);
        showGuildLogo(*item.logoImage, {id});
        // The id is captured by value, so the callback doesn't depend on the loop's variables.
        item.clicked.add(whileLoaded(), [this, id] { select({id}); });
        items.set(id, &item);
    }
    select(loadData<GuildLogoChoice>());
}

// Replaces the whole choice, so a photo drops the crest's id and a crest drops the photo. The
// empty id that comes with a photo also takes the mark off the crest chosen before.
void GuildLogoSelectModalController::select(GuildLogoChoice choice) {
    selected = std::move(choice);
    showGuildLogo(*logoPreview, selected);
    for (const auto& [id, item] : items) (id == selected.stockLogoId ? item->onSelected : item->onDeselected).raise();
    const GuildLogoChoice& before = loadData<GuildLogoChoice>();
    // Textures are compared by pointer, so picking the same picture again as a new texture counts
    // as a change.
    onCanSave.raise(selected.texture != before.texture || selected.stockLogoId != before.stockLogoId);
}

// A pick that is given up, or fails, leaves the choice as it was.
void GuildLogoSelectModalController::onCustomClubLogoBtn() {
    clubCustomImagePicker->pickClubImage().toPromise().done(
        whileLoaded(), [this](const std::shared_ptr<Texture>& photo) { select({.texture = photo}); }, [] {});
}
