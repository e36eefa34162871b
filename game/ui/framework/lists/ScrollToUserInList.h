// Scrolls a list to the player's row once it is populated. With a previous rank it first tells the story: a copy of his
// row stands at the old rank, fades, and settles into the slot that opens at the new one.
#pragma once
#include "engine/async/Promise.h"
#include "engine/motion/Sequence.h"
#include "game/ui/framework/lists/ListView.h"

// A record whose row shows nothing while the copy stands in for it.
class IScrollToUserItem {
public:
    virtual ~IScrollToUserItem() = default;
    virtual void setAllowDisplay(bool allow) = 0;
    virtual bool getAllowDisplay() const = 0;
};

class ScrollToUserInList : public Component {
public:
    static void describe(TypeDescription<ScrollToUserInList>& type);
    using Record = std::shared_ptr<ListViewItemData>;
    Event<> onScrollToUserInListStarted;  // the screen shows the record of the previous rank again here
    Event<> onStartPlacingUserInList, onPlaceUserInList;
    float scrollToNewPosAnimTime = 0.5f;

    // Before `init`. The item is destroyed at the end.
    void setPreviousRankItem(Record previousRankRowItemData, Object* previousRankStandingsItem,
                             Object* parentContainer = nullptr);
    // Before the list gets its data. The promise resolves as the scroll starts, or when the story has ended.
    void init(ScrollView& scrollRect, Record userLeaderboardItemData, Promise<> listPositionedPromise);
    void resolvePromise();

protected:
    void onLate() override;

private:
    void handleListViewPopulated();
    Tween scrollTo(const ListViewItemData& record, float seconds) const;
    void beginStory();
    void endStory(float start, float fullSize);
    Tween fadeCopy(float alpha) const;
    void flyCopyToItsSlot() const;

    Ref<ScrollView> scrollView;
    Ref<ListViewController> list;
    Record user, previousRank;
    Ref<Object> copy, copyParent;
    std::optional<Promise<>> positioned;
    EventToken populated;
    Sequence sequence;
};
