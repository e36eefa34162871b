// Reports another player's name, picture, club or chat. It closes once the server has the report.
#pragma once
#include "game/features/profiles/api/ProfileLoadData.h"
#include "game/ui/framework/views/UIScreen.h"

class Button;
class InputField;
class Toggle;

class ReportUserModalController : public UIScreen {
public:
    static void describe(TypeDescription<ReportUserModalController>& type);
    using LoadData = ReportUserLoadData;

    void afterLoad() override;
    void onHandleSelectedReportArea(ReportedArea reportedArea, bool selected);
    void onSubmit() { submit().forget(); }

private:
    void updateSubmitButtonInteractability();
    std::optional<std::string> reportContext() const;
    Task<> submit();

    OrderedMap<ReportedArea, Ref<Toggle>> areaToggles;
    Ref<Toggle> acknowledgementToggle;
    Ref<InputField> inputField;
    Ref<Button> submitButton;
    std::vector<ReportedArea> selectedReportAreas;  // in the order in which he ticked them
};
