// What the club's screens, modals and rows have in common.
#pragma once
#include <functional>
#include <string>

#include "engine/async/Task.h"
#include "engine/data/Instant.h"
#include "engine/scene/Component.h"
#include "game/core/text/LocManager.h"
#include "game/features/guilds/api/GuildServiceApi.h"
#include "game/features/guilds/widgets/GuildUtils.h"
#include "game/ui/framework/NewestRequest.h"

class Image;
class Text;

// The base of the hub's four tabs.
class GuildScreenStateController : public Component {
public:
    virtual void cleanup() { newest.begin(); }  // when the tab is left

protected:
    NewestRequest newest;
};

// A club's place in the world: its flag, and perhaps its name.
class GuildLocationLabel : public Component {
public:
    static void describe(TypeDescription<GuildLocationLabel>& type);
    void setLocation(const std::string& location);  // empty stands for any

private:
    Ref<Image> flagImage;
    Ref<Text> countryName;
    NewestRequest newest;
};

namespace GuildUtils {

constexpr int MAX_MESSAGE_LENGTH = 140;

std::string shortDateOf(Instant time);
std::string memberCountOf(std::size_t members);  // 12/25

void showNotice(const std::string& key);
// The key of why he can't become a member.
std::string noticeOfRefusal(std::string_view code, const char* otherwise);
// Lets the player type a line. `send` doesn't run for an empty one, or when the owner is gone.
void askForMessage(Owner& owner, std::function<void(std::string)> send);
void cancelKeyboard();
Promise<> closePopups(const Owner& owner);  // never rejected
// Throws when the club had no part in it.
GuildInfo::GuildLeagueInstance seasonOf(const GuildInfo& guild, const std::string& guildLeagueSeasonId);

}  // namespace GuildUtils
