// The steps of start-up as a graph: each begins as soon as all that it waits for have finished.
#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/async/Routine.h"
#include "game/core/startup/StartupType.h"

using InitializerRoutine = std::function<Routine()>;

// Runs the steps of a graph and hears of them. `progress` is in percent.
class IStartupGraphHelper {
public:
    virtual void onStartingInitializer(const std::string& name, float progress) = 0;
    virtual void onFinishingInitializer(const std::string& name, float progress) = 0;
    virtual void onFailingInitializer() = 0;  // after the report
    virtual void startRoutine(Routine routine) = 0;

protected:
    ~IStartupGraphHelper() = default;
};

class StartupDAG {
public:
    explicit StartupDAG(IStartupGraphHelper& helper);
    ~StartupDAG();

    // A type may be waited for before its own step is added. Base classes and interfaces stand for what derives from
    // them, and the other way round.
    void insert(StartupType type, InitializerRoutine routine, const std::vector<StartupType>& dependencies);
    // Resolves when all steps have finished. One that fails never does, and is reported.
    Promise<> process();

    bool startedProcessing() const { return isProcessing; }
    bool finishedProcessing() const { return isProcessing && !finished.isPending(); }
    bool isStarted(StartupType type) const;
    bool isComplete(StartupType type) const;

private:
    struct Node;
    Node* find(StartupType type) const;
    Node& findOrAdd(StartupType type);
    static void addChild(Node& parent, Node& child);
    void processNode(Node& node);
    static Routine runInitializer(StartupDAG* graph, Node* node);
    void complete(Node& node);
    float progress() const;

    IStartupGraphHelper& helper;
    std::vector<std::unique_ptr<Node>> nodes;  // in order of their first mention
    size_t completed = 0;
    bool isProcessing = false;
    Promise<> finished;
};
