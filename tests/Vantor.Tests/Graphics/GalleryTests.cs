using Gallery;
using SkiaSharp;

namespace Vantor.Tests.Graphics;

/// <summary>Every scene of the gallery draws something, and complains of nothing.</summary>
public sealed class GalleryTests(GalleryTests.Studio studio) : IClassFixture<GalleryTests.Studio>
{
    public sealed class Studio() : FilmStudio(width: 180, height: 320, hurry: true);

    public static TheoryData<string> Scenes => [.. GalleryScene.All.Keys];

    [Theory]
    [MemberData(nameof(Scenes))]
    public void Draws(string scene)
    {
        var complaints = new List<string>();
        void Listen(EngineLogEntry entry)
        {
            if (entry.Kind != LogKind.Info && !entry.Message.Contains(Gallery.Scenes.Trouble.Reason)) complaints.Add(entry.Message);
        }
        EngineLog.Written += Listen;
        using var picture = studio.Draw(GalleryScene.All[scene](), moments: 2);
        EngineLog.Written -= Listen;
        Assert.Empty(complaints);
        Assert.True(picture.Pixels.Distinct().Take(20).Count() == 20, "There is next to nothing in the picture.");
    }
}
