namespace Kestrine.Game.Play.Behaviours;

/// <summary>How far a play has come since the last frame. No time passes while it waits or is paused.</summary>
public readonly record struct InteractionSnapshotData(float DeltaTime, double SongTime);

/// <summary>Bends the rules of one play to teach something.</summary>
public interface IGameBehaviour
{
    /// <summary>While one does, the others' lessons have to wait: they don't look at scores.</summary>
    bool BlockOtherBehaviours { get; }

    void Initialise(bool softFailEnabled);
    void StateChanged(GameControllerStateChangedEvent change);
    void ScoreRecorded(ScoreRecordedEvent score, bool isBlockedByOtherBehaviour);
    void Tick(InteractionSnapshotData frame);
}
