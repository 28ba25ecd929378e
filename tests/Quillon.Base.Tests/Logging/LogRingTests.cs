using System.Text;

namespace Quillon.Base.Tests.Logging;

public sealed class LogRingTests
{
    [Fact]
    public void The_ring_keeps_the_newest_entries_and_counts_repeated_ones()
    {
        Recorder recorder = new();
        using LogRing ring = new([recorder], 4);
        Assert.Equal((-1, -1, 0), (ring.GetEarliestIndex(), ring.GetLatestIndex(), ring.GetLogSize()));

        for (var i = 0; i < 6; i++)
            ring.Info(ring.Start.Write(i));
        ring.Info(ring.Start.Write("again"));
        ring.Info(ring.Start.Write("again"));
        ring.Info(ring.Start.Write("again"), "other");

        Assert.Equal((4, 7, 4), (ring.GetEarliestIndex(), ring.GetLatestIndex(), ring.GetLogSize()));
        Assert.False(ring.HaveLogEntry(3));
        Assert.Equal("4", ring.GetLogLine(4).message!.ToString());
        Assert.Equal(2u, ring.GetLogLineReverse(1).repetitions);
        Assert.Equal(["0", "1", "2", "3", "4", "5", "again", "again", "again"], recorder.Messages);
    }

    [Fact]
    public void A_report_contains_complete_messages_even_while_other_threads_log()
    {
        using LogRing ring = new([], 4);
        var stopped = false;
        Thread logging = new(() =>
        {
            for (var i = 0; !Volatile.Read(ref stopped); i++)
                ring.Info(ring.Start.WriteRepeated((char)('a' + i % 26), 1000));
        });
        logging.Start();
        StringBuilder report = new();
        for (var i = 0; i < 10_000; i++)
            LogCollator.CollateCountedMessages(report, ring, new LogCollator.CollaterConfig());
        Volatile.Write(ref stopped, true);
        logging.Join();
        Assert.All(
            report.ToString().Split(Environment.NewLine, StringSplitOptions.RemoveEmptyEntries)
                .Where(line => line != LogCollator.DefaultGapString),
            line => Assert.Equal(new string(line[^1], 1000), line[(line.LastIndexOf('\t') + 1)..]));
    }

    [Fact]
    public void An_entry_is_written_as_one_line()
    {
        LogEntry entry = new()
        {
            timestamp = new DateTime(2030, 1, 2, 9, 5, 3, 7),
            level = LogLevel.Error,
            channel = "comms",
            repetitions = 3,
            message = new CharArray("Connection lost"),
        };
        Assert.Equal("09:05:03.007 E\tCOMMS\t3x\tConnection lost", entry.GetFullMessageTemp().ToString());
        Assert.Equal("00:00:00.000 D\t\tNULL", default(LogEntry).GetFullMessageTemp().ToString());
    }

    [Fact]
    public void The_code_of_an_error_depends_on_the_place_that_logged_it()
    {
        using LogRing ring = new([], 8);
        void LogTwice()
        {
            for (var i = 0; i < 2; i++)
                ring.Error(ring.Start.Write("same place ").Write(i), 0);
        }
        LogTwice();
        ring.Error(ring.Start.Write("elsewhere"), 0);
        ring.Error(ring.Start.Write("known"), 4711);
        ring.Warn(ring.Start.Write("only a warning"));

        int[] codes = [.. Enumerable.Range(0, 5).Select(i => ring.GetLogLine(i).errorCode)];
        Assert.InRange(codes[0], 900_000_000, 999_999_999);
        Assert.Equal(codes[0], codes[1]);
        Assert.NotEqual(codes[0], codes[2]);
        Assert.Equal([4711, 0], codes[3..]);
    }

    [Fact]
    public void A_handler_that_logs_does_not_get_its_own_entries()
    {
        Recorder recorder = new();
        LogRing? ring = null;
        Recorder chatty = new() { Heard = () => ring!.Info(ring.Start.Write("reply")) };
        using (ring = new LogRing([chatty, recorder], 8))
        {
            ring.Info(ring.Start.Write("hello"));
            Assert.Equal(["hello"], chatty.Messages);
            Assert.Equal(["reply", "hello"], recorder.Messages);
        }
    }

    [Fact]
    public void Logging_to_a_disposed_ring_is_ignored()
    {
        LogRing ring = new([], 4);
        var message = ring.Start.Write("late");
        ring.Dispose();
        ring.Info(message);
        Assert.Equal(0, ring.GetLogSize());
    }

    [Fact]
    public void Logging_allocates_nothing_after_its_first_use()
    {
        using LogRing ring = new([], 4);
        void Log(int number) => ring.Info(ring.Start.Write("value ").Write(number), "audio");
        for (var i = 0; i < 20; i++)
            Log(i);
        Assert.Equal(0, AllocatedBytes.Of(() =>
        {
            for (var i = 0; i < 20; i++) Log(i);
        }));
    }

    /// <summary>
    /// A ring allocates a message buffer for each slot and four more in advance. But a ring of 100,000 slots allocates no more than a ring
    /// of the usual size.
    /// </summary>
    [Theory]
    [InlineData(8, 20, 12)]
    [InlineData(20, 8, 0)]
    [InlineData(8, 100_000, 1016)]
    public void Message_buffers_are_allocated_in_advance(int before, int after, int expected)
    {
        using LogRing ring = new([], before);
        var made = 0;
        ring.CharArrayAllocator = () =>
        {
            made++;
            return new();
        };
        ring.ClearLogRing(after);
        Assert.Equal(expected, made);
    }

    [Fact]
    public void No_entry_is_lost_when_many_threads_log()
    {
        using LogRing ring = new([], 4000);
        Parallel.For(0, 4000, i => ring.Info(ring.Start.Write(i)));
        Assert.Equal(
            Enumerable.Range(0, 4000),
            Enumerable.Range(0, 4000)
                .Select(i => int.Parse(ring.GetLogLine(i).message!.ToString(), System.Globalization.NumberStyles.AllowThousands)).Order());
    }

    sealed class Recorder : ILogHandler
    {
        public readonly List<string> Messages = [];
        public Action? Heard;

        public void Init() { }
        public void Destroy() { }

        public void HandleLog(int entryIndex, LogEntry entry)
        {
            Messages.Add(entry.message!.ToString());
            Heard?.Invoke();
        }
    }
}
