// For whoever makes tables: the scene TableVerifier shows them side by side, each at all its levels, and plays their
// animations again and again.
#pragma once
#include "engine/async/Task.h"
#include "engine/scene/Component.h"
#include "game/table/render/loading/TableDescriptor.h"

class TableLoader;
class Template;

struct VerifiedTableInfo {
    static void describe(TypeDescription<VerifiedTableInfo>& type);
    std::string folder;
    TableLoadMethod type = TableLoadMethod::SetOfComponents;
    int stages = 5;  // a table of one piece has one
};

class TableVerifier : public Component {
public:
    static void describe(TypeDescription<TableVerifier>& type);
    static constexpr float cSECONDS_BETWEEN_ANIMATIONS = 3;

    void loadAllTables();
    int verifiedTables() const { return static_cast<int>(activeTables.size()); }

protected:
    void onFirstFrame() override { loadAllTables(); }
    void onFrame() override;

private:
    TableLoader& instantiateTable(int idx);
    Task<> loadTable(Ref<TableLoader> loader, TableDescriptor descriptor, int stage);

    std::vector<VerifiedTableInfo> tables;
    std::shared_ptr<Template> tableLoaderTemplate;

    std::vector<Ref<TableLoader>> activeTables;
    float tilAnimate = cSECONDS_BETWEEN_ANIMATIONS;
};
