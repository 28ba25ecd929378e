namespace Kestrine.Play.Flow.Tutorials;

/// <summary>The time of one frame of a play. DeltaTime is 0 unless the song is being played.</summary>
public readonly record struct InteractionSnapshotData(float DeltaTime, double SongTime);

/// <summary>
/// A tutorial during a song, which can change the play's rules. One tutorial at a time can block the others: these then ignore how notes
/// are hit.
/// </summary>
public interface IGameBehaviour
{
    void Initialise(bool softFailEnabled);
    void StateChanged(GameControllerStateChangedEvent evt, bool isBlockedByOtherBehaviour);
    void ScoreRecorded(ScoreRecordedEvent evt, bool isBlockedByOtherBehaviour);
    void Tick(InteractionSnapshotData evt, bool isBlockedByOtherBehaviour);
    bool BlockOtherBehaviours();
    void Debug_PrintOutState();
    /// <summary>Removes everything that this tutorial shows on the screen.</summary>
    void End();
}
