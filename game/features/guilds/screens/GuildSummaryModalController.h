// Shows any club with its members. Its one button leaves it, joins it, asks to join it, or says why not.
#pragma once
#include "game/features/guilds/screens/GuildMemberListController.h"
#include "game/ui/framework/views/UIScreen.h"

class Button;
class GuildPicController;
class Toggle;
struct User;

enum class GuildSummaryAction { none, leave, join, apply, alreadyApplied, alreadyInClub, requirementsNotMet };
// Reads its two arguments and nothing else, so the same club and user give the same action at each
// call.
GuildSummaryAction guildSummaryActionFor(const GuildInfo& guild, const User& user);

// Opened with a `GuildSummaryLoadData`.
class GuildSummaryModalController : public UIScreen {
public:
    static void describe(TypeDescription<GuildSummaryModalController>& type);
    static constexpr const char *LEAVE_CLUB_LOCK = "LEAVE_CLUB_LOCK", *JOIN_CLUB_LOCK = "JOIN_CLUB_LOCK",
                                *APPLY_TO_CLUB_LOCK = "APPLY_TO_CLUB_LOCK";

    Event<> onLoading, onNotLoading, onNoData, onSetupLeaveButton, onSetupStandardButton, onRequirementsNotMet;

    void afterLoad() override;
    void retry();
    void onMainButton();

private:
    // Without a summary it fetches one by guildId.
    Task<> fill(GuildServiceApi::Summary summary = {});
    void showSummary(const GuildSummary& summary);
    void showInfo(const GuildServiceApi::Info& info);
    void showMembers();
    void setMainButton();
    Task<> leave();
    Task<> join();
    Task<> apply();

    Ref<Toggle> listToggle;  // on: points of all time
    Ref<GuildLocationLabel> location;
    Ref<GuildPicController> logoPreview;
    Ref<Image> divisionIcon;
    Ref<Text> nameField, membersField, establishedField, levelRequirementField, divisionField, descriptionField;
    Ref<Button> profileButton;
    Ref<Text> profileButtonText;
    Ref<GuildMemberListController> guildMemberListController;
    // Taken from the load data once; it still names the club after guildInfo has been replaced by
    // an empty one.
    std::string guildId;
    // Null until the first full answer. An empty one stands for a club that has ended.
    GuildServiceApi::Info guildInfo;
    // Gives each fill its number, so that the answers of an overtaken one are dropped.
    NewestRequest newest;
};
