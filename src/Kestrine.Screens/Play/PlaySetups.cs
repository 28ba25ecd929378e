namespace Kestrine.Screens.Play;

/// <summary>Sets up plays. Those of the player's own songs count.</summary>
public sealed class PlaySetups(
    UserBeatmaps userBeatmaps, UserLiveOpsEvents userLiveOpsEvents, FeatureFlags featureFlags, GameConfig gameConfig)
{
    public GameSetup Create(BeatmapTemplate beatmap)
    {
        var owned = userBeatmaps.GetOwnedBeatmap(beatmap);
        var setup = GameSetup.CreateSimple(beatmap, gameConfig.Gameplay.activeBeatmapOverride, featureFlags);
        setup.GameOverFlowType = owned != null ? typeof(LumoraRhythmGameFlowListener) : typeof(DebugRhythmGameFlowListener);
        setup.BeatmapTO = owned ?? new(beatmap.Root) { template = beatmap };
        // A song that an event has on offer counts for it, as long as there is something to win.
        if (owned != null
            && userLiveOpsEvents.FindEventAutoAssociatedToBeatmap<LiveOpsTotaliserEvent>(beatmap) is { IsTotaliserComplete: false } running)
            (setup.AssociatedLiveOpsEvent, setup.PreferExitToPlaySongScreen) = (running.Template, true);
        return setup;
    }
}
