/*
 * Sends each text through both overloads of ParseEnum: without a default, "warm" still matches
 * Warm and a failure throws, while with one, anything but an exact name gives the default.
 */
namespace Quillon.Base.Tests.Text;

public sealed class EnumUtilsTests
{
    /// <summary>
    /// The values are 0, 1 and 2, so "Warm, Cold" reads as 3.
    /// </summary>
    [Flags]
    enum Tone { Default, Warm, Cold }

    [Theory]
    [InlineData("Warm", Tone.Warm, Tone.Warm)]
    [InlineData("warm", Tone.Warm, Tone.Cold)]
    [InlineData("0", Tone.Default, Tone.Cold)]
    [InlineData("Warm, Cold", Tone.Warm | Tone.Cold, Tone.Cold)]
    [InlineData("", null, Tone.Cold)]
    [InlineData(null, null, Tone.Cold)]
    [InlineData("Hot", null, Tone.Cold)]
    public void An_enum_name_must_match_exactly_if_a_default_value_is_given(string? text, object? read, object readOrCold)
    {
        // A null in `read` fails this pattern and so marks the texts that must throw.
        if (read is Tone tone) Assert.Equal(tone, EnumUtils.ParseEnum<Tone>(text));
        else Assert.ThrowsAny<ArgumentException>(() => EnumUtils.ParseEnum<Tone>(text));
        Assert.Equal(readOrCold, EnumUtils.ParseEnum(text, Tone.Cold));
    }
}
