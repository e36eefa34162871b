/*
 * Lists the layouts of a folder, opens one for editing, copies and saves them, and asks for the
 * name of a copy. A click on a list item goes to the controller, which reads the file and hands
 * the layout to the detail view. The list and that view take turns, so showing one switches the
 * other off. init has to come first, because it supplies the files and the table adapter that the
 * later steps use. Failures in opening, copying and saving end in a message to the designer
 * instead of going on to the caller.
 */
#include "game/features/campaign/editor/BallsLayoutUIGroupController.h"

#include "engine/canvas/InputField.h"
#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/campaign/api/CampaignServiceApi.h"
#include "game/features/campaign/api/TemplatePaths.h"
#include "game/features/campaign/editor/ChallengeEditorAdapter.h"
#include "game/features/campaign/editor/SelectedChallengeLayoutUIView.h"
#include "game/features/campaign/screens/CampaignWords.h"
#include "game/ui/framework/Dialogs.h"

namespace {

// An exception text can hold arbitrary characters, so it is escaped before it goes into the
// popup's text.
void tellDesigner(const Exception& failure) { tellPlayer(Text::escape(failure.message()), "common.alert").done(); }

// The first challenge that names the layout wins, so a layout shared by two challenges shows only
// one of them. It runs once per list item, each time over the challenges from the start.
std::string useOfLayout(const std::string& name) {
    for (const auto& challenge : campaignService().getCampaignChallenges())
        if (challenge->rules.ballGroupPrefab == name)
            return challengeHeader(*challenge) + " · " + challengeName(*challenge);
    return localized("editor.unused");
}

}  // namespace

// ---- BallsLayoutListItemTemplate ----

using Item = BallsLayoutListItemTemplate;

void BallsLayoutListItemTemplate::describe(TypeDescription<BallsLayoutListItemTemplate>& type) {
    type.name("BallsLayoutListItemTemplate")
        .base<Component>()
        .field("nameField", &Item::nameField, required)
        .field("noteField", &Item::noteField, required)
        .operation("onClickingEnterButton", &Item::onClickingEnterButton)
        .operation("onClickingDuplicateButton", &Item::onClickingDuplicateButton);
}

void BallsLayoutListItemTemplate::init(const std::string& name, const std::string& note,
                                       BallsLayoutUIGroupController& owner) {
    object().name = layoutName = name;
    group = &owner;
    nameField->setText(name);
    noteField->setText(note);
}

bool BallsLayoutListItemTemplate::containsTextInName(const std::string& text) const {
    // Both sides are lowered, so "br" finds "Break". An empty text is found at position 0 of any
    // name, which is why an empty search field shows the whole list.
    return toLower(layoutName).find(toLower(text)) != text.npos;
}
void BallsLayoutListItemTemplate::onClickingEnterButton() { group->enterTemplateView(layoutName).forget(); }

void BallsLayoutListItemTemplate::onClickingDuplicateButton() {
    // Holds its own copy of the name and of the group reference instead of this: rebuilding the
    // list destroys the items, perhaps while the modal is still open.
    const auto copy = [group = group, name = layoutName](const std::string& chosen) {
        if (group) group->duplicateGameLayout(name, chosen).forget();
    };
    openModal(TemplatePaths::SaveAsModal, SaveAsTemplate::LoadData{layoutName + "_Copy", copy});
}

// ---- BallsLayoutUIGroupController ----

using Group = BallsLayoutUIGroupController;

void BallsLayoutUIGroupController::describe(TypeDescription<BallsLayoutUIGroupController>& type) {
    type.name("BallsLayoutUIGroupController")
        .base<Component>()
        .field("listView", &Group::listView, required)
        .field("listContent", &Group::listContent, required)
        .field("searchField", &Group::searchField, required)
        .field("listItemTemplate", &Group::listItemTemplate, required)
        .field("selectedChallengeLayoutUIView", &Group::selectedChallengeLayoutUIView, required)
        .operation("onChangingSearchText", &Group::onChangingSearchText);
}

void BallsLayoutUIGroupController::init(ChallengeEditorAdapter& adapter, LayoutFiles layoutFiles) {
    challengeEditorAdapter = &adapter;
    files = std::move(layoutFiles);
    enterListView();
}

void BallsLayoutUIGroupController::enterListView() {
    // exchange empties items before the loop starts, so the member no longer refers to rows that
    // are being destroyed.
    for (const auto& item : std::exchange(items, {})) destroy(&item->object());
    for (const std::string& name : files.names())
        items.emplace_back(instantiate(listItemTemplate, listContent.get())->getComponent<Item>())
            ->init(name, useOfLayout(name), *this);
    // The new rows know nothing of the search, so the text still in the field is applied to them
    // again.
    onChangingSearchText(searchField->text());
    listView->setActive(true);
    layoutView().object().setActive(false);
}

void BallsLayoutUIGroupController::onChangingSearchText(std::string text) {
    for (const auto& item : items) item->object().setActive(item->containsTextInName(text));
}

// The name is taken by value, since the list item that passed it may be gone when the coroutine
// resumes.
Task<> BallsLayoutUIGroupController::enterTemplateView(std::string name) try {
    // A local of the coroutine: it is held across the read and let go on each way out, a throw
    // included.
    const InputLock lock(*this, "OPEN_LAYOUT_LOCK");
    const GameLayout layout = co_await files.read(name);
    // The panel may have been destroyed during the read, and then no member may be touched.
    if (!isAlive()) co_return;
    listView->setActive(false);
    layoutView().object().setActive(true);
    layoutView().enterView(layout, *challengeEditorAdapter, *this);
} catch (const Exception& failure) {
    tellDesigner(failure);
}

Task<> BallsLayoutUIGroupController::duplicateGameLayout(std::string name, std::string nameOfCopy) try {
    // Checked before anything is read or written, so a copy cannot replace a layout in the list.
    // The throw takes the same way to the designer as a file error.
    if (std::ranges::count(files.names(), nameOfCopy) > 0)
        throw Exception(localized("editor.name-taken", {{"name", nameOfCopy}}));
    GameLayout layout = co_await files.read(name);
    if (!isAlive()) co_return;
    files.write(layout.setLayoutName(nameOfCopy));
    enterListView();
} catch (const Exception& failure) {
    tellDesigner(failure);
}

void BallsLayoutUIGroupController::save(const GameLayout& layout) try {
    // Writing goes first: if it throws, the view is not entered again and no toast reports
    // success.
    files.write(layout);
    layoutView().enterView(layout, *challengeEditorAdapter, *this);
    showToast(localized("editor.saved"));
} catch (const Exception& failure) {
    tellDesigner(failure);
}

// ---- SaveAsTemplate ----

void SaveAsTemplate::describe(TypeDescription<SaveAsTemplate>& type) {
    type.name("SaveAsTemplate")
        .base<UIScreen>()
        .field("nameField", &SaveAsTemplate::nameField, required)
        .field("onRefused", &SaveAsTemplate::onRefused)
        .operation("onConfirm", &SaveAsTemplate::onConfirm);
}

void SaveAsTemplate::afterLoad() {
    UIScreen::afterLoad();
    nameField->setText(loadData<LoadData>().suggestedName);
}

void SaveAsTemplate::onConfirm() {
    // A refused name leaves the prompt open and the callback uncalled, so the designer can correct
    // the text.
    if (!LayoutFiles::isValidName(nameField->text())) return onRefused.raise();
    loadData<LoadData>().onClose(nameField->text());
    dismiss();
}
