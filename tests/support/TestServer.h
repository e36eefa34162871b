// The real server inside a test, with its database in memory. Faults live in the link to it, not in the server.
//
//     TestServer server(headless);           // the client's HTTP and sockets now lead here, in step with its frames
//     const TestUser me = server.makeUser([](User& user) { user.globalProgress->virtualCoins = 40; });
//     Peer rival = server.peer();            // a second person, logged in
//
// The client is that user when his guest token is `me.token`. Any other token gets a new account.
// The application needs `WorkerMode::immediate`, or its frames outrun the workers that read and write messages.
#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/data/Instant.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/User.h"
#include "game/online/net/ApplicationMessage.h"
#include "game/online/net/ClientCommand.h"
#include "server/catalogue/Catalogue.h"
#include "server/core/Database.h"
#include "server/core/Routes.h"
#include "server/core/ServerSettings.h"
#include "server/core/Transaction.h"
#include "tests/support/Peer.h"

class Headless;
namespace server {
class Server;
}

struct TestUser {
    std::string id, token;
};

class TestServer {
public:
    static constexpr const char* url = "http://server.test";  // any address reaches it
    using Edit = std::function<void(User&)>;

    // For peers alone: time moves only in `run` and `jump`, from a Wednesday noon.
    TestServer();
    // On the clock of the application.
    explicit TestServer(Headless& headless);
    ~TestServer();

    // From a preset of content/server/players.json.
    TestUser makeUser(const Edit& edit = {}, const std::string& preset = "beginner", std::string token = "");
    Peer peer(const TestUser& user);
    Peer peer(const Edit& edit = {}, const std::string& preset = "beginner") { return peer(makeUser(edit, preset)); }
    Peer::Dialer dialer();

    // As the server has him now.
    User user(const std::string& id);
    // If he is logged in, the change is pushed to him.
    void edit(const std::string& userId, const Edit& change);
    void transact(const std::function<void(server::Transaction&)>& work);
    void push(const std::string& userId, std::string topic, ApplicationMessage& message);
    const server::Catalogue& catalogue() const;
    server::Server& core();

    Instant now();
    // Lets that time pass, stopping at everything that falls due. No frames run.
    void run(double seconds);
    // All at once, as if the machine had slept.
    void jump(Duration time);
    // Sessions are lost, the database stays. It takes `settings` anew.
    void restart();
    server::ServerSettings settings;
    // Routes of the test's own, from the next restart on. Commands and requests replace the server's.
    std::function<void(server::Routes&)> moreRoutes;

    // The rest concerns the client, not peers.

    // The command doesn't reach the server. The code travels where the server would put it.
    template<class C>
    void refuseNext(std::string code) {
        const bool inResult = requires(typename C::Result result) { result.exception; };
        refuseNext(std::string(SerializableClientCommand::nameOf(typeid(C))), std::move(code), inResult);
    }
    void refuseNextCommand(std::string code) { refuseNext("", std::move(code), false); }  // whichever it is
    // How many of them he has sent.
    template<class C>
    int count() const {
        return count(std::string(SerializableClientCommand::nameOf(typeid(C))));
    }
    // Delays everything, each way.
    void delay(Duration time);
    // Until `mend`, nothing gets through. Open sockets fail at once, or only when their silence has been noticed.
    enum class Cut { closed, silent };
    void cut(Cut how = Cut::closed);
    void mend();

private:
    class Link;
    void refuseNext(std::string command, std::string code, bool inResult);
    int count(const std::string& command) const;

    std::shared_ptr<Link> link;
    server::Database keeper;  // memory is a database's home only while somebody has it open
};
