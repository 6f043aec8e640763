#pragma once
// How a table's file is read. Only the source files that define tables need this:
//
//     DATA_TABLE(Item) // its functions in DataLoader

#include "app/data/data_loader.h"
#include "platform/core/fields.h"

namespace Tessar {

// The form of a table's file.
template <class Row> struct TableFile {
    std::vector<Row> array;
    FIELDS(TableFile, array)
};

template <class Row> const platform::RecordType& TableFile<Row>::RecordFields() {
    static const auto& type = platform::detail::NewRecordType<TableFile<Row>>();
    return type;
}

// Reads "Data/" + name + ".json"; false after logging what is wrong with it.
bool ReadTableFile(const std::string& name, void* file, const platform::RecordType& type);
void LogRepeatedId(const char* name, int id);

// A missing or malformed file gives no rows at all.
template <class Row> DataLoader::Table<Row> LoadTable(const char* name) {
    DataLoader::Table<Row> table;
    TableFile<Row> file;
    if (!ReadTableFile(name, &file, TableFile<Row>::RecordFields())) return table;
    for (auto& row : file.array) {
        int id = row.id;
        auto shared = std::make_shared<const Row>(std::move(row));
        if (table.byId.emplace(id, shared).second) table.rows.push_back(std::move(shared));
        else LogRepeatedId(name, id);
    }
    return table;
}

} // namespace Tessar

#define DATA_TABLE(Name)                                                                                               \
    void Tessar::DataLoader::Load##Name##Data() { Name##Map = LoadTable<Name##Co>(#Name); }                            \
    std::shared_ptr<const Tessar::Name##Co> Tessar::DataLoader::Get##Name(int id) {                                    \
        if (!Name##Map) Load##Name##Data();                                                                            \
        auto found = Name##Map->byId.find(id);                                                                         \
        return found == Name##Map->byId.end() ? nullptr : found->second;                                               \
    }                                                                                                                  \
    Tessar::DataLoader::Rows<Tessar::Name##Co> Tessar::DataLoader::Get##Name() {                                       \
        if (!Name##Map) Load##Name##Data();                                                                            \
        return Name##Map->rows;                                                                                        \
    }
