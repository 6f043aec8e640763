#pragma once

#include "app/data/data_loader.h"
#include "services/item_vo.h"

namespace Tessar {

// A fresh item of that row, as it lies in a cell. Without `oid` no server knows it.
inline std::shared_ptr<ItemVo> MakeItem(int id, int oid = 0, int cell = 0) {
    auto item = std::make_shared<ItemVo>();
    item->Init(DataLoader::Instance().GetItem(id));
    item->oid = oid;
    item->cellId = cell;
    return item;
}

} // namespace Tessar
