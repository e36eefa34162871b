// The layout that is open in the editor: what can be added to it, a panel for each ball and ring, the selection, and
// the ways to try, save and leave it. An item is the object of a ball or of a ring.
#pragma once
#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class BallPropertiesTemplateController;
class BallsLayoutUIGroupController;
class ChallengeBall;
class ChallengeEditorAdapter;
class ChallengeMetaInfoController;
class TavButton;
class Template;
class Text;
struct GameLayout;

class SelectedChallengeLayoutUIView : public Component {
public:
    static void describe(TypeDescription<SelectedChallengeLayoutUIView>& type);

    void enterView(const GameLayout& layout, ChallengeEditorAdapter& adapter, BallsLayoutUIGroupController& group);
    void onChangingMode(bool playing);
    void selectItem(Object* item);  // none: nothing, unless several are being selected
    void deselectItem(const Object& item);
    bool isSelected(const Object& item) const;
    void checkIfModified();
    void onChangingRole(const ChallengeBall& role);
    bool hasUnsavedChanges() const;
    void onClickingQuitButton();

private:
    void fillAddButtons();
    void fillPropertiesSection();
    void showSelection();
    void add(Object* item);
    void onTogglingMultiSelect(bool on);
    void deleteSelectedItems();
    void duplicateSelectedItems();

    // Runs at once unless changes would be lost or tried unsaved.
    Task<> afterWarning(std::function<void()> action);
    void onClickingBackButton();
    void onClickingPlayButton();
    void onClickingSave();

    Event<> onPlay, onQuitEditor;
    Ref<Text> ballTemplateNameHeading, selectedItemText;
    Ref<Object> addButtonsSection, propertiesSection, selectionSection, changeButtons;
    Ref<TavButton> saveButton;
    Ref<ChallengeMetaInfoController> metaInfoPanel;
    std::shared_ptr<Template> ballAddBtnTemplate, itemPanelTemplate;

    Ref<ChallengeEditorAdapter> challengeEditorAdapter;
    Ref<BallsLayoutUIGroupController> ballsLayoutUIGroupController;
    std::vector<Ref<BallPropertiesTemplateController>> panels;
    std::vector<Ref<Object>> selection;
    bool multiSelect = false, isPlaying = false;
};
