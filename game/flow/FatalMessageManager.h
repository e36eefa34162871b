// Turns a failure after which the client can't go on into one popup, and then a reload. The first failure wins.
#pragma once
#include <exception>
#include <string>

#include "engine/async/Promise.h"
#include "engine/async/Routine.h"
#include "engine/async/Task.h"
#include "game/core/startup/ComponentSingleton.h"

class RequestException;
struct GenericModalData;
struct ServiceExceptionEvent;

class FatalMessageManager : public ComponentSingleton<FatalMessageManager> {
public:
    bool isCurrentlyHandlingError() const { return busy; }

    void handleServiceExceptionEvent(const ServiceExceptionEvent& event);
    // A `RequestException` gets the popup of its code, anything else the default one.
    void handleException(const std::exception_ptr& exception);
    void showDefaultFatalPopup();  // can't connect
    // Both ignore a `NonFatalException`.
    void showFatalDLCMessage(const std::exception_ptr& exception);
    static void showFatalOutOfSpaceMessage(const std::exception_ptr& exception);  // also before the interface is up

protected:
    void onWake() override;

private:
    Routine initialize();
    bool becomeBusy();  // false when it is already
    void showPopupFor(const RequestException& exception);
    void showSuspension(const RequestException& exception);
    void showForcedUpdate();
    void showRequestError(const RequestException& exception);
    Task<> reloadWhenServerAnswers();
    Promise<> openFatalPopup(GenericModalData modalData);
    void reloadAfter(const Promise<>& popup, const std::string& description);
    void handleReload(const std::string& description);

    bool busy = false;
};
