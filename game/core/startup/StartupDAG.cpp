/*
 * Builds a graph of start-up steps and runs each one once its parents are complete. Inserting a
 * step links it below the types that it waits for and makes an empty node for a type not yet seen.
 * Processing starts the nodes without parents, and each completion then tries the children of the
 * finished node. The flags on the nodes and the count of completed ones carry the state between
 * these calls. A step that fails or is cancelled never completes, so its descendants don't start
 * and the promise stays pending.
 */
#include "game/core/startup/StartupDAG.h"

#include <algorithm>

#include "engine/base/Exception.h"
#include "game/core/errors/CrashManager.h"

struct StartupDAG::Node {
    StartupType type;
    InitializerRoutine routine;
    std::vector<Node*> children, parents;
    bool isStarted = false, isComplete = false;
};

StartupDAG::StartupDAG(IStartupGraphHelper& helper) : helper(helper) {}
StartupDAG::~StartupDAG() = default;

void StartupDAG::insert(StartupType type, InitializerRoutine routine, const std::vector<StartupType>& dependencies) {
    // The node may exist already because another step named it as a dependency. It keeps the type
    // of that first mention, so an interface can go on naming the class that is added later.
    Node& node = findOrAdd(type);
    if (node.routine) throw Exception("Callback already added for Type: " + node.type.name());
    node.routine = std::move(routine);
    for (const StartupType& dependency : dependencies) addChild(findOrAdd(dependency), node);
}

StartupDAG::Node* StartupDAG::find(StartupType type) const {
    // The first match in order of mention wins. That matters when a type is related to two nodes,
    // as a common base is to both its derived classes.
    const auto found = std::ranges::find_if(nodes, [&](const auto& node) { return node->type.matches(type); });
    return found == nodes.end() ? nullptr : found->get();
}

StartupDAG::Node& StartupDAG::findOrAdd(StartupType type) {
    if (Node* const found = find(type)) return *found;
    // Nodes are allocated one by one so that the pointers in children and parents stay valid when
    // the vector grows.
    return *nodes.emplace_back(new Node{type, {}, {}, {}});
}

void StartupDAG::addChild(Node& parent, Node& child) {
    std::string path;  // from the child down to the parent, when there is one
    // Searches depth first from the child, and writes the path while the calls return. If B waits
    // for A and C for B, then making A wait for C reaches C through B, and the message ends in "C
    // -> A->B->C". A type that depends on itself is found at the first step.
    const auto leadsToParent = [&](auto& self, const Node& from) -> bool {
        if (&from != &parent &&
            std::ranges::none_of(from.children, [&](const Node* next) { return self(self, *next); }))
            return false;
        path = path.empty() ? from.type.name() : from.type.name() + "->" + path;
        return true;
    };
    if (leadsToParent(leadsToParent, child))
        throw Exception("Adding " + child.type.name() + " to " + parent.type.name() +
                        " forms a cycle in the graph: " + parent.type.name() + " -> " + path);
    parent.children.push_back(&child);
    child.parents.push_back(&parent);
}

Promise<> StartupDAG::process() {
    if (isProcessing) throw Exception("Processing has already started on this graph");
    isProcessing = true;
    // Without nodes no step ever completes, so nothing else would resolve the promise.
    if (nodes.empty()) finished.resolve();
    for (const auto& node : nodes) processNode(*node);
    return finished;
}

void StartupDAG::processNode(Node& node) {
    // A node without parents passes at once. One with several is tried as each parent completes
    // and passes only after the last.
    if (!node.isStarted && std::ranges::all_of(node.parents, &Node::isComplete))
        helper.startRoutine(runInitializer(this, &node));
}

Routine StartupDAG::runInitializer(StartupDAG* graph, Node* node) {
    // Stands outside the try block because the handler needs the name as well.
    const std::string name = node->type.name();
    try {
        node->isStarted = true;
        graph->helper.onStartingInitializer(name, graph->progress());
        // Such a node exists only because it was named as a dependency. The exception goes to the
        // handler below, so the gap is reported instead of leaving the dependents to wait in
        // silence.
        if (!node->routine) throw Exception("others wait for it, but it was never added");
        co_yield node->routine();
    } catch (const CancelledException&) {  // the client ends before it was complete
        co_return;
    } catch (...) {
        const std::exception_ptr reason = std::current_exception();
        CrashManager::fatalException(std::make_exception_ptr(
            Exception("Start-up stops at the initializer of " + name + ": " + describeFailure(reason), reason)));
        co_return graph->helper.onFailingInitializer();
    }
    // Outside the try block, so an exception from a listener or from starting a child isn't
    // reported as a failure of this initializer.
    graph->complete(*node);
}

void StartupDAG::complete(Node& node) {
    node.isComplete = true;
    ++completed;
    helper.onFinishingInitializer(node.type.name(), progress());
    if (completed == nodes.size()) finished.resolve();
    for (Node* const child : node.children) processNode(*child);
}

// The beginning itself counts as a finished step.
float StartupDAG::progress() const {
    // With four nodes this gives 20 at the start (1 - 4/5), 60 after two and 100 after the last.
    return (1 - static_cast<float>(nodes.size() - completed) / static_cast<float>(nodes.size() + 1)) * 100;
}

bool StartupDAG::isStarted(StartupType type) const {
    const Node* const node = find(type);
    return node && node->isStarted;
}

bool StartupDAG::isComplete(StartupType type) const {
    const Node* const node = find(type);
    return node && node->isComplete;
}
