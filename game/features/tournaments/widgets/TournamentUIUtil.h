// What every view of a tournament shows in the same way: the player's status, the countdown, prices and pictures.
#pragma once
#include <string>

#include "engine/async/Task.h"
#include "engine/scene/Component.h"
#include "game/features/tournaments/api/TournamentServiceApi.h"
#include "game/ui/framework/popups/GenericModalData.h"

class Looks;
class Text;
class WebImage;

enum class TournamentStatus { NOT_STARTED, IN_PROGRESS, SUBMITTED, MISSED_CUT, NEW_ROUND, ENDED, NONE };

namespace TournamentUIUtil {

using Division = TournamentConfigItem::DivisionConfig;

TournamentServiceApi& tournamentService();
std::shared_ptr<Division> divisionOf(const TournamentConfigItem& config, DivisionType type);  // null without one

// Between two stages it is the coming one, where the configuration's own is the one that has ended.
int getActiveStageIndex(const TournamentConfigItem& config, Instant now);
TournamentStatus determineTournamentStatus(const TournamentInfo& tournament, const TournamentUserData& user,
                                           Instant now);
TournamentStatus determineTournamentStatus(const TournamentInfo& tournament);
// Whether it is listed among those of several rounds.
bool isMultiStageOrDaisyChained(const TournamentInfo& tournament);
// Whether he may enter all that it leads to; none when it leads to no other.
std::optional<bool> isQualifiedForAllItUnlocks(const std::string& tournamentId);

struct TournamentTimerValues {
    std::string timerInfoLabel, timerLabel;  // "Ends in", "00:14:12"
    bool isUrgent = false;                   // the stage is about to end
};
TournamentTimerValues getTournamentTimer(const TournamentConfigItem& config, Instant now, bool abbreviated = false,
                                         int stageIndex = TournamentConfigItem::ACTIVE_STAGE);

// 0 without one, and when it can't be fetched.
Task<int> getLocalUsersTournamentRank(std::shared_ptr<TournamentConfigItem> config);
std::string raisedOrdinal(int rank);  // 3<sup>rd</sup>
std::string todayText();
std::string getTournamentCurrencyPriceLabel(const CurrencyPrice& price);

// Either may be null. It resolves in any case.
Promise<> setTournamentLogoAndBackgroundImages(const std::string& imageUrl, WebImage* logo, WebImage* background);
// Also tells what has become of his fee, if the server has left him a note.
PopupPromise openTournamentTimesUpModal(bool dismissOnClick, const std::string& tournamentId);

// False when he has backed out, or has been told why he can't pay.
Task<bool> securePayment(CurrencyPrice price, bool showEquipScreenBeforeEntry);
void notifyOfFailure(const std::string& messageKey);
// For the play that the service has just begun or resumed. A table that the tournament needs is downloaded first.
void loadTournamentGameMode(const TournamentInfo& tournament);

}  // namespace TournamentUIUtil

// A tournament's logo, scene, name and countdown, as far as its template has places for them.
class TournamentHeaderController : public Component {
public:
    static void describe(TypeDescription<TournamentHeaderController>& type);

    // Resolves when the pictures have come or failed.
    Promise<> setData(std::shared_ptr<TournamentConfigItem> tournament);
    void setStage(int stageIndex);  // that the countdown is about; at first the active one
    void setSubTitle(const std::string& text);

protected:
    void onWake() override;

private:
    void updateTimer();

    Ref<WebImage> tournamentImage, backgroundImage;
    Ref<Text> nameLabel, subField, timerInfoLabel, timerLabel;
    Ref<Looks> timerLooks;  // urgent
    bool abbreviated = false;

    std::shared_ptr<TournamentConfigItem> config;
    int stage = TournamentConfigItem::ACTIVE_STAGE;
};

// The player's status in words, to which his rank is added when it has come.
class TournamentStatusLabel : public Component {
public:
    static void describe(TypeDescription<TournamentStatusLabel>& type);

    void setStatusInfo(const TournamentInfo& tournament, TournamentStatus status);
    void setProcessing();

private:
    void show(const char* look, const char* key);
    Task<> addRank(std::shared_ptr<TournamentConfigItem> config);

    Ref<Text> label;
    Ref<Looks> looks;  // startingSoon, inProgress, submitted, missedCut, notEntered, ended, processing
    std::string rankKey = "tournaments.status-with-rank";
    std::string shownLook;
    int statusesShown = 0;
};
