using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Text.Json;
using Quillon.Base.Logging.Remote;

namespace Quillon.Base.Tests.Logging;

public sealed class LogstashSenderTests : IDisposable
{
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(2);

    readonly string folder = Directory.CreateTempSubdirectory().FullName;
    readonly int port = FreePort.Find();
    /// <summary>Reserves the port, since the sender connects to it even while no collector listens.</summary>
    readonly IDisposable kept;

    public LogstashSenderTests() => kept = FreePort.Keep(port);

    public void Dispose()
    {
        kept.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void Messages_are_kept_until_the_collector_can_be_reached()
    {
        var sender = LogstashSender.Started(Settings(folder));
        sender.Send("first");
        sender.Send("second", new() { ["level"] = "Error" });
        Assert.Equal(2, Directory.GetFiles(folder).Length);

        using (Collector collector = new(port))
        {
            Assert.Equal("first", collector.Next());
            Assert.Equal("second", collector.Next());
            Assert.True(SpinWait.SpinUntil(() => Directory.GetFiles(folder).Length == 0, Patience));
        }

        sender.Send("third");
        using Collector back = new(port);
        Assert.Equal("third", back.Next());
    }

    [Fact]
    public void Messages_left_by_a_dead_process_are_sent_by_the_next_process()
    {
        // No collector listens on this port, so the messages stay on the disk, as if the process had ended.
        LogstashSender dead = new(Settings(folder, port: FreePort.Find()));
        dead.Send("from before");
        File.WriteAllText(Path.Combine(folder, "1"), "{\"torn");

        using Collector collector = new(port);
        LogstashSender.Started(Settings(folder));
        Assert.Equal("from before", collector.Next());
    }

    [Fact]
    public void Messages_that_cannot_be_stored_on_disk_are_still_sent()
    {
        var file = Path.Combine(folder, "file");
        File.WriteAllText(file, "");
        var settings = Settings(Path.Combine(file, "impossible"));
        // A second connection would come too late, so both messages must be sent over the first one.
        settings.InitialReconnectDelay = settings.MaximumReconnectDelay = Patience * 2;
        using Collector collector = new(port);
        var sender = LogstashSender.Started(settings);
        sender.Send("only in memory");
        sender.Send("this one, too");
        Assert.Equal("only in memory", collector.Next());
        Assert.Equal("this one, too", collector.Next());
    }

    [Fact]
    public void The_sender_drops_the_oldest_stored_messages_if_they_exceed_the_limit()
    {
        for (var i = 0; i < 5; i++)
            File.WriteAllText(Path.Combine(folder, i.ToString()), "{\"@message\":\"" + i + "\"}\n");
        var settings = Settings(folder);
        settings.MaxOfflineStorageBytes = 40;
        using Collector collector = new(port);
        LogstashSender.Started(settings);
        Assert.Equal("3", collector.Next());
        Assert.Equal("4", collector.Next());
    }

    [Fact]
    public void A_message_refused_by_the_collector_does_not_block_the_next()
    {
        using Collector collector = new(port) { Refuses = "poison" };
        var settings = Settings(folder);
        // A message counts as delivered if the connection is still open after this interval. The interval is long, so that
        // the collector has closed the connection by then, even on a busy machine.
        settings.LogSendInterval = TimeSpan.FromSeconds(1);
        var sender = LogstashSender.Started(settings);
        sender.Send("poison");
        sender.Send("after it");
        while (collector.Next() is var message && message != "after it") Assert.Equal("poison", message);
        // The file of the refused message stays. The file of the next message is deleted when it counts as delivered.
        Assert.True(SpinWait.SpinUntil(
            () => Directory.GetFiles(folder) is [var left] && File.Exists(left) && FileInUse.Read(left).Contains("poison"), Patience));
    }

    [Fact]
    public async Task The_sender_reconnects_to_a_collector_that_never_reads()
    {
        var settings = Settings(folder);
        settings.ConnectTimeout = TimeSpan.FromMilliseconds(200);
        settings.MaxOfflineStorageBytes = settings.MaxFieldLength = int.MaxValue;
        using TcpListener silent = new(IPAddress.Loopback, port);
        silent.Start();
        LogstashSender.Started(settings).Send(new string('x', 30_000_000));
        using CancellationTokenSource patience = new(Patience);
        using var first = await silent.AcceptTcpClientAsync(patience.Token);
        using var second = await silent.AcceptTcpClientAsync(patience.Token);
    }

    LogstashLoggerSettings Settings(string directory, int? port = null) => new(directory)
    {
        Host = "localhost",
        Port = port ?? this.port,
        InitialReconnectDelay = TimeSpan.FromMilliseconds(20),
        MaximumReconnectDelay = TimeSpan.FromMilliseconds(20),
        LogSendInterval = TimeSpan.FromMilliseconds(20),
        LogSendWaitBeforeClosing = TimeSpan.FromMilliseconds(50),
    };

    sealed class Collector : IDisposable
    {
        readonly TcpListener listener;
        readonly BlockingCollection<string> messages = [];
        readonly ConcurrentBag<TcpClient> clients = [];

        public Collector(int port)
        {
            listener = new TcpListener(IPAddress.Loopback, port);
            listener.Start();
            BackgroundServer.Run(Listen);
        }

        /// <summary>The collector closes the connection when a message with this text arrives.</summary>
        public string? Refuses { get; init; }

        public string? Next() => messages.TryTake(out var message, Patience) ? message : null;

        public void Dispose()
        {
            listener.Stop();
            foreach (var client in clients)
                client.Dispose();
        }

        async Task Listen()
        {
            while (true)
            {
                var client = await listener.AcceptTcpClientAsync();
                clients.Add(client);
                using StreamReader reader = new(client.GetStream());
                while (await reader.ReadLineAsync() is { } line)
                {
                    messages.Add(JsonDocument.Parse(line).RootElement.GetProperty("@message").GetString()!);
                    if (line.Contains(Refuses ?? "\n")) break;
                }
            }
        }
    }
}
