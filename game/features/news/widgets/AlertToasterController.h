// The home screen's banner: the server's alerts that the player hasn't seen, as a ticker. A tap opens the one that runs.
#pragma once
#include "engine/base/Event.h"
#include "game/ui/framework/views/UIView.h"

class MarqueText;
struct MessageItem;

class AlertToasterController : public UIView {
public:
    static void describe(TypeDescription<AlertToasterController>& type);

    void afterLoad() override;
    bool IsAlertActive() const { return isAlertActive; }
    void onClose();
    void onClicked();

private:
    void filter();
    void runTicker();
    void setAlertActive(bool isActive);

    Ref<MarqueText> marquee;
    Event<> onSHOW_ALERT, onHIDE_ALERT;
    std::vector<std::shared_ptr<MessageItem>> expandedMessages, filteredMessages;
    bool isAlertActive = false;
};
