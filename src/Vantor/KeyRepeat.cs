namespace Vantor;

/// <summary>
/// Repeats a key while it is held. The first repetition comes after a longer delay, so that the player can release the key before.
/// </summary>
public sealed class KeyRepeat(double interval)
{
    const double Delay = 0.45;

    double next;
    Key held;

    public bool IsStruck(Key key) => CountStrikes(key) > 0;

    /// <summary>
    /// Returns how often the key counts as pressed in this frame. This can be more than once if it is held and the frame is long.
    /// </summary>
    public int CountStrikes(Key key)
    {
        if (Input.WentDown(key))
        {
            held = key;
            next = Time.Unscaled + Delay;
            return 1;
        }
        if (held != key || !Input.IsDown(key) || Time.Unscaled < next) return 0;
        var strikes = 1 + (int)((Time.Unscaled - next) / interval);
        next += strikes * interval;
        return strikes;
    }
}
