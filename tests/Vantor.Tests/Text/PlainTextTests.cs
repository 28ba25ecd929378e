using System.Numerics;
using Vantor.Graphics;
using Vantor.Tests.Core;
using Vantor.Text;
using Vantor.UI;

namespace Vantor.Tests.Text;

/// <summary>Plain texts are laid out without the layout library, and must look the same as with it.</summary>
public sealed class PlainTextTests : EngineTest
{
    readonly SceneObject canvas = new("Canvas");

    [Theory]
    [InlineData("Tap the tiles in time", 4000)]
    [InlineData("Tap the tiles in time with the music, and don't stop: it's worth it!", 400)]
    [InlineData("Über Größe, Ärger… und ÖL AV To.", 250)]
    [InlineData("A well-known co-op (2 / 10)", 200)]
    [InlineData("Привет, как дела? Хорошо", 220)]
    [InlineData("double  spaces  here and there", 180)]
    [InlineData("a word that is unbelievablylongandhasnoend", 180)]
    public void Plain_text_looks_the_same_without_the_text_library_as_with_it(string text, float width)
    {
        canvas.Add<Canvas>();
        foreach (var align in (TextAlign[])[TextAlign.Left, TextAlign.Center, TextAlign.Right])
        {
            // A text with a tag is laid out by the library, even if the tag changes nothing.
            var (expected, actual) = (Draw("<b></b>" + text, width, align), Draw(text, width, align));
            Assert.Equal(expected.Length, actual.Length);
            for (var i = 0; i < expected.Length; i++)
                Assert.True(Vector3.Distance(expected[i], actual[i]) < 0.1f, $"corner {i} is at {actual[i]}, not {expected[i]}");
        }
    }

    Vector3[] Draw(string text, float width, TextAlign align)
    {
        var o = new SceneObject("Label", canvas);
        var label = o.Add<TextLabel>();
        var drawn = o.Add<Drawn>();
        label.Rect.SizeDelta = new(width, 600);
        (label.Text, label.Align, label.CharacterSpacing) = (text, align, 0.01f);
        Frames(2);
        return drawn.Corners;
    }

    sealed class Drawn : Component, IMeshModifier
    {
        public Vector3[] Corners { get; private set; } = [];

        public void Modify(MeshBuilder mesh) => Corners = [.. mesh.Vertices.Span.ToArray().Select(static vertex => vertex.Position)];
    }
}
