/*
 * Holds GLSL sources in two families, each around one vertex shader: flat shapes, which the
 * fragment shaders tint and grey, and meshes, whose lighting is worked out at the vertices. The
 * inputs of a fragment shader have to match its vertex shader's outputs in name, type and
 * qualifier. The sources have neither a #version line nor a default float precision, so these must
 * be put in front before compiling.
 */
#pragma once

/// OpenGL's first row of pixels is the lowest, and ours the highest, so vertex shaders turn pictures over.
/// A picture of the default precision would be converted to it and back.
/// Fragment shaders do as little as they can and never branch: a software rasteriser runs every line for every pixel.
namespace Quor::Gl::Shaders {

// Turning y over also reverses each triangle's winding. As vGrey is flat, one corner decides it
// for the whole triangle.
inline constexpr const char* FlatVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in float grey;
uniform mat4 toClip;
centroid out vec2 vUv; // Or a multisampled edge would read its neighbours in the atlas.
out vec4 vColor;
flat out float vGrey;

void main() {
    vUv = uv;
    vColor = color;
    vGrey = grey;
    gl_Position = toClip * vec4(position, 1.0);
    gl_Position.y = -gl_Position.y;
}
)";

// The weights add up to 1, so white stays white. Pure red becomes 0.30 in all three channels when
// vGrey is 1.
inline constexpr const char* PlainFlatFragment = R"(
in vec4 vColor;
flat in float vGrey;
out vec4 result;
void main() {
    float brightness = dot(vColor.rgb, vec3(0.30, 0.59, 0.11));
    result = vec4(mix(vColor.rgb, vec3(brightness), vGrey), vColor.a);
}
)";

inline constexpr const char* TexturedFlatFragment = R"(
uniform highp sampler2D picture;
centroid in vec2 vUv;
in vec4 vColor;
out vec4 result;

void main() {
    result = texture(picture, vUv) * vColor;
}
)";

inline constexpr const char* GreyingFlatFragment = R"(
uniform highp sampler2D picture;
centroid in vec2 vUv;
in vec4 vColor;
flat in float vGrey;
out vec4 result;

void main() {
    vec4 color = texture(picture, vUv) * vColor;
    float brightness = dot(color.rgb, vec3(0.30, 0.59, 0.11));
    result = vec4(mix(color.rgb, vec3(brightness), vGrey), color.a);
}
)";

// The cross products keep normals right under uneven scale without an inverse: with xAxis doubled,
// (1, 1, 0) leans to (1, 2, 0). SunWrap carries light past the side-on angle, where it is still
// 0.25 / 1.25 = 0.2. towardsSun and towardsEye have to be unit vectors. Colour comes in straight
// and is multiplied by alpha last; a cover of 0 gives alpha 0, so premultiplied blending adds
// light without hiding what is behind.
inline constexpr const char* MeshVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 uv;
layout(location = 3) in vec3 xAxis;
layout(location = 4) in vec3 yAxis;
layout(location = 5) in vec3 zAxis;
layout(location = 6) in vec3 origin;
layout(location = 7) in vec4 color;
layout(location = 8) in vec3 emission;
layout(location = 9) in vec3 finish; // unlit, gloss, cover
layout(location = 10) in vec4 textureArea;
uniform mat4 toClip;
uniform vec3 towardsEye;
uniform vec3 towardsSun;
uniform vec3 sun;
uniform vec3 sky;
uniform vec3 horizon;
uniform vec3 ground;
out vec4 vColor;
out vec2 vUv;

const float SunWrap = 0.25;
const float HighlightSharpness = 14.0;
const float RimStrength = 0.22;

void main() {
    vec3 n = normalize(mat3(cross(yAxis, zAxis), cross(zAxis, xAxis), cross(xAxis, yAxis)) * normal);
    vec3 ambient = mix(horizon, n.y > 0.0 ? sky : ground, abs(n.y));
    float sunlight = max((dot(n, towardsSun) + SunWrap) / (1.0 + SunWrap), 0.0);
    float highlight = pow(max(dot(n, normalize(towardsSun + towardsEye)), 0.0), HighlightSharpness) * finish.y;
    float edge = 1.0 - abs(dot(n, towardsEye));
    float rim = edge * edge * edge * max(n.y + 0.4, 0.0) * RimStrength;
    vec3 lit = color.rgb * (ambient + sun * sunlight + rim) + highlight;
    vec3 shaded = min(mix(lit, color.rgb, finish.x) + emission, 1.0);
    vColor = vec4(shaded, finish.z) * color.a;
    vUv = textureArea.xy + uv * textureArea.zw;
    gl_Position = toClip * vec4(origin + mat3(xAxis, yAxis, zAxis) * position, 1.0);
    gl_Position.y = -gl_Position.y;
}
)";

inline constexpr const char* PlainMeshFragment = R"(
in vec4 vColor;
out vec4 result;

void main() {
    result = vColor;
}
)";

inline constexpr const char* TexturedMeshFragment = R"(
uniform highp sampler2D picture;
in vec4 vColor;
in vec2 vUv;
out vec4 result;

void main() {
    result = texture(picture, vUv) * vColor;
}
)";

} // namespace Quor::Gl::Shaders
