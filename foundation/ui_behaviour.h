#pragma once

#include <any>

#include "platform/core/delegate.h"
#include "platform/scene/component.h"

// Base of every panel. Some of it has no caller yet.
class UIBehaviour : public platform::Component {
public:
    // Each Close() runs it.
    virtual void SetCloseAction(platform::Action closeAction) { _closeAction = std::move(closeAction); }
    virtual void Open(); // shows the panel, on top of its siblings
    virtual void Open(const std::any& /*extraParam*/) { Open(); }
    virtual bool IsOpen() const;
    virtual void Close();
    FIELDS_OF(UIBehaviour, platform::Component)
    METHODS(UIBehaviour, Close)

protected:
    platform::Action _closeAction;
};
