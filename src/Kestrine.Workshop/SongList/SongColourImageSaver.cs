using System.Collections;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Workshop.Bots;

namespace Kestrine.Workshop.SongList;

/// <summary>Takes a picture of each song's card in its colours, for pages outside the game. The game goes on meanwhile.</summary>
public sealed class SongColourImageSaver : Component
{
    const int Width = 1080, Height = 1350;
    /// <summary>Seconds to wait for a cover. After that, the picture is taken without it.</summary>
    const double Patience = 10;

    static SongColourImageSaver? running;

    [Inject] readonly SongConfig songConfig = null!;

    [Authored] Camera cam = null!;
    [Authored] SongInfoElement songInfoElement = null!;
    [Authored] Image cover = null!;

    /// <summary>Starts saving, unless it is already running.</summary>
    public static void Begin()
    {
        if (running) return;
        running = GameAutoRunner.Resolve<VantorFactory>()!.InstantiateFromPrefab<SongColourImageSaver>(
            Assets.Load<Template>("workshop/song_colours")!.Original, null);
    }

    protected override void OnStarted()
    {
        cam.Target = new(Width, Height);
        StartRoutine(SaveAll());
    }

    IEnumerator SaveAll()
    {
        var folder = Directory.CreateDirectory(Path.Combine(Engine.Platform.DataFolder, "SongColours")).FullName;
        foreach (var song in songConfig.Songs)
        {
            if (song.CoverArtAsset == null) continue;
            songInfoElement.Setup(song, variant: null);
            yield return Routine.WaitUntil(() => cover.Enabled, Patience);
            yield return WaitForDrawing.Instance;
            SaveSong(song, folder);
        }
        Logger.Info("The songs' pictures are in " + folder);
        Engine.Platform.OpenFolder(folder);
        Object.Destroy();
    }

    void SaveSong(SongTemplate song, string folder)
    {
        cam.Render();
        ScreenshotHelper.SaveTextureToPNG(cam.Target!, Path.Combine(folder, song.idLabel + ".png"));
    }

    protected override void OnDestroyed()
    {
        if (cam && cam.Target) cam.Target.Destroy();
    }
}
