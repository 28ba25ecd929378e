/*
 * Starts a song and lets a bot play up to second 33 during Build, so that the scene itself opens
 * there. Update then lets the same bot go on in the visible frames. The deluxe scene only changes
 * the chart's type beforehand.
 */
using Gallery.Play;
using Kestrine.Game.Play;
using Kestrine.Game.Play.Control;
using Kestrine.Screens.Shell;

namespace Gallery.Scenes;

/// <summary>The game itself, where a song is at its best and somebody plays it well.</summary>
public class PlayedChorus : GalleryScene
{
    const double SecondsBefore = 33;

    Bot _bot = null!;

    protected const string Chart = "paper_satellites-hard";
    public override float Duration => 3;

    public override void Build()
    {
        GameStart.PlaySong(Chart);
        bool isThere = false;
        AppContext.Instance.Container.Resolve<EventBus>()!.AddListener<GameControllerStateChangedEvent>(_ => isThere = true);
        while (!isThere) Engine.Frame();
        DiContainer play = DiSceneContext.Current!.Container;
        _bot = new(play);

        // Nobody looks until then.
        Camera camera = play.Resolve<RhythmGameAsset>()!.InteractionCamera;
        camera.Enabled = false;
        // Keeps the present step, which may be null, to restore it after the run-up. With steps of
        // a twentieth of a second, 33 seconds take about 660 frames.
        double? step = Time.Step;
        Time.Step = 1 / 20.0;
        while (_bot.Controller.SongTime < SecondsBefore)
        {
            _bot.Play();
            Engine.Frame();
        }
        Time.Step = step;
        camera.Enabled = true;
    }

    public override void Update(float time) => _bot.Play();
}

/// <summary>The same with the looks of a deluxe chart.</summary>
public sealed class PlayedDeluxeChorus : PlayedChorus
{
    public override void Build()
    {
        // Must precede the base Build, which starts the song and plays through its first part.
        Config.SongConfig.Beatmaps.First(beatmap => beatmap.idLabel == Chart).BeatmapVariantReference!.BeatmapType = Kestrine.Model.Songs.BeatmapVariantType.Promode;
        base.Build();
    }
}
