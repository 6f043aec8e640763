/*
 * Works out the opacity of each billboard picture by formula and stores it in one alpha texture,
 * so no image file is needed. MakeBillboardPictures goes through the cells texel by texel, takes
 * nine samples in each and averages what Shape answers. Shape is a pure function of picture and
 * place. The texture is computed anew at each call and belongs to the caller.
 */
#include "platform/render/pictures.h"

#include <algorithm>
#include <cmath>

namespace platform {
namespace {

using billboards::Picture;
using glm::smoothstep;

// Opacity at a place from -1 to 1, y upwards.
float Shape(Picture picture, float x, float y) {
    // The angle counts clockwise from straight up, because x is handed to atan2 first.
    float away = std::hypot(x, y), angle = std::atan2(x, y);
    float inside = smoothstep(1.0f, 0.9f, std::max(std::abs(x), std::abs(y))); // nothing may touch the cell's edge
    switch (picture) {
    case Picture::Glow: return std::pow(std::max(1 - away, 0.0f), 2.0f);
    // With the larger edge first, smoothstep falls as the value grows: 0.86 from the middle,
    // halfway between the edges, gives 0.5.
    case Picture::Disc: return smoothstep(0.92f, 0.8f, away);
    case Picture::Ring: return smoothstep(0.14f, 0.02f, std::abs(away - 0.78f));
    case Picture::Spark: {
        float rays = std::max(1 - std::abs(x) * 9 - std::abs(y), 1 - std::abs(y) * 9 - std::abs(x));
        return std::clamp(std::max(rays, 0.0f) * 1.6f + std::pow(std::max(1 - away * 1.8f, 0.0f), 2.0f), 0.0f, 1.0f);
    }
    case Picture::Smoke: {
        float edge =
            0.66f + 0.12f * std::sin(angle * 3 + 1) + 0.08f * std::sin(angle * 5) + 0.05f * std::sin(angle * 8 + 2);
        return smoothstep(edge + 0.16f, edge - 0.12f, away);
    }
    case Picture::Shard:
        // The larger of two distances keeps what lies inside both limits: a triangle from its base
        // at -0.6 to a tip near 0.78.
        return smoothstep(0.04f, -0.04f, std::max({-y - 0.6f, y * 0.45f + std::abs(x) * 0.9f - 0.35f}));
    case Picture::Square: return smoothstep(0.8f, 0.72f, std::max(std::abs(x), std::abs(y)));
    case Picture::Streak:
        return smoothstep(1.0f, 0.1f, std::abs(x)) * smoothstep(-1.0f, 0.7f, y) * smoothstep(1.0f, 0.85f, y);
    case Picture::Flame: {
        float width = 0.52f * std::sqrt(std::max((0.9f - y) * 0.5f, 0.0f)) * smoothstep(-0.95f, -0.45f, y);
        return smoothstep(1.15f, 0.7f, std::abs(x) / std::max(width, 0.01f)) * inside;
    }
    case Picture::Star: {
        // Folds the circle into five equal sectors, with 0 at a point of the star. There reach is
        // about 1.02, between two points 0.38; `inside` fades the tips.
        float fifth = std::remainder(angle, 2 * Pi / 5);
        float reach = 0.38f / std::cos(std::abs(std::abs(fifth) - Pi / 5) * 0.98f) *
                      (1 + 1.2f * (1 - std::abs(fifth) / (Pi / 5)));
        return smoothstep(reach + 0.04f, reach - 0.06f, away) * inside;
    }
    case Picture::Cross: {
        float a = std::max(std::abs(x) - 0.24f, std::abs(y) - 0.78f),
              b = std::max(std::abs(x) - 0.78f, std::abs(y) - 0.24f);
        return smoothstep(0.04f, -0.04f, std::min(a, b));
    }
    case Picture::Bolt: {
        float middle = y > 0.1f    ? 0.28f - (y - 0.1f) * 0.3f
                       : y > -0.1f ? (y - 0.0f) * 2.4f + 0.04f
                                   : -0.28f - (y + 0.1f) * 0.35f;
        return smoothstep(0.24f, 0.08f, std::abs(x - middle)) * smoothstep(0.95f, 0.8f, std::abs(y));
    }
    }
    return 0;
}

} // namespace

std::shared_ptr<Texture> MakeBillboardPictures() {
    constexpr int Side = 64, Fine = 3;
    auto texture = std::make_shared<Texture>(Side * 4, Side * 4, Texture::Format::Alpha);
    // Bolt has to stay the last picture, and 16 are the most that fit.
    for (int picture = 0; picture <= static_cast<int>(Picture::Bolt); ++picture)
        for (int y = 0; y < Side; ++y)
            for (int x = 0; x < Side; ++x) {
                float sum = 0;
                for (int part = 0; part < Fine * Fine; ++part) {
                    float px = (x + (part % Fine + 0.5f) / Fine) / Side * 2 - 1,
                          py = 1 - (y + (part / Fine + 0.5f) / Fine) / Side * 2;
                    // The factor shrinks shapes a little, so that places beyond 1 fall on a cell's
                    // outermost texels.
                    sum += std::clamp(Shape(static_cast<Picture>(picture), px * 1.06f, py * 1.06f), 0.0f, 1.0f);
                }
                auto row = size_t(picture / 4 * Side + y);
                // Picture 5 lies in column 1 of row 1: its texel x 3, y 2 is in row 66, at 66 *
                // 256 + 67.
                texture->Pixels()[row * Side * 4 + picture % 4 * Side + x] =
                    static_cast<uint8_t>(sum / (Fine * Fine) * 255 + 0.5f);
            }
    return texture;
}

} // namespace platform
