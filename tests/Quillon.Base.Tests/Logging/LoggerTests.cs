using System.Text;

namespace Quillon.Base.Tests.Logging;

public sealed class LoggerTests : IDisposable
{
    public LoggerTests() => Logger.Init([], 64);

    public void Dispose() => Logger.Destroy();

    [Fact]
    public void Values_are_written_with_spaces_between_them()
    {
        Logger.Info("a", 1, null);
        Logger.WarnCh("audio", new object[] { "b", 2.5 });
        Logger.Error(4711, "c");
        Assert.Equal(["a 1 NULL", $"b {2.5}", "c"], Enumerable.Range(0, 3).Select(i => Logger.Ring.GetLogLine(i).message!.ToString()));
        Assert.Equal("audio", Logger.Ring.GetLogLine(1).channel);
        Assert.Equal(4711, Logger.Ring.GetLogLine(2).errorCode);
        Assert.Equal("1  2", Logger.GetStringOf(1, null, 2));
    }

    [Fact]
    public void Logging_to_a_console_that_cannot_be_written_does_not_fail()
    {
        var console = Console.Out;
        Console.SetOut(new FullDisk());
        try
        {
            Logger.Init([new ConsoleLogger()]);
            Logger.Info("lost");
            Quillon.Base.Logging.Channels.Log.Create().Info("lost, too");
        }
        finally
        {
            Console.SetOut(console);
        }
    }

    [Fact]
    public void Error_messages_with_the_same_beginning_get_error_codes_with_the_same_first_digits()
    {
        var first = Logger.CreateErrorHash("Can't open file a");
        var second = Logger.CreateErrorHash("Can't open file b");
        Assert.NotEqual(first, second);
        Assert.Equal(first / 100_000, second / 100_000);
        Assert.InRange(Logger.CreateErrorHash("short"), 900_000_000, 900_099_999);
        Assert.Equal(900_000_000, Logger.CreateErrorHash(null));
    }

    [Fact]
    public void A_reference_becomes_invalid_when_its_entry_is_overwritten()
    {
        Logger.Init([], 2);
        Logger.Info("one");
        LogEntryReference reference = new(0);
        Assert.True(reference);
        Logger.Info("two");
        Logger.Info("three");
        Assert.False(reference);
        Assert.False(default(LogEntryReference));
    }

    [Fact]
    public void A_report_contains_the_newest_entries_of_each_level_and_marks_omissions()
    {
        Logger.Debug("d0");
        Logger.Info("i1");
        Logger.Debug("d2");
        Logger.Error(1, "e3");
        Logger.Debug("d4");
        StringBuilder text = new();
        LogCollator.CollateCountedMessages(text, new() { MaxDebug = 1, MaxInfo = 1, MaxError = 1 });
        Assert.Equal(["i1", "...", "e3", "d4"], Lines(text.ToString()));

        text.Clear();
        LogCollator.CollateLatestMessagesTo(text, 1);
        Assert.Equal(["e3", "d4"], Lines(text.ToString()));
    }

    [Fact]
    public void A_report_has_separate_sections_for_errors_and_warnings_and_for_one_channel()
    {
        Logger.InfoCh("Comms", "hello");
        Logger.Error(1, "broken");
        Logger.Warn("careful");
        var report = LogCollator.Collate("It crashed", "COMMS");
        Assert.StartsWith("It crashed", report);
        Assert.Equal(
            ["It crashed", "FULL LOG:", "hello", "broken", "careful", "ERRORS:", "broken", "WARNINGS:", "careful",
                "COMMS TIMELINE:", "hello"],
            Lines(report));
    }

    sealed class FullDisk : StringWriter
    {
        public override void WriteLine(string? value) => throw new IOException("No space left on device");
    }

    static IEnumerable<string> Lines(string text) =>
        text.Split('\n').Where(line => line.Trim().Length > 0).Select(line => line.TrimEnd()[(line.LastIndexOf('\t') + 1)..]);
}
