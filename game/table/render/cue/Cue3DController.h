// Shows the cue of the player whose turn it is. Until it has loaded, or when it can't, a plain one stands in.
#pragma once
#include "engine/async/Task.h"
#include "engine/scene/Component.h"

class Cue3DController;
class Cue3DMesh;

class Cue3DHandle {
public:
    explicit Cue3DHandle(Object& parent) : parent(&parent) {}
    static std::string getResourcePathForCue(const std::string& id);

    struct View {
        bool is3DCamera = true, hideFromCamera = false, isFixedAngle = false;
    };
    // Does nothing for the cue that is there, or on its way, in any letter case. Of two quick calls the later counts.
    Task<> setCue(std::string id, const Cue3DController& owner);
    bool isValid() const { return bool(root); }

    Ref<Object> root;
    Ref<Cue3DMesh> cueComponent;

private:
    std::string cueId;
    Ref<Object> parent;
};

class Cue3DController : public Component {
public:
    static void describe(TypeDescription<Cue3DController>& type);
    static Cue3DController* getCueController();

    void setUserCue(std::string id) { setCue(user(), std::move(id)).forget(); }
    void setOpponentCue(std::string id) { setCue(opponent(), std::move(id)).forget(); }
    void setCueActive(bool active);
    void setTurn(bool isUser);
    void init(bool useDefaultCue);
    void hideFromCamera(bool hide);
    void setFixedAngle(bool isFixed);
    // Whoever moves the cameras tells it of every change of view.
    void setIs3DCamera(bool is3D);

    Cue3DHandle::View view() const { return {is3DCamera, hideFromCam, isFixedAngle}; }

private:
    Cue3DHandle& user();
    Cue3DHandle& opponent();
    Task<> setCue(Cue3DHandle& handle, std::string id);
    void setCueVisibility();

    Ref<Object> fallbackCue;
    bool isFixedAngle = false, hideFromCam = false, showCues = false, isUserTurn = true, is3DCamera = true;
    std::optional<Cue3DHandle> userCueHandle, opponentCueHandle;
};
