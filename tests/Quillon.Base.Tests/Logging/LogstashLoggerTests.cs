using Quillon.Base.Logging.Remote;

namespace Quillon.Base.Tests.Logging;

public sealed class LogstashLoggerTests : IDisposable
{
    readonly LogstashLoggerSettings settings = new("unused");
    readonly Recorder sent = new();
    readonly LogstashLogger sink;

    public LogstashLoggerTests()
    {
        sink = new LogstashLogger(settings, sent);
        Logger.Init([sink], 64);
    }

    public void Dispose() => Logger.Destroy();

    [Fact]
    public void Sends_errors_and_coded_entries_with_their_fields()
    {
        settings.ExtraFieldsPopulator = fields =>
        {
            fields["player"] = "Ada";
            Logger.Error(1, "logged by the populator");
        };
        Logger.Info("dropped");
        Logger.WarnWithCode("shop", 5, "coded");
        sink.SendWithStandardFields("direct");
        Assert.Equal(["coded", "logged by the populator", "direct"], sent.Messages.Select(message => message.Text));
        var fields = sent.Messages[0].Fields;
        Assert.Equal(["shop", "Warn", "5", "Ada"], new[] { "channel", "level", "errorCode", "player" }.Select(key => fields[key]));
        Assert.Contains("dropped", (string)fields["previousLogMessages"]!);
    }

    [Fact]
    public void One_unreadable_value_loses_nothing_else()
    {
        Unreadable unreadable = new();
        InvalidOperationException exception = new("broken");
        exception.Data["bad"] = unreadable;
        exception.Data["good"] = 7;
        Logger.Error(Logger.Start.Write("broken"), 3, exception);
        var fields = Assert.Single(sent.Messages).Fields;
        Assert.Equal(["(NotSupportedException)", "7"], new[] { "exceptionData.bad", "exceptionData.good" }.Select(key => fields[key]));
        var text = new LogstashFormatter(settings).FormatToJson("still told", new() { ["bad"] = unreadable, ["good"] = 7 });
        Assert.Contains("\"good\":\"7\"", text);
    }

    sealed class Unreadable
    {
        public int Value => throw new NotSupportedException();
        public override string ToString() => throw new NotSupportedException();
    }

    [Fact]
    public void Repeats_are_sent_at_the_10th_and_100th_time()
    {
        settings.ThrottleAbove = 0;
        for (var i = 0; i < 100; i++)
            Logger.Error(7, "again");
        Logger.Error(7, "other");
        Logger.Error(7, "again");
        Assert.Equal([null, 10, 100, null, null], sent.Messages.Select(message => message.Fields.GetValueOrDefault("repetitions")));
    }

    [Fact]
    public void A_storm_is_throttled_until_the_next_period()
    {
        DateTime now = new(2030, 1, 1);
        settings.SenderStrategy = new ThrottleStrategy(new DefaultSenderStrategy()) { getTime = () => now };
        for (var i = 0; i < 100; i++)
            Logger.Error(7, i);
        Assert.Equal(60, sent.Messages.Count);
        now += TimeSpan.FromSeconds(61);
        Logger.Error(7, "later");
        Assert.Equal(61, sent.Messages.Count);
    }

    [Fact]
    public void A_failing_populator_or_sender_does_not_disturb_logging()
    {
        settings.ExtraFieldsPopulator = _ => throw new InvalidOperationException("populator");
        Logger.Error(1, "sent all the same");
        Assert.Single(sent.Messages);
        sent.Fails = true;
        Logger.Error(1, "lost");
        sink.SendRaw("raw");
    }

    [Theory]
    [InlineData("Purchase failed sku=gem_pack count=3", "sku:gem_pack count:3")]
    [InlineData("player_id = 42", "player_id:42")]
    [InlineData("state={level=3, lives=2} done", "state:{level=3, lives=2}")]
    [InlineData("{a=1} b=2", "b:2")]
    [InlineData("x= ", "")]
    [InlineData("a=(1 2", "a:(1")]
    [InlineData("k=[x, {y}] z", "k:[x, {y}]")]
    [InlineData("+-=5", "")]
    [InlineData("a=1 a=2", "a:1")]
    public void Makes_fields_of_pairs_in_the_text(string message, string expected)
    {
        Dictionary<string, object?> fields = [];
        MessageFields.ExtractTo(fields, message);
        Assert.Equal(expected, string.Join(' ', fields.Select(field => $"{field.Key}:{field.Value}")));
    }

    [Fact]
    public void Deep_nesting_in_a_text_does_no_harm()
    {
        Dictionary<string, object?> fields = [];
        MessageFields.ExtractTo(fields, "a=" + new string('{', 1_000_000) + " b=1");
        Assert.Equal(2, fields.Count);
    }

    [Fact]
    public void Long_texts_are_cut_at_any_depth()
    {
        Dictionary<string, object?> inner = new() { ["long"] = new string('x', 40_000) };
        new LogstashFormatter(settings).FormatToJson("m", new() { ["inner"] = inner });
        Assert.Equal(settings.MaxFieldLength, ((string)inner["long"]!).Length);
    }

    sealed class Recorder : ILogstashSender
    {
        public readonly List<(string Text, Dictionary<string, object?> Fields)> Messages = [];
        public bool Fails;

        public void Send(string message, Dictionary<string, object?>? fields = null)
        {
            if (Fails)
                throw new IOException("No space left on device");
            Messages.Add((message, fields!));
        }

        public void Service() { }
    }
}
