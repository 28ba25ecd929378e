namespace Kestrine.Rules.Player;

/// <summary>Settings that travel with the player from device to device.</summary>
public sealed class UserPlayerCustomisations
{
    readonly PlayerCustomisationsTO data;

    public UserPlayerCustomisations(MyProfileTO profile) => data = profile.playerCustomisations ??= new(profile.Root);

    /// <summary>For players who train their timing: hits are told apart more finely.</summary>
    public bool AccuracyModeEnabled => data.AccuracyModeEnabled;
    /// <summary>Words say early and late.</summary>
    public bool AccuracyTextEnabled => data.AccuracyTextEnabled;
}
