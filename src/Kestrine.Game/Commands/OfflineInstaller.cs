namespace Kestrine.Game.Commands;

/// <summary>Stands in for the server: it answers what the rules would ask there, and has events for the player's time.</summary>
public sealed class OfflineInstaller : IMorvicDiBindingsRegistra
{
    public void Register(IMorvicDiBindings container, MorvicContext context)
    {
        new StubExternalLogicInstaller(AppConfig.EndPointName).Register(container, context);
        // Before the rules take hold of the databases.
        var now = context.Time.ExecutionTimestamp;
        Config.TrySetIfExists(
            Config.LiveOpsSeasonConfigHandle, LiveOpsCalendar.CreateSeasons(Config.LiveOpsSeasonConfigHandle.BakedConfig, now));
        Config.TrySetIfExists(Config.LiveOpsEventConfigHandle,
            LiveOpsCalendar.CreateEvents(Config.LiveOpsEventConfigHandle.BakedConfig, Config.SongConfig.Beatmaps, now,
                (MyProfileTO)context.BaseProfileTO));
    }
}
