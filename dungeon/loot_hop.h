#pragma once

#include "platform/scene/object.h"

namespace Tessar {

// What a coin looks like: it springs out of where it was dropped, lands a little aside, turns, and closes up again
// when the coin flies off. Only the eye meets it; the coin itself is this object's parent.
class LootHop : public platform::Component {
public:
    float reach = 0.9f;  // how far aside, at most
    float height = 1.2f; // of the hop
    float seconds = 0.4f;
    float spin = 180; // degrees a second

    void OnEnable() override;
    void OnFrame() override;
    FIELDS_OF(LootHop, platform::Component, reach, height, seconds, spin)

private:
    platform::Vector3 _aside{0}, _start{0};
    float _turn = 0;             // degrees, at first
    float _time = 0, _apart = 1; // apart: 1 where it has landed, 0 on the coin itself
};

} // namespace Tessar
