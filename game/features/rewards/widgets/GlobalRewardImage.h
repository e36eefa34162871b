// Shows any reward as a picture and a short text. It draws nothing itself: its events are wired to the template's
// image, label and spinner, as in `views/RewardImage`.
#pragma once
#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

struct IReward;
struct Sprite;

class GlobalRewardImage : public Component {
public:
    static void describe(TypeDescription<GlobalRewardImage>& type);

    void setData(std::shared_ptr<IReward> value);  // none switches its object off
    const std::shared_ptr<IReward>& getCurrentReward() const { return currentSelectedReward; }
    void handleOnItemPressed();  // opens what there is to know of it

    Event<bool> onLoading;
    Event<std::shared_ptr<Sprite>> onSetSprite;
    Event<std::string> onSetText;

private:
    using SpriteLoader = Promise<std::shared_ptr<Sprite>> (*)(const std::string& itemId);

    void show(std::shared_ptr<Sprite> sprite, std::string text);
    void showItem(const std::string& itemId, SpriteLoader load, std::string text);

    bool namesCases = true;  // small cells have no room for that
    std::shared_ptr<IReward> currentSelectedReward;
    std::string shownItemId;  // whose picture is there or on its way
};

// One reward in each, in order; those that are left over switch off.
void showRewards(const std::vector<Ref<GlobalRewardImage>>& images,
                 const std::vector<std::shared_ptr<IReward>>& rewards);
