using Gallery;
using SkiaSharp;
using Vantor.Tests.Desktop;

namespace Vantor.Tests.Graphics;

/// <summary>Tests that every scene of the gallery draws something, and logs no warning.</summary>
public sealed class GalleryTests : IClassFixture<GalleryTests.Studio>
{
    public sealed class Studio : IDisposable
    {
        public SceneCapture? Films { get; } = FirstThread.IsNeeded ? null : new(width: 180, height: 320, hurry: true);
        public void Dispose() => Films?.Dispose();
    }

    readonly SceneCapture studio;

    public GalleryTests(Studio studio)
    {
        FirstThread.SkipWhereNeeded();
        this.studio = studio.Films!;
    }

    public static TheoryData<string> Scenes => [.. GalleryScene.All.Keys];

    [Theory]
    [MemberData(nameof(Scenes))]
    public void Every_gallery_scene_is_drawn_without_errors(string scene)
    {
        var complaints = new List<string>();
        void Listen(EngineLogEntry entry)
        {
            if (entry.Kind != LogKind.Info && !entry.Message.Contains(Gallery.Scenes.SessionError.Reason)) complaints.Add(entry.Message);
        }
        EngineLog.Written += Listen;
        using var picture = studio.Draw(GalleryScene.All[scene](), moments: 2);
        EngineLog.Written -= Listen;
        Assert.Empty(complaints);
        Assert.True(picture.Pixels.Distinct().Take(20).Count() == 20, "There is next to nothing in the picture.");
    }

    /// <summary>A light can be far away from the objects that it shines on, like the sun.</summary>
    [Fact]
    public void Shadows_are_still_drawn_if_the_light_is_far_away()
    {
        using var picture = studio.Draw(new Gallery.Scenes.Toolkit.ShadesFromAfar(), moments: 2);
        int[] dark = [.. Enumerable.Range(0, 2).Select(moment => Enumerable.Range(0, picture.Height).Sum(y =>
            Enumerable.Range(moment * picture.Width / 2, picture.Width / 2)
                .Count(x => picture.GetPixel(x, y) is { Red: < 95, Blue: > 110 })))];
        Assert.InRange(dark[1], dark[0] / 2, dark[0] * 2);
        Assert.True(dark[0] > 200, "There is hardly any shadow.");
    }
}
