using Gallery.Play;
using Kestrine.Screens.Shell;

namespace Gallery.Scenes.Plays;

/// <summary>The real game during a song's chorus, played well by a bot.</summary>
public class PlayedChorus : GalleryScene
{
    Bot bot = null!;

    protected virtual string Chart => "paper_satellites-hard";
    protected virtual double SecondsBefore => 33;
    protected virtual bool IsClumsy => false;
    public override float Duration => 3;

    public override void Build()
    {
        GameStart.PlaySong(Chart);
        var isThere = false;
        AppContext.Instance.Container.Resolve<EventBus>()!.AddListener<GameControllerStateChangedEvent>(_ => isThere = true);
        Await(() => isThere);
        DiContainer play = DiSceneContext.Current!.Container;
        bot = new(play) { Gestures = IsClumsy ? Mistakes.Make : null };

        // Nothing has to be drawn until the chorus begins.
        var camera = play.Resolve<RhythmGameAsset>()!.InteractionCamera;
        camera.Enabled = false;
        var step = Time.Step;
        Time.Step = 1 / 20.0;
        while (bot.Controller.SongTime < SecondsBefore)
        {
            bot.Play();
            Engine.Frame();
        }
        Time.Step = step;
        camera.Enabled = true;
    }

    public override void Update(float time) => bot.Play();
}

/// <summary>The chorus of a deluxe song, with ribbons.</summary>
public sealed class PlayedDeluxeChorus : PlayedChorus
{
    protected override string Chart => "lantern_keeper-deluxe";
    protected override double SecondsBefore => 44.2;
}

/// <summary>An easy song for beginners: a waltz.</summary>
public sealed class PlayedGentleSong : PlayedChorus
{
    protected override string Chart => "snowman_parasol-easy";
    protected override double SecondsBefore => 40;
    public override float Duration => 6;
}

/// <summary>A hard song for experienced players.</summary>
public class PlayedWildSong : PlayedChorus
{
    protected override string Chart => "wolf_doorbell-hard";
    protected override double SecondsBefore => 40;
}

/// <summary>The hard song with many mistakes, so that all kinds of feedback appear together, among white tiles.</summary>
public sealed class PlayedWildSongBadly : PlayedWildSong
{
    protected override bool IsClumsy => true;
    public override float Duration => 9;
}
