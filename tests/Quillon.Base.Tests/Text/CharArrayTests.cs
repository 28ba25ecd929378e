using System.Globalization;

namespace Quillon.Base.Tests.Text;

public sealed class CharArrayTests : IDisposable
{
    readonly CultureInfo before = CultureInfo.CurrentCulture;

    public CharArrayTests() => CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;

    public void Dispose() => CultureInfo.CurrentCulture = before;

    [Theory]
    [InlineData(0, "0")]
    [InlineData(999, "999")]
    [InlineData(1000, "1,000")]
    [InlineData(-1234567, "-1,234,567")]
    [InlineData(9_007_199_254_740_993, "9,007,199,254,740,993")]
    [InlineData(long.MinValue, "-9,223,372,036,854,775,808")]
    public void Digits_are_grouped_in_threes(long number, string expected) =>
        Assert.Equal(expected, new CharArray(0).Write(number).ToString());

    [Theory]
    [InlineData(0, 0, "0")]
    [InlineData(0, 3, "000")]
    [InlineData(7, 3, "007")]
    [InlineData(1234, 2, "1234")]
    [InlineData(-5, 3, "-005")]
    [InlineData(int.MinValue, 0, "-2147483648")]
    [InlineData(long.MinValue, 0, "-9223372036854775808")]
    public void Raw_numbers_are_padded_with_zeros(long number, int padding, string expected) =>
        Assert.Equal(expected, new CharArray().WriteRaw(number, padding).ToString());

    [Theory]
    [InlineData(3.14159f, 2, 0, "3.14")]
    [InlineData(2f, 2, 2, "2.00")]
    [InlineData(2.7f, 0, 0, "2")]
    [InlineData(1234.5f, 2, 0, "1,234.5")]
    [InlineData(-0.25f, 1, 0, "-0.2")]
    [InlineData(1.999f, 2, 0, "2")]
    [InlineData(5.001f, 2, 0, "5")]
    [InlineData(0.0000005f, 2, 0, "0")]
    [InlineData(0.0000005f, 2, 1, "0.0")]
    [InlineData(99.999f, 2, 0, "100")]
    [InlineData(999.999f, 2, 0, "1,000")]
    [InlineData(1.05f, 2, 0, "1.05")]
    [InlineData(float.NaN, 2, 0, "NaN")]
    [InlineData(3e9f, 2, 0, "3E+09")]
    public void The_number_of_decimals_has_a_minimum_and_a_maximum(float number, int most, int least, string expected) =>
        Assert.Equal(expected, new CharArray().Write(number, most, least).ToString());

    [Theory]
    [InlineData(1, "1st")]
    [InlineData(22, "22nd")]
    [InlineData(13, "13th")]
    [InlineData(111, "111th")]
    [InlineData(112, "112th")]
    [InlineData(1013, "1013th")]
    [InlineData(103, "103rd")]
    [InlineData(0, "0th")]
    [InlineData(-1, "-1th")]
    public void Ordinal_numbers_get_their_English_ending(int number, string expected) =>
        Assert.Equal(expected, new CharArray().WriteOrdinal(number).ToString());

    [Fact]
    public void Numbers_are_written_in_the_format_of_the_current_culture()
    {
        CultureInfo.CurrentCulture = new CultureInfo("sv-SE");
        var group = CultureInfo.CurrentCulture.NumberFormat.NumberGroupSeparator;
        var minus = CultureInfo.CurrentCulture.NumberFormat.NegativeSign;
        Assert.Equal($"{minus}1{group}000", new CharArray().Write(-1000).ToString());
        Assert.Equal("1000,5", new CharArray().WriteRaw(1000.5f).ToString());
        Assert.Equal("25,6%", new CharArray().WritePercent(0.256f).ToString());
    }

    [Theory]
    [InlineData("2.05:00:00", "2d 5h")]
    [InlineData("2.00:30:00", "2d")]
    [InlineData("05:30:00", "5h 30m")]
    [InlineData("00:12:05", "12m 5s")]
    [InlineData("00:00:05", "5s")]
    [InlineData("-00:00:01", "over")]
    public void Durations_are_written_with_at_most_two_units(string duration, string expected) =>
        Assert.Equal(expected, new CharArray().Write(TimeSpan.Parse(duration, CultureInfo.InvariantCulture), "over").ToString());

    [Fact]
    public void ToString_returns_the_current_text_after_every_kind_of_change()
    {
        CharArray text = new("abcdef");
        Assert.Same(text.ToString(), text.ToString());
        text.Reverse(1, 3);
        Assert.Equal("adcbef", text.ToString());
        text.Shift(0, 5, 2);
        Assert.Equal("adadcbef", text.ToString());
        text.Fill(0, 2, '-');
        Assert.Equal("--adcbef", text.ToString());
        text.Length = 3;
        Assert.Equal("--a", text.ToString());
        text.Clear();
        Assert.Equal("", text.ToString());
    }

    [Fact]
    public void Words_are_found_only_inside_the_given_range()
    {
        CharArray text = new("one Two two");
        Assert.Equal(8, text.Find("two"));
        Assert.Equal(4, text.FindIgnoreCase("TWO"));
        Assert.Equal(-1, text.FindIgnoreCase("two", 5, 10));
        Assert.Equal(2, text.FindIgnoreCase("", 2, 10));
        Assert.Throws<ArgumentOutOfRangeException>(() => text.FindIgnoreCase("two", 0, 12));
    }

    [Fact]
    public void Hashes_are_the_same_in_every_process()
    {
        Assert.Equal(371857150, new CharArray().GetHashCodeOfContents());
        Assert.Equal(1099313834, new CharArray("abc").GetHashCodeOfContents());
        Assert.Equal(1099313834, new CharArray("abc\0d").GetHashCodeOfContents());
        Assert.Equal("ab".GetStableMessageHash(), "ab\0cd".GetStableMessageHash());
    }

    [Fact]
    public void Writing_within_the_capacity_allocates_nothing()
    {
        CharArray text = new(256);
        void Write()
        {
            text.Length = 0;
            text.Write("Score ").Write(1234567).Write(' ').Write(0.256f).WriteOrdinal(3).WriteRaw(7, 3);
        }
        Write();
        Assert.Equal(0, AllocatedBytes.Of(Write));
    }
}
