// Small values that the device keeps between two runs, by key. Main thread only.
#pragma once
#include <map>
#include <string>
#include <string_view>
#include <variant>

class Preferences {
public:
    // Reads what an earlier run saved there. Without a folder all stays in memory.
    void open(const std::string& folder);

    // The fallback stands for a missing key and for one of another kind.
    std::string getString(std::string_view key, std::string_view fallback = "") const;
    int getInt(std::string_view key, int fallback = 0) const;
    float getFloat(std::string_view key, float fallback = 0) const;

    void setString(std::string_view key, std::string value);
    void setInt(std::string_view key, int value);
    void setFloat(std::string_view key, float value);

    bool has(std::string_view key) const;
    void deleteKey(std::string_view key);
    void deleteKeysThatBeginWith(std::string_view prefix);
    void deleteAll();

    // Also happens when the application is paused and when it quits. What can't be written waits for the next save.
    void save();

private:
    using Value = std::variant<std::string, int, float>;
    template<class V>
    V get(std::string_view key, V fallback) const;
    void set(std::string_view key, Value value);

    std::map<std::string, Value, std::less<>> values;
    std::string file;
    bool isChanged = false;
};

// The preferences of the running application.
Preferences& preferences();
