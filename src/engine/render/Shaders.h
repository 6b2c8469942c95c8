#pragma once

// Programs called "Plain" draw the Low quality level, for machines without a graphics card: the processor then runs
// them for every pixel, so they leave out a lot.
namespace engine::shaders {

inline constexpr const char* PartColor = R"(
vec3 PartColor(vec3 own, vec3 other, float part) {
    return part > -50.0 ? own : part > -150.0 ? other : part > -250.0 ? own * 0.3 : other * 0.15;
})";

inline constexpr const char* SolidVertex = R"(
layout(location=0) in vec3 place0; layout(location=1) in vec3 normal0; layout(location=2) in vec2 uv0;
layout(location=3) in mat4 at; layout(location=7) in vec4 tint0; layout(location=8) in vec4 glow0;
uniform mat4 viewProjection;
invariant gl_Position;  // the depth pass must get exactly the same positions
out vec3 place, normal, inside, insideNormal; out vec2 uv; flat out vec4 tint, glow;
void main() {
    vec3 sizes = vec3(length(at[0].xyz), length(at[1].xyz), length(at[2].xyz));
    place = (at * vec4(place0, 1)).xyz;
    normal = mat3(at) * (normal0 / max(sizes * sizes, vec3(1e-8)));
    inside = place0 * sizes; insideNormal = normal0;
    uv = uv0; tint = vec4(PartColor(tint0.rgb, glow0.rgb, uv0.x), tint0.a); glow = glow0;
    gl_Position = viewProjection * vec4(place, 1);
})";

// Without a graphics card, reading a uniform for every pixel is slow, so the vertex shader passes on the values.
inline constexpr const char* PlainVertex = R"(
layout(location=0) in vec3 place0; layout(location=1) in vec3 normal0; layout(location=2) in vec2 uv0;
layout(location=3) in mat4 at; layout(location=7) in vec4 tint0; layout(location=8) in vec4 glow0;
uniform mat4 viewProjection, groundFrom; uniform vec4 m0[9]; uniform vec3 eye0; uniform float time0; uniform vec2 shown0;
out vec3 place, normal, inside, insideNormal, mirrored, seen; out vec2 uv; flat out vec4 tint, glow, rim, eyeTime; flat out vec4 m[9];
void main() {
    vec3 sizes = vec3(length(at[0].xyz), length(at[1].xyz), length(at[2].xyz));
    place = (at * vec4(place0, 1)).xyz;
    normal = mat3(at) * (normal0 / max(sizes * sizes, vec3(1e-8)));
    inside = place0 * sizes; insideNormal = normal0; uv = uv0;
    for (int i = 0; i < 9; ++i) m[i] = m0[i];
    tint = vec4(m0[0].rgb * PartColor(tint0.rgb, glow0.rgb, uv0.x), tint0.a); glow = vec4(m0[2].rgb + glow0.rgb * glow0.a, shown0.y);
    rim = vec4(m0[5].rgb * m0[5].a * 2.0, shown0.x); eyeTime = vec4(eye0, time0);
    gl_Position = viewProjection * vec4(place, 1);
    // The place in the backdrop that a floor at height 0 reflects, as if it were 13 metres away from the camera.
    vec3 beyond = eye0 * gl_Position.w + (place - eye0) * 13.0;
    mirrored = (groundFrom * vec4(beyond.x, -beyond.y, beyond.z, gl_Position.w)).xyw;
    seen = (groundFrom * vec4(place, 1)).xyw;
})";

inline constexpr const char* DepthFragment = R"(
flat in vec4 tint; in vec3 place; uniform float floorCut;
void main() { if (tint.a < 0.99 || place.y < floorCut) discard; })";

// The beginning of the programs for meshes, after the constants (see Solids.cpp).
inline constexpr const char* SolidInputs = R"(
in vec3 place, normal, inside, insideNormal; in vec2 uv; flat in vec4 tint, glow;
out vec4 result;

uniform vec4 m[9];  // the material: see Solids::SetMaterial
uniform sampler2D picture, reflection; uniform sampler3D noise; uniform sampler2DShadow shadows;
uniform vec3 eye; uniform vec4 skyTop, skySide, skyBottom, studio, fogColor; uniform vec2 fog, screen; uniform float time, floorCut;
vec3 Tinted() { return m[0].rgb * tint.rgb; }
)";

// The beginning of the programs for meshes at the Low quality level. After it comes `scene` (the values of sky, fog and
// lamps), as constants or as a uniform.
inline constexpr const char* PlainInputs = R"(
in vec3 place, normal, inside, insideNormal, mirrored; in vec2 uv; flat in vec4 tint, glow, rim, eyeTime; flat in vec4 m[9];
out vec4 result;
uniform sampler2D picture, reflection, wear; uniform sampler3D noise;
vec3 Tinted() { return tint.rgb; }
#define eye eyeTime.xyz
#define time eyeTime.w
#define skyTop scene[0]
#define skyBottom scene[1]
#define studio scene[2]
#define fogColor scene[3]
#define fog scene[4].xy
#define skySide scene[5]
// `exposure` and `saturation` aren't constants, because each change would then need new programs.
#define exposure rim.w
#define saturation glow.w
)";

inline constexpr const char* SolidCommon = R"(
float Fifth(float x) { float x2 = x * x; return x2 * x2 * x; }

// Distant objects take on the colour of the air, which is brighter near the floor.
vec3 Air() { return fogColor.rgb * clamp(1.4 - place.y * 0.11, 0.45, 1.4); }

vec3 Ambient(float up) { return skySide.rgb + up * (up > 0.0 ? skyTop.rgb - skySide.rgb : skySide.rgb - skyBottom.rgb); }

float Stripe(float at, float width) { float edge = fwidth(at) + 1e-4; return smoothstep(0.5 - width - edge, 0.5 - width, abs(fract(at) - 0.5)); }

void PaintPattern(float kind, inout vec3 color, inout float metal, inout float rough) {
    vec3 side = abs(insideNormal);
    vec2 flat2 = side.z > side.x && side.z > side.y ? inside.xy : side.x > side.y ? inside.zy : inside.xz;
    float size = m[4].y, part = 0.0;
    if (kind < 1.5) part = Stripe(inside.y * size, 0.17);
    else if (kind < 2.5) part = Stripe((flat2.x + flat2.y) * size, 0.25);
    else if (kind < 3.5) {
        float line = max(Stripe(flat2.x * size + 0.21, 0.012 * size), Stripe(flat2.y * size * 0.8 + 0.13, 0.012 * size));
        color *= 1.0 - 0.65 * line; metal *= 1.0 - line; rough = mix(rough, 0.9, line);
    } else if (kind < 4.5) part = smoothstep(0.49, 0.51, texture(noise, inside * size * 0.35).r);
    else if (kind < 5.5) {
        vec2 cell = flat2 * size; cell.x += 0.5 * mod(floor(cell.y), 2.0);
        vec2 in2 = fract(cell) - vec2(0.5, 1.0);
        float rim = length(in2 * vec2(1.0, 0.9));
        color *= 0.45 + 0.75 * smoothstep(0.95, 0.45, rim); 
    } else if (kind < 6.5) {
        vec2 cell = fract(flat2 * size) - 0.5; float knob = length(cell);
        color *= 1.0 - 0.5 * (smoothstep(0.20, 0.15, knob) - smoothstep(0.14, 0.09, knob));
    } else if (kind < 7.5) {  // cracks, filled with metal
        vec2 at = flat2 * size + (texture(noise, inside * 0.6).rg - 0.5) * 0.5, home = floor(at); float near = 9.0, next = 9.0;
        for (int i = 0; i < 9; ++i) {
            vec2 cell = home + vec2(i % 3 - 1, i / 3 - 1);
            float far = length(cell + fract(sin(vec2(dot(cell, vec2(12.7, 31.1)), dot(cell, vec2(26.9, 18.3)))) * 437.5) - at);
            next = min(next, max(far, near)); near = min(near, far);
        }
        part = smoothstep(0.06, 0.02, next - near); metal = mix(metal, 1.0, part); rough = mix(rough, 0.25, part);
    } else if (kind > 9.5) {  // bricks of different brightness
        const vec2 flatter = vec2(1.0, 2.4);
        vec2 cell = flat2 * size * flatter, soft = fwidth(flat2) * size * flatter + 0.01; cell.x += 0.5 * mod(floor(cell.y), 2.0);
        vec2 joint = smoothstep(vec2(0.05, 0.11) + soft, vec2(0.05, 0.11), fract(cell));
        color *= (0.72 + 0.5 * fract(dot(floor(cell), vec2(0.7548, 0.5698)))) * (1.0 - 0.45 * max(joint.x, joint.y));
    } else if (kind > 8.5) {  // large flowers
        vec2 cell = flat2 * size; cell.x += 0.5 * mod(floor(cell.y), 2.0);
        vec2 home = floor(cell), to = fract(cell) - 0.5; float far = length(to);
        float petals = 0.33 + 0.11 * cos(5.0 * (atan(to.y, to.x) + home.x * 1.3 + home.y * 2.1)), soft = fwidth(far) + 0.01;
        part = smoothstep(petals, petals - soft, far) * smoothstep(0.07, 0.07 + soft, far);
    } else {  // something that settles on top, such as snow
        float up = normalize(insideNormal).y + (texture(noise, inside * size * 0.35).r - 0.5) * 1.6;
        part = smoothstep(0.42, 0.5, up); metal *= 1.0 - part; rough = mix(rough, 0.85, part);
    }
    color = mix(color, m[1].rgb, part * m[1].a);
}

vec4 Surface(float there) {
    // Solid objects fade with a pattern of dots, so that the background shows through and they needn't be sorted.
    if (Special && there < 0.99) {
        int y = int(gl_FragCoord.y), x = int(gl_FragCoord.x) ^ y;
        int dot16 = (x & 1) << 3 | (y & 1) << 2 | (x & 2) | (y & 2) >> 1;
        if (m[6].w < 0.5 && there <= (float(dot16) + 0.5) / 16.0) discard;
    }
    vec3 color = Tinted(); float opacity = m[0].a;
    if (Special && m[4].z > 0.5) {
        vec4 read = texture(picture, vec2(uv.x, 1.0 - uv.y) * m[8].xy + m[8].zw + m[6].xy * time);
        color *= read.a > 0.0 ? pow(read.rgb / read.a, vec3(2.2)) : vec3(0); opacity *= read.a;
        if (m[6].w < 0.5 && read.a < 0.4) discard;
    }
    return vec4(color, opacity);
}
)";

inline constexpr const char* SolidFragment = R"(
uniform mat4 toShadow; uniform int lightCount, shadowLight;
uniform vec4 lightPlace[10];  // w is the lamp's range, or 0 for a sun
uniform vec4 lightColor[10];  // w is the cosine of half the cone's angle, or -1
uniform vec3 lightAim[10];
uniform float exposure;

float Lit() {
    vec4 at = toShadow * vec4(place + normalize(normal) * 0.03, 1);
    if (any(lessThan(at.xyz, vec3(0))) || any(greaterThan(at.xyz, vec3(1)))) return 1.0;
    vec2 texel = 1.3 / vec2(textureSize(shadows, 0));
    float turn = fract(52.98 * fract(dot(gl_FragCoord.xy, vec2(0.067, 0.00584)))) * 6.283;
    vec2 a = vec2(cos(turn), sin(turn)) * texel, b = vec2(-a.y, a.x);
    return 0.25 * (texture(shadows, vec3(at.xy + a, at.z)) + texture(shadows, vec3(at.xy - a, at.z)) +
                   texture(shadows, vec3(at.xy + b * 1.8, at.z)) + texture(shadows, vec3(at.xy - b * 1.8, at.z)));
}

// What a surface reflects: sky, ground, and long lamps overhead.
vec3 Surroundings(vec3 way, float rough) {
    vec3 sky = mix(skyBottom.rgb, skyTop.rgb, smoothstep(-0.4 - rough * 0.4, 0.4 + rough * 0.4, way.y));
    float wide = 0.03 + rough * 0.5;
    float lamp = smoothstep(wide, 0.0, abs(way.y - 0.62) - 0.07) + 0.6 * smoothstep(wide, 0.0, abs(way.y - 0.2) - 0.02);
    float gaps = smoothstep(-0.2 - rough, 0.2 + rough, sin(atan(way.x, way.z) * 3.0 + 0.6));
    return sky + studio.rgb * lamp * gaps * (1.0 - rough * 0.75);
}

void Paint(inout vec3 color, inout float metal, inout float rough, inout vec3 facing) {
    vec4 grain = texture(noise, inside * 0.9), rough2 = texture(noise, inside * 3.1 + 0.37);
    if (Patterned && m[4].x > 0.5) PaintPattern(m[4].x, color, metal, rough);
    float wear = m[3].z, dirt = m[3].w;
    if (wear > 0.0) {
        float bend = length(fwidth(normalize(normal))) / max(length(fwidth(place)), 1e-5);
        float edge = smoothstep(9.0, 45.0, bend) * smoothstep(0.38, 0.62, grain.r * 0.8 + rough2.g * 0.35);
        float scratch = smoothstep(0.90 - wear * 0.12, 0.94 - wear * 0.12, rough2.g * 0.62 + grain.r * 0.45);
        float bare = clamp((edge + scratch) * wear * 1.4, 0.0, 1.0);
        color = mix(color, vec3(0.46, 0.44, 0.42), bare); metal = mix(metal, 0.9, bare); rough = mix(rough, 0.38, bare);
    }
    if (dirt > 0.0) {
        float flat3 = clamp(facing.y, 0.0, 1.0), low = smoothstep(1.6, 0.0, place.y) * 0.35 * (1.0 - flat3);
        float wide = mix(0.5, texture(noise, place * 0.083).r, flat3);
        float grime = clamp(smoothstep(0.3, 0.8, grain.r * 0.5 + rough2.r * 0.3 + (wide - 0.5) * 1.2 + 0.1 + low) * dirt * 1.5, 0.0, 0.92);
        color = mix(color, vec3(0.055, 0.045, 0.035), grime * 0.8); rough = mix(rough, 0.95, grime); metal *= 1.0 - grime * 0.7;
    }
    if (m[7].y > 0.0 && uv.y < 0.5) {
        float at = fract(inside.y * 3.1 + 0.27) - 0.5, edge = fwidth(inside.y * 3.1) + 0.003;
        float seam = smoothstep(0.016 + edge, 0.016, abs(at)), lip = smoothstep(edge + 0.016, 0.0, abs(at - 0.03 - edge));
        color *= 1.0 - 0.55 * seam; rough = mix(rough, 0.8, seam); color += lip * 0.06;
    }
    facing = normalize(facing + (vec3(rough2.r, grain.g, rough2.g) - 0.5) * 0.07);
    rough = clamp(rough + (rough2.r - 0.5) * 0.22, 0.06, 1.0);
}

void main() {
    if (place.y < floorCut) discard;
    float there = Special ? tint.a * m[4].w : 1.0;
    vec4 surface = Surface(there); vec3 color = surface.rgb; float opacity = surface.a;
    vec3 toEye = eye - place; float distance2 = length(toEye); toEye /= distance2;
    vec3 facing = normalize(normal); if (!gl_FrontFacing) facing = -facing;
    float away = clamp(dot(facing, toEye), 0.0, 1.0);
    if (Special && m[6].z > 0.0) opacity *= mix(1.0, away * away * (1.0 - abs(uv.y)), m[6].z);
    vec3 light = vec3(0);
    if (Unlit) light = color;
    else {
        float metal = m[3].x, rough = m[3].y;
        Paint(color, metal, rough, facing);
        vec3 shine = mix(vec3(0.04), color, metal), matte = color * (1.0 - metal);
        float a2 = rough * rough * rough * rough, k = (rough + 1.0) * (rough + 1.0) / 8.0;
        for (int i = 0; i < lightCount; ++i) {
            vec3 way = -lightAim[i]; float strength = 1.0;
            if (lightPlace[i].w > 0.0) {
                way = lightPlace[i].xyz - place;
                float far = length(way); way /= far;
                float part = far * far / (lightPlace[i].w * lightPlace[i].w), edge = clamp(1.0 - part * part, 0.0, 1.0);
                strength = edge * edge / (1.0 + far * far * 0.12);
                if (lightColor[i].a > -1.0) strength *= smoothstep(lightColor[i].a, mix(lightColor[i].a, 1.0, 0.35), dot(-way, lightAim[i]));
            }
            float lit = dot(facing, way);
            if (lit <= 0.0 || strength < 0.002) continue;
            if (i == shadowLight) strength *= Lit();
            vec3 between = normalize(way + toEye);
            float nh = max(dot(facing, between), 0.0), d = nh * nh * (a2 - 1.0) + 1.0;
            float spread = a2 / (3.14159 * d * d) / ((lit * (1.0 - k) + k) * (away * (1.0 - k) + k)) * 0.25;
            vec3 edgeShine = shine + (1.0 - shine) * Fifth(1.0 - max(dot(between, toEye), 0.0));
            light += (matte + edgeShine * min(spread, 24.0)) * lightColor[i].rgb * (lit * strength);
        }
        vec3 ambient = Ambient(facing.y);
        float crouch = 0.55 + 0.45 * smoothstep(0.0, 0.7, place.y + max(facing.y, 0.0) * 0.7);
        vec3 edgeShine = shine + (max(vec3(1.0 - rough), shine) - shine) * Fifth(1.0 - away);
        light += matte * ambient * crouch + Surroundings(reflect(-toEye, facing), rough) * edgeShine * crouch;
        if (m[7].x > 0.0) {
            vec2 bump = (texture(noise, inside * 1.7).rg - 0.5) * 0.008 * rough;
            vec3 seen = textureLod(reflection, gl_FragCoord.xy / screen + bump, rough * 6.0).rgb;
            light += seen * m[7].x * mix(0.25, 1.0, pow(1.0 - away, 2.0));
        }
        // Makes strongly lit surfaces glow less.
        light /= 1.0 + 0.35 * max(max(light.r, max(light.g, light.b)) * exposure - 0.8, 0.0);
    }
    light += m[2].rgb + glow.rgb * glow.a + m[5].rgb * studio.rgb * (m[5].a * pow(1.0 - away, 4.0) * 2.0);
    if (!(dot(light, light) < 1e8)) light = vec3(0);  // the glow would spread one invalid pixel over the picture
    float mist = fog.y > fog.x ? clamp((distance2 - fog.x) / (fog.y - fog.x), 0.0, 1.0) * fogColor.a : 0.0;
    if (!Special || m[6].w < 0.5) result = vec4(mix(light, Air(), mist), 1.0);
    else if (m[6].w < 1.5) result = vec4(light * opacity * there * (1.0 - mist), 0.0);
    else result = vec4(mix(light, Air(), mist), 1.0) * opacity * there;
})";

inline constexpr const char* ShownInputs = "uniform float exposure, saturation;\n";
// Converts light to screen colours, in one step.
inline constexpr const char* Shown = R"(
vec3 Shown(vec3 c) {
    c = max(mix(vec3(dot(c, vec3(0.25, 0.65, 0.1))), c, saturation), 0.0) * (exposure * 0.8);
    vec3 root = sqrt(c);
    return (0.975 * c + 0.081 * root) / (c - 0.068 * root + 0.232);
}
)";

// Paints dirt, scratches and seams on sheets of metal. Returns how strong an edge is at this pixel.
inline constexpr const char* PlainBody = R"(
float WearBody(inout vec3 color, vec3 facing, float nearness, float away) {
    vec2 old = texelFetch(wear, ivec2(inside.xy * 80.0 + inside.z * vec2(49, 67)) & 255, 0).rg;
    vec3 turned = fwidth(facing) * (away * nearness);
    float bend = dot(turned, turned) * 500.0, edge = clamp(bend - 0.25, 0.0, 1.0) * clamp(1.6 - bend * 0.1, 0.0, 1.0);
    float high = inside.y * 3.1 + 0.77, band = fract(floor(high) * 0.5) * 0.32;
    float across = abs(abs(inside.x) - 0.13 - band) * 3.1 + clamp(1.5 - fwidth(inside.x) * nearness * 1600.0, 0.0, 1.0);
    float gap = min(0.5 - abs(fract(high) - 0.5), across) * nearness * 270.0;
    float seam = clamp(2.2 - gap, 0.0, 1.0 - uv.y), lip = clamp(1.0 - abs(gap - 3.4), 0.0, 1.0 - uv.y);
    float dark = Special && m[4].z > 0.5 ? 0.0 : 1.0 - uv.x;
    color = mix(color, vec3(0.05, 0.047, 0.044), min(old.x * m[3].w * 0.8 + dark * (0.1 + old.x * (0.1 + m[3].w)), 0.9));
    color = mix(color, vec3(0.46, 0.44, 0.42), min(edge * (0.12 + old.x * m[3].z) + old.y * m[3].z, 1.0));
    color = color * (1.0 - 0.7 * seam) + lip * 0.05;
    return edge;
}
)";

// Without a graphics card, both sides of each branch are computed. So each case has a program of its own, with
// constants such as `Wear` and `Pattern`.
inline constexpr const char* PlainFragment = R"(
void main() {
    float there = Special ? tint.a * m[4].w : 1.0;
    vec4 surface = Surface(there); vec3 color = surface.rgb;
    vec3 toEye = eye - place; float distance2 = dot(toEye, toEye), nearness = inversesqrt(distance2); toEye *= nearness;
    vec3 facing = normalize(normal); if (!gl_FrontFacing) facing = -facing;
    float away = clamp(dot(facing, toEye), 0.0, 1.0), edge = 1.0 - away;
    float bevel = 0.0; vec3 light = color, shone = vec3(0);
    if (!Unlit) {
        float metal = m[3].x, rough = m[3].y;
        // A floor's vertices know how wet it is and which plates are brighter.
        if (Wear == 2) {
            vec2 old = texture(wear, place.xz * 0.083).rg;
            float dirt = min(old.r * m[3].w * 1.3, 0.9), wet = uv.x * (1.0 - dirt);
            color = mix(color * (uv.y - old.g * 0.3), vec3(0.05, 0.046, 0.043), dirt * 0.55);
            rough = mix(mix(rough, 0.95, dirt), 0.1, wet); metal *= 1.0 - dirt * 0.7;
            vec2 at = mirrored.xy / mirrored.z * 0.5 + 0.5;
            vec4 seen = (texture(reflection, at) + texture(reflection, at + vec2(0, 0.015)) + texture(reflection, at + vec2(0, 0.035))) * 0.333;
            shone = seen.rgb * seen.rgb * ((1.0 + 10.0 * seen.a) * wet * (0.4 + 1.2 * edge * edge));
        }
        if (Pattern > 0) PaintPattern(float(Pattern), color, metal, rough);
        if (Wear == 1) {
            vec2 old = texelFetch(wear, ivec2(inside.xy * 80.0 + inside.z * vec2(49, 67)) & 255, 0).rg;
            color = mix(color * (1.0 - old.x * m[3].w * 0.8), vec3(0.3, 0.285, 0.27), old.y * m[3].z);
        }
        if (Wear == 3) bevel = WearBody(color, facing, nearness, away);
        vec3 shine = mix(vec3(0.04), color, metal), matte = color * (1.0 - metal), lit = vec3(0), glint = vec3(0);
        float a2 = rough * rough * rough * rough, k = (rough + 1.0) * (rough + 1.0) / 8.0, most = a2 * 0.0796 / (away * (1.0 - k) + k);
        for (int i = 0; i < Lamps; ++i) {
            vec4 at = scene[i * 3 + 6], shade = scene[i * 3 + 7], aim = scene[i * 3 + 8];
            vec3 way = at.xyz - place; float far2 = dot(way, way); way *= inversesqrt(far2);
            float part = far2 * at.w, fade = max(1.0 - part * part, 0.0);
            float cone = shade.a < -2.0 ? 1.0 : clamp((dot(way, aim.xyz) - shade.a) * aim.w, 0.0, 1.0), turned = max(dot(facing, way), 0.0);
            vec3 strength = shade.rgb * (fade * fade * cone * cone * turned / (1.0 + far2 * 0.12));
            vec3 between = way + toEye;
            float nh = max(dot(facing, between), 0.0), wide2 = dot(between, between), d = nh * nh * (a2 - 1.0) + wide2;
            lit += strength;
            if (i < 4) glint += strength * min(most * wide2 * wide2 / (d * d * (turned * (1.0 - k) + k)), 24.0);
        }
        light = matte * lit + shine * glint;
        vec3 ambient = Ambient(facing.y);
        float crouch = 0.55 + 0.45 * clamp((place.y + max(facing.y, 0.0) * 0.7) * 1.4, 0.0, 1.0);
        vec3 edgeShine = shine + (max(vec3(1.0 - rough), shine) - shine) * Fifth(edge);
        float up = 2.0 * away * facing.y - toEye.y, wide = 1.0 / (0.03 + rough * 0.5);
        float lamp = clamp(1.0 - (abs(up - 0.62) - 0.07) * wide, 0.0, 1.0) + 0.6 * clamp(1.0 - (abs(up - 0.2) - 0.02) * wide, 0.0, 1.0);
        vec3 around = mix(skyBottom.rgb, skyTop.rgb, clamp(up / (0.8 + rough * 0.8) + 0.5, 0.0, 1.0)) + studio.rgb * lamp * (0.6 - rough * 0.45);
        light += (matte * ambient + around * edgeShine) * crouch;
        if (Wear == 3) light *= Special && m[4].z > 0.5 ? 1.0 : 0.25 + 0.75 * uv.x;
    }
    light += shone + glow.rgb + rim.rgb * studio.rgb * (Fifth(edge) + bevel * 0.1);
    float mist = clamp((distance2 * nearness - fog.x) * fog.y, 0.0, 1.0) * fogColor.a, opacity = surface.a * there;
    float beyond = max(light.r, max(light.g, light.b)) - 0.85;
    light /= 1.0 + 0.9 * max(beyond, 0.0);  // keeps bright lamps coloured instead of white
    beyond = max(beyond - 1.2, 0.0);  // only very bright light glows
    if (!Special || m[6].w < 0.5) result = vec4(Shown(mix(light, Air(), mist)), beyond * 0.125 * (1.0 - mist));
    else if (m[6].w < 1.5) result = vec4(Shown(light * (1.0 - mist)) * opacity, 0.0);
    else result = vec4(Shown(mix(light, Air(), mist)), 1.0) * opacity;
})";

// For flat images of spectators. Red in the texture is the share of the item's own colour, green that of its glow
// colour, and blue how much the pixel shines by itself. `uv` counts the texture's pixels, from the top.
inline constexpr const char* DyedFragment = R"(
void main() {
    // Chooses a smaller copy of the texture by the distance, because smooth reading would be too slow.
    float far = 1.0 / gl_FragCoord.w; int smaller = int(far > 17.0) + int(far > 34.0);
    vec4 seen = texelFetch(picture, ivec2(uv) >> smaller, smaller); if (seen.a < 0.5) discard;
    vec3 part = seen.rgb * seen.rgb, light = tint.rgb * part.r + glow.rgb * part.g + vec3(0.7, 0.85, 1.0) * part.b;
    float mist = clamp((far - fog.x) * fog.y, 0.0, 1.0) * fogColor.a;
    result = vec4(Shown(mix(light, fogColor.rgb * 1.2, mist)), 0);
})";

inline constexpr const char* MarkFragment = R"(
void main() {
    float far = length(uv * 2.0 - 1.0), dark = max(1.0 - far, 0.0), glow = clamp(far * 2.22 - 1.0, 0.0, 1.0);
    float ring = max(1.0 - 20.0 * abs(far - 0.9), far < 0.9 ? 0.3 * glow * glow : 0.0);
    result = m[7].z > 1.5 ? vec4(Shown(tint.rgb), 1) * (tint.a * ring) : vec4(0, 0, 0, tint.a * dark * dark * (3.0 - 2.0 * dark));
})";

inline constexpr const char* SeenFragment = R"(
in vec2 uv; out vec4 result; in vec3 seen; uniform sampler2D ground;
void main() { result = texture(ground, seen.xy / seen.z * 0.5 + 0.5); })";

inline constexpr const char* ParticleVertex = R"(
layout(location=0) in vec4 place0; layout(location=1) in vec4 color0; layout(location=2) in vec4 look0;
layout(location=3) in vec3 streak;
uniform mat4 viewProjection; uniform vec3 eye, right, up;
out vec2 uv; out vec4 color; out float height; flat out vec2 look;
void main() {
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
    float size = place0.w * 0.5, turn = look0.x;
    vec3 across = right, along = up; float longer = length(streak);
    if (longer > 0.0001) {
        vec3 to = normalize(eye - place0.xyz);
        vec3 side = cross(streak, to);
        if (length(side) > 0.0001) { across = normalize(side); along = normalize(streak) * (1.0 + longer / size); }
    } else { float c = cos(turn), s = sin(turn); across = right * c + up * s; along = up * c - right * s; }
    uv = corner; color = color0; look = look0.yz;
    vec3 place = place0.xyz + (across * corner.x + along * corner.y) * size;
    height = place.y / size; gl_Position = viewProjection * vec4(place, 1);
})";

// Needs two constants in front: whether this is the Low quality level, and the shape if all particles have the same.
inline constexpr const char* ParticleFragment = R"(
in vec2 uv; in vec4 color; in float height; flat in vec2 look; out vec4 result;
float Fifth(float x) { float x2 = x * x; return x2 * x2 * x; }
uniform sampler3D noise; uniform sampler2D wear;  // reading `wear` is faster than reading `noise`
void main() {
    float far = length(uv), shape = 0.0;
    int kind = Plain ? Shape : int(look.x);
    if (kind == 0) shape = pow(max(1.0 - far, 0.0), 2.0);
    else if (kind == 1) {  // a drop of hot metal with a thin tail
        float side = max(1.0 - abs(uv.x) * (1.6 - uv.y), 0.0);
        shape = side * side * side * (0.5 + 0.5 * uv.y) * min((1.0 - uv.y) * 4.0, 1.0);
    }
    else if (kind == 2) {
        float puff = Plain ? 0.3 + 0.4 * texture(wear, uv * 0.14 + look.y * vec2(1, 3)).r
                           : texture(noise, vec3(uv * 0.22 + look.y, look.y * 3.0)).r;
        shape = smoothstep(1.0, 0.25, far + (0.55 - puff) * 1.3) * 0.8;
    } else if (kind == 3) shape = smoothstep(0.09, 0.0, abs(far - 0.88));
    else if (kind == 4) shape = step(abs(uv.x) * 1.4 + abs(uv.y), 0.9) * (0.6 + 0.4 * uv.y);
    else {
        float ray = abs(cos(atan(uv.y, uv.x) * 4.5)), longer = 0.75 + 0.25 * sin(atan(uv.y, uv.x) * 3.0 + look.y * 6.0);
        shape = smoothstep(1.0, 0.75, far / ((0.24 + 0.76 * Fifth(ray)) * longer)) * (1.0 + 3.0 * max(1.0 - far * 2.5, 0.0));
        shape *= smoothstep(0.0, 0.4, abs(height));  // fades out near the floor, which would cut the rays off
    }
    vec3 light = color.rgb * shape;
    // Keeps bright sparks coloured instead of white.
    if (Plain) light /= 1.0 + 0.7 * max(max(light.r, max(light.g, light.b)) - 0.85, 0.0);
    result = vec4(Plain ? Shown(light) : light, 0);
    if (look.y >= 0.0 && color.a > 0.0) result = vec4(Plain ? Shown(color.rgb) : color.rgb, 1.0) * shape * color.a;
})";

inline constexpr const char* WholeVertex = R"(
noperspective out vec2 uv;
void main() { uv = vec2((gl_VertexID << 1) & 2, gl_VertexID & 2); gl_Position = vec4(uv * 2.0 - 1.0, 0, 1); })";

inline constexpr const char* FarVertex = R"(
noperspective out vec2 uv;
void main() { uv = vec2((gl_VertexID << 1) & 2, gl_VertexID & 2); gl_Position = vec4(uv * 2.0 - 1.0, 1, 1); })";

// Draws the backdrop as an earlier camera saw it. `corners` belong to a triangle around the picture.
inline constexpr const char* BackdropVertex = R"(
noperspective out vec3 seen; uniform vec3 corners[3];
void main() { seen = corners[gl_VertexID]; gl_Position = vec4(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0, 1, 1); })";
inline constexpr const char* BackdropFragment = R"(
noperspective in vec3 seen; out vec4 result; uniform sampler2D from;
void main() { result = texture(from, seen.xy / seen.z * 0.5 + 0.5); })";

// Needs the constant `Plain` and the function `Shown` in front.
inline constexpr const char* SkyFragment = R"(
noperspective in vec2 uv; out vec4 result;
uniform mat4 toWorld; uniform vec3 eye, horizon, zenith, moon; uniform float stars, clouds; uniform sampler3D noise;
void main() {
    vec4 far = toWorld * vec4(uv * 2.0 - 1.0, 1, 1); vec3 way = normalize(far.xyz / far.w - eye);
    float up = max(way.y, 0.0); vec3 light = mix(horizon, zenith, smoothstep(0.0, 0.55, up));
    vec2 at = way.xz / (up + 0.22);
    float puff = 0.0;  // clouds are too slow for the Low quality level
    if (!Plain) puff = texture(noise, vec3(at * 0.16, 0.3)).r * 0.65 + texture(noise, vec3(at * 0.5, 0.7)).r * 0.35;
    float cover = smoothstep(0.46, 0.72, puff) * clouds * smoothstep(0.02, 0.2, up), toMoon = max(dot(way, normalize(moon)), 0.0);
    if (Plain) {
        vec2 cell = way.xy * 45.0, home = floor(cell);
        float even = fract(dot(home, vec2(0.7548, 0.5698))), chance = fract(even * (even + 37.2) * 11.3), halo = max(toMoon * 20.0 - 19.0, 0.0);
        float star = max(1.0 - 9.0 * length(cell - home - 0.3 - 0.4 * chance), 0.0) * step(0.86, chance);
        light += (vec3(0.55, 0.62, 0.75) * (smoothstep(0.9991, 0.9994, toMoon) + 0.1 * halo * halo) + star) * min(stars, 1.0);
    } else if (stars > 0.0) {
        vec2 cell = way.xy * 90.0, home = floor(cell); float chance = fract(sin(dot(home, vec2(12.9898, 78.233))) * 43758.5453);
        vec2 off = cell - home - 0.5 - 0.3 * vec2(sin(chance * 90.0), cos(chance * 70.0));
        light += smoothstep(0.13, 0.0, length(off)) * smoothstep(0.86, 1.0, chance) * stars * (1.0 - cover) * smoothstep(0.05, 0.3, up);
        light += vec3(0.55, 0.62, 0.75) * (smoothstep(0.9991, 0.9994, toMoon) * (1.4 - cover) + 0.35 * pow(toMoon, 220.0));
    }
    vec3 lit = mix(horizon * 1.7, vec3(dot(zenith, vec3(0.4))) + zenith * 1.4, stars > 0.0 ? 0.25 : 0.9);
    if (stars <= 0.0) lit = vec3(1.0) * max(horizon.b, zenith.b) * 1.25;
    light = mix(light, lit * (0.75 + 0.5 * smoothstep(0.5, 0.85, puff)), cover);
    result = Plain ? vec4(Shown(light), 0) : vec4(light, 1);
})";

// Finds how much light reaches each pixel past its surroundings, and the pixel's distance from the camera.
inline constexpr const char* OcclusionFragment = R"(
noperspective in vec2 uv; out vec4 result;
uniform sampler2D depth; uniform mat4 toWorld; uniform vec3 eye; uniform vec2 metre;
vec3 At(vec2 at) { vec4 p = toWorld * vec4(vec3(at, texture(depth, at).r) * 2.0 - 1.0, 1); return p.xyz / p.w; }
vec3 Nearer(vec3 a, vec3 b) { return dot(a, a) < dot(b, b) ? a : b; }
void main() {
    const float reach = 0.45; const int looks = 12;
    result = vec4(1, 1e4, 0, 1);
    if (texture(depth, uv).r >= 1.0) return;
    vec3 here = At(uv); float far = distance(eye, here);
    vec2 texel = 1.0 / vec2(textureSize(depth, 0));
    vec3 x = Nearer(At(uv + vec2(texel.x, 0)) - here, here - At(uv - vec2(texel.x, 0)));
    vec3 y = Nearer(At(uv + vec2(0, texel.y)) - here, here - At(uv - vec2(0, texel.y)));
    vec3 facing = normalize(cross(x, y)); if (dot(facing, eye - here) < 0.0) facing = -facing;
    float turn = 6.283 * fract(52.9829 * fract(dot(floor(mod(gl_FragCoord.xy, 4.0)), vec2(0.06711, 0.00584) * 9.0))), sum = 0.0;
    for (int i = 0; i < looks; ++i) {
        float angle = turn + float(i) * 2.4, out2 = sqrt((float(i) + 0.5) / float(looks)) * reach / far;
        vec3 way = At(uv + vec2(cos(angle), sin(angle)) * metre * out2) - here;
        float far2 = dot(way, way);
        sum += max(dot(way, facing) - 0.012 - 0.002 * far, 0.0) / (far2 + 0.002) * max(1.0 - far2 / (reach * reach), 0.0);
    }
    result = vec4(max(1.0 - sum * 2.4 / float(looks), 0.0), far, 0, 1);
})";

// Smooths the result of `OcclusionFragment` among neighbouring pixels at a similar distance.
inline constexpr const char* ShadeFragment = R"(
noperspective in vec2 uv; out vec4 result; uniform sampler2D shade;
void main() {
    vec2 texel = 1.0 / vec2(textureSize(shade, 0)); vec2 here = texture(shade, uv).rg; float sum = 0.0, all = 1e-4;
    for (int i = 0; i < 16; ++i) {
        vec2 seen = texture(shade, uv + (vec2(i & 3, i >> 2) - 1.5) * texel).rg;
        float part = max(1.0 - abs(seen.y - here.y) * 6.0, 0.001);
        sum += seen.x * part; all += part;
    }
    result = vec4(vec3(mix(0.15, 1.0, sum / all)), 1);
})";

inline constexpr const char* OutlineFragment = R"(
noperspective in vec2 uv; out vec4 result; uniform sampler2D mask; uniform vec4 color;
void main() {
    if (texture(mask, uv).r < 1.0) discard;
    vec2 size = vec2(textureSize(mask, 0)); float near = 0.0;
    for (int i = 0; i < 24; ++i) {
        float far = i < 12 ? 0.35 : 1.0, angle = float(i) * 0.5236;
        if (texture(mask, uv + far * 0.006 * vec2(cos(angle) * size.y / size.x, sin(angle))).r < 1.0) near = max(near, 1.3 - far);
    }
    if (near <= 0.0) discard;
    result = vec4(color.rgb * 3.0, color.a * min(near, 1.0));
})";

// Blurs what is behind the focus. Needs the constant `Quick` in front, which can halve the number of samples.
inline constexpr const char* DistanceFragment = R"(
noperspective in vec2 uv; out vec4 result;
uniform sampler2D scene, depth; uniform mat4 toWorld; uniform vec3 eye; uniform float focus, aperture;
float Softness(vec2 at) {
    vec4 p = toWorld * vec4(vec3(at, texture(depth, at).r) * 2.0 - 1.0, 1);
    return smoothstep(1.0, 2.6, distance(p.xyz / p.w, eye) / focus);
}
void main() {
    const int looks = Quick ? 7 : 14;
    float soft = Softness(uv); if (soft < 0.02) discard;
    vec2 size = vec2(textureSize(scene, 0)), reach = vec2(size.y / size.x, 1) * 0.007 * soft * aperture; vec4 sum = vec4(0);
    for (int i = 0; i < looks; ++i) {
        float angle = float(i) * 2.4; vec2 at = uv + reach * sqrt((float(i) + 0.5) / float(looks)) * vec2(cos(angle), sin(angle));
        sum += vec4(min(textureLod(scene, at, 1.0).rgb, 20.0), 1) * (Softness(at) + 0.001);
    }
    result = vec4(sum.rgb / sum.a, min(soft * 4.0, 1.0));
})";

inline constexpr const char* FlareFragment = R"(
noperspective in vec2 uv; out vec4 result;
uniform sampler2D bright, wide, dirt; uniform vec2 raysFrom; uniform float flares, rays, dirtPart;
vec3 Lamp(vec2 at) { return clamp(texture(bright, at).rgb - 0.7, 0.0, 6.0); }
void main() {
    vec3 sum = vec3(0); vec2 side = uv - 0.5;
    for (int i = 0; i < 4; ++i) {
        vec2 at = 0.5 - side * (0.5 + float(i) * 0.45);
        sum += Lamp(at) * smoothstep(0.5, 0.15, length(at - 0.5)) * mix(vec3(0.2, 0.35, 0.8), vec3(0.8, 0.35, 0.2), float(i) / 3.0) * 0.12;
    }
    float between = fract(52.9829 * fract(dot(gl_FragCoord.xy, vec2(0.06711, 0.00584))));
    for (int i = -14; i <= 14; ++i) {
        float far = float(i) + between - 0.5;
        sum += Lamp(uv + vec2(far * 0.011, 0)) * exp(-0.16 * abs(far)) * vec3(0.03, 0.05, 0.1);
    }
    sum *= flares;
    if (rays > 0.0) {
        const int looks = 28; vec3 shaft = vec3(0); float part = 1.0;
        vec2 way = (raysFrom - uv) * 0.85 / float(looks), at = uv + way * between;
        for (int i = 0; i < looks; ++i, at += way, part *= 0.93) shaft += min(texture(bright, at).rgb, 5.0) * part;
        sum += shaft * rays / float(looks);
    }
    result = vec4(sum + (sum + texture(wide, uv).rgb) * texture(dirt, uv).r * dirtPart, 1);
})";

// Makes a smaller copy. With `first`, it shows only what is bright enough to glow.
inline constexpr const char* DownFragment = R"(
noperspective in vec2 uv; out vec4 result; uniform sampler2D from; uniform float first, threshold;
void main() {
    vec2 t = 1.0 / vec2(textureSize(from, 0));
    vec3 sum = texture(from, uv).rgb * 4.0;
    for (int i = 0; i < 4; ++i) sum += texture(from, uv + t * vec2((i & 1) * 2 - 1, (i >> 1) * 2 - 1)).rgb;
    sum /= 8.0;
    if (!(dot(sum, sum) < 1e9)) sum = vec3(0);
    if (first > 0.5) { sum = min(sum, vec3(30)); float most = max(sum.r, max(sum.g, sum.b)); sum *= max(most - threshold, 0.0) / max(most, 1e-4); }
    result = vec4(sum, 1);
})";

inline constexpr const char* UpFragment = R"(
noperspective in vec2 uv; out vec4 result; uniform sampler2D from; uniform float part, wide;
void main() {
    vec2 t = 0.9 * wide / vec2(textureSize(from, 0));
    vec3 sum = texture(from, uv).rgb * 4.0;
    for (int i = 0; i < 4; ++i) {
        sum += texture(from, uv + t * vec2((i & 1) * 2 - 1, (i >> 1) * 2 - 1)).rgb;
        sum += texture(from, uv + t * (i < 2 ? vec2(i * 2 - 1, 0) : vec2(0, i * 2 - 5))).rgb * 2.0;
    }
    result = vec4(sum / 16.0 * part, 1);
})";

// Needs two constants in front: whether rare effects are needed, such as blur, and whether edges need smoothing.
inline constexpr const char* FinalFragment = R"(
noperspective in vec2 uv; out vec4 result;
uniform sampler2D scene, bloom, soft, lens, table;
uniform vec4 flash; uniform vec3 darks, lights;
uniform float exposure, bloomPart, vignette, saturation, contrast, blur, clear, seed, split, tablePart;
vec3 ToneMap(vec3 c) { return clamp(c * (2.51 * c + 0.03) / (c * (2.43 * c + 0.59) + 0.14), 0.0, 1.0); }
vec4 Even(vec4 c) { c.rgb /= 1.0 + max(c.r, max(c.g, c.b)); return c; }
float Grey(vec2 at) { return dot(Even(texture(scene, at)).rgb, vec3(0.3, 0.6, 0.1)); }
vec4 Seen(vec2 at) {
    if (!Stepped) return texture(scene, at);
    vec2 texel = 1.0 / vec2(textureSize(scene, 0)), corner = texel * 0.6;
    float a = Grey(at - corner), b = Grey(at + vec2(corner.x, -corner.y));
    float c = Grey(at + vec2(-corner.x, corner.y)), d = Grey(at + corner);
    vec2 along = vec2(c + d - a - b, a + c - b - d);
    along = clamp(along / (min(abs(along.x), abs(along.y)) + 0.03 * (a + b + c + d) + 0.01), -2.5, 2.5) * texel;
    vec4 both = (Even(texture(scene, at - along * 0.4)) + Even(texture(scene, at + along * 0.4))) * 0.5;
    both.rgb /= max(1.0 - max(both.r, max(both.g, both.b)), 1e-3);
    return both;
}
vec3 Tabled(vec3 c) {  // looks the colour up in a table with 16 steps each for red, green and blue
    float blue = c.b * 15.0, low = floor(blue); vec2 at = (c.rg * 15.0 + 0.5) / vec2(256.0, 16.0);
    vec3 near = textureLod(table, at + vec2(low / 16.0, 0), 0.0).rgb;
    return mix(near, textureLod(table, at + vec2(min(low + 1.0, 15.0) / 16.0, 0), 0.0).rgb, blue - low);
}
vec3 Developed(vec3 light) {
    vec3 color = light * exposure;
    float grey = dot(color, vec3(0.25, 0.65, 0.1));
    color = mix(vec3(grey), color, saturation) * mix(darks, lights, grey / (grey + 0.25));
    color /= 1.0 + 0.3 * max(grey - 0.7, 0.0);  // keeps the shading of white paint in strong light
    color = ToneMap(max((color - 0.18) * contrast + 0.18, 0.0) * 0.8);
    color *= 1.0 - vignette * smoothstep(0.35, 0.95, length((uv - 0.5) * vec2(1.15, 1.0)));
    color = pow(mix(color, flash.rgb, flash.a), vec3(1.0 / 2.2));
    return tablePart > 0.0 ? mix(color, Tabled(color), tablePart) : color;
}
void main() {
    vec2 at = uv; if (Rare && clear > 0.5) at.y = 1.0 - at.y;
    vec4 seen = Seen(at);
    if (!(dot(seen, seen) < 1e9)) seen = vec4(0, 0, 0, 1);
    if (Rare && split > 0.0) { vec2 out2 = (at - 0.5) * split; seen.r = texture(scene, at + out2).r; seen.b = texture(scene, at - out2).b; }
    if (Rare && blur > 0.0) seen.rgb = mix(seen.rgb, texture(soft, at).rgb, blur);
    vec3 halo = texture(bloom, at).rgb * bloomPart + texture(lens, at).rgb;
    // The colour of a half-covered pixel is computed as if it were fully covered. The opacity then says how much is
    // covered.
    if (Rare && clear > 0.5) {
        float cover = clamp(seen.a, 0.0, 1.0); vec3 around = Developed(halo) * (1.0 - cover);
        vec3 color = Developed(seen.rgb / max(cover, 0.02) + halo) * cover + around;
        result = vec4(color, cover + max(around.r, max(around.g, around.b)));
        return;
    }
    vec3 color = Developed(seen.rgb + halo);
    // Random noise hides the bands in dark skies.
    color += (fract(52.9829 * fract(dot(gl_FragCoord.xy, vec2(0.06711, 0.00584)) + seed)) - 0.5) / 200.0;
    result = vec4(color, 1);
})";

// All programs below but LensBlurFragment finish the picture of the Low quality level. It is in screen colours already,
// and its opacity stores how much each pixel glows.
inline constexpr const char* GlowFragment = R"(
noperspective in vec2 uv; out vec4 result; uniform sampler2D from;
void main() {
    vec2 t = 1.0 / vec2(textureSize(from, 0));
    vec4 seen = 0.25 * (texture(from, uv + t * vec2(-1, -1)) + texture(from, uv + t * vec2(1, -1)) +
                        texture(from, uv + t * vec2(-1, 1)) + texture(from, uv + t));
    float flame = clamp(max(seen.r, max(seen.g, seen.b)) * 8.0 - 7.0, 0.0, 1.0);
    result = vec4(seen.rgb * seen.rgb * (seen.a * 8.0 + flame * 0.3), 1);
})";

// Makes the glow that is added to the picture. Its opacity says how much of the picture's own light remains, because
// corners are darker.
inline constexpr const char* LensFragment = R"(
noperspective in vec2 uv; out vec4 result; uniform sampler2D near, far; uniform float bloomPart, vignette;
void main() {
    float stays = 1.0 - vignette * smoothstep(0.35, 0.95, length((uv - 0.5) * vec2(1.15, 1.0)));
    vec2 t = 0.9 / vec2(textureSize(far, 0));
    vec3 halo = texture(near, uv).rgb + texture(far, uv).rgb * 0.5;
    for (int i = 0; i < 4; ++i) {
        halo += texture(far, uv + t * vec2((i & 1) * 2 - 1, (i >> 1) * 2 - 1)).rgb * 0.12;
        halo += texture(far, uv + t * (i < 2 ? vec2(i * 2 - 1, 0) : vec2(0, i * 2 - 5))).rgb * 0.24;
    }
    result = vec4(Shown(halo * bloomPart), 1) * stays;
})";

// Smooths edges. With the constant `Lens`, also adds the result of LensFragment.
inline constexpr const char* EvenFragment = R"(
noperspective in vec2 uv; out vec4 result; uniform sampler2D from, lens;
vec3 At(ivec2 at) { return texelFetch(from, at, 0).rgb; }  // reads single pixels, because smooth reading is slower
void main() {
    ivec2 at = ivec2(gl_FragCoord.xy);
    vec3 left = At(at - ivec2(1, 0)), right = At(at + ivec2(1, 0)), low = At(at - ivec2(0, 1)), high = At(at + ivec2(0, 1));
    float across = abs(left.g - right.g), upright = abs(low.g - high.g), most = max(across, upright);
    float part = 0.66 * clamp(most * 8.0 / (most + left.g + right.g + 0.1) - 0.2, 0.0, 1.0);
    vec3 seen = mix(At(at), (across > upright ? low + high : left + right) * 0.5, part);
    if (Lens) { vec4 through = texture(lens, uv); seen = seen * through.a + through.rgb * (1.0 - seen); }
    result = vec4(seen, 1);
})";

inline constexpr const char* CopyFragment = R"(
noperspective in vec2 uv; out vec4 result; uniform sampler2D from;
void main() { result = texture(from, uv); })";

// Blurs the backdrop like a lens, in two runs. The second one has the constant `Second`.
inline constexpr const char* LensBlurFragment = R"(
noperspective in vec2 uv; out vec4 result; uniform sampler2D from;
vec4 Seen(ivec2 side) { return texelFetch(from, clamp(ivec2(gl_FragCoord.xy) + side, ivec2(0), textureSize(from, 0) - 1), 0); }
void main() {
    if (Second) {
        vec2 near = vec2(0.5, 1.5) / vec2(textureSize(from, 0)), far = vec2(1.5, -0.5) / vec2(textureSize(from, 0));
        result = (texture(from, uv + near) + texture(from, uv - near) + texture(from, uv + far) + texture(from, uv - far)) * 0.25;
        return;
    }
    vec4 sum = vec4(0); float all = 0.0;
    for (int i = 0; i < 5; ++i) {
        vec4 seen = Seen(ivec2(int(i == 1) - int(i == 2), int(i == 3) - int(i == 4)));
        float part = 0.15 + dot(seen.rgb, seen.rgb) + seen.a * 8.0;
        sum += seen * part; all += part;
    }
    result = sum / all;
})";

// Scales the picture to the window's size, with blur, split colours or a flash.
inline constexpr const char* PlainFinalFragment = R"(
noperspective in vec2 uv; out vec4 result; uniform sampler2D scene, lens, soft; uniform vec4 flash; uniform float blur, split;
void main() {
    vec3 seen = texture(scene, uv).rgb; vec4 through = texture(lens, uv);
    if (Rare) {
        vec2 out2 = (uv - 0.5) * split; seen.r = texture(scene, uv + out2).r; seen.b = texture(scene, uv - out2).b;
        seen = mix(seen, texture(soft, uv).rgb, blur);
    }
    result = vec4(mix(seen * through.a + through.rgb * (1.0 - seen), flash.rgb, flash.a), 1);
})";

}  // namespace engine::shaders
