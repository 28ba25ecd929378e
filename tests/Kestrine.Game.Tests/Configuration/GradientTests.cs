/*
 * Checks how gradients are built from hex colours and records, blended with each other and
 * converted back. Gradients have two record forms, a full one and a compact one, each with its own
 * comparison, and the tests compare records, not gradients. Nothing here needs a running engine.
 */
using Vantor;
using Vantor.Animation;

namespace Kestrine.Game.Tests.Configuration;

public sealed class GradientTests
{
    /// <summary>
    /// Six digits give an opaque colour, while in "80FF0000" the leading 80 is the alpha, 128 of
    /// 255. Spaces around the digits are ignored, blank text gives transparent black, and a leading
    /// "#" isn't understood and gives magenta.
    /// </summary>
    [Theory]
    [InlineData("FF0000", 1, 0, 0, 255)]
    [InlineData(" 00FF00 ", 0, 1, 0, 255)]
    [InlineData("80FF0000", 1, 0, 0, 128)]
    [InlineData("#FF0000", 1, 0, 1, 255)]
    [InlineData("  ", 0, 0, 0, 0)]
    public void Colours_are_read_from_hex_digits_with_the_alpha_first(string text, float r, float g, float b, int alpha) =>
        Assert.Equal(new Color(r, g, b, alpha / 255f), GradientStringExtensions.GetColorFromHexString(text));

    [Fact]
    public void A_blend_keeps_the_keys_of_both_gradients()
    {
        var red = GradientExtensions.CreateBlendGradient(new(1, 0, 0), new(1, 0, 0));
        var dusk = new Gradient([new(Color.Black, 0), new(new(0, 1, 0), 0.5f), new(Color.Black, 1)], [new(1, 0), new(0, 1)]);
        // Keys at the same time are merged: both gradients have one at 0 and at 1, and the key at
        // 0.5 comes from the second.
        Assert.Equal([0, 0.5f, 1], GradientExtensions.Lerp(red, dusk, 0.25f).ColorKeys.Select(key => key.Time));
        // A weight of 2 counts as 1, so the result is the second gradient alone.
        var end = GradientExtensions.Lerp(red, dusk, 2);
        Assert.Equal((dusk.Evaluate(0.5f), 0f), (end.Evaluate(0.5f), end.Evaluate(1).A));
    }

    [Fact]
    public void A_gradient_with_too_many_keys_keeps_its_last_key()
    {
        // Twelve keys exceed the limit of eight. Only the last is white, so simply cutting off the
        // surplus would lose it.
        var record = new GradientTO
        {
            ColorKeys = [.. Enumerable.Range(0, 12)
                .Select(i => new GradientColorKeyTO { Color = i == 11 ? "FFFFFF" : "000000", Time = i / 11f })],
        };
        Assert.Equal((8, Color.White), (record.ToGradient().ColorKeys.Count, record.ToGradient().ColorKeys[^1].Color));
        Assert.Equal(0, record.ToGradient(reverseGradient: true).ColorKeys.Min(key => key.Time));
    }

    [Fact]
    public void A_gradient_is_unchanged_after_conversion_to_a_record_and_back()
    {
        var dusk = new Gradient([new(new(0, 0, 1), 0.2f), new(new(1, 0, 0), 0.9f)], [new(1, 0), new(0, 1)]);
        var record = dusk.ToCompactGradientTO();
        // Both sides have been through the compact form, so rounding in that form can't make them
        // differ.
        Assert.True(record.EqualsCompactGradient(record.ToGradient().ToCompactGradientTO()));
        Assert.True(GradientExtensions.Compare(dusk.ToTO(), dusk.ToTO().ToGradient().ToTO()));
        Assert.False(record.EqualsCompactGradient(new() { mode = record.mode }));
        Assert.False(GradientExtensions.Compare(dusk.ToTO(), new()));
        // The record was taken before this change, so it differs from the new one only in the
        // mode.
        dusk.Fixed = true;
        Assert.False(record.EqualsCompactGradient(dusk.ToCompactGradientTO()));
        Assert.False(GradientExtensions.Compare(dusk.ToTO(), GradientExtensions.CreateBlendGradient(Color.White, Color.Black).ToTO()));
    }
}
