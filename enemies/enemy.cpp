#include "enemies/enemy.h"

namespace Tessar {

void Enemy::SetSelected(bool flag) {
    if (auto mark = UnitModel->transform()->Find("Select")) mark->gameObject()->SetActive(flag);
}

} // namespace Tessar
