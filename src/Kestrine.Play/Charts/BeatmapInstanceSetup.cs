namespace Kestrine.Play.Charts;

/// <summary>Defines which kinds of notes are simplified for a play.</summary>
public sealed class BeatmapInstanceSetup
{
    public bool ConvertSwipesToTaps { get; set; }
    public bool ConvertHoldSwipesToHolds { get; set; }
}

/// <summary>Determines which kinds of notes are simplified, since a new player hasn't unlocked them yet.</summary>
public sealed class BeatmapInstanceSetupCreator(
    [Inject(Optional = true)] GameConfig? gameConfig, [Inject(Optional = true)] Requirements? requirements)
{
    public BeatmapInstanceSetup CreateBeatmapInstanceSetup(BeatmapTemplate? beatmapTemplate)
    {
        BeatmapInstanceSetup setup = new();
        if (gameConfig == null || requirements == null || AppConfig.AppStartup != AppConfig.AppStartupType.Default) return setup;
        var ftue = gameConfig.FtueConfig;
        if (ftue.gameplayLockableDifficulties.Length > 0 && !ftue.gameplayLockableDifficulties.Contains(beatmapTemplate.GetDifficulty()))
            return setup;
        setup.ConvertSwipesToTaps = !requirements.IsRequirementsMet(ftue.gameplayUnlockedSwipesRequirement);
        setup.ConvertHoldSwipesToHolds = !requirements.IsRequirementsMet(ftue.gameplayUnlockedHoldSwipesRequirement);
        return setup;
    }
}
