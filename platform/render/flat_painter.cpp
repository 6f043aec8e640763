/*
 * Draws the frame's flat triangles from draw2d over a framebuffer, in the order of their batches.
 * Paint uploads all vertices and indices at once, then makes one draw call for each batch that has
 * an area to show. A batch whose texture is draw2d::Behind() shows a blurred copy of what the
 * target holds at that moment, which Blur makes just before. KeepsWorld decides ahead of Paint
 * whether the copy of the last frame can serve again, and Paint relies on that answer.
 */
#include "platform/render/flat_painter.h"

#include <GLES3/gl3.h>
#include <algorithm>
#include <cmath>
#include <cstddef>

#include "platform/core/time.h"
#include "platform/render/gpu.h"
#include "platform/render/shaders.h"

namespace platform {

using draw2d::Vertex;

// Needs a current graphics context. The layout remembers the index buffer and where each attribute
// is read from, so Paint only has to bind the layout again to draw.
FlatPainter::FlatPainter()
    : program_({}, shaders::FlatVertex, shaders::FlatPixel), white_(std::make_shared<Texture>(1, 1)) {
    white_->SetPixel(0, 0, Color32());
    glGenBuffers(1, &vertices_);
    glGenBuffers(1, &indices_);
    glGenVertexArrays(1, &layout_);
    glBindVertexArray(layout_);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_);
    glBindBuffer(GL_ARRAY_BUFFER, vertices_);
    for (unsigned place : {0, 1, 2}) glEnableVertexAttribArray(place);
    auto at = [](size_t offset) { return reinterpret_cast<void*>(offset); };
    glVertexAttribPointer(0, 2, GL_FLOAT, false, sizeof(Vertex), at(offsetof(Vertex, position)));
    glVertexAttribPointer(1, 2, GL_FLOAT, false, sizeof(Vertex), at(offsetof(Vertex, uv)));
    // Four bytes that the shader reads as numbers from 0 to 1.
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, true, sizeof(Vertex), at(offsetof(Vertex, color)));
    glBindVertexArray(0);
}

// Halves the picture a few times and enlarges it again: each step blends neighbouring pixels.
void FlatPainter::Blur(unsigned target, int width, int height) {
    constexpr int Steps = 5;
    // The storage is made anew only when the size changes; the names are kept. Comparing the first
    // copy is enough, as the others follow from the same size.
    if (copies_.empty() || copies_[0].width != std::max(width / 2, 1) || copies_[0].height != std::max(height / 2, 1)) {
        copies_.resize(Steps);
        for (int i = 0; i < Steps; ++i) {
            auto& copy = copies_[i];
            copy.width = std::max(width >> (i + 1), 1);
            copy.height = std::max(height >> (i + 1), 1);
            if (!copy.color) {
                glGenTextures(1, &copy.color);
                glGenFramebuffers(1, &copy.framebuffer);
            }
            glBindTexture(GL_TEXTURE_2D, copy.color);
            glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, copy.width, copy.height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
            for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
                glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_ONE); // a picture's opacity means something else
            for (GLenum side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
                glTexParameteri(GL_TEXTURE_2D, side, GL_CLAMP_TO_EDGE);
            glBindFramebuffer(GL_FRAMEBUFFER, copy.framebuffer);
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, copy.color, 0);
        }
    }
    // The target is the first source. From 1280 by 720 the steps go to 640 by 360 and on down to
    // 40 by 22, then up again to 640 by 360, which stays in the first copy.
    Copy from{target, 0, width, height};
    auto resize = [&](const Copy& to) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, from.framebuffer);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.framebuffer);
        glBlitFramebuffer(0, 0, from.width, from.height, 0, 0, to.width, to.height, GL_COLOR_BUFFER_BIT, GL_LINEAR);
        from = to;
    };
    // A scissor left on by an earlier batch would cut the copying, too.
    glDisable(GL_SCISSOR_TEST);
    for (auto& copy : copies_) resize(copy);
    // Begins at the last but one, because the smallest copy is already the source.
    for (int i = Steps - 2; i >= 0; --i) resize(copies_[i]);
    // The copying has bound other framebuffers; the batches that follow must land in the target
    // again.
    glBindFramebuffer(GL_FRAMEBUFFER, target);
}

bool FlatPainter::KeepsWorld(Vector2 screen) {
    auto& [vertices, indices, batches] = draw2d::Drawn();
    // The blur has to be the first batch and the only one of its kind: otherwise it would contain
    // flat things that may change while the world rests. The count also makes sure that there is a
    // batch to look at.
    bool hides = time::Scale() == 0 && std::ranges::count(batches, draw2d::Behind(), &draw2d::Batch::texture) == 1 &&
                 batches[0].texture == draw2d::Behind() && vertices[indices[0]].color.a == 255;
    // Compares with the last frame before noting this one. If frame 10 is the first to hide the
    // world, it still answers no and Paint makes the blur; frame 11 answers yes and uses it again.
    // A new screen size starts over.
    keepsWorld_ = hides && hiddenOn_ == screen && hiddenIn_ >= time::Frame() - 1;
    hiddenIn_ = hides ? time::Frame() : -2;
    hiddenOn_ = screen;
    return keepsWorld_;
}

void FlatPainter::Paint(unsigned target, int width, int height) {
    drawCalls = 0;
    auto& lists = draw2d::Drawn();
    if (lists.batches.empty()) return;
    glBindFramebuffer(GL_FRAMEBUFFER, target);
    glViewport(0, 0, width, height);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    // The source is added as it is, because Cut in gpu.cpp has already multiplied the colours of
    // textures by their opacity.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glBindVertexArray(layout_);
    // Unlike the index buffer, this binding is not part of the layout, and the upload below needs
    // it.
    glBindBuffer(GL_ARRAY_BUFFER, vertices_);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(lists.vertices.size() * sizeof(Vertex)),
                 lists.vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(lists.indices.size() * 4), lists.indices.data(),
                 GL_STREAM_DRAW);
    program_.Use();
    program_.Set("screen", Vector2(width, height));
    program_.Set("map", 0);
    glActiveTexture(GL_TEXTURE0);
    for (auto& batch : lists.batches) {
        bool behind = batch.texture == draw2d::Behind();
        // When the world was kept, it may not have been drawn, so blurring the target now would
        // replace the good copy with an empty one.
        if (behind && !keepsWorld_) Blur(target, width, height);
        if (batch.scissor) {
            auto& area = *batch.scissor;
            // Rounded outwards, so that pixels touched in part are drawn: from 10.4 with a width
            // of 5.2 it becomes 10 to 16.
            int left = static_cast<int>(std::floor(area.x)), bottom = static_cast<int>(std::floor(area.y));
            int right = static_cast<int>(std::ceil(area.x + area.width)),
                top = static_cast<int>(std::ceil(area.y + area.height));
            if (right <= left || top <= bottom) continue;
            glEnable(GL_SCISSOR_TEST);
            glScissor(left, bottom, right - left, top - bottom);
        } else {
            glDisable(GL_SCISSOR_TEST);
        }
        if (behind) glBindTexture(GL_TEXTURE_2D, copies_[0].color);
        else GpuTexture::Take(batch.texture ? *batch.texture : *white_);
        // The driver wants the offset in bytes, and an index has 4.
        glDrawElements(GL_TRIANGLES, batch.indexCount, GL_UNSIGNED_INT,
                       reinterpret_cast<void*>(size_t(batch.firstIndex) * 4));
        ++drawCalls;
    }
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_BLEND);
    glBindVertexArray(0);
}

} // namespace platform
