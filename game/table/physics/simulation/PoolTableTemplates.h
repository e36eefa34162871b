// The tables that can be set up, by their size in feet. Each template is the JSON text of a SerializablePoolTableBody.
#pragma once
#include <string>
#include <vector>

template<class T>
class TypeDescription;

struct TableTemplate {
    std::string text;
    int size = 0;
    static void describe(TypeDescription<TableTemplate>& type);
};

struct PoolTableTemplates {
    std::vector<TableTemplate> templates;

    // A size without a table of its own gets the eight-foot one, or the first of the list.
    const std::string& getTemplate(int size) const;
    // Replaces the table of that size.
    void addTemplate(int size, std::string text);
    static void describe(TypeDescription<PoolTableTemplates>& type);
};
