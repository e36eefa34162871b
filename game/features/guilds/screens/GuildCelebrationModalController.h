// Celebrates the club that the player has just founded or joined.
#pragma once
#include <memory>

#include "game/ui/framework/views/UIScreen.h"

class GuildPicController;
struct GuildSummary;
class Text;

class GuildCelebrationModalController : public UIScreen {
public:
    static void describe(TypeDescription<GuildCelebrationModalController>& type);
    // Without it the modal fetches the player's club.
    struct LoadData {
        std::shared_ptr<GuildSummary> guildSummary;
    };

    Event<> onCreated, onJoined;

    void afterLoad() override;

private:
    void setData(const GuildSummary& summary);

    Ref<GuildPicController> logoPreview;
    Ref<Text> nameField, establishedField;
};
