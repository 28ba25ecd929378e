/*
 * Parses and prints with one fixed culture. The SafeTryParse methods return an empty Optional for
 * null or unreadable text, and the SafeParse methods build on them but throw a FormatException
 * instead.
 */
using System.Globalization;

namespace Kestrine.Rules.Execution;

/// <summary>Converts numbers to texts and back, independently of the device's language.</summary>
public static class NumberUtils
{
    /// <summary>
    /// Here the point separates decimals and the comma groups thousands: "1,234.5" is read as
    /// 1234.5, whatever the machine's settings.
    /// </summary>
    static readonly CultureInfo culture = CultureInfo.GetCultureInfo("en-US");

    public static Optional<float> SafeTryParseFloat(string? input) =>
        float.TryParse(input, culture, out var number) ? new(number, true) : default;
    public static Optional<double> SafeTryParseDouble(string? input) =>
        double.TryParse(input, culture, out var number) ? new(number, true) : default;

    public static float SafeParseFloat(string? input) =>
        SafeTryParseFloat(input) is { HasValue: true, Value: var number } ? number
            : throw new FormatException("Could not parse float: " + input);
    public static double SafeParseDouble(string? input) =>
        SafeTryParseDouble(input) is { HasValue: true, Value: var number } ? number
            : throw new FormatException("Could not parse double: " + input);

    public static string SafeToString(float input) => input.ToString(culture);
    public static string SafeToString(double input) => input.ToString(culture);
}
