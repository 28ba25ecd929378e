namespace Kestrine.Play.Notes;

/// <summary>
/// Hears what happens to every note, before what draws it. The handler scores it and writes the score into the note during the call.
/// Times are song times. What a listener doesn't care for it leaves out.
/// </summary>
public interface IInteractionListener
{
    /// <summary>A touch has taken it. A tap is completed by that, and says only so.</summary>
    void Started(Interaction note, double time) { }
    /// <summary>Nobody touched it in time; or, if a swipe is all of it, swiped it.</summary>
    void StartMissed(Interaction note, double time) { }
    /// <summary>Again and again while a finger follows it from lane to lane.</summary>
    void Held(SwitchInteraction hold, double time) { }
    void BeatHit(HeldInteraction hold, int beatIndex, double time) { }
    void BeatMissed(HeldInteraction hold, int beatIndex, double time) { }
    void HapticBeat(HeldInteraction hold, int beatIndex, double time) { }
    void Completed(Interaction note, double time) { }
    /// <summary>It was begun, but the swipe that it asks for didn't come.</summary>
    void Failed(Interaction note, double time) { }

    void CollectableCollected(CollectableCollectionData data) { }
    void CollectableMissed(CollectableCollectionData data) { }
}
