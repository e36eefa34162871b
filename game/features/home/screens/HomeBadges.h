// The counts on the menus' buttons and tabs. Each follows its feature's events, and hides at zero.
#pragma once
#include "game/features/inventory/widgets/InventoryBadges.h"

// Gifts that can be accepted. The screen that lists them calls `markSeen`; all badges of this kind then follow.
class GiftBadgeController : public BadgeController {
public:
    static void describe(TypeDescription<GiftBadgeController>& type);
    static constexpr const char* PLAYER_PREF_KEY = "GiftBadge";

protected:
    void onWake() override;
};

// News, rewards and personal messages. The screen that lists them calls `markSeen`; all badges of this kind then
// follow.
class NewsBadgeController : public BadgeController {
public:
    static void describe(TypeDescription<NewsBadgeController>& type);
    static constexpr const char* PLAYER_PREF_KEY = "NewsBadge";

protected:
    void onWake() override;

private:
    void recount();

    std::vector<std::string> currentNewsitemIds, currentUserItemIds;
};

// The sum of the other badges on its object: those of gifts and of news.
class SocialBadgeController : public BadgeController {
public:
    static void describe(TypeDescription<SocialBadgeController>& type);

protected:
    void onWake() override;
};

// Tables, parts and bonus levels that he can buy and hasn't seen yet.
class TableBadgeController : public BadgeController {
public:
    static void describe(TypeDescription<TableBadgeController>& type);
    static constexpr const char* PLAYER_PREF_KEY = "TableBadge";

protected:
    void onWake() override;
    void handleOnViewDidShow(UIView& view) override { handleOnViewHide(view); }
    void handleOnViewHide(UIView& view) override;

private:
    void rebuild();
};

// The inventory's own count, on its tab of the bar.
class EquipmentBadgeUIWidget : public CueBadgeUIWidget {
public:
    static void describe(TypeDescription<EquipmentBadgeUIWidget>& type);
};
