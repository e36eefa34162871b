// The campaign's map in its second form: the challenges of a level stand on a wheel, which a list of pages turns, and
// the levels lie in a drawer.
#pragma once
#include "game/features/campaign/screens/CampaignMapScreen.h"

class PageSnapper;
class ScrollPositionToTransformRotation;

class CampaignHomeScreenController : public CampaignMapScreen {
public:
    static void describe(TypeDescription<CampaignHomeScreenController>& type);
    static constexpr int MIN_MAP_NODES = 20, SPACERS_OF_A_FULL_WHEEL = 5;

    CampaignHomeScreenController() { levelSelectShowing = false; }
    void afterLoad() override;
    Promise<> onBackButton() override;

protected:
    void showChallenges(const std::vector<Challenge>& challenges) override;
    Challenge challengeOfLink(const std::string& place) const override;

private:
    Object& addToWheel(const std::shared_ptr<Template>& looks, float degrees);
    void onLevelSelectClicked();
    void handleOnContinue();

    Ref<PageSnapper> scrollSnap;
    Ref<ScrollPositionToTransformRotation> wheelRotator;
    Ref<Object> nodeLayout;
    std::shared_ptr<Template> nodeTemplate, spacerTemplate, continueTemplate;
    float radius = 0;
};
