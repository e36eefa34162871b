// The popup of most questions and messages, filled from a `GenericModalData`. Its answer comes when it has hidden.
#pragma once
#include "game/ui/framework/popups/GenericModalData.h"
#include "game/ui/framework/views/UIScreen.h"

class AnimationAudioPlayer;
class Image;
class Text;
class WebImage;

class GenericModalController : public UIScreen {
public:
    static void describe(TypeDescription<GenericModalController>& type);

    void afterLoad() override;
    void beginUnload(ViewPromise unloadPromise) override;
    void didHide() override;
    void afterUnload() override;
    void dismiss() override;

    std::function<void()> getButtonAction(GenericButtonData buttonData);

protected:
    void onFrame() override;

private:
    void showPicture(const GenericModalData& data);
    void addButtons(const GenericModalData& data);
    Object& createButton(const GenericButtonData& button, Object& group) const;
    void playEntrySound(GenericModalData::EntryMood mood) const;
    void press(const GenericButtonData& button);
    void settleResult() const;

    Ref<Text> titleText, headingText, messageText, blackBoxText;
    Ref<Object> iconContainer, blackBoxContainer, imageContainer;
    Ref<Image> iconImage;
    Ref<WebImage> webImage;
    Ref<Object> horizontalButtonGroup, verticalButtonGroup;
    Ref<Object> closeButton;                  // the scrim takes taps only while it is on
    Ref<Object> appleButton, facebookButton;  // switched off; copies of them are shown
    Ref<AnimationAudioPlayer> clickAudio, enterHappy, enterNeutral, enterSad, enterAngry;

    std::optional<GenericButtonData> resultData;
};
