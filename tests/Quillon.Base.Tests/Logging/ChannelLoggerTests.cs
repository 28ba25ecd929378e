/*
 * Checks how values passed to a logger become log entries, and what loggers do before a factory is
 * installed. VantorLogger writes to the global Logger.Ring, which the tests read back by index,
 * oldest first. The constructor and Dispose set that logger up and destroy it around each test, so
 * indices start at 0 in each one.
 */
using Quillon.Base.Logging.Channels;
using ChannelLog = Quillon.Base.Logging.Channels.Log;

namespace Quillon.Base.Tests.Logging;

public sealed class ChannelLoggerTests : IDisposable
{
    static readonly ErrorCode Code = new(40200, "Unhandled");

    public ChannelLoggerTests() => Logger.Init([], 64);

    public void Dispose() => Logger.Destroy();

    [Fact]
    public void An_error_code_and_an_exception_are_stored_separately_if_they_are_the_first_values()
    {
        VantorLogger logger = new("audio");
        Exception exception = new("boom");
        logger.Warn(Code, exception, "a", 1234567);
        // The code isn't the first value here, so the entry's errorCode stays 0.
        logger.Warn("a", Code);
        logger.Error(Code, exception, "late");
        LogEntry[] entries = [.. Enumerable.Range(0, 3).Select(Logger.Ring.GetLogLine)];
        Assert.Equal([40200, 0, 40200], entries.Select(entry => entry.errorCode));
        Assert.Equal([exception, null, exception], entries.Select(entry => entry.exception));
        // N0 groups digits by the current culture, so the expected text is formatted the same way.
        Assert.Equal($"a {1234567:N0}", entries[0].message!.ToString());
        Assert.All(entries, entry => Assert.Equal("audio", entry.channel));
    }

    [Fact]
    public void A_null_string_is_logged_as_empty_and_other_nulls_as_NULL()
    {
        ILogger logger = new VantorLogger("audio");
        // A bare null here counts as a string and leaves two spaces; the typed one below prints
        // NULL.
        logger.Info("a", null, "b");
        logger.Info("a", (Exception?)null, 5);
        Assert.Equal(["a  b", "a NULL 5"], Enumerable.Range(0, 2).Select(i => Logger.Ring.GetLogLine(i).message!.ToString()));
    }

    [Fact]
    public void The_stack_trace_starts_at_the_caller_of_the_logger()
    {
        Logger.Ring.ShouldRecordStack = static _ => true;
        VantorLogger logger = new("audio");
        logger.Info("a");
        logger.Warn("a");
        logger.Warn(Code, new Exception(), "a");
        logger.Error(Code, "a");
        // Frame 0 must be this test, whichever overload was called.
        Assert.All(Enumerable.Range(0, 4), static i => Assert.Equal(
            nameof(The_stack_trace_starts_at_the_caller_of_the_logger),
            Logger.Ring.GetLogLine(i).stackTrace!.GetFrame(0)!.GetMethod()!.Name));
    }

    [Fact]
    public void Loggers_print_to_the_console_until_a_factory_is_installed()
    {
        Assert.IsType<ConsoleLogger<ChannelLoggerTests>>(ChannelLog.From<ChannelLoggerTests>());
        var console = Console.Out;
        using StringWriter printed = new();
        Console.SetOut(printed);
        try
        {
            ChannelLog.From(new Channel("comms")).Error(Code, "x", null, 5);
        }
        finally
        {
            // Console.Out belongs to the whole process, so it's restored even if logging throws.
            Console.SetOut(console);
        }
        Assert.Contains("Error 40200 Unhandled x  5" + Environment.NewLine, printed.ToString());
    }
}
