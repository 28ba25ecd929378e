namespace Vantor;

/// <summary>A held key strikes again and again, after a moment in which one lets go of it.</summary>
public sealed class KeyRepeat(double interval)
{
    const double Delay = 0.45;

    double _next;
    Key _held;

    public bool IsStruck(Key key)
    {
        if (Input.WentDown(key))
        {
            (_held, _next) = (key, Time.Unscaled + Delay);
            return true;
        }
        if (_held != key || !Input.IsDown(key) || Time.Unscaled < _next) return false;
        _next = Time.Unscaled + interval;
        return true;
    }
}
