// The editor's details: the panel of one ball or ring, that of the whole layout, and their tips.
#pragma once
#include "engine/base/Event.h"
#include "engine/canvas/PointerEvents.h"
#include "game/table/layouts/ChallengeMetaInfo.h"

class CanvasGroup;
class ChallengeBall;
class ChallengeEditorAdapter;
class Dropdown;
class Image;
class InputField;
class SelectedChallengeLayoutUIView;
class Slider;
class Text;
class Toggle;

std::string nameOfEditorItem(const Object& item);

// A tap selects its item. A selected ball shows its part in the challenge, and writes changes straight into it.
class BallPropertiesTemplateController : public Component {
public:
    static void describe(TypeDescription<BallPropertiesTemplateController>& type);
    void init(Object& ballOrRing, SelectedChallengeLayoutUIView& layoutView);
    void showSelection();

private:
    void togglePropertiesContainer();
    void onChangingBallType(int index);
    void onChangingTargetOrder(std::string text);

    Ref<Text> ballNameText, roleText;
    Ref<Image> picture;
    Ref<Dropdown> ballType;
    Ref<InputField> targetOrder;
    Ref<Object> item;
    Ref<ChallengeBall> role;  // none for a ring and the cue ball
    Ref<SelectedChallengeLayoutUIView> view;
};

// The pockets that count, and how the layout may vary.
class ChallengeMetaInfoController : public Component {
public:
    static void describe(TypeDescription<ChallengeMetaInfoController>& type);
    void init(ChallengeEditorAdapter& editorAdapter);

private:
    void listen();
    void show();
    // Makes a listener that changes the layout by a control's new value.
    template<class Change>
    auto edit(Change change);

    Event<> onChanged;
    Ref<Toggle> pocketRuleSection, invalidatePocketOnSinkingBall, useSameNumberOfPockets;
    std::vector<Ref<Toggle>> pockets;      // by id
    std::vector<Ref<Toggle>> randomizers;  // Default, FlipOverX, FlipOverY, NoRandomization
    Ref<CanvasGroup> pocketOptions;
    Ref<Dropdown> pocketVariationOptions;
    Ref<Slider> randomCueballMovementRadius;
    Ref<Text> radiusText;
    Ref<ChallengeEditorAdapter> adapter;
};

// Shows a tip while the pointer is over its object.
class PopOverBasic : public Component, public PointerEnterHandler, public PointerExitHandler {
public:
    static void describe(TypeDescription<PopOverBasic>& type);
    void enableToolTipElement(bool on) { element->setActive(on); }
    void onPointerEnter(PointerEvent&) override { enableToolTipElement(true); }
    void onPointerExit(PointerEvent&) override { enableToolTipElement(false); }

private:
    Ref<Object> element;
};
