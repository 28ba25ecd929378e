namespace Kestrine.Play.Notes;

/// <summary>Something that a note can carry, for the player to collect.</summary>
public enum CollectableType { None, CheckPointStar, TotaliserEvent }

/// <summary>
/// Reports that the player has collected or missed what a note carried. A hold with an event tile reports this in several steps.
/// </summary>
public record struct CollectableCollectionData(
    CollectableType Type, Interaction Interaction, Vector3 ScreenPosition, int BeatNum, int NumTotalBeats)
{
    public readonly bool IsLastBeat => BeatNum == NumTotalBeats;
}
