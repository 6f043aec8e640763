/*
 * Holds the GLSL text of the drawing steps as string constants. Frame brings the version line, the
 * shared uniform block and Fogged, so another text is complete only behind it, with any defines in
 * between. A vertex text and its pixel text are tied by the names of their out and in variables,
 * which must change together. Solid lit and plain meshes can leave their glow in the opacity
 * channel, from where BrightPixel picks it out; BlurPixel spreads light and FinalPixel adds a
 * bloom picture to the whole.
 */
#include "platform/render/shaders.h"

namespace platform::shaders {

// GLSL wants the version line before anything else, so the text starts right behind the bracket.
// The block holds just mat4 and vec4, so std140 adds no gaps: 480 bytes, which whoever fills it
// must match in order and size. Fogged mixes in haze first and lays fog over it. With a start of
// 20 and 1 / length of 0.025, a point at distance 30 gets 0.25 of the fog's opacity.
const char* const Frame = R"(#version 300 es
precision highp float;
precision highp int;
precision highp sampler2D;
precision highp sampler2DShadow;

layout(std140) uniform Frame {
    mat4 worldToClip;
    mat4 worldToShadow;
    vec4 eye;            // position, seconds
    vec4 sunDirection;   // towards the ground; how dark shadows are
    vec4 sunColor;
    vec4 skyLight;       // soft light from above
    vec4 groundLight;    // and from below
    vec4 fogColor;       // opacity 0 turns it off
    vec4 fogRange;       // start, 1 / length; size of a pixel at distance 1; size of a shadow map's pixel
    vec4 hazeColor;
    vec4 hazeRange;      // height of its top, 1 / depth to where it is full
    vec4 litArea;        // left, right, near, far; all 0: everything
    vec4 lampPlace[6];   // position, range
    vec4 lampColor[6];
};

vec3 Fogged(vec3 color, vec3 world) {
    float amount = clamp((distance(world, eye.xyz) - fogRange.x) * fogRange.y, 0.0, 1.0);
    float depth = clamp((hazeRange.x - world.y) * hazeRange.y, 0.0, 1.0);
    color = mix(color, hazeColor.rgb, depth * hazeColor.a);
    return mix(color, fogColor.rgb, amount * fogColor.a);
}
)";

const char* const MeshVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 normal;      // glow in w
layout(location = 2) in vec4 outline;     // accent in w
layout(location = 3) in vec4 color;
layout(location = 4) in vec2 uv;
layout(location = 5) in uvec4 boneNumbers; // two bones, weight of the second
layout(location = 6) in vec4 place0;
layout(location = 7) in vec4 place1;
layout(location = 8) in vec4 place2;
layout(location = 9) in vec4 tint;
layout(location = 10) in vec4 hit;
layout(location = 11) in vec4 light;
layout(location = 12) in vec4 rim;
layout(location = 13) in vec4 textureArea;
layout(location = 14) in vec4 amounts;    // dissolved, opaque, covered, paint
layout(location = 15) in float firstBone;

uniform sampler2D bones;

out vec3 worldPosition;
out vec3 ownPosition;
out vec3 worldNormal;
out vec4 surfaceColor;  // glow in w
out vec2 surfaceUv;
out float surfaceOpacity;
flat out vec4 surfaceHit;
flat out vec4 surfaceLight;
flat out vec4 surfaceRim;
flat out vec4 surfaceAmounts;

vec4 BoneRow(int bone, int row) {
    int at = (int(firstBone) + bone) * 3 + row;
    return texelFetch(bones, ivec2(at & 1023, at >> 10), 0);
}

// Another paint: the colour wheel turned, grey stays grey.
vec3 Paint(vec3 color, float variant) {
    float angle = variant * 2.4;
    vec3 axis = vec3(0.57735);
    vec3 grey = axis * dot(axis, color);
    return clamp(color * cos(angle) + cross(axis, color) * sin(angle) + grey * (1.0 - cos(angle)), 0.0, 1.0);
}

void main() {
    vec4 x = place0, y = place1, z = place2;
    if (firstBone >= 0.0) {
        int a = int(boneNumbers.x), b = int(boneNumbers.y);
        float second = float(boneNumbers.z) / 255.0;
        x = mix(BoneRow(a, 0), BoneRow(b, 0), second);
        y = mix(BoneRow(a, 1), BoneRow(b, 1), second);
        z = mix(BoneRow(a, 2), BoneRow(b, 2), second);
    }
    vec4 own = vec4(position, 1.0);
    vec3 world = vec3(dot(x, own), dot(y, own), dot(z, own));
    // Uneven scales turn a normal the other way than the surface.
    vec3 scales = vec3(dot(vec3(x.x, y.x, z.x), vec3(x.x, y.x, z.x)), dot(vec3(x.y, y.y, z.y), vec3(x.y, y.y, z.y)),
                       dot(vec3(x.z, y.z, z.z), vec3(x.z, y.z, z.z)));
    scales = max(scales, vec3(1e-8));
    vec3 n = normal.xyz / scales;
    worldNormal = normalize(vec3(dot(x.xyz, n), dot(y.xyz, n), dot(z.xyz, n)) + vec3(0.0, 1e-6, 0.0));
#ifdef OUTLINE
    vec3 o = outline.xyz / scales;
    vec3 outwards = normalize(vec3(dot(x.xyz, o), dot(y.xyz, o), dot(z.xyz, o)) + vec3(0.0, 1e-6, 0.0));
    world += outwards * (fogRange.z * distance(world, eye.xyz) * 1.6);
#endif
    worldPosition = world;
    ownPosition = position;
    surfaceUv = textureArea.xy + uv * textureArea.zw;
    vec3 paint = outline.w > 0.5 && amounts.w > 0.0 ? Paint(color.rgb, amounts.w * 255.0) : color.rgb;
    surfaceColor = vec4(mix(paint * tint.rgb, tint.rgb, amounts.z), normal.w);
    surfaceHit = hit;
    surfaceLight = light;
    surfaceOpacity = light.a * amounts.y * tint.a * color.a;
    surfaceRim = rim;
    surfaceAmounts = amounts;
#ifdef SHADOW
    gl_Position = worldToShadow * vec4(world, 1.0);
    gl_Position.z = max(gl_Position.z, -0.999); // what stands before the map still throws its shadow
#else
    gl_Position = worldToClip * vec4(world, 1.0);
#ifdef OUTLINE
    // Lies a little behind, or lines of one part would show through seams of the next.
    vec4 behind = worldToClip * vec4(world + normalize(world - eye.xyz) * 0.05, 1.0);
    gl_Position.z = behind.z / behind.w * gl_Position.w;
#endif
#endif
}
)";

// The defines choose a branch at compile time; with none of the tested ones set, the lit one
// remains. Dissolve also runs for shadows and outlines, so they crumble along with the surface; at
// gone 1, left is at most 1 - 1.08 + 0.04, below zero, and nothing stays. Shadow doesn't divide by
// w, so worldToShadow must keep it at 1. The shift of 0.04 along the normal keeps a surface from
// shading itself, and places beside the map count as lit.
const char* const MeshPixel = R"(
in vec3 worldPosition;
in vec3 ownPosition;
in vec3 worldNormal;
in vec4 surfaceColor;
in vec2 surfaceUv;
in float surfaceOpacity;
flat in vec4 surfaceHit;
flat in vec4 surfaceLight;
flat in vec4 surfaceRim;
flat in vec4 surfaceAmounts;

uniform sampler2D map;
uniform sampler2DShadow shadows;
uniform bool solid;      // drawn without blending: its opacity tells how much it shines
uniform bool glowing;
uniform bool overCanvas; // then it tells that something is there
uniform bool actor;
uniform bool textured;

out vec4 pixel;

float Random(vec3 cell) { return fract(sin(dot(cell, vec3(127.1, 311.7, 74.7))) * 43758.5453); }

vec4 Corners(vec3 cell) {
    return vec4(Random(cell), Random(cell + vec3(1, 0, 0)), Random(cell + vec3(0, 1, 0)), Random(cell + vec3(1, 1, 0)));
}

float Noise(vec3 at) {
    vec3 cell = floor(at), in_ = fract(at);
    in_ = in_ * in_ * (3.0 - 2.0 * in_);
    vec4 between = mix(Corners(cell), Corners(cell + vec3(0, 0, 1)), in_.z);
    return mix(mix(between.x, between.y, in_.x), mix(between.z, between.w, in_.x), in_.y);
}

// Crumbles away; what is left at the edge is bright.
float Dissolve() {
    float gone = surfaceAmounts.x;
    if (gone <= 0.0) return 0.0;
    float left = Noise(worldPosition * 9.0) * 0.7 + Noise(worldPosition * 23.0) * 0.3 - gone * 1.08 + 0.04;
    if (left < 0.0) discard;
    return 1.0 - smoothstep(0.0, 0.09, left);
}

// Rooms where nobody is are darker.
float Lit(vec2 at) {
    if (litArea.x >= litArea.y) return 1.0;
    vec2 outside = max(max(litArea.xz - at, at - litArea.yw), 0.0);
    return 1.0 - 0.5 * smoothstep(0.0, 0.6, max(outside.x, outside.y));
}

float Shadow(vec3 normal) {
    vec4 at = worldToShadow * vec4(worldPosition + normal * 0.04, 1.0);
    at.xyz = at.xyz * 0.5 + 0.5;
    if (at.x < 0.0 || at.y < 0.0 || at.x > 1.0 || at.y > 1.0) return 1.0;
    float step_ = fogRange.w, lit = 0.0;
    lit += texture(shadows, at.xyz + vec3(-0.6, -0.2, 0) * step_);
    lit += texture(shadows, at.xyz + vec3(0.2, -0.6, 0) * step_);
    lit += texture(shadows, at.xyz + vec3(0.6, 0.2, 0) * step_);
    lit += texture(shadows, at.xyz + vec3(-0.2, 0.6, 0) * step_);
    return lit * 0.25;
}

void main() {
#ifdef SHADOW
    Dissolve();
    pixel = vec4(1.0);
#elif defined(OUTLINE)
    Dissolve();
    vec3 ink = surfaceColor.rgb * 0.18 + vec3(0.015, 0.02, 0.05);
    ink = mix(ink, surfaceHit.rgb, surfaceHit.a * 0.7);
    pixel = vec4(Fogged(ink, worldPosition), overCanvas ? 1.0 : 0.0);
#elif defined(BLOB)
    float away = length(surfaceUv - 0.5) * 2.0;
    pixel = vec4(surfaceColor.rgb, surfaceOpacity * smoothstep(1.0, 0.25, away));
#elif defined(POOL)
    float round_ = textured ? 1.0 : smoothstep(1.0, 0.0, length(surfaceUv - 0.5) * 2.0);
    float strength = texture(map, surfaceUv).a * round_ * surfaceOpacity;
    pixel = vec4(surfaceColor.rgb * strength, 0.0);
#elif defined(ICON)
    vec2 at = surfaceUv;
    float away = length(ownPosition.xy + ownPosition.xz * vec2(0.0, 1.0)) * 2.0;
    vec4 picture = texture(map, at);
    if (any(lessThan(at, vec2(0.0))) || any(greaterThan(at, vec2(1.0)))) picture = vec4(0.0);
    float badge = smoothstep(1.0, 0.94, away), ring = smoothstep(0.80, 0.86, away);
    vec3 color = mix(surfaceColor.rgb * 0.28, surfaceColor.rgb * 1.15, ring);
    color = picture.rgb + color * (1.0 - picture.a);
    pixel = vec4(color, badge * surfaceOpacity);
#else
    vec4 texel = texture(map, surfaceUv);
    vec3 base = surfaceColor.rgb * texel.rgb;
    float opacity = surfaceOpacity * texel.a;
    float glow = surfaceColor.w;
#if defined(PLAIN)
    pixel = vec4(Fogged(base, worldPosition), solid ? (overCanvas ? 1.0 : glow) : opacity);
    if (glowing) pixel = vec4(base * opacity, opacity * 0.5);
#elif defined(ORB)
    float core = abs(dot(normalize(worldNormal), normalize(eye.xyz - worldPosition)));
    vec3 color = mix(base, vec3(1.0, 1.0, 0.94), smoothstep(0.55, 0.92, core));
    pixel = vec4(color, solid ? (overCanvas ? 1.0 : 0.7) : opacity);
#elif defined(GHOST)
    float edge = Dissolve();
    vec3 view = normalize(eye.xyz - worldPosition);
    float facing = 1.0 - abs(dot(normalize(worldNormal), view));
    float bands = 0.85 + 0.15 * sin(worldPosition.y * 40.0 - eye.w * 6.0);
    vec3 color = base * (0.45 + 1.1 * facing) * bands;
    color = mix(color, surfaceHit.rgb, surfaceHit.a * 0.7) + edge;
    pixel = vec4(Fogged(color, worldPosition), opacity * (0.25 + 0.75 * facing));
#else
    float edge = Dissolve();
    if (texel.a < 0.35 && solid) discard;
    vec3 normal = normalize(worldNormal), view = normalize(eye.xyz - worldPosition);
    float facing = dot(normal, -sunDirection.xyz);
    float lit = smoothstep(-0.08, 0.22, facing) * 0.62 + smoothstep(0.25, 0.95, facing) * 0.38;
    lit *= mix(1.0, Shadow(normal), sunDirection.w);
    vec3 light = mix(groundLight.rgb, skyLight.rgb, normal.y * 0.5 + 0.5) + sunColor.rgb * lit;
    for (int i = 0; i < 6; ++i) {
        vec3 away = lampPlace[i].xyz - worldPosition;
        float near = clamp(1.0 - length(away) / max(lampPlace[i].w, 0.001), 0.0, 1.0);
        light += lampColor[i].rgb * (near * near * (0.35 + 0.65 * max(dot(normal, normalize(away)), 0.0)));
    }
    // Who acts must be seen in the darkest corner.
    if (actor) light = light * 0.5 + vec3(0.42 + 0.2 * max(facing, 0.0));
    else light *= Lit(worldPosition.xz);
    light *= surfaceLight.rgb;
    float fromAbove = 0.35 + 0.65 * clamp(normal.y * 0.6 + 0.6, 0.0, 1.0);
    float rimLight = pow(1.0 - max(dot(normal, view), 0.0), 2.5) * surfaceRim.a * fromAbove;
    vec3 color = base * light + surfaceRim.rgb * rimLight * (0.3 + 0.7 * base);
    color = mix(color, base * 1.25, glow);
    color = mix(color, surfaceHit.rgb * (0.3 + 0.7 * dot(color, vec3(0.5))), surfaceHit.a * 0.75); // keeps his shape
    color = mix(color, vec3(1.0, 0.62, 0.2), edge);
    pixel = vec4(Fogged(color, worldPosition), solid ? (overCanvas ? 1.0 : max(glow, edge)) : opacity);
#endif
#endif
}
)";

// Expects corners already in world space and so has no placing step: whoever fills the vertices
// must have moved and bent the band beforehand.
const char* const BandVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
out vec3 worldPosition;
out vec2 bandUv;
out vec4 bandColor;
void main() {
    worldPosition = position;
    bandUv = uv;
    bandColor = color;
    gl_Position = worldToClip * vec4(position, 1.0);
}
)";

// Colour is multiplied by opacity first, so later factors scale both alike and blending must not
// multiply again. A glowing band without texture fades away from the middle of each whole step of
// uv.y: at 0.5 side is 0, full and whitened, at the borders it is 1 and nothing is left. A texture
// takes the place of that fade.
const char* const BandPixel = R"(
in vec3 worldPosition;
in vec2 bandUv;
in vec4 bandColor;
uniform sampler2D map;
uniform bool textured;
uniform bool glowing;
out vec4 pixel;
void main() {
    vec4 color = vec4(bandColor.rgb * bandColor.a, bandColor.a);
    if (textured) {
        color *= texture(map, bandUv);
    } else if (glowing) { // white-hot in the middle
        float side = abs(fract(bandUv.y) - 0.5) * 2.0;
        color *= smoothstep(1.0, 0.55, side);
        color.rgb += vec3(color.a) * smoothstep(0.45, 0.0, side) * 0.7;
    }
    pixel = glowing ? vec4(color.rgb, color.a * 0.75) : color;
}
)";

// The two bits of gl_VertexID give the corner, so four vertices make a picture and the attributes
// must advance once per instance. kind.x picks a cell of a 4 by 4 sheet: 6 is column 2, row 1,
// starting at (0.5, 0.25). With facing 2 the picture begins at center and reaches over the whole
// length of direction; size is then only its width and turn has no effect.
const char* const BillboardVertex = R"(
layout(location = 0) in vec3 center;
layout(location = 1) in float size;
layout(location = 2) in vec4 color;
layout(location = 3) in float turn;
layout(location = 4) in vec3 direction;
layout(location = 5) in uvec2 kind; // which picture; facing: 0 camera, 1 ground, 2 along
uniform vec3 right;    // of the camera
uniform vec3 up;
out vec2 pictureUv;
out vec4 pictureColor;
out vec3 worldPosition;
void main() {
    vec2 side = vec2(gl_VertexID & 1, gl_VertexID >> 1) - 0.5;
    uint facing = kind.y;
    vec3 across = facing == 1u ? vec3(1, 0, 0) : right, along = facing == 1u ? vec3(0, 0, 1) : up;
    vec3 at = center;
    if (facing == 2u) {
        across = normalize(cross(direction, eye.xyz - center) + vec3(1e-6, 0, 0)) * size;
        at += direction * (side.y + 0.5) + across * side.x;
    } else {
        float angle = -radians(turn);
        vec2 turned = mat2(cos(angle), sin(angle), -sin(angle), cos(angle)) * side * size;
        at += across * turned.x + along * turned.y;
    }
    worldPosition = at;
    vec2 corner = vec2(kind.x & 3u, kind.x >> 2) * 0.25; // of the picture's cell
    pictureUv = corner + vec2(side.x + 0.5, 0.5 - side.y) * 0.25;
    pictureColor = color;
    gl_Position = worldToClip * vec4(at, 1.0);
    // Counts as half its size nearer, or the ground would cut through it.
    vec4 nearer = worldToClip * vec4(at + normalize(eye.xyz - at) * (size * 0.5 + 0.1), 1.0);
    gl_Position.z = nearer.z / nearer.w * gl_Position.w;
}
)";

// Only the picture's opacity is used. Where it adds light, the squared shape brightens mainly the
// dense middle: by 0.35 of the colour at shape 1, by under 0.09 at 0.5. Fog is left out there, or
// its colour would be added to the background too.
const char* const BillboardPixel = R"(
in vec2 pictureUv;
in vec4 pictureColor;
in vec3 worldPosition;
uniform sampler2D pictures;
uniform bool adds;
out vec4 pixel;
void main() {
    float shape = texture(pictures, pictureUv).a;
    vec3 color = adds ? pictureColor.rgb : Fogged(pictureColor.rgb, worldPosition);
    float opacity = pictureColor.a * shape;
    if (adds) color += vec3(shape * shape * 0.35) * pictureColor.rgb;
    pixel = vec4(color * opacity, adds ? opacity * 0.45 : opacity);
}
)";

// Needs no vertex buffer, just a draw of three vertices: numbers 0, 1 and 2 become (-1, -1), (3,
// -1) and (-1, 3). The screen lies inside that triangle and gets uv from 0 to 1.
const char* const ScreenVertex = R"(
out vec2 uv;
void main() {
    uv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
    gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
}
)";

// Averages four samples set diagonally around the pixel, so small lights are less likely to be
// skipped in a smaller target. When masked, each sample is weighed by its own opacity before the
// sum; weighing the average instead would let dull neighbours shine.
const char* const BrightPixel = R"(
in vec2 uv;
uniform sampler2D picture;
uniform vec2 texel;
uniform bool masked;
out vec4 pixel;
void main() {
    vec3 sum = vec3(0.0);
    for (int i = 0; i < 4; ++i) {
        vec4 color = texture(picture, uv + (vec2(i & 1, i >> 1) * 2.0 - 1.0) * texel);
        sum += masked ? color.rgb * color.a : color.rgb;
    }
    pixel = vec4(sum * 0.25, 1.0);
}
)";

// The offsets 1.385 and 3.231 fall between texels, so with linear filtering five samples cover
// nine. The weights add up to 0.227 + 2 * 0.316 + 2 * 0.070 = 0.999, which keeps the brightness;
// change one and the others must make up for it. Blurring both ways takes two passes with
// different texel.
const char* const BlurPixel = R"(
in vec2 uv;
uniform sampler2D picture;
uniform vec2 texel; // along one direction
out vec4 pixel;
void main() {
    vec3 sum = texture(picture, uv).rgb * 0.227;
    sum += (texture(picture, uv + texel * 1.385).rgb + texture(picture, uv - texel * 1.385).rgb) * 0.316;
    sum += (texture(picture, uv + texel * 3.231).rgb + texture(picture, uv - texel * 3.231).rgb) * 0.070;
    pixel = vec4(sum, 1.0);
}
)";

// Bloom comes first so that contrast and richness shape it too. A contrast of 0.5 is already the
// full curve. Richness 0 changes nothing and -1 gives grey; above 0 the mix overshoots and may
// turn negative, hence the max. In a corner dot(away, away) is 0.5, so a vignette of 0.4 takes 20
// percent.
const char* const FinalPixel = R"(
in vec2 uv;
uniform sampler2D picture;
uniform sampler2D bloom;
uniform float bloomStrength;
uniform float vignette;
uniform float contrast;
uniform float richness;
out vec4 pixel;
void main() {
    vec3 color = texture(picture, uv).rgb;
    if (bloomStrength > 0.0) color += texture(bloom, uv).rgb * bloomStrength;
    color = mix(color, smoothstep(0.0, 1.0, color), contrast * 2.0);
    color = max(mix(vec3(dot(color, vec3(0.3, 0.59, 0.11))), color, 1.0 + richness), 0.0);
    vec2 away = uv - 0.5;
    color *= 1.0 - dot(away, away) * vignette;
    pixel = vec4(color, 1.0);
}
)";

// Passes opacity on as well, where FinalPixel writes 1, so what is stored in that channel survives
// the copy.
const char* const CopyPixel = R"(
in vec2 uv;
uniform sampler2D picture;
out vec4 pixel;
void main() { pixel = texture(picture, uv); }
)";

// Position is in the units of screen, from the lower left: 200 on a width of 800 becomes -0.5.
// Colour is multiplied by opacity at the corners already, so a clear corner doesn't bleed its
// colour into a solid one.
const char* const FlatVertex = R"(
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
uniform vec2 screen;
out vec2 flatUv;
out vec4 flatColor;
void main() {
    flatUv = uv;
    flatColor = vec4(color.rgb * color.a, color.a);
    gl_Position = vec4(position / screen * 2.0 - 1.0, 0.0, 1.0);
}
)";

// flatColor already carries its opacity, so the product stays properly multiplied only when the
// texture's colours are multiplied by theirs too.
const char* const FlatPixel = R"(
in vec2 flatUv;
in vec4 flatColor;
uniform sampler2D map;
out vec4 pixel;
void main() { pixel = flatColor * texture(map, flatUv); }
)";

} // namespace platform::shaders
