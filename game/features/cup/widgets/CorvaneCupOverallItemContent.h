// How a player stands in one cup: overall, in its battles and in its tournaments. Its template is `cup/Standing`.
#pragma once
#include <functional>
#include <optional>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

struct CorvaneCupEntry;
class Image;
class Text;

// One of the three. What a tap does is up to the view around it.
class CorvaneCupButton : public Component {
public:
    static void describe(TypeDescription<CorvaneCupButton>& type);
    enum class Kind { overall, battle, tournament };
    friend void describe(EnumDescription<Kind>& type);

    void setData(const CorvaneCupEntry& entry);
    void setAction(std::function<void()> action) { savedAction = std::move(action); }
    void onTriggerSavedAction();

private:
    Kind kind{};
    Ref<Image> badgeImage;
    Ref<Text> rank, points;
    Event<> onInProgress, onComplete;
    std::function<void()> savedAction;
};

class CorvaneCupOverallItemContent : public Component {
public:
    static void describe(TypeDescription<CorvaneCupOverallItemContent>& type);
    using Action = std::function<void()>;

    void setData(const CorvaneCupEntry& entry);
    void setOverallButtonAction(Action action) { overallButton->setAction(std::move(action)); }
    void setBattleButtonAction(Action action) { battleButton->setAction(std::move(action)); }
    void setTournamentButtonAction(Action action) { tournamentButton->setAction(std::move(action)); }

private:
    Ref<CorvaneCupButton> overallButton, battleButton, tournamentButton;
};
