namespace Kestrine.Rules.Cosmetics;

/// <summary>Settings that are stored in the profile, and so apply on all of the player's devices.</summary>
public sealed class UserPlayerCustomisations(MyProfileTO profileTO)
{
    public PlayerCustomisationsTO Data { get; } = profileTO.playerCustomisations ??= new(profileTO.Root);

    /// <summary>Whether another song is offered at once after a play.</summary>
    public bool AutoShuffleEnabled => !Data.AutoShuffleDisabled;
    /// <summary>Whether judgements distinguish hits more finely, for players who train their timing.</summary>
    public bool AccuracyModeEnabled => Data.AccuracyModeEnabled;
    /// <summary>Whether judgements also say if a hit was early or late.</summary>
    public bool AccuracyTextEnabled => Data.AccuracyTextEnabled;

    public void Cmd_SetAutoShuffleEnabled(bool enabled) => Data.AutoShuffleDisabled = !enabled;
    public void Cmd_SetAccuracyMode(bool enabled) => Data.AccuracyModeEnabled = enabled;
    public void Cmd_SetAccuracyText(bool enabled) => Data.AccuracyTextEnabled = enabled;

    public PlayerCustomisationsTO CloneTO() => (PlayerCustomisationsTO)Data.DeepCopy();
}
