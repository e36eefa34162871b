/*
 * Keeps a small panel in step with the radio: hidden, muted, loading or live. The radio's state
 * change and a periodic ping both lead to the same update, which reads everything afresh from
 * RadioManager and keeps no copy of its own. A tap only flips the announcer's state there.
 */
#include "game/features/battles/screens/AnnouncerAudioContainer.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventHub.h"
#include "game/core/events/PeriodicPing.h"
#include "game/online/radio/DoubleEndedStreamBuff.h"
#include "game/online/radio/RadioManager.h"
#include "game/ui/widgets/WebImage.h"

using Announcer = AnnouncerAudioContainer;

void AnnouncerAudioContainer::describe(TypeDescription<AnnouncerAudioContainer>& type) {
    type.name("AnnouncerAudioContainer")
        .base<Component>()
        .field("looks", &Announcer::looks, required)
        .field("announcerNameField", &Announcer::announcerNameField, required)
        .field("announcerWebImage", &Announcer::announcerWebImage, required)
        .operation("toggleMute", &Announcer::toggleMute);
}

void AnnouncerAudioContainer::onFirstFrame() {
    RadioManager* const radio = RadioManager::instance();
    // Without a radio nothing is subscribed, and update, which dereferences the manager unchecked,
    // is not called from here.
    if (!radio) return;
    radio->onAnnouncerStateChange.add(*this, [this] { update(); });
    // The ping catches changes that come without an announcer event, such as a new streaming
    // status.
    EventHub::instance()->subscribe<PeriodicPingEvent>(*this, [this](const auto&) { update(); });
    update();
}

void AnnouncerAudioContainer::update() {
    const RadioManager& radio = *RadioManager::instance();
    const auto& announcer = radio.radioAnnouncerData;
    // An empty look also drops "shown", so the name and picture are filled in again the next time
    // the panel appears.
    if (!radio.isMicHot() || !announcer) return looks->setLook("");
    // Done only on the way from hidden to shown; otherwise each ping would load the image again.
    if (!looks->shows("shown")) {
        announcerNameField->setText(Text::escape(announcer->name));
        announcerWebImage->setImageUrl(announcer->imageUrl).fail(*this, [](std::exception_ptr) {});
    }
    // Mute is tested first, so a muted announcer shows as muted whatever the stream's status is.
    looks->setLook(!radio.isAnnouncerOn()                              ? "shown muted"
                   : radio.GetStreamingStatus() > StreamingStatus::Red ? "shown live"
                                                                       : "shown loading");
}

void AnnouncerAudioContainer::toggleMute() {
    RadioManager::instance()->setAnnouncerState(!RadioManager::instance()->isAnnouncerOn());
}
