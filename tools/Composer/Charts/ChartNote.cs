namespace Composer.Charts;

public enum Flick { None, Left, Right, Up, Down }

/// <summary>What the player does: touch a lane at a beat, hold until another, end with a swipe.</summary>
public readonly record struct ChartNote(double Start, double End, int Lane, Flick Flick = Flick.None, bool Star = false)
{
    /// <summary>Where a ribbon turns, from its start to its end; null for what stays on its lane.</summary>
    public IReadOnlyList<(double Beat, int Lane)>? Path { get; init; }

    /// <summary>Anything longer than half a beat is held.</summary>
    public bool IsHold => End - Start > 0.5;
    public double Release => IsHold ? End : Start;
}
