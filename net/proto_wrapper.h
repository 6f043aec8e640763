#pragma once

#include <flatbuffers/flatbuffers.h>
#include <memory>

#include "net/proto/catalogue.h"
#include "net/proto/enum_names.h"

namespace Tessar::Network {

// One received message. The table is a view on the received bytes and keeps them alive.
struct ProtoWrapper {
    Proto::ProtoType protoType = Proto::ProtoType::None;
    std::shared_ptr<const flatbuffers::Table> proto{}; // null for an empty message or an unknown number
    bool malformed = false;                            // the table is damaged, so there is none

    // The table, which must be there and travel under this number; throws otherwise.
    template <class Table> const Table& As() const {
        Check(Proto::NumberOf<Table>);
        return reinterpret_cast<const Table&>(*proto);
    }

    // For whoever keeps a part of the message longer than its handler runs.
    template <class Table> std::shared_ptr<const Table> Keep(const Table* part) const { return {proto, part}; }

private:
    void Check(Proto::ProtoType expected) const;
};

} // namespace Tessar::Network
