namespace Kestrine.Play.Touch;

/// <summary>
/// A finger on the screen. There is one for each finger, used for all of its touches. Positions are in pixels from the bottom left.
/// </summary>
public sealed class TouchInput(int fingerId)
{
    public int FingerId { get; } = fingerId;
    public bool Active { get; set; }
    /// <summary>A note has taken it.</summary>
    public bool Handled { get; set; }
    public bool StartedOnUI { get; set; }
    public DateTime StartTime { get; private set; }
    public Vector3 StartPosition { get; private set; }
    public Vector3 LastPosition { get; private set; }
    public Vector3 LastDelta { get; private set; }
    public double LastSystemTime { get; private set; }
    /// <summary>How old the event was when it was dispatched, in seconds.</summary>
    public double LastSystemTimeDelta { get; private set; }
    public TimeSpan ActiveTime => Time.UtcNow - StartTime;

    public void Activate(Vector3 position, double timestamp, double timestampDelta)
    {
        Active = true;
        Handled = false;
        StartTime = Time.UtcNow;
        StartPosition = LastPosition = position;
        LastDelta = default;
        LastSystemTime = timestamp;
        LastSystemTimeDelta = timestampDelta;
    }

    public void Update(Vector3 position, double timestamp, double timestampDelta)
    {
        LastDelta = position - LastPosition;
        LastPosition = position;
        LastSystemTime = timestamp;
        LastSystemTimeDelta = timestampDelta;
    }

    /// <param name="moves">The way to where the finger lifts counts as its last movement.</param>
    public void End(Vector3 position, double timestamp, double timestampDelta, bool moves)
    {
        Update(position, timestamp, timestampDelta);
        if (!moves) LastDelta = default;
    }

    public void Reset() => StartedOnUI = Active = Handled = false;

    public override string ToString() => FormattableString.Invariant(
        $"[TouchInput] FingerId:{FingerId} StartPosition:{StartPosition} LastPosition:{LastPosition} TimeDelta: {LastSystemTimeDelta:0.000}");
}
