// The editor's panels: the list of layouts, or the one that is open. And the prompt for a copy's name.
#pragma once
#include <functional>

#include "game/features/campaign/editor/LayoutFiles.h"
#include "game/ui/framework/views/UIScreen.h"

class BallsLayoutUIGroupController;
class ChallengeEditorAdapter;
class InputField;
class SelectedChallengeLayoutUIView;
class Template;
class Text;

// One row of the list. It decides nothing itself: it keeps the layout's name and passes clicks on
// to the group, so init must run before a click can arrive.
class BallsLayoutListItemTemplate : public Component {
public:
    static void describe(TypeDescription<BallsLayoutListItemTemplate>& type);
    void init(const std::string& name, const std::string& note, BallsLayoutUIGroupController& group);
    bool containsTextInName(const std::string& text) const;

private:
    void onClickingEnterButton();
    void onClickingDuplicateButton();

    Ref<Text> nameField, noteField;
    std::string layoutName;
    Ref<BallsLayoutUIGroupController> group;
};

class BallsLayoutUIGroupController : public Component {
public:
    static void describe(TypeDescription<BallsLayoutUIGroupController>& type);

    void init(ChallengeEditorAdapter& adapter, LayoutFiles layoutFiles);
    SelectedChallengeLayoutUIView& layoutView() const { return *selectedChallengeLayoutUIView; }
    void enterListView();
    // These tell the designer when they fail.
    Task<> enterTemplateView(std::string name);
    // Fails when nameOfCopy is already in the list. On success the list is rebuilt, so the copy
    // appears in it.
    Task<> duplicateGameLayout(std::string name, std::string nameOfCopy);
    // Does its work before it returns, unlike the two above, and then enters the view again with
    // the layout as written.
    void save(const GameLayout& layout);

private:
    void onChangingSearchText(std::string text);

    Ref<Object> listView, listContent;
    Ref<InputField> searchField;
    std::shared_ptr<Template> listItemTemplate;
    Ref<SelectedChallengeLayoutUIView> selectedChallengeLayoutUIView;

    Ref<ChallengeEditorAdapter> challengeEditorAdapter;
    // init moves the caller's files in here before it builds the list for the first time.
    LayoutFiles files{""};
    // The rows under listContent. A search only hides rows; they stay in here until the list is
    // rebuilt.
    std::vector<Ref<BallsLayoutListItemTemplate>> items;
};

// Asks for a name. The answer comes through onClose, and only when a valid name is confirmed;
// leaving the prompt in another way calls nothing.
class SaveAsTemplate : public UIScreen {
public:
    static void describe(TypeDescription<SaveAsTemplate>& type);
    struct LoadData {
        std::string suggestedName;
        std::function<void(const std::string&)> onClose;  // only with a name that a layout may have
    };
    void afterLoad() override;

private:
    void onConfirm();

    Ref<InputField> nameField;
    // Raised instead of closing when the name is not valid.
    Event<> onRefused;
};
