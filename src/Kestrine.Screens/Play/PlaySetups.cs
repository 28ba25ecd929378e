using Kestrine.Screens.Home;

namespace Kestrine.Screens.Play;

/// <summary>Creates the setups of plays. A play counts if the player owns the song and doesn't just try it out.</summary>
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
        // If the song belongs to a running tour, the play also counts for the tour, until its goal is reached.
        if (counts
            && userLiveOpsEvents.FindEventAutoAssociatedToBeatmap<LiveOpsTotaliserEvent>(beatmap) is { IsTotaliserComplete: false } running)
        {
            setup.AssociatedLiveOpsEvent = running.Template;
            setup.PreferExitToPlaySongScreen = true;
        }
        return setup;
    }
}
