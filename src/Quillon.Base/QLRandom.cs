namespace Quillon.Base;

/// <summary>
/// A seeded random generator that draws the same numbers on every device: two multiply-with-carry generators of 16 bits. Calculations must
/// use floats, not doubles: otherwise, some numbers would differ.
/// </summary>
public class QLRandom
{
    const float accuracy = 10_000;

    int seed;
    int seed2;

    /// <summary>
    /// Two arguments are a saved <see cref="State"/> from which the generator continues. A single argument is a seed. Without arguments,
    /// the seed is 1.
    /// </summary>
    public QLRandom(params int[] state)
    {
        if (state.Length >= 2)
            State = state;
        else
            SetSeed(state.Length == 1 ? state[0] : 1);
    }

    public int[] State
    {
        get => [seed, seed2];
        set
        {
            if (value.Length < 2)
            {
                Logger.Error(SharedErrorCodes.RAND_ERROR, "Invalid seed count");
                return;
            }
            seed = value[0];
            seed2 = value[1];
        }
    }

    public void SetSeed(int newSeed)
    {
        seed = newSeed == 0 ? 1 : newSeed;
        seed2 = unchecked(seed * 5431 + 4397);
        GetNext();
    }

    public float GetFloat() => Fraction(GetNext());

    public float Range(float min, float max)
    {
        var span = max - min;
        return span * GetFloat() + min;
    }

    public int Range(int min, int max)
    {
        var draw = GetNext();
        var span = unchecked(max - min);
        return span == 0 ? min : unchecked(min + draw % span);
    }

    /// <summary>Returns true with the given probability. For 0 and 1, no number is drawn.</summary>
    public bool Chance(float probability)
    {
        if (probability >= 1) return true;
        if (probability <= 0) return false;
        return GetFloat() <= probability;
    }

    /// <summary>Returns the value plus a random number between -delta and delta.</summary>
    public float Shake(float value, float delta)
    {
        var span = delta + delta;
        return span * GetFloat() - delta + value;
    }

    public T? PickOne<T>(IList<T>? list) => list is { Count: > 0 } ? list[Range(0, list.Count)] : default;

    /// <summary>Returns a number between 0 and 1 that depends only on the seed.</summary>
    public static float GetFloatFromSeed(int seed) => Fraction(GetNextFromSeed(seed));

    /// <summary>Returns the next random number, from 0 to 2,147,483,647.</summary>
    protected virtual int GetNext()
    {
        int draw;
        do
        {
            seed = Step(seed, 36_969);
            seed2 = Step(seed2, 18_000);
            draw = unchecked((seed << 16) + seed2);
        }
        while (draw == int.MinValue);
        return Math.Abs(draw);
    }

    static int GetNextFromSeed(int seed)
    {
        var draw = Step(seed, 36_969) << 16;
        return draw < 0 ? unchecked(-draw) : draw;
    }

    static int Step(int word, int multiplier) => unchecked(multiplier * (word & 0xFFFF) + (word >> 16));

    static float Fraction(int draw) => (float)draw % accuracy / accuracy;
}
