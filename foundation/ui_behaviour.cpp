/*
 * Shows and hides a panel through its object's active state; Close hides it before the close
 * action runs.
 */
#include "foundation/ui_behaviour.h"

#include "platform/scene/object.h"

void UIBehaviour::Open() {
    transform()->SetAsLastSibling();
    gameObject()->SetActive(true);
}

bool UIBehaviour::IsOpen() const { return gameObject()->activeSelf(); }

void UIBehaviour::Close() {
    gameObject()->SetActive(false);
    if (_closeAction) _closeAction();
}

RECORD(UIBehaviour)
