namespace Kestrine.Screens.Play;

/// <summary>Sets up plays. Those of the player's own songs count.</summary>
public sealed class PlaySetups(UserBeatmaps userBeatmaps, FeatureFlags featureFlags)
{
    public GameSetup Create(BeatmapTemplate beatmap)
    {
        var owned = userBeatmaps.GetOwnedBeatmap(beatmap);
        var setup = GameSetup.CreateSimple(beatmap, null, featureFlags);
        setup.GameOverFlowType = owned != null ? typeof(LumoraRhythmGameFlowListener) : typeof(DebugRhythmGameFlowListener);
        setup.BeatmapTO = owned ?? new(beatmap.Root) { template = beatmap };
        return setup;
    }
}
