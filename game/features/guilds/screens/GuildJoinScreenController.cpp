/*
 * Lists the open clubs that a player can join, and runs the form that edits the search terms. The
 * list follows currentSearchParams: a new name or an answer from the form changes the terms,
 * updateJoinClubList asks for the clubs anew, and showGuilds turns the answer into rows. The form
 * works on its own copy, newGuildSearchParams, and hands it back only when it is saved, so the
 * list's terms stay as they were until then.
 */
#include "game/features/guilds/screens/GuildJoinScreenController.h"

#include "engine/canvas/Dropdown.h"
#include "engine/canvas/InputField.h"
#include "engine/canvas/Toggle.h"
#include "engine/types/TypeDescription.h"
#include "game/features/guilds/api/TemplatePaths.h"
#include "game/features/guilds/screens/GuildDivisionController.h"
#include "game/features/guilds/screens/GuildListItem.h"
#include "game/features/guilds/screens/GuildPickers.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"

using namespace GuildUtils;

// The list's first search, the form's reset and the check for whether a reset is of use all take
// their terms from here, and so can't drift apart.
static GuildSearchParams defaultSearch() {
    GuildSearchParams terms;
    terms.checkQualifications = true;
    return terms;
}

// ---- the list ----

void GuildJoinScreenController::describe(TypeDescription<GuildJoinScreenController>& type) {
    using C = GuildJoinScreenController;
    type.name("GuildJoinScreenController")
        .base<UIView>()
        .field("nameField", &C::nameField, required)
        .field("joinClubAdapter", &C::joinClubAdapter, required)
        .field("onLoading", &C::onLoading)
        .field("onNotLoading", &C::onNotLoading)
        .field("onNoData", &C::onNoData)
        .field("onFailed", &C::onFailed)
        .operation("updateJoinClubList", &C::updateJoinClubList)
        .operation("onSearchBtn", &C::onSearchBtn)
        .operation("createClubScreen", &C::createClubScreen);
}

void GuildJoinScreenController::afterLoad() {
    UIView::afterLoad();
    nameField->onEndEdit.add(whileLoaded(), [this](const std::string& text) { onUpdateName(text); });
    // Each load starts from the default terms, so a search made before an unload isn't kept.
    currentSearchParams = defaultSearch();
    updateJoinClubList();
}

// An edit also ends with a press on a row, which must still be there when the finger is lifted.
void GuildJoinScreenController::onUpdateName(std::string text) {
    // std::exchange stores the new name and gives back the old one, so the list is asked for again
    // only if they differ. An edit that ends on the same name leaves the rows in place.
    if (std::exchange(currentSearchParams.name, text) != text) updateJoinClubList();
}

void GuildJoinScreenController::updateJoinClubList() {
    // The form can change the name too, so the field is brought in line with the terms.
    nameField->setText(currentSearchParams.name);
    joinClubAdapter->data.Clear();
    onLoading.raise();
    // A new request outdates the one before, so a slow answer to older terms can't overwrite the
    // list.
    newest.begin();
    newest.follow(
        *this, guildService().getOpenGuilds(currentSearchParams), [this](const auto& guilds) { showGuilds(guilds); },
        [this] { onFailed.raise(); });
}

void GuildJoinScreenController::showGuilds(std::vector<GuildServiceApi::Summary> guilds) {
    // Most points come first. Of clubs with 300, 500 and 300, the one with 500 leads and the other
    // two keep the order in which they arrived.
    std::ranges::stable_sort(guilds, std::greater(), &GuildSummary::points);
    std::vector<std::shared_ptr<GuildListItemData>> rows;
    for (const GuildServiceApi::Summary& guild : guilds)
        rows.emplace_back(std::make_shared<GuildListItemData>())->guildSummary = guild;
    // The rows are in place before the event is raised. An empty answer raises onNoData instead of
    // onNotLoading.
    joinClubAdapter->data.ResetItems(rows);
    (rows.empty() ? onNoData : onNotLoading).raise();
}

void GuildJoinScreenController::onSearchBtn() {
    runModal(TemplatePaths::GuildSearch, currentSearchParams)
        .toPromise()
        .done(whileLoaded(), [this](const Box& answer) {
            // An empty box means that the form closed without an answer, so terms and rows stay.
            // Otherwise it holds the type that onSaveBtn passes to dismissWith.
            if (!answer) return;
            currentSearchParams = *answer.as<GuildSearchParams>();
            updateJoinClubList();
        });
}

// No club is passed along, unlike in the hub, which opens the same template with the info of the
// club to edit.
void GuildJoinScreenController::createClubScreen() { openModal(TemplatePaths::GuildSettings); }

// ---- the search form ----

void GuildSearchModalController::describe(TypeDescription<GuildSearchModalController>& type) {
    using C = GuildSearchModalController;
    type.name("GuildSearchModalController")
        .base<UIScreen>()
        .field("nameField", &C::nameField, required)
        .field("levelRequirementField", &C::levelRequirementField, required)
        .field("location", &C::location, required)
        .field("fullGuildToggle", &C::fullGuildToggle, required)
        .field("inviteOnlyGuildToggle", &C::inviteOnlyGuildToggle, required)
        .field("qualifiedGuildToggle", &C::qualifiedGuildToggle, required)
        .field("onCanSearch", &C::onCanSearch)
        .field("onCanReset", &C::onCanReset)
        .operation("onSaveBtn", &C::onSaveBtn)
        .operation("onResetBtn", &C::onResetBtn)
        .operation("onLocationBtn", &C::onLocationBtn);
}

template<class T>
void GuildSearchModalController::bind(Event<T>& changed, T GuildSearchParams::* term) {
    // T is deduced from both the event and the term, so tying a control to a term of another type
    // doesn't compile.
    changed.add(whileLoaded(), [this, term](const T& value) {
        newGuildSearchParams.*term = value;
        updateButtonsVisibility();
    });
}

// The option's index is the club's division; 0 stands for any.
void GuildSearchModalController::afterLoad() {
    UIScreen::afterLoad();
    // The options must be there before updateData selects one of them by its index.
    levelRequirementField->setOptions({localized("guilds.any-division")});
    for (int division = 1; division <= GuildDivisionController::MAX_DIVISIONS; ++division)
        levelRequirementField->addOption(GuildServiceApi::getLocalizedGuildDivisionName(division));
    // The form is filled before the handlers are bound, so the first fill can't run them.
    updateData(loadData<GuildSearchParams>());
    bind(nameField->onValueChanged, &GuildSearchParams::name);
    bind(levelRequirementField->onValueChanged, &GuildSearchParams::minimumLastLeagueDivision);
    bind(fullGuildToggle->onValueChanged, &GuildSearchParams::includeFull);
    bind(inviteOnlyGuildToggle->onValueChanged, &GuildSearchParams::inviteOnly);
    bind(qualifiedGuildToggle->onValueChanged, &GuildSearchParams::checkQualifications);
}

// The terms come by value because onLocationBtn passes newGuildSearchParams itself. Setting the
// controls may run the bound handlers, which write to that field; the copy keeps the terms whole
// until they are stored at the end.
void GuildSearchModalController::updateData(GuildSearchParams params) {
    nameField->setText(params.name);
    location->setLocation(params.location);
    levelRequirementField->setValue(params.minimumLastLeagueDivision);
    fullGuildToggle->setIsOn(params.includeFull);
    inviteOnlyGuildToggle->setIsOn(params.inviteOnly);
    qualifiedGuildToggle->setIsOn(params.checkQualifications);
    newGuildSearchParams = std::move(params);
    updateButtonsVisibility();
}

void GuildSearchModalController::updateButtonsVisibility() {
    // Reset is measured against the defaults, Search against the terms that the form was opened
    // with. Opened with checkQualifications off, the form offers Reset but not Search; after a
    // reset it is the other way round.
    onCanReset.raise(newGuildSearchParams != defaultSearch());
    onCanSearch.raise(newGuildSearchParams != loadData<GuildSearchParams>());
}

void GuildSearchModalController::onResetBtn() { updateData(defaultSearch()); }

void GuildSearchModalController::onLocationBtn() {
    // The location has no handler bound to it, so the picked value is stored here and updateData
    // redraws the form.
    pickGuildLocation(whileLoaded(), {newGuildSearchParams.location, true}, [this](const std::string& picked) {
        newGuildSearchParams.location = picked;
        updateData(newGuildSearchParams);
    });
}
