namespace Kestrine.Game.UI.Animation.Chains;

/// <summary>Results can be skipped by those who have seen them a few times, and not by a tap that was meant for the play.</summary>
public sealed class SkipSongsOverride : SkipChainOverride
{
    [Inject(Optional = true)] readonly ConfigHandle<GameConfig>? gameConfig = null;
    [Inject(Optional = true)] readonly Requirements? requirements = null;

    [Authored] float seconds = 0;
    double time;

    /// <summary>The first call starts the seconds in which a tap may still be meant for the play.</summary>
    public override bool CanSkip()
    {
        if (requirements is null || !requirements.IsRequirementsMet(gameConfig?.Data.FtueConfig.skippableSongResultsRequirement))
            return false;
        if (time == 0)
            time = Time.Unscaled;
        return Time.Unscaled - time > seconds;
    }
}
