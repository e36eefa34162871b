// A player's places in tournaments as entries of a list; a tap on one tells more.
#pragma once
#include "game/features/profiles/screens/ProfileBadges.h"
#include "game/ui/framework/lists/ListView.h"

struct LeagueDivisionDefn;
class TournamentHistoryInfo;

struct ProfileTournamentsListItemData : ListViewItemData {
    UserSummary::TournamentBadge badgeSummary;
    std::shared_ptr<LeagueDivisionDefn> division;
    Ref<TournamentHistoryInfo> info;  // the bubble that the list's entries share; without it they can't be tapped
};

class ProfileTournamentPlace : public Component {
public:
    static void describe(TypeDescription<ProfileTournamentPlace>& type);
    void setDivision(const LeagueDivisionDefn& division);

private:
    Ref<WebImage> divisionImage;
};

class ProfileTournamentsListItem : public ListViewItem<ProfileTournamentsListItemData> {
public:
    static void describe(TypeDescription<ProfileTournamentsListItem>& type);
    static std::string iconUrlOf(std::string imageUrl);  // "cup.png" has "cup_icon.png"
    void onBadgePress();

protected:
    void UpdateImmediateData() override;
    void UpdateDirtyData() override;

private:
    Ref<Text> placeField;
    Ref<WebImage> iconImage;
    Ref<ProfileTournamentPlace> place;
};

class TournamentHistoryInfo : public ProfileBubble {
public:
    static void describe(TypeDescription<TournamentHistoryInfo>& type);
    void setData(const ProfileTournamentsListItemData& data, RectTransform& entry);

private:
    Ref<Text> rankInfo, scoreInfo, divisionInfo;
    Ref<WebImage> tournamentImage, divisionLogo;
};
