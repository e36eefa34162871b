// A club's crest, which follows the changes of the player's own club. `views/Crest` shows it; `views/GuildPic` also
// opens the club's summary when tapped.
#pragma once
#include <memory>

#include "engine/async/Task.h"
#include "engine/scene/Component.h"

class Texture;
class WebImage;

class GuildPicController : public Component {
public:
    static void describe(TypeDescription<GuildPicController>& type);

    // Resolves in any case, also when it has been given another club meanwhile.
    Promise<> setImageWithGuildId(const std::string& id) { return lookUpAndShow(id); }
    // Without an id it takes no taps. Without an address it shows the default picture.
    Promise<> setImageUrl(const std::string& imageUrl, const std::string& id = {});
    void setTexture(std::shared_ptr<Texture> texture);
    void setLoadingUI(bool isLoading);
    void setGuildLeagueSeasonId(std::string id) { guildLeagueSeasonId = std::move(id); }
    void reset();

    std::shared_ptr<Texture> getClubPicTexture() const;
    void onButtonPress();

protected:
    void onFirstFrame() override;

private:
    Task<> lookUpAndShow(std::string id);

    Ref<WebImage> clubPicImage;
    std::string guildId, guildLeagueSeasonId;
};
