#include "engine/device/Notifications.h"

#include <cstdlib>
#include <dbus/dbus.h>

#include "engine/async/RealTime.h"
#include "engine/data/Utf.h"

namespace {

using Message = std::unique_ptr<DBusMessage, decltype(&dbus_message_unref)>;

Message callOf(const char* method) {
    constexpr const char* service = "org.freedesktop.Notifications";
    return {dbus_message_new_method_call(service, "/org/freedesktop/Notifications", service, method),
            dbus_message_unref};
}

void appendText(DBusMessageIter& arguments, const std::string& text) {
    const std::string valid = cleanUtf8(text);  // the library aborts on anything else
    const char* const characters = valid.c_str();
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_STRING, &characters);
}

void appendEmptyList(DBusMessageIter& arguments, const char* itemSignature) {
    DBusMessageIter list;
    dbus_message_iter_open_container(&arguments, DBUS_TYPE_ARRAY, itemSignature, &list);
    dbus_message_iter_close_container(&arguments, &list);
}

}  // namespace

const char* permissionName(NotificationPermission permission) {
    constexpr const char* names[] = {"NotRequested", "Allowed", "Denied", "DeniedDontAskAgain",
                                     "NotificationsBlockedForApp"};
    return names[static_cast<int>(permission)];
}

Notifications::~Notifications() {
    if (!bus) return;
    dbus_connection_close(bus);
    dbus_connection_unref(bus);
}

void Notifications::openChannel(const std::string& id, const std::string& name, const std::string& description) {
    note("channel " + id + ": " + name + ", " + description);
    channelName = name;
}

Promise<NotificationPermission> Notifications::requestPermission() {
    using enum NotificationPermission;
    note("permission");
    return answer.answer(!usesDesktop || granted == Allowed || connect() ? Allowed : NotificationsBlockedForApp)
        .then(owner(), [this](NotificationPermission given) { return granted = given; });
}

// Without the address the library would start a bus of its own.
bool Notifications::connect() {
    constexpr int patienceMilliseconds = 500;
    if (!bus && std::getenv("DBUS_SESSION_BUS_ADDRESS")) bus = dbus_bus_get_private(DBUS_BUS_SESSION, nullptr);
    if (!bus) return false;
    dbus_connection_set_exit_on_disconnect(bus, false);
    const Message question = callOf("GetServerInformation");
    const Message reply(dbus_connection_send_with_reply_and_block(bus, question.get(), patienceMilliseconds, nullptr),
                        dbus_message_unref);
    return reply != nullptr;
}

void Notifications::update() {
    if (waiting.empty()) return;
    std::erase_if(waiting, [this, now = systemNow()](const LocalNotification& notification) {
        if (notification.deliveryTime > now) return false;
        if (granted != NotificationPermission::Allowed) return true;
        delivered.push_back(notification);
        if (bus) showOnDesktop(notification);
        return true;
    });
}

void Notifications::showOnDesktop(const LocalNotification& notification) {
    const Message message = callOf("Notify");
    const dbus_uint32_t replacesNone = 0;
    const dbus_int32_t usualTime = -1;
    DBusMessageIter arguments;
    dbus_message_iter_init_append(message.get(), &arguments);
    appendText(arguments, channelName);
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_UINT32, &replacesNone);
    appendText(arguments, "");  // icon
    appendText(arguments, notification.title.empty() ? channelName : notification.title);
    appendText(arguments, notification.body);
    appendEmptyList(arguments, "s");     // actions
    appendEmptyList(arguments, "{sv}");  // hints
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_INT32, &usualTime);
    dbus_message_set_no_reply(message.get(), true);
    dbus_connection_send(bus, message.get(), nullptr);
    dbus_connection_flush(bus);
}
