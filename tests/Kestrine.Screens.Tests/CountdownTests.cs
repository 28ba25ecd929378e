using Kestrine.Game.Widgets.Countdowns;

namespace Kestrine.Screens.Tests;

public sealed class CountdownTests : IDisposable
{
    readonly Stage stage = new();

    public CountdownTests() => TamberLang.Init(Config.LangConfig, new MemoryPrefsStorage(), () => "en");

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData("2.05:00:00", "2d 5h")]
    [InlineData("01:30:00", "1h 30m")]
    [InlineData("03:20:00", "3h")]
    [InlineData("00:45:30", "46m")]
    [InlineData("00:59:10", "59m")]
    [InlineData("00:58:10", "59m")]
    [InlineData("00:04:30.500", "4m 31s")]
    [InlineData("00:00:00.500", "1s")]
    [InlineData("7.00:00:00", "1 week")]
    [InlineData("7.00:31:00", "7d")]
    [InlineData("14.00:10:00", "2 weeks")]
    [InlineData("28.00:00:00", "28d")]
    [InlineData("30.00:00:00", "1 month")]
    [InlineData("00:00:00", "Now")]
    public void A_span_reads_in_the_units_that_matter(string span, string text) =>
        Assert.Equal(
            text, TimeElement.GenerateTextForTimeSpan(TimeSpan.Parse(span, System.Globalization.CultureInfo.InvariantCulture)).ToString());

    [Fact]
    public void A_countdown_that_starts_at_zero_says_that_the_time_is_over()
    {
        var o = Template.Parse("test/time", """<Template id="test/time"><TamberText/><TimeElement timeText="#."/></Template>""")
            .Instantiate(stage.Canvas.TopLayer.Object);
        o.Get<TimeElement>()!.SetTimeText(TimeSpan.Zero);
        Assert.Equal(Lang.Tran("time-element-time-passed"), o.Get<TamberText>()!.Text);
    }
}
