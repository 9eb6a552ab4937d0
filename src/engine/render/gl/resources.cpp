/*
 * Builds the OpenGL objects that the device draws with: programs from their two shader stages,
 * surfaces with colour and depth, and the layout of vertex attributes. All of it needs a current
 * context. Shaders that fail to compile or link end in an exception.
 */
#include "engine/render/gl/resources.h"

#include <array>
#include <stdexcept>
#include <string>

namespace Quor::Gl {
namespace {

constexpr GLsizei LongestMessage = 1024;

void Attach(GLuint program, GLenum stage, std::string_view body) {
    // The version must be the first line of a shader, so the bodies come without one.
    const std::string source = "#version 300 es\nprecision highp float;\n" + std::string(body);
    const char* text = source.c_str();
    const GLuint shader = glCreateShader(stage);
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
    // Only marks the shader, which lives on while it is attached to the program, so its status can
    // still be read below.
    glDeleteShader(shader);
    GLint compiled = GL_FALSE;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled == GL_FALSE) {
        std::array<char, LongestMessage> message{};
        glGetShaderInfoLog(shader, LongestMessage, nullptr, message.data());
        throw std::runtime_error(std::string("A shader does not compile: ") + message.data());
    }
}

void AttachStorage(GLuint renderbuffer, GLenum attachment, GLenum format, Vector2Int size, int samples) {
    glBindRenderbuffer(GL_RENDERBUFFER, renderbuffer);
    // With 0 samples this is ordinary storage.
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, size.x, size.y);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, renderbuffer);
}

} // namespace

Program::Program(std::string_view vertexSource, std::string_view fragmentSource) : _name(glCreateProgram()) {
    Attach(_name, GL_VERTEX_SHADER, vertexSource);
    Attach(_name, GL_FRAGMENT_SHADER, fragmentSource);
    glLinkProgram(_name);
    GLint linked = GL_FALSE;
    glGetProgramiv(_name, GL_LINK_STATUS, &linked);
    if (linked == GL_FALSE) {
        throw std::runtime_error("A shader program does not link");
    }
}

Program::~Program() {
    glDeleteProgram(_name);
}

Surface::Surface(Vector2Int size, int samples, GLenum format) : size(size) {
    GLint previous = 0;
    // Put back at the end, so that a surface can be made while another target is in use. The
    // texture binding is not restored.
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &previous);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    if (samples > 0) {
        AttachStorage(_multisampledColor, GL_COLOR_ATTACHMENT0, GL_RGBA8, size, samples);
    } else {
        glBindTexture(GL_TEXTURE_2D, color);
        // GL_BGRA_EXT has no fixed size per channel, and glTexStorage2D accepts only formats that
        // do.
        if (format == GL_BGRA_EXT) {
            glTexImage2D(GL_TEXTURE_2D, 0, format, size.x, size.y, 0, format, GL_UNSIGNED_BYTE, nullptr);
        } else {
            glTexStorage2D(GL_TEXTURE_2D, 1, format, size.x, size.y);
        }
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, color, 0);
    }
    // Colour and depth need the same number of samples, or the framebuffer is incomplete.
    AttachStorage(_depth, GL_DEPTH_ATTACHMENT, GL_DEPTH_COMPONENT24, size, samples);
    constexpr std::array<GLfloat, 4> Transparent{};
    // New storage has undefined content. This call takes its own colour and leaves the one set by
    // glClearColor alone.
    glClearBufferfv(GL_COLOR, 0, Transparent.data());
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(previous));
}

void DescribeAttributes(GLuint firstLocation, std::size_t stride, GLuint divisor,
                        std::initializer_list<Attribute> attributes) {
    GLuint location = firstLocation;
    for (const Attribute& attribute : attributes) {
        glEnableVertexAttribArray(location);
        // Types other than float are normalised, so a colour byte of 255 reaches the shader as
        // 1.0.
        glVertexAttribPointer(location, attribute.components, attribute.type, attribute.type != GL_FLOAT,
                              static_cast<GLsizei>(stride), reinterpret_cast<const void*>(attribute.offset));
        // A divisor of 0 moves on with each vertex, 1 with each instance.
        glVertexAttribDivisor(location++, divisor);
    }
}

} // namespace Quor::Gl
