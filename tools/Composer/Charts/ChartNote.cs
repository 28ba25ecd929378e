namespace Composer.Charts;

public enum Flick { None, Left, Right, Up, Down }

/// <summary>One action of the player: touches a lane at a beat, may hold it until another beat, and may end with a swipe.</summary>
public readonly record struct ChartNote(double Start, double End, int Lane, Flick Flick = Flick.None, bool Star = false)
{
    /// <summary>Where a ribbon turns, from its start to its end. Null for notes that stay on their lane.</summary>
    public IReadOnlyList<(double Beat, int Lane)>? Path { get; init; }

    /// <summary>Anything longer than half a beat is held.</summary>
    public bool IsHold => End - Start > 0.5;
    public double Release => IsHold ? End : Start;
}
