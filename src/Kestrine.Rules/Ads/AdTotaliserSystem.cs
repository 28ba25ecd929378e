namespace Kestrine.Rules.Ads;

/// <summary>A meter of watched ads that pays out at thresholds.</summary>
public sealed class AdTotaliserSystem
{
    // empty yet: all of these
    public void Cmd_OnSessionStarted() { }
    public void Cmd_SongEnded() { }
    public void Cmd_OnSongUnlocked() { }
    public void Cmd_OnFtueSkipped() { }
    public void Cmd_MoveToNextTotaliser() { }
    public void Cmd_GenerateRewardsIfInvalid() { }
    public void Cmd_ClaimValidRewards() { }
}
