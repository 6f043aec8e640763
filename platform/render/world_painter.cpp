/*
 * Draws the world with OpenGL ES. Paint clears the multisampled target, and PaintCamera gathers a
 * camera's visible renderers in list_ for PaintList, which uploads them and draws shadows, solid
 * meshes, outlines and see-through things in that order. Finish joins the samples, adds bloom and
 * writes to the caller's framebuffer. PaintCanvas sends renderers below a canvas through the same
 * PaintList and blends the result over its target. It uses the targets that Paint makes, so Paint
 * has to run first at the same size. Much GL state is carried from one step to the next.
 */
#include "platform/render/world_painter.h"

#include <GLES3/gl3.h>
#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <glm/gtc/matrix_transform.hpp>
#include <limits>
#include <span>

#include "platform/core/time.h"
#include "platform/render/atmosphere.h"
#include "platform/render/camera.h"
#include "platform/render/gpu.h"
#include "platform/render/light.h"
#include "platform/render/pictures.h"
#include "platform/render/post_process.h"
#include "platform/render/render.h"
#include "platform/render/renderer.h"
#include "platform/render/shaders.h"
#include "platform/scene/object.h"
#include "platform/scene/scene.h"
#include "platform/ui/canvas.h"

namespace platform {
namespace {

using Style = ShaderKind::Style;

// OpenGL ES 3.0 promises textures of 2048 pixels a side and no more, so larger values would first
// have to ask the device.
constexpr int ShadowPixels = 2048, BoneRow = 1024;
// Sets the array sizes in FrameBlock, so the uniform block in the shaders has to change along with
// it.
constexpr size_t Lamps = 6; // that shine at once

// As the shaders know it.
struct FrameBlock {
    // WriteFrame copies these bytes as they are into the uniform buffer, so order and sizes must
    // match the block in the shaders. Whole matrices and vectors of four need no padding under the
    // std140 rules.
    Matrix4 worldToClip, worldToShadow;
    Vector4 eye, sunDirection, sunColor, skyLight, groundLight, fogColor, fogRange;
    Vector4 hazeColor{0}, hazeRange{0}, litArea{0};
    Vector4 lampPlace[Lamps]{}, lampColor[Lamps]{};
};

// Opacity stays as it is; only red, green and blue are scaled.
Vector4 Times(const Color& color, float by) { return {color.r * by, color.g * by, color.b * by, color.a}; }

// A view along the light that holds the ground which the camera sees.
Matrix4 ShadowView(const Camera& camera, Vector3 sun) {
    // Follows the rays through the four corners of the view to the ground and to three units above
    // it. The eight points give a sphere, and the map is made to cover that sphere.
    constexpr float Farthest = 60, Height = 3;
    auto eye = camera.transform()->position();
    std::array<Vector3, 8> seen;
    int count = 0;
    for (float x : {0.0f, 1.0f})
        for (float y : {0.0f, 1.0f}) {
            auto ray = Normalize(camera.ViewportToWorld({x, y, 1}) - eye);
            for (float height : {0.0f, Height}) {
                // An eye at height 10 with ray.y = -0.5 reaches the ground after 20 and height 3
                // after 14. Rays that are level or go up never get there and end at 60. An eye
                // below the height would give a negative reach, which becomes 0.
                float reach = ray.y < -1e-3f ? (height - eye.y) / ray.y : Farthest;
                seen[count++] = eye + ray * std::clamp(reach, 0.0f, Farthest);
            }
        }
    Vector3 center{0};
    for (auto& point : seen) center += point / static_cast<float>(seen.size());
    float radius = 0;
    for (auto& point : seen) radius = std::max(radius, Distance(point, center));
    // Whole numbers keep the radius, and with it the size of a map pixel, the same while the
    // camera moves a little. The snapping below depends on that steady size.
    radius = std::ceil(radius);
    // lookAtLH fails when the up vector is parallel to the direction, so a nearly vertical sun
    // takes Forward instead.
    auto turn = glm::lookAtLH(Vector3(0), sun, std::abs(sun.y) > 0.99f ? Forward : Up);
    // The map moves by whole pixels, so that edges of shadows don't crawl.
    Vector3 middle = turn * Vector4(center, 1);
    // With radius 40 a pixel is 80 / 2048 = 0.0390625 units, so x = 1 snaps down to 25 pixels,
    // 0.9765625.
    float pixel = 2 * radius / ShadowPixels;
    middle.x = std::floor(middle.x / pixel) * pixel;
    middle.y = std::floor(middle.y / pixel) * pixel;
    // Reaches 60 units to both sides of the middle along the light, so that casters standing
    // outside the seen sphere, towards the sun, still get into the map.
    constexpr float Depth = 60;
    return glm::orthoLH_NO(middle.x - radius, middle.x + radius, middle.y - radius, middle.y + radius, middle.z - Depth,
                           middle.z + Depth) *
           turn;
}

void Attribute(unsigned place, int parts, GLenum type, bool normalized, size_t stride, size_t offset,
               unsigned divisor) {
    // The vertex array and the GL_ARRAY_BUFFER must be bound before, as GL records both with the
    // call. The offset counts bytes within that buffer. Divisor 0 steps with each vertex, 1 with
    // each instance.
    glEnableVertexAttribArray(place);
    glVertexAttribPointer(place, parts, type, normalized, static_cast<GLsizei>(stride),
                          reinterpret_cast<void*>(offset));
    glVertexAttribDivisor(place, divisor);
}

void Fill(GLenum kind, unsigned buffer, const void* data, size_t size) {
    // Replaces the buffer's whole storage, so draws already issued keep their old data. The buffer
    // stays bound, which PaintBillboards needs for the attributes it sets afterwards.
    glBindBuffer(kind, buffer);
    glBufferData(kind, static_cast<GLsizeiptr>(size), data, GL_STREAM_DRAW);
}

void Within(const Rect& area) {
    // The viewport doesn't limit glClear, only the scissor does. With both set, a camera clears
    // just its own part of the target.
    glViewport(int(area.x), int(area.y), int(area.width), int(area.height));
    glScissor(int(area.x), int(area.y), int(area.width), int(area.height));
    glEnable(GL_SCISSOR_TEST);
}

// Things may be moved into the user interface: then the canvas shows them, not the cameras.
Transform* WithinCanvas(const Renderer& renderer) {
    // Starts with the renderer's own transform and goes upwards, so the nearest one with a rect is
    // returned, not the outermost.
    for (auto at = renderer.transform(); at; at = at->parent())
        if (at->rect()) return at.get();
    return nullptr;
}

const Light* Sun() {
    // Of equally bright suns the first in the list wins. Null without a sun, and callers then use
    // a light of their own.
    const Light* brightest = nullptr;
    for (auto* light : ActiveLights())
        if (light->kind == LightKind::Sun && (!brightest || light->intensity > brightest->intensity)) brightest = light;
    return brightest;
}

} // namespace

WorldPainter::WorldPainter()
    : band_({}, shaders::BandVertex, shaders::BandPixel),
      billboard_({}, shaders::BillboardVertex, shaders::BillboardPixel),
      bright_({}, shaders::ScreenVertex, shaders::BrightPixel), blur_({}, shaders::ScreenVertex, shaders::BlurPixel),
      final_({}, shaders::ScreenVertex, shaders::FinalPixel), copy_({}, shaders::ScreenVertex, shaders::CopyPixel),
      white_(std::make_shared<Texture>(1, 1)), pictures_(MakeBillboardPictures()) {
    white_->SetPixel(0, 0, Color32());
    for (auto* buffer : {&frame_, &instances_, &bands_, &billboards_}) glGenBuffers(1, buffer);
    for (auto* layout : {&meshLayout_, &bandLayout_, &billboardLayout_, &emptyLayout_}) glGenVertexArrays(1, layout);
    // A sampler object overrides the texture's own filter and wrapping while it is bound. So one
    // texture can be repeated in one batch and clamped in the next without being changed.
    glGenSamplers(1, &repeated_);
    glSamplerParameteri(repeated_, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glSamplerParameteri(repeated_, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glSamplerParameteri(repeated_, GL_TEXTURE_WRAP_S, GL_REPEAT);
    glSamplerParameteri(repeated_, GL_TEXTURE_WRAP_T, GL_REPEAT);

    // The layout remembers the buffer bands_ by its name. Upload refills that same buffer, so
    // these attributes are set just once, unlike those of meshes and billboards.
    glBindVertexArray(bandLayout_);
    glBindBuffer(GL_ARRAY_BUFFER, bands_);
    Attribute(0, 3, GL_FLOAT, false, sizeof(BandVertex), offsetof(BandVertex, position), 0);
    Attribute(1, 2, GL_FLOAT, false, sizeof(BandVertex), offsetof(BandVertex, uv), 0);
    Attribute(2, 4, GL_UNSIGNED_BYTE, true, sizeof(BandVertex), offsetof(BandVertex, color), 0);
    glBindVertexArray(0);

    glGenTextures(1, &bones_);
    shadows_.width = shadows_.height = ShadowPixels;
    glGenTextures(1, &shadows_.depth);
    glBindTexture(GL_TEXTURE_2D, shadows_.depth);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, ShadowPixels, ShadowPixels);
    // With the compare mode on, a lookup returns the result of the depth test instead of the
    // depth. Linear filtering then blends the results of neighbouring pixels, which softens the
    // edges of shadows.
    for (auto [what, value] :
         {std::pair(GL_TEXTURE_MIN_FILTER, GL_LINEAR), std::pair(GL_TEXTURE_MAG_FILTER, GL_LINEAR),
          std::pair(GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE), std::pair(GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE),
          std::pair(GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE), std::pair(GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL)})
        glTexParameteri(GL_TEXTURE_2D, static_cast<GLenum>(what), value);
    glGenFramebuffers(1, &shadows_.framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, shadows_.framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, shadows_.depth, 0);
}

WorldPainter::~WorldPainter() = default; // everything ends with the graphics context

// ---- where it is drawn

WorldPainter::Target WorldPainter::MakeTarget(int width, int height, int samples, bool depth) {
    // With depth, both attachments are renderbuffers, which can hold several samples but can't be
    // read by shaders; Smooth copies them out. Without depth, the colour is a texture that later
    // passes sample. Sides are at least 1, since GL refuses empty textures.
    Target target;
    target.width = std::max(width, 1);
    target.height = std::max(height, 1);
    glGenFramebuffers(1, &target.framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer);
    if (depth) {
        glGenRenderbuffers(1, &target.color);
        glBindRenderbuffer(GL_RENDERBUFFER, target.color);
        // Zero asks for ordinary storage with one sample. Colour and depth must get the same
        // number, or the framebuffer is incomplete.
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, GL_RGBA8, target.width,
                                         target.height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, target.color);
    } else {
        glGenTextures(1, &target.color);
        glBindTexture(GL_TEXTURE_2D, target.color);
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, target.width, target.height);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target.color, 0);
    }
    if (depth) {
        glGenRenderbuffers(1, &target.depth);
        glBindRenderbuffer(GL_RENDERBUFFER, target.depth);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, GL_DEPTH_COMPONENT24, target.width,
                                         target.height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, target.depth);
    }
    return target;
}

void WorldPainter::Free(Target& target) {
    // A framebuffer of 0 means never made, as on the first Resize.
    if (!target.framebuffer) return;
    glDeleteFramebuffers(1, &target.framebuffer);
    // Told apart by address: smoothed_ is the one target whose colour is a renderbuffer. Pass the
    // member itself, not a copy, and extend this test if another target is made with depth.
    if (&target == &smoothed_) glDeleteRenderbuffers(1, &target.color);
    else glDeleteTextures(1, &target.color);
    if (target.depth) glDeleteRenderbuffers(1, &target.depth);
    target = {};
}

void WorldPainter::Resize(int width, int height) {
    int samples = render::Quality() < 2 ? 1 : 4;
    // Storage made by glTexStorage2D can't change its size, so a new size or sample count makes
    // all targets anew. Otherwise they are kept from frame to frame.
    if (picture_.width == width && picture_.height == height && samples_ == samples) return;
    samples_ = samples;
    for (auto* target : {&smoothed_, &picture_, &small_[0], &small_[1], &smaller_[0], &smaller_[1]}) Free(*target);
    smoothed_ = MakeTarget(width, height, samples, true);
    picture_ = MakeTarget(width, height, 1, false);
    // The bloom works on reduced pictures: 1920 by 1080 gives 480 by 270 here and 160 by 90 below.
    for (auto& target : small_) target = MakeTarget(width / 4, height / 4, 1, false);
    for (auto& target : smaller_) target = MakeTarget(width / 12, height / 12, 1, false);
}

// ---- the frame

void WorldPainter::Paint(unsigned target, int width, int height) {
    drawCalls = 0;
    vertices = 0;
    Resize(width, height);
    // The whole target is cleared with the scissor off, so parts that no camera covers end up
    // empty instead of showing the last frame.
    glBindFramebuffer(GL_FRAMEBUFFER, smoothed_.framebuffer);
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    for (auto* camera : ActiveCameras()) PaintCamera(*camera);
    Finish(target, width, height);
}

void WorldPainter::PaintCamera(const Camera& camera) {
    auto place = camera.transform();
    // pixel is the height of one 720th of the view at distance 1. For a field of view of 60
    // degrees that is 2 * 0.577 / 720, about 0.0016; multiplied by a distance it gives the size
    // there.
    list_.Begin({.worldToClip = camera.Projection() * camera.View(),
                 .eye = place->position(),
                 .ahead = place->forward(),
                 .right = place->right(),
                 .up = place->up(),
                 .pixel = 2 * std::tan(glm::radians(camera.fieldOfView) / 2) / 720,
                 .area = camera.ScreenArea(),
                 .layers = camera.cullingMask});
    // A layer is one bit of the mask: mask 5 shows layers 0 and 2. Renderers below a canvas are
    // left to PaintCanvas, or they would appear twice.
    for (auto* renderer : ActiveRenderers())
        if (camera.cullingMask >> renderer->gameObject()->layer() & 1 && !WithinCanvas(*renderer))
            renderer->Draw(list_);
    list_.End();

    auto& surroundings = scenes::Current().surroundings;
    // With fog on, the background takes the fog's colour, so that distant things fade into it
    // without an edge.
    auto clear = surroundings.fog ? surroundings.fogColor : camera.clearColor;
    glBindFramebuffer(GL_FRAMEBUFFER, smoothed_.framebuffer);
    Within(list_.view.area);
    glClearColor(clear.r, clear.g, clear.b, 0);
    // glClear leaves the depth alone while the depth mask is off. Each camera starts with fresh
    // depth, but one that keeps the picture draws over the colours of those before it.
    glDepthMask(true);
    glClear(GL_DEPTH_BUFFER_BIT | (camera.keepsPicture ? 0 : GL_COLOR_BUFFER_BIT));
    // Without a sun of its own a scene is lit from behind the camera's shoulder.
    auto* sun = Sun();
    auto direction = sun ? sun->transform()->forward() : Normalize(Vector3(0.45f, -1, 0.55f));
    PaintList(ShadowView(camera, direction), direction);
}

void WorldPainter::PaintCanvas(unsigned target, int width, int height) {
    auto main = Camera::Main();
    // Undoes the main camera's rotation, and is applied below to each thing about its own
    // position.
    auto turn = glm::mat4_cast(main ? glm::inverse(main->transform()->rotation()) : Quaternion());
    constexpr float Away = 100;
    const Canvas* canvas = nullptr;
    for (auto* renderer : ActiveRenderers()) {
        auto* within = WithinCanvas(*renderer);
        if (!within) continue;
        // The view is set up once, at the first renderer whose canvas is found, and serves all
        // those that follow. Until then renderers without a canvas are skipped.
        if (!canvas) {
            canvas = within->gameObject()->GetComponentInParent<Canvas>().get();
            if (!canvas) continue;
            float pixel = 1 / (Canvas::UnitsPerWorldUnit * canvas->PixelsPerUnit());
            float right = width * pixel / 2, top = height * pixel / 2;
            auto middle = canvas->PixelsToWorld(Vector2(width, height) * 0.5f);
            // The eye stands 100 units before the canvas and the view is 200 deep, so things may
            // reach 100 units to either side of it. Being orthographic, it keeps sizes the same at
            // all depths.
            list_.Begin({.worldToClip = glm::orthoLH_NO(-right, right, -top, top, 0.0f, 2 * Away) *
                                        glm::translate(Matrix4(1), -middle + Forward * Away),
                         .eye = middle - Forward * Away,
                         .ahead = Forward,
                         .right = Right,
                         .up = Up,
                         .pixel = 2 * top / 720 / Away,
                         .area = {0, 0, float(width), float(height)}});
        }
        // It looks as it did in the world, from the main camera.
        auto at = within->position();
        // Read from right to left: move the thing's position to the origin, turn, move back.
        // Without the two shifts the thing would swing around the world's origin.
        list_.MoveNext(glm::translate(Matrix4(1), at) * turn * glm::translate(Matrix4(1), -at));
        renderer->Draw(list_);
    }
    // With nothing to show, the target is left untouched and no GL call is made.
    if (!canvas) return;
    list_.End();

    glBindFramebuffer(GL_FRAMEBUFFER, smoothed_.framebuffer);
    Within(list_.view.area);
    glClearColor(0, 0, 0, 0);
    glDepthMask(true);
    glClear(GL_DEPTH_BUFFER_BIT | GL_COLOR_BUFFER_BIT);
    // WriteFrame, HasShadows, PaintBatch and Blend all read this flag, so it must be set before
    // PaintList and cleared after it, or the next world picture would lose shadows, fog and
    // billboards.
    overCanvas_ = true;
    PaintList(Matrix4(0), Normalize(Vector3(0.4f, -0.7f, 0.6f)));
    overCanvas_ = false;
    Smooth();
    glBindFramebuffer(GL_FRAMEBUFFER, target);
    glEnable(GL_BLEND);
    // The picture's colours already contain their opacity, hence GL_ONE. Where nothing was drawn,
    // opacity is 0 and the target shows through unchanged.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, picture_.color);
    copy_.Use();
    copy_.Set("picture", 0);
    // A layout without attributes: the three corners of the triangle must come from the vertex
    // number in the shader.
    glBindVertexArray(emptyLayout_);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    ++drawCalls;
    glDisable(GL_BLEND);
}

// All that the list holds, into the present picture.
void WorldPainter::PaintList(const Matrix4& worldToShadow, Vector3 sun) {
    // The frame block and the buffers have to be filled before the first draw, that of the shadows
    // included.
    WriteFrame(worldToShadow, sun);
    Upload();
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glEnable(GL_CULL_FACE);
    glFrontFace(GL_CW);
    if (HasShadows()) PaintShadows();

    glBindFramebuffer(GL_FRAMEBUFFER, smoothed_.framebuffer);
    Within(list_.view.area);
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, shadows_.depth);
    // Both the queue and the style have to agree. A Glowing, Ghost, Icon, Pool, Mark or Blob batch
    // is see-through even with a low queue, and a Lit one becomes so with a high queue.
    auto solid = [](const DrawBatch& batch) {
        auto style = batch.kind->style;
        return batch.renderQueue < DrawList::SeeThroughQueue &&
               (style == Style::Lit || style == Style::Plain || style == Style::Orb);
    };
    for (auto& batch : list_.batches)
        if (solid(batch)) PaintBatch(batch, Pass::Color, false);
    // Only faces turned away are drawn now. The bodies are already in the depth buffer and hide
    // them, except where they stand out past the edge.
    glCullFace(GL_FRONT);
    for (auto& batch : list_.batches)
        if (solid(batch) && batch.kind->outline) PaintBatch(batch, Pass::Outline, false);
    glCullFace(GL_BACK);

    // See-through things are tested against the solid depth but don't write their own, so they
    // can't cut holes into those drawn later. They are drawn in the order of the list.
    glEnable(GL_BLEND);
    glDepthMask(false);
    for (auto& batch : list_.batches)
        if (!solid(batch)) PaintSeeThrough(batch);
    glDisable(GL_CULL_FACE);
    PaintBands();
    if (!overCanvas_) PaintBillboards();
    glDisable(GL_BLEND);
    glDepthMask(true);
    glDisable(GL_SCISSOR_TEST);
}

void WorldPainter::WriteFrame(const Matrix4& worldToShadow, Vector3 direction) {
    FrameBlock frame;
    auto& view = list_.view;
    auto& surroundings = scenes::Current().surroundings;
    auto* sun = Sun();
    frame.worldToClip = view.worldToClip;
    frame.worldToShadow = worldToShadow;
    // The clock starts over after 1000 seconds, since a float loses its fine steps as it grows.
    frame.eye = Vector4(view.eye, std::fmod(time::SinceStart(), 1000.0f));
    // The fourth part is the strength of shadows; at 0 the old content of the shadow map doesn't
    // matter.
    frame.sunDirection = Vector4(direction, HasShadows() ? 0.85f : 0);
    frame.sunColor = Times(sun ? sun->color : Color{1, 0.95f, 0.86f, 1}, (sun ? sun->intensity : 1) * 0.64f);
    auto& ambient = surroundings.ambientColor;
    frame.skyLight = {ambient.r * 0.50f, ambient.g * 0.54f, ambient.b * 0.64f, 1};
    frame.groundLight = {ambient.r * 0.30f, ambient.g * 0.26f, ambient.b * 0.36f, 1};
    frame.fogColor = Times(surroundings.fogColor, 1);
    frame.fogColor.w = surroundings.fog && !overCanvas_ ? 1 : 0;
    // The shader gets the reciprocal and need not divide: fog from 20 to 60 gives 1 / 40 = 0.025.
    // The lower limit of 0.01 avoids a division by zero when both ends are equal.
    frame.fogRange = {surroundings.fogStart, 1 / std::max(surroundings.fogEnd - surroundings.fogStart, 0.01f),
                      view.pixel, 1.0f / ShadowPixels};
    if (auto* haze = overCanvas_ ? nullptr : ActiveHaze()) {
        frame.hazeColor = Times(haze->color, 1);
        frame.hazeRange = {haze->top, 1 / std::max(haze->top - haze->bottom, 0.01f), 0, 0};
    }
    // Holds least x, greatest x, least z, greatest z. A room at x 10, z 4 with size 6 by 8 gives
    // 7, 13, 0, 8. It stays all zero without a room.
    if (auto* room = overCanvas_ ? nullptr : ActiveLitRoom()) {
        auto center = room->transform()->position();
        auto half = room->size * 0.5f;
        frame.litArea = {center.x - half.x, center.x + half.x, center.z - half.y, center.z + half.y};
    }
    // Lamps are ranked around a point 20 units ahead of the eye, so those in view come before
    // those behind the camera. A wide range counts as being nearer.
    auto middle = view.eye + view.ahead * 20.0f;
    auto& lamps = lamps_;
    lamps.clear();
    for (auto* light : ActiveLights())
        if (light->kind == LightKind::Lamp) lamps.push_back(light);
    auto away = [&](Light* lamp) { return Distance(lamp->transform()->position(), middle) - lamp->range; };
    std::ranges::sort(lamps, {}, away);
    // The farthest ones fade before another one takes their place.
    constexpr float Fade = 3;
    // end is the rank of the first lamp left out. If that is 12, a lamp at 10.5 shines with (12 -
    // 10.5) / 3 = 0.5 and one at 9 or nearer fully. With six lamps or fewer nothing fades, and
    // unused places keep their zero colour.
    float end = lamps.size() > Lamps ? away(lamps[Lamps]) : std::numeric_limits<float>::max();
    for (size_t i = 0; i < std::min(lamps.size(), Lamps); ++i) {
        float left = std::clamp((end - away(lamps[i])) / Fade, 0.0f, 1.0f);
        frame.lampPlace[i] = Vector4(lamps[i]->transform()->position(), lamps[i]->range);
        frame.lampColor[i] = Times(lamps[i]->color, lamps[i]->intensity * left);
    }
    Fill(GL_UNIFORM_BUFFER, frame_, &frame, sizeof frame);
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, frame_);
}

void WorldPainter::Upload() {
    Fill(GL_ARRAY_BUFFER, instances_, list_.instances.data(), list_.instances.size() * sizeof(DrawInstance));
    Fill(GL_ARRAY_BUFFER, bands_, list_.bandVertices.data(), list_.bandVertices.size() * sizeof(BandVertex));
    glActiveTexture(GL_TEXTURE2);
    glBindTexture(GL_TEXTURE_2D, bones_);
    // Rounds up to whole rows: 1500 entries need 2 rows and are padded to 2048, because the upload
    // below reads complete rows. An empty list gives 0 rows.
    int rows = static_cast<int>((list_.bones.size() + BoneRow - 1) / BoneRow);
    list_.bones.resize(size_t(rows) * BoneRow);
    // The texture only grows, from at least 4 rows, so most frames just overwrite its beginning.
    // It is made even without bones, so that the shader's unit 2 has a valid texture. GL_NEAREST
    // keeps neighbouring entries from being mixed.
    if (rows > boneRows_ || !boneRows_) {
        boneRows_ = std::max(rows, 4);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, BoneRow, boneRows_, 0, GL_RGBA, GL_FLOAT, nullptr);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    }
    if (rows) glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, BoneRow, rows, GL_RGBA, GL_FLOAT, list_.bones.data());
}

// WriteFrame and PaintList both ask here, so the strength given to the shaders agrees with whether
// the map is painted.
bool WorldPainter::HasShadows() const { return !overCanvas_ && render::Quality() >= 1; }

void WorldPainter::PaintShadows() {
    // There is one map for all cameras, so it is painted again for each, directly before the
    // colours that use it. The scissor must be off, or only the camera's area would be cleared.
    glBindFramebuffer(GL_FRAMEBUFFER, shadows_.framebuffer);
    glViewport(0, 0, ShadowPixels, ShadowPixels);
    glDisable(GL_SCISSOR_TEST);
    glDepthMask(true);
    glClear(GL_DEPTH_BUFFER_BIT);
    // Pushes the stored depth a little away from the light. Otherwise lit surfaces would find
    // themselves in their own shadow and show stripes.
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(2, 4);
    for (auto& batch : list_.batches)
        if (batch.castsShadows && batch.kind->style == Style::Lit && batch.renderQueue < DrawList::SeeThroughQueue)
            PaintBatch(batch, Pass::Shadow, false);
    glDisable(GL_POLYGON_OFFSET_FILL);
}

// ---- meshes

const Program& WorldPainter::MeshProgram(Pass pass, Style style) {
    // Styles that differ only in uniforms or blending share a program: Glowing uses that of Plain,
    // Mark that of Lit. Outline and Shadow passes have one program each for all styles.
    if (pass != Pass::Color) style = Style::Lit;
    if (style == Style::Glowing) style = Style::Plain;
    if (style == Style::Mark) style = Style::Lit;
    auto found = meshPrograms_.find({pass, style});
    // Programs are built on first use. The texture units are set just then, as a program keeps its
    // uniforms: 0 the picture, 1 the shadow map, 2 the bones.
    if (found == meshPrograms_.end()) {
        const char* define = pass == Pass::Outline   ? "OUTLINE"
                             : pass == Pass::Shadow  ? "SHADOW"
                             : style == Style::Lit   ? "LIT"
                             : style == Style::Plain ? "PLAIN"
                             : style == Style::Orb   ? "ORB"
                             : style == Style::Ghost ? "GHOST"
                             : style == Style::Icon  ? "ICON"
                             : style == Style::Pool  ? "POOL"
                                                     : "BLOB";
        found =
            meshPrograms_.emplace(std::pair(pass, style), Program({define}, shaders::MeshVertex, shaders::MeshPixel))
                .first;
        found->second.Use();
        found->second.Set("map", 0);
        found->second.Set("shadows", 1);
        found->second.Set("bones", 2);
    }
    found->second.Use();
    return found->second;
}

// Whether one of them shows more than its whole picture: the same again beside it. Others end with their edges, or what
// lies at the opposite ones would be seen there as a thin line.
static bool RepeatsPicture(std::span<const DrawInstance> instances) {
    constexpr float Rounding = 1e-4f;
    // An area of {0, 0, 2, 1} ends at 2 and repeats; {0, 0, 1, 1} doesn't. The tolerance keeps a
    // whole picture with a rounding error from counting as repeated.
    return std::ranges::any_of(instances, [](auto& one) {
        auto& area = one.textureArea;
        return std::min(area.x, area.y) < -Rounding || std::max(area.x + area.z, area.y + area.w) > 1 + Rounding;
    });
}

void WorldPainter::PaintBatch(const DrawBatch& batch, Pass pass, bool blended) {
    auto& mesh = GpuMesh::Take(*batch.mesh);
    auto& program = MeshProgram(pass, batch.kind->style);
    // Uniforms stay with the program, which several batches and styles share, so each batch sets
    // all of them, zeros included.
    if (pass == Pass::Color) program.Set("solid", blended ? 0 : 1);
    if (pass == Pass::Color) program.Set("glowing", batch.kind->style == Style::Glowing ? 1 : 0);
    if (pass == Pass::Color) program.Set("actor", batch.kind->outline ? 1 : 0);
    if (pass == Pass::Color) program.Set("textured", batch.texture ? 1 : 0);
    if (pass != Pass::Shadow) program.Set("overCanvas", overCanvas_ ? 1 : 0);
    glActiveTexture(GL_TEXTURE0);
    GpuTexture::Take(batch.texture ? *batch.texture : *white_);
    // One instance that repeats decides for the whole batch. The sampler has to be unbound after
    // the draw, or later pictures on unit 0 would repeat as well.
    if (RepeatsPicture({&list_.instances[batch.first], size_t(batch.count)})) glBindSampler(0, repeated_);

    glBindVertexArray(meshLayout_);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh.indices);
    glBindBuffer(GL_ARRAY_BUFFER, mesh.vertices);
    constexpr size_t Vertex = sizeof(MeshVertex), Instance = sizeof(DrawInstance);
    Attribute(0, 3, GL_FLOAT, false, Vertex, offsetof(MeshVertex, position), 0);
    Attribute(1, 4, GL_BYTE, true, Vertex, offsetof(MeshVertex, normal), 0);
    Attribute(2, 4, GL_BYTE, true, Vertex, offsetof(MeshVertex, outline), 0);
    Attribute(3, 4, GL_UNSIGNED_BYTE, true, Vertex, offsetof(MeshVertex, color), 0);
    Attribute(4, 2, GL_FLOAT, false, Vertex, offsetof(MeshVertex, uv), 0);
    glEnableVertexAttribArray(5);
    glVertexAttribIPointer(5, 4, GL_UNSIGNED_BYTE, Vertex, reinterpret_cast<void*>(offsetof(MeshVertex, bones)));
    glBindBuffer(GL_ARRAY_BUFFER, instances_);
    // OpenGL ES 3.0 can't start a draw at a later instance. Instead the attributes begin at the
    // batch's first instance, which is why they are set again for each batch.
    size_t first = batch.first * Instance;
    for (unsigned row = 0; row < 3; ++row)
        Attribute(6 + row, 4, GL_FLOAT, false, Instance, first + offsetof(DrawInstance, place) + row * sizeof(Vector4),
                  1);
    Attribute(9, 4, GL_UNSIGNED_BYTE, true, Instance, first + offsetof(DrawInstance, color), 1);
    Attribute(10, 4, GL_UNSIGNED_BYTE, true, Instance, first + offsetof(DrawInstance, hit), 1);
    Attribute(11, 4, GL_UNSIGNED_BYTE, true, Instance, first + offsetof(DrawInstance, light), 1);
    Attribute(12, 4, GL_UNSIGNED_BYTE, true, Instance, first + offsetof(DrawInstance, rim), 1);
    Attribute(13, 4, GL_FLOAT, false, Instance, first + offsetof(DrawInstance, textureArea), 1);
    Attribute(14, 4, GL_UNSIGNED_BYTE, true, Instance, first + offsetof(DrawInstance, amounts), 1);
    // Place 15 is the last that OpenGL ES 3.0 promises, so further data per instance has to be
    // packed into the existing attributes.
    Attribute(15, 1, GL_FLOAT, false, Instance, first + offsetof(DrawInstance, bones), 1);

    // Indexes have two bytes, so the offset is the first index times 2, and a mesh can't address
    // more than 65536 vertices.
    auto& range = mesh.materials[batch.meshMaterial];
    glDrawElementsInstanced(GL_TRIANGLES, range.count, GL_UNSIGNED_SHORT,
                            reinterpret_cast<void*>(range.first * sizeof(uint16_t)), batch.count);
    glBindSampler(0, 0);
    ++drawCalls;
    // A mesh with several materials comes as several batches; counting just material 0 adds its
    // vertices once.
    if (batch.meshMaterial == 0) vertices += static_cast<long>(batch.mesh->vertices.size()) * batch.count;
}

// How see-through things mix with what is behind them. `own` is the factor of their colour. What shines also dims what
// is behind it a little, or its colour would be lost before a bright floor.
void WorldPainter::Blend(unsigned own, bool shines) {
    // With opacity 0.25 a shining thing adds its full colour to 0.75 of what is behind. The
    // target's opacity follows its own rule: shining adds to it, other things in the world only
    // reduce it, and over a canvas it becomes true coverage, which PaintCanvas needs to lay the
    // picture over the target.
    glBlendFuncSeparate(own, GL_ONE_MINUS_SRC_ALPHA, shines || overCanvas_ ? GL_ONE : GL_ZERO,
                        shines ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
}

void WorldPainter::PaintSeeThrough(const DrawBatch& batch) {
    auto style = batch.kind->style;
    bool glowing = style == Style::Glowing;
    bool body = style == Style::Lit || style == Style::Ghost;
    // The first pass writes depth alone. The second then passes GL_LEQUAL just where its depth
    // equals the nearest surface, so each pixel is blended with one layer.
    if (body) { // only its nearest surface is to be seen, not its inside
        glColorMask(false, false, false, false);
        glDepthMask(true);
        PaintBatch(batch, Pass::Color, true);
        glColorMask(true, true, true, true);
        glDepthMask(false);
    }
    if (!body && !glowing) glDisable(GL_CULL_FACE); // a glowing thing's far side would double its light
    Blend(glowing ? GL_ONE : GL_SRC_ALPHA, glowing);
    // Multiplies the light into the ground: the result is ground * (1 + colour), so 0.4 under 0.5
    // becomes 0.6 and black stays black. The target's opacity is kept.
    if (style == Style::Pool) glBlendFuncSeparate(GL_DST_COLOR, GL_ONE, GL_ZERO, GL_ONE);
    PaintBatch(batch, Pass::Color, true);
    glEnable(GL_CULL_FACE);
}

// ---- bands and billboards

void WorldPainter::PaintBands() {
    glBindVertexArray(bandLayout_);
    band_.Use();
    band_.Set("map", 0);
    for (auto& batch : list_.bandBatches) {
        glActiveTexture(GL_TEXTURE0);
        GpuTexture::Take(batch.texture ? *batch.texture : *white_);
        band_.Set("textured", batch.texture ? 1 : 0);
        band_.Set("glowing", batch.glowing ? 1 : 0);
        // GL_ONE expects colours that the shader has already multiplied by their opacity.
        Blend(GL_ONE, batch.glowing);
        glDrawArrays(GL_TRIANGLES, batch.first, batch.count);
        ++drawCalls;
    }
}

void WorldPainter::PaintBillboards() {
    using billboards::Billboard, billboards::Item; // a Billboard is an item's first member
    glBindVertexArray(billboardLayout_);
    billboard_.Use();
    billboard_.Set("pictures", 0);
    billboard_.Set("right", list_.view.right);
    billboard_.Set("up", list_.view.up);
    glActiveTexture(GL_TEXTURE0);
    GpuTexture::Take(*pictures_);
    // Ordinary billboards come first and adding ones last, so that smoke, for example, can't cover
    // a glow drawn before it.
    for (auto blend : {billboards::Blend::Alpha, billboards::Blend::Add}) {
        auto& drawn = billboards::Drawn(blend);
        if (drawn.items.empty()) continue;
        Fill(GL_ARRAY_BUFFER, billboards_, drawn.items.data(), drawn.items.size() * sizeof(Item));
        bool adds = blend == billboards::Blend::Add;
        billboard_.Set("adds", adds ? 1 : 0);
        Blend(GL_ONE, adds);
        for (auto& run : drawn.runs) {
            // The same test as for renderers: runs on layers that this camera doesn't show are
            // skipped.
            if (!(list_.view.layers >> run.layer & 1)) continue;
            // As with meshes, a run begins by moving the attributes to its first item. All of them
            // step once per item, so the four corners of the strip must come from the vertex
            // number.
            size_t first = run.first * sizeof(Item), size = sizeof(Item);
            Attribute(0, 3, GL_FLOAT, false, size, first + offsetof(Billboard, position), 1);
            Attribute(1, 1, GL_FLOAT, false, size, first + offsetof(Billboard, size), 1);
            Attribute(2, 4, GL_UNSIGNED_BYTE, true, size, first + offsetof(Billboard, color), 1);
            Attribute(3, 1, GL_FLOAT, false, size, first + offsetof(Billboard, turn), 1);
            Attribute(4, 3, GL_FLOAT, false, size, first + offsetof(Billboard, direction), 1);
            glEnableVertexAttribArray(5);
            glVertexAttribIPointer(5, 2, GL_UNSIGNED_BYTE, size,
                                   reinterpret_cast<void*>(first + offsetof(Item, picture)));
            glVertexAttribDivisor(5, 1);
            glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, run.count);
            ++drawCalls;
        }
    }
}

// ---- from the world's picture to the screen

// Joins the samples of each pixel.
void WorldPainter::Smooth() {
    // A multisampled framebuffer can only be resolved between rectangles of the same size, so both
    // targets must match, as Resize ensures. The scissor would cut the copy and has to be off.
    int width = picture_.width, height = picture_.height;
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_DEPTH_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, smoothed_.framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, picture_.framebuffer);
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void WorldPainter::Finish(unsigned target, int width, int height) {
    // Painting may leave these on, and each would spoil passes that cover the whole screen. This
    // also holds for a frame without cameras.
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    Smooth();
    glBindVertexArray(emptyLayout_);
    // from and to must be different targets, as GL doesn't allow reading a texture while drawing
    // into it. The mask is chosen by address, so it applies just to the pass that reads picture_.
    auto draw = [&](const Program& program, const Target& from, const Target& to, Vector2 texel) {
        glBindFramebuffer(GL_FRAMEBUFFER, to.framebuffer);
        glViewport(0, 0, to.width, to.height);
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, from.color);
        program.Use();
        program.Set("picture", 0);
        program.Set("texel", texel);
        if (&program == &bright_) program.Set("masked", &from == &picture_ ? 1 : 0);
        glDrawArrays(GL_TRIANGLES, 0, 3);
        ++drawCalls;
    };
    auto size = [](const Target& of) { return Vector2(1.0f / of.width, 1.0f / of.height); };
    // Blurs across into the second target and then down back into the first, so the result is
    // again in pair[0]. Two passes in one direction each cost far fewer samples than one over a
    // square.
    auto blur = [&](Target(&pair)[2]) {
        draw(blur_, pair[0], pair[1], {size(pair[0]).x, 0});
        draw(blur_, pair[1], pair[0], {0, size(pair[0]).y});
    };
    // A disabled PostProcess counts as none. Then bloom is 0.4 from quality 3 upwards and 0 below,
    // and the other values take their usual settings.
    auto main = Camera::Main();
    auto look = main ? main->gameObject()->GetComponent<PostProcess>() : nullptr;
    if (look && !look->Enabled()) look = nullptr;
    float bloom = look ? look->bloom : render::Quality() >= 3 ? 0.4f : 0;
    if (bloom > 0) {
        // The second, wider halo starts from the blurred first one, not from the full picture, so
        // it costs little despite its reach.
        draw(bright_, picture_, small_[0], size(picture_));
        blur(small_);
        draw(bright_, small_[0], smaller_[0], size(small_[0]));
        blur(smaller_);
        glEnable(GL_BLEND); // the wide halo goes onto the narrow one
        glBlendFunc(GL_ONE, GL_ONE);
        // Both halos are summed in small_[0], so the final pass reads a single bloom texture.
        draw(blur_, smaller_[0], small_[0], {0, 0});
        glDisable(GL_BLEND);
    }

    glBindFramebuffer(GL_FRAMEBUFFER, target);
    glViewport(0, 0, width, height);
    // small_[0] is bound even without bloom and may then hold an older picture; the strength of 0
    // is what keeps it out. Unit 1 held the shadow map until here, and PaintList binds that again.
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, small_[0].color);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, picture_.color);
    final_.Use();
    final_.Set("picture", 0);
    final_.Set("bloom", 1);
    final_.Set("bloomStrength", bloom);
    final_.Set("vignette", look ? look->vignette : 0.2f);
    final_.Set("contrast", look ? look->contrast : PostProcess::UsualContrast);
    final_.Set("richness", look ? look->richness : PostProcess::UsualRichness);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    ++drawCalls;
}

} // namespace platform
