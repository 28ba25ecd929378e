namespace Kestrine.Play.Flow.Tutorials;

/// <summary>One frame of a play. DeltaTime is 0 unless the song is being played.</summary>
public readonly record struct InteractionSnapshotData(float DeltaTime, double SongTime);

/// <summary>Changes a play's rules for a tutorial. One behaviour at a time can block the others, which then ignore scores.</summary>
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
