namespace Vantor;

/// <summary>Repeats a held key, after a delay that leaves time to let go of it.</summary>
public sealed class KeyRepeat(double interval)
{
    const double Delay = 0.45;

    double next;
    Key held;

    public bool IsStruck(Key key) => CountStrikes(key) > 0;

    /// <summary>Returns how often the key strikes in this frame: more than once if it is held and the frame is long.</summary>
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
