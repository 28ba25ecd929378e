namespace Kestrine.Game.UI.Animation.Chains;

/// <summary>
/// Lets players skip a song's results after they have seen some of them, but not with a tap that was still meant for the play.
/// </summary>
public sealed class SkipSongsOverride : SkipChainOverride
{
    [Inject(Optional = true)] readonly ConfigHandle<GameConfig>? gameConfig = null;
    [Inject(Optional = true)] readonly Requirements? requirements = null;

    [Authored] float seconds = 0;
    double time;

    /// <summary>
    /// Returns whether the results can be skipped. Returns false until <see cref="seconds"/> have passed since the first call, because a
    /// tap may still be meant for the play.
    /// </summary>
    public override bool CanSkip()
    {
        if (requirements is null || !requirements.IsRequirementsMet(gameConfig?.Data.FtueConfig.skippableSongResultsRequirement))
            return false;
        if (time == 0)
            time = Time.Unscaled;
        return Time.Unscaled - time > seconds;
    }
}
