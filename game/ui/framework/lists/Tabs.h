// Tabs that tell their screen which one was chosen, a panel that slides open, and ways to name or open a view.
#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/math/Color.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"
#include "game/ui/framework/views/LayerType.h"

class Text;
class UIView;

class UISelectableBase : public Component {
public:
    virtual bool getIsSelected() const = 0;
    virtual void setSelected(bool isSelected) = 0;
};

// Beside a button: a group that fades in over the usual look, and the colours of a label.
class UISelectable : public UISelectableBase {
public:
    static void describe(TypeDescription<UISelectable>& type);
    Ref<Object> defaultGroup, selectedGroup;
    float selectedGroupFadeLength = 0.25f;
    Ref<Text> text;
    // Call `updateUI` after changing them.
    Color defaultColor, selectedColor, defaultTextShadowColor = Color::clear(),
                                       selectedTextShadowColor = Color::clear();

    bool getIsSelected() const override { return selected; }
    void setSelected(bool isSelected) override;
    void updateUI() { show(selectedGroupFadeLength); }
    void updateTextColor(Text& label) const;

protected:
    void onWake() override { show(0); }

private:
    void show(float seconds);
    bool selected = false;
    Tween fade;
};

// Beside a toggle, which has the look: the kit's tabs.
class UIToggleSelectable : public UISelectableBase {
public:
    static void describe(TypeDescription<UIToggleSelectable>& type);
    bool getIsSelected() const override { return selected; }
    void setSelected(bool isSelected) override;

protected:
    void onWake() override;

private:
    bool selected = false;
};

// Keeps one of the selectables below it selected, or several.
class UITabGroup : public Component {
public:
    static void describe(TypeDescription<UITabGroup>& type);
    Event<int, UISelectableBase&> onTabSelected;  // by the player
    Ref<UISelectableBase> defaultSelection;
    bool allowMultipleSelections = false;
    bool disableSelectedTab = true;  // choosing it again does nothing

    UISelectableBase* currentSelection() const { return current.get(); }
    std::vector<UISelectableBase*> getButtons() const;
    void addButton(UISelectableBase& selectable);
    UISelectableBase* removeButton(int index);  // its clicks no longer count
    UISelectableBase* removeButton(UISelectableBase& selectable);
    void removeAllButtons() { tabButtons.clear(); }
    int setSelected(UISelectableBase* selectedButton);  // gives its index, 0 for one that isn't listed
    UISelectableBase* setSelected(int index);           // none for an index outside

protected:
    void onFirstFrame() override { addChildren(); }

private:
    void addChildren();
    void handleClick(UISelectableBase& button);
    std::vector<Ref<UISelectableBase>> tabButtons, heard;
    Ref<UISelectableBase> current;
    bool hasChildren = false;
};

// A list that slides out of its viewport's upper edge, and back.
class UIDropdown : public Component {
public:
    static void describe(TypeDescription<UIDropdown>& type);
    Event<bool> onDropDownToggled;
    Ref<UISelectableBase> trigger;  // selected while the list is open
    Ref<Object> listItem;
    Ref<RectTransform> viewport, content;
    float viewportPadding = 0, animationLength = 0.25f;
    bool reverseAnimation = false;  // out of the lower edge

    void toggleDropDown();
    Object& addSceneObject();  // a further row
    void removeSceneObject(Object& row);

protected:
    void onFrame() override;

private:
    Vec2 contentPosition() const;
    bool isListDirty = true, isOpened = false;
    Tween slide;
};

// Name the view that a tab opens; the screen loads it.
class TabButton : public Component {
public:
    static void describe(TypeDescription<TabButton>& type);
    Ref<UIView> viewToLoad;
};

class LoadViewTabButton : public TabButton {
public:
    static void describe(TypeDescription<LoadViewTabButton>& type);
};

class LoadViewIntoLayer : public Component {
public:
    static void describe(TypeDescription<LoadViewIntoLayer>& type);
    std::string path;
    LayerType layerType = LayerType::Screen;
    void Show();
};
