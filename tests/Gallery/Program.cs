using Gallery;
using SkiaSharp;
using Vantor.Desktop;
using Vantor.Platforms;

if (args is ["--boxes", var folder])
{
    BoxPictures.Write(folder);
    return 0;
}
if (args is not [var name, ..] || !GalleryScene.All.TryGetValue(name, out var make))
{
    // Scripts that draw many pictures need to see which scene doesn't exist.
    if (args is [var unknown, ..]) Console.Error.WriteLine($"There is no scene \"{unknown}\".");
    Console.WriteLine($"""
        Gallery SCENE                  opens a scene in a window
        Gallery SCENE --png FILE [N [WIDTH [HEIGHT]]]   draws it into a picture, as a film strip of N moments (8)
        Gallery --boxes FOLDER         takes a picture of each kind of box, for content/art/boxes/kinds
        LANG=de Gallery …              in another language
        Scenes: {string.Join(" ", GalleryScene.All.Keys)}
        """);
    return 1;
}

if (args is [_, "--png", var file, ..])
{
    var width = args.Length > 4 ? int.Parse(args[4]) : 360;
    using SceneCapture capture = new(width, args.Length > 5 ? int.Parse(args[5]) : width * 16 / 9);
    using var strip = capture.Draw(make(), args.Length > 3 ? int.Parse(args[3]) : 8);
    using var png = strip.Encode(SKEncodedImageFormat.Png, 100);
    File.WriteAllBytes(file, png.ToArray());
    return 0;
}
// Each run gets a new data folder, so that it doesn't find what earlier runs have won, and doesn't change the developer's own game.
var data = Directory.CreateTempSubdirectory("kestrine-gallery-").FullName;
DesktopPlatform.Run(new() { Title = name, DataFolder = data }, platform =>
{
    Engine.Run(platform, () =>
    {
        var scene = make();
        Time.UtcNow = GalleryScene.Day;
        scene.Build();
        new SceneObject("Player").Add<Player>(p => p.Scene = scene);
    });
});
HeadlessPlatform.Remove(data);
return 0;

/// <summary>Updates a scene in every frame while its window is open.</summary>
sealed class Player : Component
{
    const float LongestStep = 1 / 30f;

    public GalleryScene? Scene;
    float time;

    protected override void OnStarted() => Time.TargetFrameRate = 60;

    protected override void OnUpdate()
    {
        Scene!.Update(time);
        // The scene's time starts when the scene has been built, and stops while something is loading. After a slow frame, it only advances
        // by a short step, so that no movement is skipped.
        if (!Background.IsBusy) time += Math.Min(Time.UnscaledDelta, LongestStep);
    }
}
