namespace Kestrine.Play.Flow;

/// <summary>What a miss does to this play. Tutorials change it on the way.</summary>
public sealed class GameBehaviourOptions
{
    /// <summary>The song waits at the next note until it is touched.</summary>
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
