namespace Kestrine.Rules.Tools;

/// <summary>
/// Calculates with numbers in thousandths: 1500 stands for 1.5. Results are truncated. Unlike those of floats, they are the same on device
/// and server.
/// </summary>
public static class FixedNumberUtils
{
    public static int Multiply3dps(int value_3dp, int multiplier_3dp) => unchecked(value_3dp * multiplier_3dp) / 1000;

    /// <summary>Multiplies a whole number by thousandths. The result is a whole number.</summary>
    public static int MultiplyWholeWith3dp(int value, int multiplier_3dp) => Multiply3dps(value, multiplier_3dp);

    /// <summary>
    /// Divides thousandths by thousandths, and truncates the quotient to a whole number: 1500 / 1000 gives 1000, which stands for 1.
    /// </summary>
    public static int Divide3dps(int value_3dp, int multiplier_3dp) => unchecked((int)Divide(value_3dp, multiplier_3dp) * 1000);

    public static int DivideWholeWith3dp(int value, int division_3dp) => unchecked((int)Divide(value * 1000, division_3dp));

    /// <summary>Returns true with this probability, in thousandths. A random number is used only if the outcome isn't certain.</summary>
    public static bool Chance3dp(MorvicRandom random, int chance3dp) =>
        chance3dp > 999 || chance3dp > 0 && random.Range(0, 1000) <= chance3dp;

    static long Divide(long value, int by) => by == 0 ? 0 : value / by;
}
