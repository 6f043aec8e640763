#pragma once

#include <memory>
#include <vector>

#include "foundation/singleton.h"
#include "platform/core/delegate.h"

namespace platform {
class SceneObject;
}

namespace Tessar {

// Handlers that run once per frame, in the order in which they were added.
class UpdateManager : public Singleton<UpdateManager> {
public:
    struct Updater {
        platform::Ref<platform::SceneObject> gameObject; // the handler goes with this object
        bool checkGameObject = false;                    // false: it belongs to none
        platform::Action action;
        bool markDeleted = false;
    };

    // Has no effect for a handler that is there already. One added during Update() first runs in the next frame.
    void AddHandler(platform::Action action, platform::Ref<platform::SceneObject> go = nullptr);
    void RemoveHandler(const platform::Action& action); // stops it at once
    void Update();
    static bool IsValid(const Updater& updater);

private:
    void Init();
    std::shared_ptr<Updater> Find(const platform::Action& action) const;

    std::vector<std::shared_ptr<Updater>> _updaters, _runUpdaters;
    bool _inited = false;
};

} // namespace Tessar
