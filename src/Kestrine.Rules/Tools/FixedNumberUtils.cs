namespace Kestrine.Rules.Tools;

/// <summary>
/// Numbers in thousandths: 1500 is 1.5. Device and server get the same from them, which floats wouldn't promise. What is left over is
/// dropped.
/// </summary>
public static class FixedNumberUtils
{
    public static int Multiply3dps(int value_3dp, int multiplier_3dp) => unchecked(value_3dp * multiplier_3dp) / 1000;

    /// <summary>A whole number times thousandths is a whole number.</summary>
    public static int MultiplyWholeWith3dp(int value, int multiplier_3dp) => Multiply3dps(value, multiplier_3dp);

    /// <summary>Only the whole part of the quotient counts: 1.5 / 1 is 1.</summary>
    public static int Divide3dps(int value_3dp, int multiplier_3dp) => unchecked((int)Divide(value_3dp, multiplier_3dp) * 1000);

    public static int DivideWholeWith3dp(int value, int division_3dp) => unchecked((int)Divide(value * 1000, division_3dp));

    /// <summary>Draws a random number only if the outcome isn't certain.</summary>
    public static bool Chance3dp(MorvicRandom random, int chance3dp) =>
        chance3dp > 999 || chance3dp > 0 && random.Range(0, 1000) <= chance3dp;

    static long Divide(long value, int by) => by == 0 ? 0 : value / by;
}
