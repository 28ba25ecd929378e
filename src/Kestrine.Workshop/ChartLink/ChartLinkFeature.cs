using Kestrine.Workshop.ChartLink;

[assembly: Feature<ChartLinkFeature>]

namespace Kestrine.Workshop.ChartLink;

/// <summary>Lets an audio workstation on this machine write the chart that is being played. Only active while charts are made.</summary>
public sealed class ChartLinkFeature : Feature
{
    static bool CanInstantiate(string context)
    {
        Logger.LogCh("Reaper", context, AppProfile.AppStartupType);
        if (AppProfile.IsBeatmappingStartupType) Logger.LogCh("Reaper", context, "CanInstantiate");
        return AppProfile.IsBeatmappingStartupType;
    }

    public override void BindSession(DiVantorContainer container)
    {
        if (!CanInstantiate("ReaperInstallers Session")) return;
        container.Bind<ReaperInstructionParser>();
        container.Bind<ReaperInstructionCache>();
        container.Bind<ReaperConnectionStateChangedSignal>();
        container.Bind<ReaperPlaySignal>();
        container.Bind<ReaperStopSignal>();
        container.Bind<ReaperScrubSignal>();
        container.Bind<ReaperService>();
        container.Bind<IReaperConnection>().From<ReaperConnection>();
        container.Bind<ReaperGameLink>();
    }

    public override void BindFrontend(DiVantorContainer container)
    {
        if (!CanInstantiate("FrontEnd Session")) return;
        container.BindCommand<Signal<ReaperLoadTrackEvent>, ReaperLoadTrackCommand, ReaperLoadTrackEvent>();
        container.Bind<IReaperDispatch>().From<ReaperLoadBeatmapDispatch>();
        container.Bind<ReaperInstructionRunner>();
    }

    public override void BindPlay(DiVantorContainer container)
    {
        if (!CanInstantiate("RhythmGame Session")) return;
        container.Bind<BeatmapUpdatedSignal>();
        container.BindCommand<Signal<ReaperBeatmapChangedEvent>, ReaperBeatmapChangedCommand, ReaperBeatmapChangedEvent>();
        container.Bind<IReaperDispatch>().From<ReaperGameStartDispatch>();
        container.Bind<ReaperInstructionRunner>();
        container.Bind<ReaperGameController>();
        container.Bind<BeatmapDebugModel>().Lazy();
        container.Bind<BeatmapDebugOpener>();
        container.Bind<BeatmappingAspectRatio>();
    }

    public override void AddPlayScreens(ContextScreens screens, UIConfigScreens templates)
    {
        if (!AppProfile.IsBeatmappingStartupType) return;
        screens.Add<BeatmapDebug>(
            Config.GameConfig.BeatmapConfig.BeatmapDebugCanvas
                ?? new VantorAsset { id = "workshop/beatmap_debug", name = "workshop/beatmap_debug" },
            ScreenLayer.Debug, 0, ScreenCreationType.CreateOnDemand);
    }
}
