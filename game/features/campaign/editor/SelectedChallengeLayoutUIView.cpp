/*
 * Runs the view of one open layout: it builds the add buttons and the item panels, keeps the
 * selection, and guards unsaved work. The adapter owns the table's content, and this view asks it
 * to add, remove or duplicate and then rebuilds its panels from what the adapter holds. enterView
 * has to come first, as it sets the adapter and the group that the other steps use. Changes to the
 * selection end in showSelection, which refreshes the panels too. Back, play and quit pass through
 * afterWarning, which may ask before it acts.
 */
#include "game/features/campaign/editor/SelectedChallengeLayoutUIView.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/campaign/editor/BallsLayoutUIGroupController.h"
#include "game/features/campaign/editor/ChallengeEditorAdapter.h"
#include "game/features/campaign/editor/EditorPanels.h"
#include "game/table/hud/BallPips.h"
#include "game/table/physics/PoolBall.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/toolkit/TavButton.h"

using View = SelectedChallengeLayoutUIView;

namespace {

// It stays the only one, and can't be removed.
bool isCueBall(const Ref<Object>& item) {
    // A ring has no PoolBall, so it counts as no cue ball.
    const PoolBall* const ball = item->getComponent<PoolBall>();
    return ball && ball->isCueBall();
}

}  // namespace

// The private click handlers are reached through the operation names given here, so a name and its
// user have to change together.
void SelectedChallengeLayoutUIView::describe(TypeDescription<SelectedChallengeLayoutUIView>& type) {
    type.name("SelectedChallengeLayoutUIView")
        .base<Component>()
        .field("ballTemplateNameHeading", &View::ballTemplateNameHeading, required)
        .field("selectedItemText", &View::selectedItemText, required)
        .field("addButtonsSection", &View::addButtonsSection, required)
        .field("propertiesSection", &View::propertiesSection, required)
        .field("selectionSection", &View::selectionSection, required)
        .field("changeButtons", &View::changeButtons, required)
        .field("saveButton", &View::saveButton, required)
        .field("metaInfoPanel", &View::metaInfoPanel, required)
        .field("ballAddBtnTemplate", &View::ballAddBtnTemplate, required)
        .field("itemPanelTemplate", &View::itemPanelTemplate, required)
        .field("onPlay", &View::onPlay)
        .field("onQuitEditor", &View::onQuitEditor)
        .operation("onTogglingMultiSelect", &View::onTogglingMultiSelect)
        .operation("deleteSelectedItems", &View::deleteSelectedItems)
        .operation("duplicateSelectedItems", &View::duplicateSelectedItems)
        .operation("checkIfModified", &View::checkIfModified)
        .operation("onClickingBackButton", &View::onClickingBackButton)
        .operation("onClickingPlayButton", &View::onClickingPlayButton)
        .operation("onClickingQuitButton", &View::onClickingQuitButton)
        .operation("onClickingSave", &View::onClickingSave);
}

// The order matters: the adapter is stored and has set up the layout before onChangingMode builds
// panels from its balls and rings.
void SelectedChallengeLayoutUIView::enterView(const GameLayout& layout, ChallengeEditorAdapter& adapter,
                                              BallsLayoutUIGroupController& group) {
    challengeEditorAdapter = &adapter;
    ballsLayoutUIGroupController = &group;
    ballTemplateNameHeading->setText(layout.name);
    adapter.setupLayout(layout);
    // The buttons depend on ball ids and not on the layout, so they are made on the first entry
    // and kept for later ones.
    if (addButtonsSection->childCount() == 0) fillAddButtons();
    onChangingMode(false);
}

// The table has been laid out anew either way.
void SelectedChallengeLayoutUIView::onChangingMode(bool playing) {
    getComponent<Looks>()->show("playing", isPlaying = playing);
    if (playing) return;
    selection.clear();
    metaInfoPanel->init(*challengeEditorAdapter);
    fillPropertiesSection();
}

void SelectedChallengeLayoutUIView::fillAddButtons() {
    const auto addButton = [this](const std::string& name, std::function<Object*()> make) -> Object& {
        Object& button = *instantiate(ballAddBtnTemplate, addButtonsSection.get());
        button.name = name;
        // The listener keeps its own copy of make, because the local function object is gone by
        // the time of a click.
        button.getComponent<TavButton>()->onClick.add(*this, [this, make] { add(make()); });
        return button;
    };
    for (const int id : challengeEditorAdapter->allBallIds()) {
        // Id 0 is the cue ball, of which a layout has just one, so it gets no button.
        if (id == 0) continue;
        addButton("Ball_" + std::to_string(id), [this, id] { return &challengeEditorAdapter->addBall(id)->object(); })
            .getComponentInChildren<Image>()
            ->setSprite(BallPipController::spriteOfBall(id));
    }
    addButton("Ring_0", [this] { return challengeEditorAdapter->addRing(); });
}

// Rebuilds all panels instead of patching them, balls first and then rings. It has to run after
// each change to the set of items, or a panel would stand for an object that is gone.
void SelectedChallengeLayoutUIView::fillPropertiesSection() {
    std::vector<Object*> items;
    for (const Ref<PoolBall>& ball : challengeEditorAdapter->poolBalls) items.push_back(&ball->object());
    std::ranges::copy(challengeEditorAdapter->getRings(), std::back_inserter(items));
    // The list is emptied before the old panels are destroyed, so it holds none of them while the
    // new ones are added.
    for (const auto& panel : std::exchange(panels, {})) destroy(&panel->object());
    for (Object* const item : items)
        panels
            .emplace_back(instantiate(itemPanelTemplate, propertiesSection.get())
                              ->getComponent<BallPropertiesTemplateController>())
            ->init(*item, *this);
    // New panels know nothing of the selection yet, and the items may have changed, so both
    // displays are refreshed.
    showSelection();
    checkIfModified();
}

// The panel has to exist before its item is selected, since selecting refreshes just the panels
// already in the list.
void SelectedChallengeLayoutUIView::add(Object* item) {
    fillPropertiesSection();
    selectItem(item);
}

// ---- the selection ----

bool SelectedChallengeLayoutUIView::isSelected(const Object& item) const {
    return std::ranges::any_of(selection, [&](const Ref<Object>& one) { return one.get() == &item; });
}

// With one item at a time, the new one replaces the old, and null clears the selection. With
// several, an item is added unless already there, and null changes nothing.
void SelectedChallengeLayoutUIView::selectItem(Object* item) {
    // Before the first enterView there is no adapter to highlight with or to ask for changes.
    if (!challengeEditorAdapter) return;
    if (!multiSelect) selection.clear();
    if (item && !isSelected(*item)) selection.emplace_back(item);
    if (item) challengeEditorAdapter->highLight(*item);
    showSelection();
    checkIfModified();
}

void SelectedChallengeLayoutUIView::deselectItem(const Object& item) {
    std::erase_if(selection, [&](const Ref<Object>& one) { return one.get() == &item; });
    showSelection();
}

void SelectedChallengeLayoutUIView::onTogglingMultiSelect(bool on) {
    multiSelect = on;
    // By now the new mode holds: switching it on keeps the current item, while switching it off
    // clears the whole selection.
    selectItem(nullptr);
}

void SelectedChallengeLayoutUIView::showSelection() {
    selectionSection->setActive(!selection.empty());
    // One item is shown by name, any other number as a count. The count of an empty selection is
    // set too, but its section is hidden.
    selectedItemText->setText(selection.size() == 1
                                  ? nameOfEditorItem(*selection.front())
                                  : localized("editor.selected", {{"count", std::to_string(selection.size())}}));
    // Hidden when the cue ball is the sole choice, and also for an empty selection, as all_of is
    // true for no items. Cue ball plus ball 3 still shows the buttons.
    changeButtons->setActive(!std::ranges::all_of(selection, isCueBall));
    for (const auto& panel : panels) panel->showSelection();
}

void SelectedChallengeLayoutUIView::deleteSelectedItems() {
    // The selection is moved out first, so the loop walks a list of its own even if a removal
    // leads back to deselectItem.
    for (const Ref<Object>& item : std::exchange(selection, {})) challengeEditorAdapter->remove(*item);
    fillPropertiesSection();
}

// Afterwards nothing is selected, neither the originals nor their copies.
void SelectedChallengeLayoutUIView::duplicateSelectedItems() {
    for (const Ref<Object>& item : std::exchange(selection, {})) challengeEditorAdapter->duplicate(*item);
    fillPropertiesSection();
}

// ---- saving and leaving ----

bool SelectedChallengeLayoutUIView::hasUnsavedChanges() const {
    return object().isActiveSelf() && !isPlaying && challengeEditorAdapter->hasUnsavedChanges();
}

// The save button doesn't follow the adapter by itself, so whoever changes the layout has to call
// this.
void SelectedChallengeLayoutUIView::checkIfModified() { saveButton->setInteractable(hasUnsavedChanges()); }

void SelectedChallengeLayoutUIView::onChangingRole(const ChallengeBall& role) {
    challengeEditorAdapter->markRole(role);
    checkIfModified();
}

// The action is held by value because the question can stay open long after the caller has
// returned. Cancelling drops it.
Task<> SelectedChallengeLayoutUIView::afterWarning(std::function<void()> action) {
    if (hasUnsavedChanges() &&
        !co_await askPlayer({"editor.unsaved-title", "editor.unsaved", "common.continue", "common.cancel"}))
        co_return;
    // The view may have been destroyed while the player was deciding, and the actions passed in
    // use it.
    if (isAlive()) action();
}

void SelectedChallengeLayoutUIView::onClickingBackButton() {
    afterWarning([this] { ballsLayoutUIGroupController->enterListView(); }).forget();
}

void SelectedChallengeLayoutUIView::onClickingPlayButton() {
    afterWarning([this] { onPlay.raise(); }).forget();
}

void SelectedChallengeLayoutUIView::onClickingQuitButton() {
    afterWarning([this] { onQuitEditor.raise(); }).forget();
}

void SelectedChallengeLayoutUIView::onClickingSave() {
    // Nothing is taken from the table until the player agrees; then the adapter's result goes
    // straight to the group, which does the saving.
    askPlayer("editor.save-question", "editor.save-title").done(*this, [this](bool saves) {
        if (saves) ballsLayoutUIGroupController->save(challengeEditorAdapter->saveLayoutTemplate());
    });
}
