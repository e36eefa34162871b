// What tournaments, battles and the cup share on the screen: the five divisions, and a player's place in standings.
#pragma once
#include <optional>
#include <vector>

#include "engine/async/Task.h"
#include "game/online/models/ModelEnums.h"
#include "game/ui/framework/popups/Notifications.h"

class Looks;
class ProfilePicController;
class RecyclingList;
class TavToggle;
class Text;
class WebImage;

std::string divisionName(DivisionType division);
void showDivisionLogo(WebImage& image, DivisionType division);
// Brings a row to the middle as soon as the list has been laid out.
void scrollToRow(RecyclingList& list, int index);

// The template `tournaments/DivisionTabs`.
class DivisionTabs : public Component {
public:
    static void describe(TypeDescription<DivisionTabs>& type);
    Event<DivisionType> onSelected;  // by the player

    void show(const std::vector<DivisionType>& divisions, DivisionType selected);
    // Shows the divisions of a tournament's or a battle's configuration.
    template<class Division>
    void show(const std::vector<std::shared_ptr<Division>>& divisions, DivisionType selected) {
        std::vector<DivisionType> types;
        for (const auto& division : divisions) types.push_back(division->divisionType);
        show(types, selected);
    }
    void setInteractable(bool canChoose);

protected:
    void onWake() override;

private:
    std::vector<Ref<TavToggle>> tabs;  // in the order of `DivisionType`
};

// Tells him that a division is above his reach. TemplatePaths::TournamentAlertModal, for `showNotification`.
class TournamentAlertModalController : public NotificationController {
public:
    static void describe(TypeDescription<TournamentAlertModalController>& type);
    struct LoadData : NotificationController::LoadData {
        explicit LoadData(DivisionType division);
        DivisionType division;
    };

    void afterLoad() override;

private:
    Ref<WebImage> divisionImage;
};

// Rank, medal, picture and name on a `widgets/StandingsRow`: see `tournaments/RankedRow`. A row that is used again
// drops what it had asked for.
class RankedPlayerRow : public Component {
public:
    static void describe(TypeDescription<RankedPlayerRow>& type);
    void show(const std::string& userId, std::optional<int> rank);

private:
    Task<> lookUp(std::string userId);

    Ref<Looks> looks;
    Ref<Text> rankLabel, userNameLabel;
    Ref<ProfilePicController> profilePic;
    std::string shownUserId;
};
