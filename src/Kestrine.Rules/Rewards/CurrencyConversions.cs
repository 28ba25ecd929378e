namespace Kestrine.Rules.Rewards;

/// <summary>
/// Converts an amount or a duration into a price. Each part of the amount is priced at the rate of the table row that it falls into.
/// </summary>
public static class CurrencyConversions
{
    const int Digits = 2;

    public static int Convert(CurrencyConversionLookup[] resLookups, int amount) =>
        RoundToSignificantDigits(ConvertFloat(resLookups, amount), Digits);

    /// <summary>Converts a duration into a price. Parts of a second are ignored.</summary>
    public static int ConvertFromMilliseconds(CurrencyConversionLookup[] resLookups, long msLeft) =>
        Convert(resLookups, (int)Math.Clamp(msLeft / 1000, int.MinValue, int.MaxValue));

    public static int ConvertFromTimeSpan(CurrencyConversionLookup[] resLookups, TimeSpan timeLeft) =>
        ConvertFromMilliseconds(resLookups, (long)timeLeft.TotalMilliseconds);

    public static float ConvertFloat(CurrencyConversionLookup[] resLookups, int amount)
    {
        if (amount < 1) return 0;
        if (resLookups.Length == 0) throw new ArgumentException("Empty CurrencyConversionLookup list.");
        float sum = 0;
        for (var i = 0; i < resLookups.Length && resLookups[i].from < amount; i++)
        {
            var end = i + 1 < resLookups.Length ? resLookups[i + 1].from : int.MaxValue;
            sum += resLookups[i].multiplier * (Math.Min(amount, end) - resLookups[i].from);
        }
        return sum;
    }

    /// <summary>Rounds to this many significant digits: with 2 digits, 1234 becomes 1200.</summary>
    public static int RoundToSignificantDigits(double d, int digits)
    {
        if (d <= 0) return 0;
        var unit = Math.Max(1, Math.Pow(10, Math.Floor(Math.Log10(d)) + 1 - digits));
        var kept = Math.Floor(d / unit);
        if (d * 10 / unit % 10 >= 5) kept++;
        return (int)(unit * kept);
    }
}
