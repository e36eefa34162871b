// The clubs that a player without one can join, the form that narrows the search, and the way to found his own.
#pragma once
#include "game/features/guilds/screens/GuildScreenParts.h"
#include "game/ui/framework/views/UIScreen.h"

class Dropdown;
class InputField;
class TavGeneralScrollAdapter;
class Toggle;

class GuildJoinScreenController : public UIView {
public:
    static void describe(TypeDescription<GuildJoinScreenController>& type);

    Event<> onLoading, onNotLoading, onNoData, onFailed;

    void afterLoad() override;
    void updateJoinClubList();
    void onUpdateName(std::string text);
    void onSearchBtn();
    void createClubScreen();

private:
    void showGuilds(std::vector<GuildServiceApi::Summary> guilds);

    Ref<InputField> nameField;
    Ref<TavGeneralScrollAdapter> joinClubAdapter;
    GuildSearchParams currentSearchParams;
    NewestRequest newest;
};

// Opened with a `GuildSearchParams`, and answers with the edited one.
class GuildSearchModalController : public UIScreen {
public:
    static void describe(TypeDescription<GuildSearchModalController>& type);

    Event<bool> onCanSearch, onCanReset;

    void afterLoad() override;
    void onSaveBtn() { dismissWith(newGuildSearchParams); }
    void onResetBtn();
    void onLocationBtn();

private:
    template<class T>
    void bind(Event<T>& changed, T GuildSearchParams::* term);
    void updateData(GuildSearchParams params);
    void updateButtonsVisibility();

    Ref<InputField> nameField;
    Ref<Dropdown> levelRequirementField;
    Ref<GuildLocationLabel> location;
    Ref<Toggle> fullGuildToggle, inviteOnlyGuildToggle, qualifiedGuildToggle;
    GuildSearchParams newGuildSearchParams;
};
