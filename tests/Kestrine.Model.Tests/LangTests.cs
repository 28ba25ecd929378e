/*
 * Checks the lookup of translations and the formatting of numbers, ordinals and time spans. Lang
 * is static, so the constructor initialises it with a small configuration and fresh preferences
 * before each test, and English is the language until a test sets another. Dispose restores the
 * culture of the thread, which would otherwise carry over into other tests.
 */
using System.Globalization;
using Quillon.Base.Storage;

namespace Kestrine.Model.Tests;

public sealed class LangTests : IDisposable
{
    readonly MemoryPrefsStorage prefs = new();
    readonly CultureInfo culture = CultureInfo.CurrentCulture;
    /// <summary>
    /// The gaps are deliberate: "only-english" has no German line, "silent" has an empty one, and
    /// "ordinal-1" exists only in German.
    /// </summary>
    readonly LangConfig config = new()
    {
        languages = [Language("en", "en-GB"), Language("de", "de-DE")],
        translations =
        [
            Text("hello", ("en", "Hello [name]"), ("de", "Hallo [name]")),
            Text("only-english", ("en", "Yes")),
            Text("silent", ("en", "Loud"), ("de", "")),
            Text("ordinal-1", ("de", "[num].")),
            Text("left", ("en", "[time] left of [total]")),
        ],
    };

    public LangTests() => Lang.Init(config, prefs, () => null);

    public void Dispose() => CultureInfo.CurrentCulture = culture;

    [Fact]
    public void Texts_are_shown_in_the_players_language_or_else_in_English()
    {
        Assert.Equal("en", Lang.Language);
        // The starting language is only a default and isn't stored; the preference appears once a
        // language is chosen.
        Assert.False(prefs.HasKey("Language"));
        Lang.Language = "de";
        Assert.Equal("Hallo Ada", Lang.TranWithParams("hello").Bind("name", "Ada").Write().ToString());
        // HasTran looks at the current language alone, so it is false even though Tran finds the
        // English text.
        Assert.Equal(("Yes", false), (Lang.Tran("only-english"), Lang.HasTran("only-english")));
        // The stored choice "de" wins over the "en" that the callback now offers.
        Lang.Init(config, prefs, () => "en");
        Assert.Equal("de", Lang.Language);
    }

    [Theory]
    [InlineData("missing", null, "missing")]
    [InlineData("missing", "", "missing")]
    [InlineData("missing", "Oh", "Oh")]
    [InlineData("silent", "Oh", "Oh")] // the German text is empty on purpose, so the English one isn't used
    [InlineData("silent", null, "silent")]
    public void A_missing_text_is_replaced_by_the_fallback_or_its_id(string id, string? fallback, string expected)
    {
        Lang.Language = "de";
        Assert.Equal(expected, Lang.Tran(id, fallback));
    }

    /// <summary>
    /// 12 and 111 get "th" in spite of their last digits, and so does -1, since a negative number
    /// has no special ending.
    /// </summary>
    [Theory]
    [InlineData(1, "1st")]
    [InlineData(12, "12th")]
    [InlineData(22, "22nd")]
    [InlineData(103, "103rd")]
    [InlineData(111, "111th")]
    [InlineData(1234, "1,234th")]
    [InlineData(-1, "-1th")]
    public void Numbers_get_the_right_English_ordinal_suffix(int number, string expected) =>
        Assert.Equal(expected, Lang.Ordinal(number).ToString());

    [Fact]
    public void Numbers_are_formatted_for_the_language()
    {
        Assert.Equal(
            ("1,234,567", "007", "12.5%"),
            (Lang.Number(1234567).ToString(), Lang.Number(7, 3).ToString(), Lang.Percent(0.125f, 1).ToString()));
        // This number exceeds the range of an int, so it must not be narrowed on the way.
        Assert.Equal("5,000,000,001", Lang.Number(5_000_000_001).ToString());
        Lang.Language = "de";
        Assert.Equal(("1.234.567", "1,5"), (Lang.Number(1234567).ToString(), Lang.Number(1.5f).ToString()));
        Assert.Equal("1.", Lang.Ordinal(1).ToString());
    }

    /// <summary>
    /// The short form shows at most two units and cuts off the rest: 2 days, 3:59 hours become "2d
    /// 3h", and a second unit of zero is dropped. A negative span is given in whole seconds, so
    /// -1:01.5 becomes "-61s".
    /// </summary>
    [Theory]
    [InlineData("2.03:59:00", "2d 3h", "2:03:59:00.000")]
    [InlineData("2.00:30:00", "2d", "2:00:30:00.000")]
    [InlineData("05:01:00", "5h 1m", "5:01:00.000")]
    [InlineData("00:01:30", "1m 30s", "01:30.000")]
    [InlineData("00:00:00", "0s", "00:00.000")]
    [InlineData("-00:01:01.5", "-61s", "-01:01.500")]
    public void Time_spans_can_be_written_in_a_short_form_or_like_a_stopwatch(string span, string friendly, string stopWatch)
    {
        var time = TimeSpan.Parse(span, CultureInfo.InvariantCulture);
        Assert.Equal(friendly, Lang.Timespan(time).ToString());
        Assert.Equal(stopWatch, Lang.Timespan(time, TimeFormat.StopWatch).ToString());
    }

    [Fact]
    public void A_reusable_translation_can_be_written_with_new_values()
    {
        var text = Lang.ReusableTranWithParams();
        for (var minutes = 1; minutes < 3; minutes++)
        {
            // The same object serves both rounds, so the values of the last one are cleared before
            // new ones are bound.
            text.ResetForNextUse();
            text.Bind("time", TimeSpan.FromMinutes(minutes)).Bind("total", TimeSpan.FromHours(1));
            Assert.Equal($"{minutes}m left of 1h", text.WriteWithTranslationId("left").ToString());
        }
    }

    static LanguageConfig Language(string id, string culture) =>
        new() { id = id, transifexId = id, defaultCulture = culture, enabled = true };

    static Translation Text(string id, params (string Key, string Value)[] lines) =>
        new() { id = id, translations = [.. lines.Select(line => new LangStrings { key = line.Key, value = line.Value })] };
}
