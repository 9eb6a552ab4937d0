#pragma once

#include "engine/math/vector.h"

#include <GLES3/gl3.h>

#include <GLES2/gl2ext.h>

#include <initializer_list>
#include <string_view>

namespace Quor::Gl {

/// Owns one OpenGL object, given the functions that make and delete its kind.
template <auto Generate, auto Delete>
class Name {
public:
    Name() { Generate(1, &_name); }
    ~Name() { Delete(1, &_name); }
    Name(const Name&) = delete;
    Name& operator=(const Name&) = delete;

    operator GLuint() const { return _name; }

private:
    GLuint _name = 0;
};

using Buffer = Name<glGenBuffers, glDeleteBuffers>;
using VertexArray = Name<glGenVertexArrays, glDeleteVertexArrays>;
using TextureName = Name<glGenTextures, glDeleteTextures>;
using Sampler = Name<glGenSamplers, glDeleteSamplers>;
using Framebuffer = Name<glGenFramebuffers, glDeleteFramebuffers>;
using Renderbuffer = Name<glGenRenderbuffers, glDeleteRenderbuffers>;

/// A linked pair of shaders. Throws when they do not compile.
class Program {
public:
    Program(std::string_view vertexSource, std::string_view fragmentSource);
    ~Program();
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;

    void Use() const { glUseProgram(_name); }
    GLint Uniform(const char* name) const { return glGetUniformLocation(_name, name); }

private:
    GLuint _name;
};

/// Somewhere to draw that has colour and depth. With `samples` at 0 its colour is a texture.
class Surface {
public:
    Surface(Vector2Int size, int samples, GLenum format = GL_RGBA8);

    const Vector2Int size;
    Framebuffer framebuffer;
    TextureName color;

private:
    Renderbuffer _multisampledColor;
    Renderbuffer _depth;
};

/// One input of a vertex shader.
struct Attribute {
    GLint components = 0;
    std::size_t offset = 0;
    GLenum type = GL_FLOAT;
};

/// Feeds consecutive shader inputs from the bound buffer. A `divisor` of 1 advances them per instance.
void DescribeAttributes(GLuint firstLocation, std::size_t stride, GLuint divisor,
                        std::initializer_list<Attribute> attributes);

template <class Container>
void Upload(GLenum target, GLuint buffer, const Container& items, GLenum usage) {
    glBindBuffer(target, buffer);
    glBufferData(target, static_cast<GLsizeiptr>(items.size() * sizeof(items[0])), items.data(), usage);
}

} // namespace Quor::Gl
