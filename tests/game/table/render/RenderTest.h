// A running application that knows the table's types, and templates written in the test itself.
#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/app/EngineTypes.h"
#include "engine/app/Headless.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/app/GameTypes.h"
#include "game/table/render/loading/AssetSource.h"

// Loads end in the order in which the test lets them.
class WrittenAssets : public AssetSource {
public:
    std::map<std::string, std::string> texts;  // by path
    std::vector<std::string> asked;
    // While set, a load stays open until the test calls release for its path; otherwise it ends
    // before load returns.
    bool isHolding = false;

    Task<std::shared_ptr<Template>> load(const std::string& path, bool) override {
        asked.push_back(path);
        const CompletionSource<std::shared_ptr<Template>> end;
        // The list gets a copy of end that shares its result, so the task returned below is
        // completed even if release has already used and dropped the copy.
        waiting.emplace_back(path, end);
        if (!isHolding) release(path);
        return end.task();
    }
    void release(const std::string& path) {
        // When a path was asked for twice, each release ends the earliest load still waiting for
        // it.
        const auto found = std::ranges::find(waiting, path, &std::pair<std::string, End>::first);
        ASSERT_NE(found, waiting.end()) << "nothing waits for " << path;
        const End end = found->second;
        // Removed before it is completed, because whoever awaits the load may ask for another one
        // at once, which changes the list and would invalidate found.
        waiting.erase(found);
        const auto text = texts.find(path);
        // A path without a text ends with a null template, which lets a test play a missing asset.
        end.trySet(text == texts.end() ? nullptr : Template::fromText(text->second, path));
    }

private:
    using End = CompletionSource<std::shared_ptr<Template>>;
    std::vector<std::pair<std::string, End>> waiting;
};

class RenderTest : public testing::Test {
protected:
    RenderTest() {
        registerEngineTypes();
        registerGameTypes();
        setAssetSource(assets);
    }
    // Failures gathered by the application fail the test at its end, even if its own expectations
    // held.
    ~RenderTest() override { EXPECT_THAT(headless.takeFailures(), testing::IsEmpty()); }

    Headless headless;
    std::shared_ptr<WrittenAssets> assets = std::make_shared<WrittenAssets>();
};
