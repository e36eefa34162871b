// The table of the lessons: one player, and a glow at each pocket to show him the right one.
#pragma once
#include "game/table/modes/AdapterUtils.h"
#include "game/table/modes/SoloPoolEngineManagerAdapter.h"

class PocketFeltHighlightController;
class TutorialLesson;
class TutorialPoolGameUIController;

struct TutorialAdapterConfig : AdapterConfig {
    using AdapterConfig::AdapterConfig;
    Ref<TutorialPoolGameUIController> gameUI;
    bool useShortFTUE = true;
};

class TutorialPoolEngineManagerAdapter : public SoloPoolEngineManagerAdapter {
public:
    static void describe(TypeDescription<TutorialPoolEngineManagerAdapter>& type);

    Task<std::shared_ptr<RuzuDuzuGameManager>> setupGame(std::shared_ptr<const AdapterConfig> config) override;
    TutorialLesson& lesson() const;
    void layOut(const std::string& layoutPath);  // in place of the balls that lie there
    void enableFeltHighlightVisual(int pocketId);  // of this pocket alone; -1 for none

private:
    std::vector<Ref<PocketFeltHighlightController>> feltHighlightControllers;
};
