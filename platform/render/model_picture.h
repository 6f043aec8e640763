#pragma once
// Pictures of things, drawn from their models. Such a picture's file holds, in place of a PNG or a drawing,
//
//     {"model": "Prefabs/Weapon/Rifle.prefab"}
//
// It is drawn when it is first asked for, without any help of the graphics card, and then shared by all who show it.

#include "platform/assets/asset.h"

namespace platform {

struct Sprite;
struct Template;

struct ModelPicture {
    AssetRef<Template> model;
    float heading = 78; // where it is seen from, degrees clockwise from its front,
    float height = 20;  // and above the ground
    float turn = 28;    // long ones are turned up by so much in the picture, degrees
    FIELDS(ModelPicture, model, heading, height, turn)

    void DrawInto(Sprite& sprite) const; // nothing to be seen for a model without meshes
};

} // namespace platform
