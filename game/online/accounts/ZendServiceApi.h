// Drafts of mails to the support, as "mailto:" links for the browser.
#pragma once
#include <string>

struct ZendServiceSetupData {
    std::string appTitle, userId, address;
    std::string additional;  // facts of the device and the game, a line each
};

class ZendServiceApi {
public:
    // A link to a draft; subject and body are escaped here.
    static std::string mailUrl(const std::string& address, const std::string& subject, const std::string& body);

    virtual ~ZendServiceApi() = default;
    virtual ZendServiceSetupData getSetupData() const = 0;  // as things stand now
    virtual std::string buildEmailAccountDeletionRequestUrl() const = 0;
    virtual std::string buildEmailSupportRequestUrl() const = 0;
};
