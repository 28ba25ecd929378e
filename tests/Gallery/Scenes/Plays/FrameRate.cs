/*
 * Starts a developer session, sends a song that plays itself to the rhythm game, and shows the
 * performance displays over it. Build returns from its wait once the song is past three seconds,
 * so the scene's own time begins in the middle of play. Update adds a line of custom text to the
 * monitor.
 */
using Kestrine.Game.Developer;
using Kestrine.Game.Start;
using Kestrine.Rules.Play;
using Kestrine.Screens.Play;
using Kestrine.Screens.Shell;
using Kestrine.Workshop.ChartLink;
using Quillon.UI.Console;

namespace Gallery.Scenes.Plays;

/// <summary>Developers' information about frames during a song: the frame rate in a corner, and the duration of each frame.</summary>
public sealed class FrameRate : GalleryScene
{
    public override float Duration => 3;

    public override void Build()
    {
        DeveloperRun.Begin(typeof(BeatmapDebug).Assembly);
        var session = GameStart.Begin();
        var monitor = session.Resolve<PerformanceMonitor>()!;
        var setup = session.Resolve<PlaySetups>()!.Create(Config.SongConfig.Beatmaps[0]);
        setup.Behaviour = GameSetup.GameBehaviour.AutoStart;
        session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(setup));
        // The pattern rejects a missing context and the second test asks the context itself
        // whether it is usable, before its container is touched.
        Await(static () => DiSceneContext.Current is { } play && play && play.Container.Resolve<GameController>() is { SongTime: > 3 });
        monitor.EnableAutoShow(true);
        At(2, static () =>
        {
            ZephConsole.instance!.Visible = true;
            ZephConsole.ActivateMenu("Performance/Frame times");
        });
        At(1, () =>
        {
            monitor.Show();
            monitor.EnableShowProcessorFreq(true);
        });
    }

    public override void Update(float time)
    {
        // Without a text writer the line is skipped for this frame.
        AppContext.Instance.Container.Resolve<PerformanceMonitor>()!.TryGetCustomTextWriter()
            ?.Write("<color=\"orange\">intensity 19</color>");
        base.Update(time);
    }
}
