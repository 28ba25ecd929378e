/*
 * Checks that number parsing and formatting ignore the current culture.
 */
using System.Globalization;

namespace Kestrine.Rules.Tests.Execution;

public sealed class NumberUtilsTests
{
    [Fact]
    public void Numbers_are_written_and_parsed_the_same_in_every_language()
    {
        var own = CultureInfo.CurrentCulture;
        try
        {
            // German uses a decimal comma and groups digits with a point, so parsing "1.5" by the
            // culture would give 15. The old culture is restored in any case, to keep other tests
            // unaffected.
            CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("de-DE");
            Assert.Equal((1.5f, 0.1), (NumberUtils.SafeParseFloat("1.5"), NumberUtils.SafeParseDouble("0.1")));
            Assert.Equal(("1.5", "0.1"), (NumberUtils.SafeToString(1.5f), NumberUtils.SafeToString(0.1)));
            Assert.False(NumberUtils.SafeTryParseFloat(null).HasValue);
            Assert.Equal("Could not parse float: ", Assert.Throws<FormatException>(static () => NumberUtils.SafeParseFloat("")).Message);
        }
        finally { CultureInfo.CurrentCulture = own; }
    }
}
