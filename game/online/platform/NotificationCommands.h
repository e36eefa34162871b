// Tell the server where push messages go, and which one was opened.
#pragma once
#include <optional>

#include "game/online/net/ClientCommand.h"

// What the service fills in when it registers a device.
struct RegisterForNotificationsParams {
    static void describe(TypeDescription<RegisterForNotificationsParams>& type);
    std::string id;
    // The service takes it from ClientVersion::clientOs, not from its caller.
    std::string platform;
    // Language and time zone may each be missing; the service passes them on as it got them.
    std::optional<std::string> languageId;
    std::optional<std::string> timeZoneId;
};
// The reply is Empty, so success is all that the sender learns.
struct RegisterForNotificationsCommand : ClientCommand<RegisterForNotificationsParams, Empty, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct UnregisterForNotificationsParams {
    static void describe(TypeDescription<UnregisterForNotificationsParams>& type);
    // The same kind of id as in the registration: the device's push token.
    std::string id;
};
struct UnregisterForNotificationsCommand
    : ClientCommand<UnregisterForNotificationsParams, Empty, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct ClickedNotificationParams {
    static void describe(TypeDescription<ClickedNotificationParams>& type);
    // The reply doesn't repeat it; the service keeps its own copy for the caller.
    std::string clickedType;
};
struct ClickedNotificationCommand : ClientCommand<ClickedNotificationParams, Empty, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};
