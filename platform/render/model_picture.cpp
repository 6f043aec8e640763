/*
 * Draws small pictures of models on the processor and puts them into sprite textures. DrawInto
 * gives the sprite its texture at once and queues the work. Step then collects the triangles of a
 * few entries on its own thread, hands them to Draw on another, and copies finished pixels into
 * their textures. Draw gets its own copy of the corners, so it never touches the scene. Offscreen,
 * the whole way is gone at once within DrawInto.
 */
#include "platform/render/model_picture.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <deque>
#include <future>
#include <limits>

#include "platform/assets/template.h"
#include "platform/core/log.h"
#include "platform/render/renderer.h"
#include "platform/render/sprite.h"
#include "platform/window/window.h"

namespace platform {
namespace {

constexpr int Side = 192, Fine = 2; // pixels; each is drawn as so many by so many
constexpr int FineSide = Side * Fine;
constexpr float Rim = 3.0f * Fine;   // of ink around the whole
// 8 fine pixels against a rim of 6, so the ink never meets the edge of the picture.
constexpr float Margin = Rim + Fine; // that stays free
const Vector3 Ink(0.051f, 0.063f, 0.133f);

struct Corner {
    Vector3 position;      // to the right, up, away from the eye
    Vector3 normal, color; // likewise; as it is painted
    float glow;
};

struct Pixel {
    float depth = std::numeric_limits<float>::max(); // such a pixel is empty
    Vector3 normal{0}, color{0};
    float glow = 0;
    bool Empty() const { return depth == std::numeric_limits<float>::max(); }
};

// Asks each object from the part upwards, but not the whole itself, so a model that is switched
// off can still have its picture.
bool IsShown(const Transform* part, const Transform* whole) {
    for (; part && part != whole; part = part->parent() ? &*part->parent() : nullptr)
        if (!part->gameObject()->activeSelf()) return false;
    return true;
}

// All triangles of the model as the eye sees them, three corners each.
std::vector<Corner> Look(SceneObject& model, float heading, float height) {
    float h = glm::radians(heading), v = glm::radians(height);
    // Heading 0 and height 0 give (0, 0, -1): the eye stands on the +z side. Height must keep away
    // from 90 degrees, where this runs along the upright axis and the cross product below has no
    // direction.
    Vector3 away(-std::sin(h) * std::cos(v), -std::sin(v), -std::cos(h) * std::cos(v));
    Vector3 right = Normalize(glm::cross(Vector3(0, 1, 0), away)), up = glm::cross(away, right);
    auto seen = [&](Vector3 at) { return Vector3(glm::dot(at, right), glm::dot(at, up), glm::dot(at, away)); };

    std::vector<Corner> corners;
    // What throws no shadow is one, or a light.
    auto add = [&](Renderer& renderer, const AssetRef<Mesh>& mesh, const Color& paint) {
        auto place = renderer.transform();
        if (!mesh || !renderer.castShadows || !IsShown(&*place, &*model.transform())) return;
        auto material = renderer.SharedMaterial();
        Vector3 tint(paint.r, paint.g, paint.b);
        if (material)
            tint *= Vector3(material->Look().color.r, material->Look().color.g, material->Look().color.b) / 255.0f;
        auto& data = mesh->Data();
        // Taken off the transformed normals below, so that the object's rotation and scale act on
        // them but not its position.
        Vector3 origin = place->TransformPoint(Vector3(0));
        for (auto& indices : data.indices)
            for (auto index : indices) {
                auto& vertex = data.vertices[index];
                Vector3 normal = Vector3(vertex.normal[0], vertex.normal[1], vertex.normal[2]) / 127.0f;
                Vector3 color = Vector3(vertex.color.r, vertex.color.g, vertex.color.b) / 255.0f;
                corners.push_back({seen(place->TransformPoint(vertex.position)),
                                   Normalize(seen(place->TransformPoint(normal) - origin)), color * tint,
                                   static_cast<float>(vertex.normal[3]) / 127.0f});
            }
    };
    for (auto& shown : model.GetComponentsInChildren<MeshRenderer>(true)) add(*shown, shown->mesh, shown->color);
    for (auto& shown : model.GetComponentsInChildren<SkinnedMeshRenderer>(true)) add(*shown, shown->mesh, shown->color);
    return corners;
}

struct Extent {
    // Starts inside out so that the first corner sets both. Without corners it stays that way, and
    // Size is of no use.
    Vector2 low{std::numeric_limits<float>::max()}, high{std::numeric_limits<float>::lowest()};
    explicit Extent(const std::vector<Corner>& corners) {
        for (auto& corner : corners) {
            low = glm::min(low, Vector2(corner.position));
            high = glm::max(high, Vector2(corner.position));
        }
    }
    Vector2 Size() const { return high - low; }
};

// Long things are turned, and everything grows until it fills the picture: positions become pixels, y down.
void Fit(std::vector<Corner>& corners, float turn) {
    constexpr float Long = 1.5f;
    auto size = Extent(corners).Size();
    // Only what is wider than 1.5 times its height is turned. Normals turn along, so the light
    // still comes from the picture's upper left.
    if (size.x > size.y * Long) {
        float sine = std::sin(glm::radians(turn)), cosine = std::cos(glm::radians(turn));
        for (auto& corner : corners)
            for (auto* at : {&corner.position, &corner.normal})
                *at = {at->x * cosine - at->y * sine, at->x * sine + at->y * cosine, at->z};
    }
    // Measured again, since turning changes the extent.
    Extent extent(corners);
    // The longer side gets 384 - 16 = 368 fine pixels: a model 1 wide and 2 high is scaled by 184.
    // The tiny minimum prevents a division by zero.
    float scale = (FineSide - 2 * Margin) / std::max({extent.Size().x, extent.Size().y, 1e-6f});
    Vector2 middle = (extent.low + extent.high) * 0.5f;
    for (auto& corner : corners) {
        auto& at = corner.position;
        // Depth grows by the same scale, so that OnInnerEdge can compare it in pixels. Normals
        // keep y up, as Shade expects.
        at = {(at.x - middle.x) * scale + FineSide / 2.0f, FineSide / 2.0f - (at.y - middle.y) * scale, at.z * scale};
    }
}

// Lit from the upper left, in the same few steps as the world.
Vector3 Shade(const Pixel& pixel) {
    auto normal = Normalize(pixel.normal);
    float facing = glm::dot(normal, Normalize(Vector3(-0.45f, 0.75f, -0.55f)));
    // Two soft steps: facing 0.24 lies on the level between them, with lit = 0.6; the rest is
    // added from 0.25 to 0.95.
    float lit = glm::smoothstep(-0.08f, 0.22f, facing) * 0.6f + glm::smoothstep(0.25f, 0.95f, facing) * 0.4f;
    // 1 + normal.z is 0 where the surface faces the eye and 1 where it turns away, so this
    // brightens upper outlines.
    float edge = std::pow(std::clamp(1 + normal.z, 0.0f, 1.0f), 3.0f) * 0.25f * std::max(normal.y, 0.0f);
    Vector3 light = Vector3(0.55f, 0.58f, 0.72f) + Vector3(0.72f, 0.68f, 0.58f) * lit;
    // With full glow the light has no effect, and the colour is shown at 1.25 times its strength.
    return glm::clamp(glm::mix(pixel.color * light + edge, pixel.color * 1.25f, pixel.glow), 0.0f, 1.0f);
}

void Fill(std::vector<Pixel>& pixels, const Corner& a, const Corner& b, const Corner& c) {
    // Twice the signed area of the triangle from, to, at; the sign tells on which side of the line
    // the point lies.
    auto side = [](Vector3 from, Vector3 to, Vector2 at) {
        return (to.x - from.x) * (at.y - from.y) - (to.y - from.y) * (at.x - from.x);
    };
    float area = side(a.position, b.position, c.position);
    // Seen edge-on, a triangle covers nothing, and its area is the divisor below.
    if (std::abs(area) < 1e-6f) return;
    auto low = glm::min(a.position, glm::min(b.position, c.position)),
         high = glm::max(a.position, glm::max(b.position, c.position));
    for (int y = std::max(0, int(low.y)); y <= std::min(FineSide - 1, int(high.y)); ++y)
        for (int x = std::max(0, int(low.x)); x <= std::min(FineSide - 1, int(high.x)); ++x) {
            Vector2 at(float(x) + 0.5f, float(y) + 0.5f);
            // Each weight belongs to the corner opposite its edge and is 1 there. Dividing by the
            // signed area makes all three positive inside for either winding, so triangles seen
            // from behind are drawn too.
            float u = side(b.position, c.position, at) / area, v = side(c.position, a.position, at) / area,
                  w = 1 - u - v;
            if (u < 0 || v < 0 || w < 0) continue;
            auto& pixel = pixels[size_t(y) * FineSide + size_t(x)];
            float depth = a.position.z * u + b.position.z * v + c.position.z * w;
            // The nearest surface wins; at equal depth the one drawn first stays.
            if (depth >= pixel.depth) continue;
            pixel = {depth, a.normal * u + b.normal * v + c.normal * w, a.color * u + b.color * v + c.color * w,
                     a.glow * u + b.glow * v + c.glow * w};
        }
}

// How far each pixel is from the nearest full one, found by walking there and back.
std::vector<float> Distances(const std::vector<Pixel>& pixels) {
    std::vector<float> away(pixels.size(), 1e6f);
    auto step = [&](int x, int y, int dx, int dy) {
        if (x + dx < 0 || y + dy < 0 || x + dx >= FineSide || y + dy >= FineSide) return;
        auto& own = away[size_t(y) * FineSide + size_t(x)];
        // Straight steps cost 1 and diagonal ones 1.414, so the result is close but not exact: 2
        // across and 1 down gives 2.414 instead of 2.236.
        own = std::min(own, away[size_t(y + dy) * FineSide + size_t(x + dx)] + (dx && dy ? 1.414f : 1.0f));
    };
    for (size_t i = 0; i < pixels.size(); ++i)
        if (!pixels[i].Empty()) away[i] = 0;
    // The way there takes over distances from the left and above, the way back from the right and
    // below. Each reads neighbours already done in the same pass, so one pass each way is enough.
    for (int way : {1, -1})
        for (int i = 0; i < FineSide * FineSide; ++i) {
            int at = way > 0 ? i : FineSide * FineSide - 1 - i, x = at % FineSide, y = at / FineSide;
            step(x, y, -way, 0);
            for (int dx : {-1, 0, 1}) step(x, y, dx, -way);
        }
    return away;
}

// A dark line where a part stands out before another.
bool OnInnerEdge(const std::vector<Pixel>& pixels, int x, int y) {
    constexpr int Width = Fine;
    // 13.44 fine pixels of depth; smaller steps within the model get no line.
    constexpr float Step = FineSide * 0.035f;
    float depth = pixels[size_t(y) * FineSide + size_t(x)].depth;
    for (auto [dx, dy] : {std::pair(Width, 0), {-Width, 0}, {0, Width}, {0, -Width}}) {
        if (x + dx < 0 || y + dy < 0 || x + dx >= FineSide || y + dy >= FineSide) continue;
        // The line falls on the part behind. An empty neighbour has the greatest depth and never
        // counts, as the outer outline comes from Distances. The pixel itself must not be empty.
        if (depth - pixels[size_t(y + dy) * FineSide + size_t(x + dx)].depth > Step) return true;
    }
    return false;
}

using Pixels = std::vector<uint8_t>; // four bytes each, as in a texture

Pixels Draw(std::vector<Corner> corners, float turn) {
    std::vector<Pixel> pixels(size_t(FineSide) * FineSide);
    // Fit needs at least one corner. With none the picture comes out fully transparent.
    if (!corners.empty()) Fit(corners, turn);
    for (size_t i = 0; i + 2 < corners.size(); i += 3) Fill(pixels, corners[i], corners[i + 1], corners[i + 2]);
    auto away = Distances(pixels);

    Pixels drawn;
    drawn.reserve(size_t(Side) * Side * 4);
    for (int y = 0; y < Side; ++y)
        for (int x = 0; x < Side; ++x) {
            Vector3 color(0);
            float opacity = 0;
            for (int part = 0; part < Fine * Fine; ++part) {
                int fineX = x * Fine + part % Fine, fineY = y * Fine + part / Fine;
                auto at = size_t(fineY) * FineSide + size_t(fineX);
                // Fades the ink's outer border over one fine pixel: full up to a distance of 5.5,
                // half at 6, nothing from 6.5.
                float here = std::clamp(Rim + 0.5f - away[at], 0.0f, 1.0f);
                if (here <= 0) continue;
                color += (pixels[at].Empty() || OnInnerEdge(pixels, fineX, fineY) ? Ink : Shade(pixels[at])) * here;
                opacity += here;
            }
            // Colour is divided by the summed opacity, so it is not yet multiplied by it;
            // GpuTextures does that on upload. Two of four fine pixels covered give their mean
            // colour at opacity 0.5.
            Color32 mixed =
                opacity > 0 ? Color(color.x / opacity, color.y / opacity, color.z / opacity, opacity / (Fine * Fine))
                            : Color(Ink.x, Ink.y, Ink.z, 0);
            drawn.insert(drawn.end(), {mixed.r, mixed.g, mixed.b, mixed.a});
        }
    return drawn;
}

// Shares the texture with the sprite, so there is something to write to even if the sprite has
// gone by then.
struct Unfinished {
    ModelPicture picture;
    std::shared_ptr<Texture> texture;
    std::future<Pixels> pixels; // once it has begun
};
std::deque<Unfinished> unfinished; // in the order in which they were asked for

void Begin(Unfinished& due) {
    std::vector<Corner> corners;
    auto& [model, heading, height, turn] = due.picture;
    // The scene is read here, on the caller's thread. Without a model the corners stay empty, and
    // the entry still gets finished.
    Guarded("picture of a model", [&] {
        if (model) corners = Look(*model->object(), heading, height);
    });
    due.pixels = std::async(std::launch::async, Draw, std::move(corners), turn);
}

void Finish(Unfinished& due) {
    // get waits for a drawing that still runs, which DrawInto relies on, and leaves the future
    // invalid, so this works once for each Begin.
    std::ranges::copy(due.pixels.get(), due.texture->Pixels());
    due.texture->Changed();
}

bool FinishIfDrawn(Unfinished& due) {
    // An invalid future means not begun; waiting for zero seconds only asks whether it is done.
    if (!due.pixels.valid() || due.pixels.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
    Finish(due);
    return true;
}

} // namespace

void ModelPicture::DrawInto(Sprite& sprite) const {
    sprite.texture = std::make_shared<Texture>(Side, Side);
    sprite.area = {0, 0, float(Side), float(Side)};
    sprite.pixelsPerUnit = 200;
    Unfinished due{*this, sprite.texture, {}};
    if (window::Current() != window::Display::Offscreen) return unfinished.push_back(std::move(due));
    Begin(due); // for a picture of the game nobody minds the time, but each thing is to be there
    Finish(due);
}

void model_pictures::Step() {
    constexpr size_t AtOnce = 3;
    constexpr std::chrono::milliseconds Most(3); // of a frame, to load models
    // The test itself copies the pixels over, and returning true then takes the entry off the
    // queue.
    std::erase_if(unfinished, FinishIfDrawn);
    auto end = std::chrono::steady_clock::now() + Most;
    // Only the first three entries are looked at, and those begun keep their place until done, so
    // no more than three are drawn at once. Time is checked before each start, so a single slow
    // model can still overrun it.
    for (size_t i = 0; i < std::min(AtOnce, unfinished.size()); ++i)
        if (!unfinished[i].pixels.valid() && std::chrono::steady_clock::now() < end) Begin(unfinished[i]);
}

bool model_pictures::IsUnfinished(const Texture& texture) {
    return std::ranges::any_of(unfinished, [&](auto& due) { return due.texture.get() == &texture; });
}

// The future of a running std::async task waits in its destructor, so this returns only after
// drawings under way have ended; their pixels are dropped.
void model_pictures::Reset() { unfinished.clear(); }

} // namespace platform

RECORD(platform::ModelPicture)
