using Kestrine.Game.Start;
using Kestrine.Screens.Shell;
using Kestrine.Workshop.ChartLink;

namespace Gallery.Scenes.Plays;

/// <summary>The preview for the author of a chart: the chart plays itself, with debug information on the screen.</summary>
public sealed class WrittenChart : GalleryScene
{
    public override float Duration => 6;

    public override void Build()
    {
        AppConfig.AppStartup = AppConfig.AppStartupType.Beatmapping;
        DeveloperRun.Begin(typeof(BeatmapDebug).Assembly);
        var session = GameStart.Begin();
        session.Resolve<DeviceSettings>()!.Developer.DebugSettings_BeatmapDeviceRecord.Value = false;
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        session.Resolve<ReaperInstructionCache>()!.Cache("!rs!tn:glass_tides-hard!re!");
        Await(static () => DiSceneContext.Current is { } play && play && play.Container.Resolve<GameController>() is { SongTime: > 6 });
    }
}
