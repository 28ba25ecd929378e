namespace Kestrine.Play.Notes;

/// <summary>What a note may carry.</summary>
public enum CollectableType { None, CheckPointStar, TotaliserEvent }

/// <summary>Something that a note carried was collected or lost; holds give theirs in steps.</summary>
public record struct CollectableCollectionData(
    CollectableType Type, Interaction Interaction, Vector3 ScreenPosition, int BeatNum, int NumTotalBeats)
{
    public readonly bool IsLastBeat => BeatNum == NumTotalBeats;
}
