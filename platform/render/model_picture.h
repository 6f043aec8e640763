#pragma once
// Pictures of things, drawn from their models. Such a picture's file holds, in place of a PNG or a drawing,
//
//     {"model": "Prefabs/Weapon/Rifle.prefab"}
//
// It is drawn once somebody shows it, without any help of the graphics card, and then shared by all who do. As that
// takes longer than a frame may, it happens on other threads; until then the picture is transparent.

#include "platform/assets/asset.h"

namespace platform {

struct Sprite;
struct Template;
class Texture;

struct ModelPicture {
    AssetRef<Template> model;
    float heading = 78; // where it is seen from, degrees clockwise from its front,
    float height = 20;  // and above the ground
    float turn = 28;    // long ones are turned up by so much in the picture, degrees
    FIELDS(ModelPicture, model, heading, height, turn)

    void DrawInto(Sprite& sprite) const; // soon; nothing to be seen for a model without meshes
};

namespace model_pictures {
void Step();                               // in each frame that is shown
bool IsUnfinished(const Texture& texture); // its pixels are still to come
void Reset();
} // namespace model_pictures

} // namespace platform
