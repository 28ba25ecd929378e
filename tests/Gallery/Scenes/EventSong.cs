/*
 * Starts a song with an event attached to it and lets a bot play it. Build changes the event's
 * settings before it creates the setup, dispatches the signal that opens the song, and waits for
 * the game's first change of state. Only then does it create the bot, which needs the container of
 * the scene that is current by that time.
 */
using Kestrine.Game.Start;
using Kestrine.Screens.Play;
using Kestrine.Screens.Shell;

namespace Gallery.Scenes;

/// <summary>A song of an event in which players collect points: some tiles carry points, and a bot hits them.</summary>
public sealed class EventSong : GalleryScene
{
    Bot bot = null!;

    public override float Duration => 12;

    public override void Build()
    {
        var session = GameStart.Begin();
        var config = Kestrine.Game.Configuration.Config.GameConfig;
        var settings = config.LiveOpsTotaliserEventSettings;
        // Equal limits leave no room for chance: each of the five entries is exactly 12.
        settings.tileCountsByStage = [.. Enumerable.Repeat(new IntMinMax { min = 12, max = 12 }, 5)];
        settings.tapScores = [new() { ScoreType = ScoreType.APLUS, Value = 25 }];
        var setup = session.Resolve<PlaySetups>()!.Create(
            Kestrine.Game.Configuration.Config.SongConfig.Beatmaps.First(beatmap => beatmap.Song?.idLabel == "glass_tides"));
        setup.AssociatedLiveOpsEvent = new LiveOpsTotaliserEventTemplate(config.Root);
        session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(setup));
        var isThere = false;
        AppContext.Instance.Container.Resolve<EventBus>()!.AddListener<GameControllerStateChangedEvent>(_ => isThere = true);
        Await(() => isThere);
        bot = new(DiSceneContext.Current!.Container);
    }

    public override void Update(float time) => bot.Play();
}
