namespace Kestrine.Play.Flow.Tutorials;

/// <summary>A frame of the play. Time stands still outside of playing.</summary>
public readonly record struct InteractionSnapshotData(float DeltaTime, double SongTime);

/// <summary>Bends a play's rules to teach something. One at a time can block the others, which then leave scores alone.</summary>
public interface IGameBehaviour
{
    void Initialise(bool softFailEnabled);
    void StateChanged(GameControllerStateChangedEvent evt, bool isBlockedByOtherBehaviour);
    void ScoreRecorded(ScoreRecordedEvent evt, bool isBlockedByOtherBehaviour);
    void Tick(InteractionSnapshotData evt, bool isBlockedByOtherBehaviour);
    bool BlockOtherBehaviours();
    void Debug_PrintOutState();
    /// <summary>Removes everything that it has put on the screen.</summary>
    void End();
}
