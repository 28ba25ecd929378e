namespace Kestrine.Rules.Cosmetics;

/// <summary>Settings that travel with the player from device to device.</summary>
public sealed class UserPlayerCustomisations(MyProfileTO profileTO)
{
    public PlayerCustomisationsTO Data { get; } = profileTO.playerCustomisations ??= new(profileTO.Root);

    /// <summary>Whether another song is offered at once after a play.</summary>
    public bool AutoShuffleEnabled => !Data.AutoShuffleDisabled;
    /// <summary>Whether hits are told apart more finely, for players who train their timing.</summary>
    public bool AccuracyModeEnabled => Data.AccuracyModeEnabled;
    /// <summary>Whether the words for hits say early and late.</summary>
    public bool AccuracyTextEnabled => Data.AccuracyTextEnabled;

    public void Cmd_SetAutoShuffleEnabled(bool enabled) => Data.AutoShuffleDisabled = !enabled;
    public void Cmd_SetAccuracyMode(bool enabled) => Data.AccuracyModeEnabled = enabled;
    public void Cmd_SetAccuracyText(bool enabled) => Data.AccuracyTextEnabled = enabled;

    public PlayerCustomisationsTO CloneTO() => (PlayerCustomisationsTO)Data.DeepCopy();
}
