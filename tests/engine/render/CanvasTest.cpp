/*
 * Checks what the canvas draws, how text is measured and how pictures are read, written and
 * resized. Tests that look at pixels open an offscreen window, subscribe to Window::OnDraw and
 * read the finished picture, and they are skipped where no OpenGL is available. Canvas units have
 * their origin in the centre with y upwards, while picture rows count from the top. In a picture
 * 540 pixels wide, one pixel is 4 units, so the point (x, y) lies at pixel (270 + x / 4, 135 - y /
 * 4).
 */
#include "engine/render/Canvas.h"

#include <epoxy/gl.h>

#include "Test.h"
#include "engine/render/Font.h"
#include "engine/render/Picture.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/render/Window.h"

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wall"
#pragma GCC diagnostic ignored "-Wextra"
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

TEST(Canvas, SpritesAndLabelsNeedFewDrawCalls) {
    Atlas atlas;
    std::vector<const Sprite*> sprites;
    for (int i = 0; i < 100; ++i) sprites.push_back(&atlas.Add(std::to_string(i), Picture(60, 60, Color::White)));
    auto font = Font::Default();
    Canvas canvas;
    canvas.Begin(1920, 1080);
    // Sprites and labels alternate, and the sizes of the labels change, too. The limit of 20 draw
    // calls can only be kept if quads are gathered across these changes: 1,000 sprites and 1,000
    // labels with several letters each give well over 5,000 quads.
    for (int i = 0; i < 2000; ++i) {
        float x = float(i % 50) * 36 - 900, y = float(i / 50) * 24 - 500;
        if (i % 2) canvas.Draw(*sprites[i % 100], {x, y, x + 30, y + 20});
        else canvas.Text(*font, "Lv " + std::to_string(i), {x, y}, 12 + float(i % 8));
    }
    canvas.End();
    EXPECT_GT(canvas.QuadCount(), 5000);
    EXPECT_LE(canvas.DrawCalls(), 20);
}

TEST(Canvas, ShapesAppearAtTheirPlaceInTheirColour) {
    Window::Options options;
    options.offscreen = true, options.width = 540, options.height = 270;
    if (!Window::Open(options)) GTEST_SKIP() << "no OpenGL on this machine";
    struct : engine::Tracked {
    } listener;
    Picture halves(8, 8, Color{1, 0, 0, 1});
    halves.Put(Picture(8, 4, Color{0, 0, 1, 1}), 0, 4);  // red on top, blue below
    Sprite sprite(Make<Texture>(halves));
    // The handler refers to locals of this test, so it must not be called after the test has
    // ended. The same holds for the other OnDraw handlers below.
    Window::OnDraw.Add(&listener, [&](Canvas& canvas) {
        canvas.Fill({-1080, -540, 1080, 540}, Color{0, 1, 0});
        canvas.PushClip({0, -540, 1080, 540});
        // Clips are combined: of this one only the part inside the outer clip remains, x from 0 to
        // 400 and y from -200 to 200. That is pixels 270 to 370 across and 85 to 185 down.
        canvas.PushClip({-400, -200, 400, 200});
        canvas.Draw(sprite, {-400, -400, 400, 400});
        canvas.PopClip();
        canvas.PopClip();
        canvas.Fill({-1080, -540, -1000, -500}, Color{1, 1, 1, 0.5f});
        // The corners at the top left and the bottom right are cut off, so the green behind must
        // show there.
        canvas.DrawCut(sprite, {600, 100, 1000, 500}, 200);
    });
    engine::Renderer::SetQuality(engine::Renderer::Quality::High);
    Picture picture = Window::Capture();
    // At low quality, each `Look`, such as Glow, has a shader of its own. The picture must stay the same.
    engine::Renderer::SetQuality(engine::Renderer::Quality::Low);
    EXPECT_EQ(Window::Capture().Pixels(), picture.Pixels());
    Window::Close();
    ASSERT_EQ(picture.Width(), 540);
    // The first five points check the clipped sprite: red and blue inside, then green above, to
    // the left and to the right of the clip. The point (5, 265) lies in the half transparent white
    // over green. The last four are the corners of the cut sprite, 3 pixels inside its edges.
    struct {
        int x, y;
        Color color;
    } cases[] = {{300, 100, {1, 0, 0}}, {300, 170, {0, 0, 1}},     {300, 80, {0, 1, 0}}, {250, 130, {0, 1, 0}},
                 {400, 130, {0, 1, 0}}, {5, 265, {0.5f, 1, 0.5f}}, {423, 13, {0, 1, 0}}, {517, 13, {1, 0, 0}},
                 {423, 107, {0, 0, 1}}, {517, 107, {0, 1, 0}}};
    for (auto& [x, y, color] : cases) {
        Color seen = picture.Get(x, y);
        EXPECT_NEAR(seen.r, color.r, 0.02f) << x << "," << y;
        EXPECT_NEAR(seen.g, color.g, 0.02f) << x << "," << y;
        EXPECT_NEAR(seen.b, color.b, 0.02f) << x << "," << y;
    }
}

TEST(Canvas, SpritesAddedToAnAtlasLaterAreShown) {
    if (!Window::Open({.width = 540, .height = 270, .offscreen = true})) GTEST_SKIP() << "no OpenGL on this machine";
    // At high quality, small sprites are drawn from smaller copies of the texture (mipmaps). These must contain the new
    // sprites, too.
    engine::Renderer::SetQuality(engine::Renderer::Quality::High);
    struct : engine::Tracked {
    } listener;
    Atlas atlas;
    std::vector<const Sprite*> shown;
    Window::OnDraw.Add(&listener, [&](Canvas& canvas) {
        for (std::size_t i = 0; i < shown.size(); ++i)
            for (float size : {300.0f, 60.0f, 16.0f})  // in units; a pixel is 4 units wide
                canvas.Draw(*shown[i], {float(i) * 400 - 800, size, float(i) * 400 - 800 + size, size * 2});
    });
    const Color colors[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    // The picture is captured after each sprite, so the texture has already been used when the
    // next sprite comes. The earlier sprites are checked again each time.
    for (const Color& added : colors) {
        shown.push_back(&atlas.Add(std::to_string(shown.size()), Picture(61, 37, added)));
        Picture picture = Window::Capture();
        for (std::size_t i = 0; i < shown.size(); ++i)
            for (float size : {300.0f, 60.0f, 16.0f}) {
                // The middle of the square: it reaches from size to twice size in height, so its
                // centre is at 1.5 times size. For the first sprite at 300 units this is pixel
                // (107, 22).
                int x = int(270 + (float(i) * 400 - 800 + size / 2) / 4), y = int(135 - size * 1.5f / 4);
                EXPECT_EQ(picture.Get(x, y), colors[i]) << i << " " << size;
            }
    }
    Window::Close();
}

TEST(Canvas, TextGetsNarrowWithItsTransform) {
    if (!Window::Open({.width = 540, .height = 270, .offscreen = true})) GTEST_SKIP() << "no OpenGL on this machine";
    struct : engine::Tracked {
    } listener;
    auto font = Font::Default();
    constexpr float size = 400, narrow = 0.1f;
    Window::OnDraw.Add(&listener, [&](Canvas& canvas) {
        // Only the width is scaled, to a tenth. The letter keeps its full height.
        canvas.SetTransform({{narrow, 0}, {0, 1}, {0, 0}});
        canvas.Text(*font, "H", {0, 0}, size);
        canvas.ResetTransform();
    });
    Picture picture = Window::Capture();
    Window::Close();
    int last = 0;  // the last column of pixels in which the letter is seen
    for (int x = 270; x < 540; ++x)
        if (picture.Get(x, 125).r > 0.5f) last = x;
    // If no pixel of the letter was found, last is still 0, and the upper limit alone would pass.
    EXPECT_GT(last, 270);
    // The run's width is for size 1, so it is multiplied by the size and the scale and divided by
    // 4 units per pixel. One pixel is left for the soft edge.
    EXPECT_LE(last, 271 + font->Set("H").width * size * narrow / 4);
}

TEST(Canvas, AtLowQualityWhatADarkOverlayCoversIsRedrawnInEveryFourthFrame) {
    if (!Window::Open({.width = 540, .height = 270, .offscreen = true})) GTEST_SKIP() << "no OpenGL on this machine";
    engine::Renderer::SetQuality(engine::Renderer::Quality::Low);
    struct : engine::Tracked {
    } listener;
    Atlas atlas;
    // Black with an alpha of 0.84 lets 16 percent of the white below through: 255 * 0.16 is about
    // 41.
    const Sprite& cover = atlas.Add("cover", Picture(8, 8, Color{0, 0, 0, 0.84f}));
    Color under = Color::White, over = Color::White;
    Window::OnDraw.Add(&listener, [&](Canvas& canvas) {
        canvas.Fill({-2000, -600, 2000, 600}, under);
        canvas.Draw(cover, {-2000, -600, 2000, 600});
        canvas.Fill({0, 0, 200, 200}, over);
    });
    // Reads the red value from the frame that was drawn last. OpenGL counts y from the bottom, so
    // (280, 145) is the point (40, 40) in units, inside the square drawn over the cover.
    auto seen = [](int x, int y) {
        std::uint8_t color[4];
        glReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, color);
        return int(color[0]);
    };
    Window::DrawFrame();
    EXPECT_NEAR(seen(10, 10), 41, 2);
    under = over = Color::Black;
    Window::DrawFrame();
    // Everything is black now, but the covered part still shows the old picture. The square drawn
    // after the cover must be up to date at once.
    EXPECT_NEAR(seen(10, 10), 41, 2);
    EXPECT_EQ(seen(280, 145), 0);
    // These are the third to fifth frames. The fifth comes four frames after the first and must
    // draw the covered part anew.
    for (int i = 0; i < 3; ++i) Window::DrawFrame();
    EXPECT_EQ(seen(10, 10), 0);
    Window::Close();
}

TEST(Canvas, TheCanvasKnowsWhetherItHidesTheScene) {
    constexpr UIRect window{-960, -540, 960, 540};
    Picture holes(8, 8, Color::White);
    // One clear pixel is enough: a sprite with a hole lets the scene show through, even if it
    // fills the window.
    holes.Set(3, 3, Color::Clear);
    Sprite whole(Make<Texture>(Picture(8, 8, Color::White))), broken(Make<Texture>(holes));
    // Each case gets a fresh canvas, so that nothing drawn by an earlier case can count as
    // covering the window.
    auto hides = [](auto&& draw) {
        Canvas canvas;
        canvas.Begin(1920, 1080);
        draw(canvas);
        canvas.Fill({0, 0, 10, 10}, Color::White);  // something small in front must not change the result
        return canvas.HidesScene();
    };
    EXPECT_TRUE(hides([&](Canvas& c) { c.Fill(window, Color::Black); }));
    EXPECT_TRUE(hides([&](Canvas& c) { c.Draw(whole, window); }));
    EXPECT_FALSE(hides([&](Canvas& c) { c.Draw(broken, window); }));
    EXPECT_FALSE(hides([&](Canvas& c) { c.Draw(whole, window, {}, Look::Glow); }));
    // A strip 10 units wide stays open at the right edge.
    EXPECT_FALSE(hides([&](Canvas& c) { c.Fill({-960, -540, 950, 540}, Color::Black); }));
    EXPECT_FALSE(hides([&](Canvas& c) { c.SetAlpha(0.9f), c.Fill(window, Color::Black); }));
    EXPECT_FALSE(hides([&](Canvas& c) { c.PushClip({0, 0, 9, 9}), c.Fill(window, Color::Black), c.PopClip(); }));
}

TEST(Font, TheWidthOfATextIsThatOfItsLetters) {
    auto font = Font::Find("BebasNeue-Regular");
    std::string text = "ROBOT " + Font::Icon("sword") + " 1";
    TextRun run = font->Set(text);
    EXPECT_FALSE(Font::Icon("sword").empty());
    float width = 0;
    for (auto& glyph : run.glyphs) width += glyph.advance;
    EXPECT_FLOAT_EQ(run.width, width);
    // A face above 0 means that a glyph did not come from the first font face, so the text mixes
    // faces and the width must include them all.
    EXPECT_TRUE(std::any_of(run.glyphs.begin(), run.glyphs.end(), [](auto& g) { return g.face > 0; }));
    // Index 0 is the glyph that fonts show for a missing character.
    for (auto& glyph : run.glyphs) EXPECT_NE(glyph.index, 0u);
    EXPECT_EQ(Font::Icon("no such thing"), "");
}

TEST(Picture, JpegFilesCanBeRead) {
    std::vector<unsigned char> red(16 * 8 * 3);
    for (std::size_t i = 0; i < red.size(); i += 3) red[i] = 255;
    std::string file;
    // The writer hands over the file in pieces, so each one is appended.
    auto write = [](void* to, void* data, int size) {
        static_cast<std::string*>(to)->append(static_cast<char*>(data), std::size_t(size));
    };
    ASSERT_TRUE(stbi_write_jpg_to_func(write, &file, 16, 8, 3, red.data(), 90));
    auto picture = Picture::Decode(file);
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->Width(), 16);
    // JPEG does not keep colours exactly, so the limits leave some room.
    EXPECT_GT(picture->Get(15, 7).r, 0.95f);
    EXPECT_LT(picture->Get(15, 7).g, 0.05f);
    EXPECT_FALSE(Picture::Decode(std::string_view(file).substr(0, 30)));
}

TEST(Picture, PngFilesKeepEveryPixelAndBrokenOnesFail) {
    Picture picture(5, 3, Color{0.2f, 0.4f, 0.6f, 0.5f});
    picture.Set(4, 2, Color::White);
    std::string png = picture.ToPng();
    auto back = Picture::Decode(png);
    ASSERT_TRUE(back);
    EXPECT_EQ(back->Pixels(), picture.Pixels());
    // An empty file, one that ends inside the header, and one that lacks the end chunk of 12 bytes
    // and the last bytes before it.
    for (std::size_t length : {std::size_t(0), std::size_t(20), png.size() - 20})
        EXPECT_FALSE(Picture::Decode(std::string_view(png).substr(0, length))) << length;
    // Shrinking a picture of one colour must give exactly that colour, so the weights of the mixed
    // pixels have to add up to 1.
    Color middle = Picture(64, 64, Color{1, 0, 0, 1}).Resized(3, 5).Get(1, 2);
    EXPECT_EQ(middle, (Color{1, 0, 0, 1}));
}
