#include "foundation/virtual_button_mapping.h"

#include "foundation/input_manager.h"

namespace Tessar {

// A finger may press it in the frame in which it appears.
void VirtualButtonMapping::OnCreate() {
    for (auto& key : EnumNamesOf(Key))
        if (key.value == static_cast<int>(Key)) _keyName = key.name;
}

void VirtualButtonMapping::PointerDown() { InputManager::SetButtonDown(_keyName); }
void VirtualButtonMapping::PointerUp() { InputManager::SetButtonUp(_keyName); }

void VirtualButtonMapping::PointerExit() {
    if (InputManager::ButtonExists(_keyName) && InputManager::GetButton(_keyName)) PointerUp();
}

} // namespace Tessar

RECORD(Tessar::VirtualButtonMapping)
