namespace Kestrine.Play.Flow;

/// <summary>Options for what happens after a miss. Tutorials change them during the song.</summary>
public sealed class GameBehaviourOptions
{
    /// <summary>Whether the song waits at the next note until the player touches it.</summary>
    public bool BlockAndStop { get; set; }
    public bool FailOnMiss { get; set; }
    public bool RewindOnMiss { get; set; }
    public bool FailOnWrongTap { get; set; }

    public GameBehaviourOptions Clone() => (GameBehaviourOptions)MemberwiseClone();

    public void Set(GameBehaviourOptions other)
    {
        BlockAndStop = other.BlockAndStop;
        FailOnMiss = other.FailOnMiss;
        RewindOnMiss = other.RewindOnMiss;
        FailOnWrongTap = other.FailOnWrongTap;
    }
}
