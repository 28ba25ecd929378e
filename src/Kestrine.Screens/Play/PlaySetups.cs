using Kestrine.Screens.Home;

namespace Kestrine.Screens.Play;

/// <summary>Sets up plays. They count if the player owns the song, unless it is only tried out.</summary>
public sealed class PlaySetups(
    UserBeatmaps userBeatmaps, UserLiveOpsEvents userLiveOpsEvents, FeatureFlags featureFlags, GameConfig gameConfig)
    : IPlaySetups
{
    public GameSetup Create(BeatmapTemplate beatmap, bool isTrial = false)
    {
        var owned = userBeatmaps.GetOwnedBeatmap(beatmap);
        var counts = owned != null && !isTrial;
        var setup = GameSetup.CreateSimple(beatmap, gameConfig.Gameplay.activeBeatmapOverride, featureFlags);
        setup.GameOverFlowType = counts ? typeof(LumoraRhythmGameFlowListener) : typeof(DebugRhythmGameFlowListener);
        setup.BeatmapTO = owned ?? new(beatmap.Root) { template = beatmap };
        // A song that an event has on offer counts for it, as long as there is something to win.
        if (counts
            && userLiveOpsEvents.FindEventAutoAssociatedToBeatmap<LiveOpsTotaliserEvent>(beatmap) is { IsTotaliserComplete: false } running)
        {
            setup.AssociatedLiveOpsEvent = running.Template;
            setup.PreferExitToPlaySongScreen = true;
        }
        return setup;
    }
}
