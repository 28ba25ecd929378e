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
    public void Only_errors_and_entries_with_an_error_code_are_sent()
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
    public void A_field_whose_value_throws_an_exception_does_not_affect_other_fields()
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
    public void A_repeated_entry_is_sent_only_the_1st_10th_and_100th_time()
    {
        settings.ThrottleAbove = 0;
        for (var i = 0; i < 100; i++)
            Logger.Error(7, "again");
        Logger.Error(7, "other");
        Logger.Error(7, "again");
        Assert.Equal([null, 10, 100, null, null], sent.Messages.Select(message => message.Fields.GetValueOrDefault("repetitions")));
    }

    [Fact]
    public void Entries_beyond_the_limit_are_dropped_until_the_next_period()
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
    public void Logging_continues_if_adding_fields_or_sending_fails()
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
    public void Key_value_pairs_in_a_message_become_fields(string message, string expected)
    {
        Dictionary<string, object?> fields = [];
        MessageFields.ExtractTo(fields, message);
        Assert.Equal(expected, string.Join(' ', fields.Select(field => $"{field.Key}:{field.Value}")));
    }

    [Fact]
    public void A_message_with_a_million_open_brackets_can_be_read()
    {
        Dictionary<string, object?> fields = [];
        MessageFields.ExtractTo(fields, "a=" + new string('{', 1_000_000) + " b=1");
        Assert.Equal(2, fields.Count);
    }

    [Fact]
    public void A_long_text_is_shortened_even_in_a_nested_field()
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
