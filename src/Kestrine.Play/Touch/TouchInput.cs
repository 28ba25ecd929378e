namespace Kestrine.Play.Touch;

/// <summary>
/// The state of a finger on the screen. Each finger has one object for all of its touches. Positions are in pixels from the bottom left
/// corner.
/// </summary>
public sealed class TouchInput(int fingerId)
{
    public int FingerId { get; } = fingerId;
    public bool Active { get; set; }
    /// <summary>Whether the notes have received the touch, even if it hit none of them.</summary>
    public bool Handled { get; set; }
    public bool StartedOnUI { get; set; }
    public DateTime StartTime { get; private set; }
    public Vector3 StartPosition { get; private set; }
    public Vector3 LastPosition { get; private set; }
    public Vector3 LastDelta { get; private set; }
    public double LastSystemTime { get; private set; }
    /// <summary>Seconds between the finger's last touch event and the moment when the game dispatched this event.</summary>
    public double LastSystemTimeDelta { get; private set; }
    public TimeSpan ActiveTime => Time.UtcNow - StartTime;

    public void Activate(Vector3 position, double timestamp, double timestampDelta)
    {
        Active = true;
        Handled = false;
        StartTime = Time.UtcNow;
        StartPosition = position;
        LastPosition = position;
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

    /// <param name="moves">Whether <see cref="LastDelta"/> contains the movement to the position where the finger was lifted.</param>
    public void End(Vector3 position, double timestamp, double timestampDelta, bool moves)
    {
        Update(position, timestamp, timestampDelta);
        if (!moves) LastDelta = default;
    }

    public void Reset()
    {
        StartedOnUI = false;
        Active = false;
        Handled = false;
    }

    public override string ToString() => FormattableString.Invariant(
        $"[TouchInput] FingerId:{FingerId} StartPosition:{StartPosition} LastPosition:{LastPosition} TimeDelta: {LastSystemTimeDelta:0.000}");
}
