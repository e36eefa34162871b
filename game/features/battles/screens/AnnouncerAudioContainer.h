// Who speaks on the radio, and whether he is heard; a tap mutes him. It is there only while the radio is wanted.
#pragma once
#include "engine/scene/Component.h"

class Looks;
class Text;
class WebImage;

class AnnouncerAudioContainer : public Component {
public:
    static void describe(TypeDescription<AnnouncerAudioContainer>& type);

protected:
    void onFirstFrame() override;

private:
    void update();
    void toggleMute();

    Ref<Looks> looks;  // shown; live, loading, muted
    Ref<Text> announcerNameField;
    Ref<WebImage> announcerWebImage;
};
