// Shows the cue of the player whose turn it is. Until it has loaded, or when it can't, a plain one stands in.
#pragma once
#include "engine/async/Task.h"
#include "engine/scene/Component.h"

class Cue3DMesh;

struct Cue3DHandle {
    static std::string getResourcePathForCue(const std::string& id);
    bool isValid() const { return bool(root); }

    Ref<Object> root;
    Ref<Cue3DMesh> cueComponent;
    std::string cueId;  // the cue that is there, or on its way
};

class Cue3DController : public Component {
public:
    static void describe(TypeDescription<Cue3DController>& type);
    static Cue3DController* getCueController();

    void setUserCue(std::string id) { setCue(true, std::move(id)).forget(); }
    void setOpponentCue(std::string id) { setCue(false, std::move(id)).forget(); }
    void setCueActive(bool active);
    void setTurn(bool isUser);
    void init(bool useDefaultCue);
    void hideFromCamera(bool hide);
    void setFixedAngle(bool isFixed);

protected:
    void onWake() override;

private:
    void followView();
    // Does nothing for the cue that is there, in any letter case. Of two quick calls the later counts.
    Task<> setCue(bool ofUser, std::string id);
    void show(Cue3DHandle& handle, Object& cue);
    void setCueVisibility();

    Ref<Object> fallbackCue;
    bool isFixedAngle = false, hideFromCam = false, showCues = false, isUserTurn = true, is3DCamera = true;
    Cue3DHandle user, opponent;
};
