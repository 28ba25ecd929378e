namespace Kestrine.Rules.Execution;

/// <summary>
/// Generates random numbers from a seed. They are the same on every machine, since device and server must get the same results.
/// </summary>
public sealed class MorvicRandom
{
    const int FloatAccuracy = 10000;

    int seed, seed2;

    public MorvicRandom(int seed1_, int? seed2_ = null) => SetSeed(seed1_, seed2_);

    public int Seed1 => seed;
    public int Seed2 => seed2;

    public static MorvicRandom CreateFromLong(long longValue) => new((int)longValue, (int)(longValue >> 32));
    public static MorvicRandom CreateFromDate(DateTime dateTime) => CreateFromLong(dateTime.Ticks);

    public void SetSeed(int newSeed1, int? newSeed2_ = null)
    {
        seed = newSeed1;
        seed2 = newSeed2_ ?? unchecked(newSeed1 * 5431 + 4397);
        GetNext();
    }

    public void SetSeedFromLong(long longValue) => SetSeed((int)longValue, (int)(longValue >> 32));
    public void SetSeedFromDate(DateTime dateTime) => SetSeedFromLong(dateTime.Ticks);

    /// <summary>Returns the next number, which is never negative.</summary>
    public int GetNext()
    {
        unchecked
        {
            int result;
            do
            {
                seed = Step(36969, seed);
                seed2 = Step(18000, seed2);
                result = (seed << 16) + seed2;
            }
            while (result == int.MinValue);
            return Math.Abs(result);
        }
    }

    /// <summary>Returns a number from 0 to below 1, in steps of a ten-thousandth.</summary>
    public float GetFloat() => ToFraction(GetNext());

    public float Range(float min, float max) => (max - min) * GetFloat() + min;

    /// <summary>The upper end is exclusive.</summary>
    public int Range(int min, int max) => min == max ? min : unchecked(GetNext() % (max - min) + min);

    public bool Chance(float probability) => probability >= 1 || probability > 0 && GetFloat() <= probability;

    public float Shake(float value, float delta) => (delta + delta) * GetFloat() - delta + value;

    public static int GetNextFromSeed(int seed)
    {
        var result = unchecked(Step(36969, seed) << 16);
        return result < 0 ? unchecked(-result) : result;
    }

    public static float GetFloatFromSeed(int seed) => ToFraction(GetNextFromSeed(seed));

    static int Step(int factor, int seed) => unchecked(factor * (seed & 0xFFFF) + (seed >> 16));

    // Converting the number to a float drops its last digits. All machines must do this, since they have to get the same fractions.
    static float ToFraction(int number) => (float)number % FloatAccuracy / FloatAccuracy;
}
