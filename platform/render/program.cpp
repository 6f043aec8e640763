/*
 * Builds a program for the graphics card from two shader sources and sets its uniforms. The
 * constructor turns the defines into text, compiles both stages with it, links them and ties the
 * Frame block to binding point 0. It needs a current graphics context, and a refusal comes out as
 * an exception with the driver's own words. Use has to come before Set, as glUniform calls act on
 * the program in use.
 */
#include "platform/render/program.h"

#include <GLES3/gl3.h>
#include <fmt/format.h>
#include <stdexcept>

#include "platform/render/shaders.h"

namespace platform {
namespace {

unsigned Compile(GLenum kind, const std::string& defines, const char* source) {
    // The defines stand before the source, so that its #ifdef lines see them.
    const char* parts[] = {shaders::Frame, defines.c_str(), source};
    unsigned shader = glCreateShader(kind);
    glShaderSource(shader, 3, parts, nullptr);
    glCompileShader(shader);
    int compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled) return shader;
    char text[2048] = "";
    glGetShaderInfoLog(shader, sizeof text, nullptr, text);
    throw std::runtime_error(fmt::format("the graphics driver refuses a shader: {}{}", defines, text));
}

} // namespace

Program::Program(std::initializer_list<const char*> defines, const char* vertex, const char* pixel) {
    std::string lines;
    for (auto* define : defines) lines += fmt::format("#define {}\n", define);
    unsigned first = Compile(GL_VERTEX_SHADER, lines, vertex), second = Compile(GL_FRAGMENT_SHADER, lines, pixel);
    name_ = glCreateProgram();
    glAttachShader(name_, first);
    glAttachShader(name_, second);
    glLinkProgram(name_);
    // An attached shader is only marked here; the driver frees it together with the program.
    glDeleteShader(first);
    glDeleteShader(second);
    int linked = 0;
    glGetProgramiv(name_, GL_LINK_STATUS, &linked);
    if (!linked) {
        char text[2048] = "";
        glGetProgramInfoLog(name_, sizeof text, nullptr, text);
        throw std::runtime_error(fmt::format("the graphics driver refuses a program: {}{}", lines, text));
    }
    // A program that doesn't use the block has no index for it, which is no error.
    unsigned block = glGetUniformBlockIndex(name_, "Frame");
    if (block != GL_INVALID_INDEX) glUniformBlockBinding(name_, block, 0);
}

void Program::Use() const { glUseProgram(name_); }
// Gives -1 for a name the program doesn't have, and OpenGL ignores a value set there.
int Program::Place(const char* name) const { return glGetUniformLocation(name_, name); }
void Program::Set(const char* name, int value) const { glUniform1i(Place(name), value); }
void Program::Set(const char* name, float value) const { glUniform1f(Place(name), value); }
void Program::Set(const char* name, Vector2 value) const { glUniform2f(Place(name), value.x, value.y); }
void Program::Set(const char* name, Vector3 value) const { glUniform3f(Place(name), value.x, value.y, value.z); }

} // namespace platform
