using System.Net.Security;
using System.Net.Sockets;
using System.Text;

namespace Quillon.Base.Logging.Remote;

public interface ILogstashSender
{
    void Send(string message, Dictionary<string, object?>? fields = null);
    /// <summary>Ensures that queued messages are being sent.</summary>
    void Service();
}

/// <summary>
/// Delivers messages as JSON lines over one connection, from a thread of its own. Each message is kept in a file until it has been
/// delivered, so none is lost if the collector can't be reached or the process ends. If the file can't be written, the message is kept in
/// memory.
/// </summary>
public sealed class LogstashSender(LogstashLoggerSettings settings) : ILogstashSender
{
    const int MostAttempts = 3;

    readonly LogstashFormatter formatter = new(settings);
    // Locked for every access to the queue, currentStorage and sendingThread.
    readonly Queue<Message> queue = new();
    readonly AutoResetEvent queueWaitHandle = new(false);
    long currentStorage;
    long nextKeyNumber = DateTime.UtcNow.Ticks;
    Thread? sendingThread;

    bool IsSSL => settings.Port == 443;

    /// <summary>Starts a sender, which first delivers the messages that an earlier run left.</summary>
    public static LogstashSender Started(LogstashLoggerSettings settings)
    {
        LogstashSender sender = new(settings);
        sender.Startup();
        return sender;
    }

    /// <summary>Writes a line about the sender to standard output, never to the log itself.</summary>
    public static void SystemLog(string text) => LogConsole.WriteLine($"{DateTime.UtcNow:O}\t{nameof(LogstashSender)}\t{text}");

    public void Send(string message, Dictionary<string, object?>? fields = null)
    {
        var bytes = Encoding.UTF8.GetBytes(formatter.FormatToJson(message, fields) + "\n");
        lock (queue)
            if (currentStorage > settings.MaxOfflineStorageBytes)
            {
                SystemLog("Dropping message. Offline storage full");
                return;
            }
        var key = (Interlocked.Increment(ref nextKeyNumber) - 1).ToString();
        Store(key, bytes);
        Enqueue(new Message(key, bytes));
        Service();
    }

    public void Service()
    {
        lock (queue)
        {
            if (sendingThread is { IsAlive: true }) return;
            SystemLog("Starting logstash sender thread");
            sendingThread = new Thread(SendThread) { IsBackground = true, Name = nameof(LogstashSender) };
            sendingThread.Start();
        }
    }

    void Startup()
    {
        try
        {
            Directory.CreateDirectory(settings.TransactionDirectory);
            // File names are times, so this is the order in which the files were written.
            FileInfo[] files = [.. new DirectoryInfo(settings.TransactionDirectory).GetFiles()
                .OrderBy(file => file.Name, StringComparer.Ordinal)];
            var total = files.Sum(file => file.Length);

            foreach (var file in files)
            {
                if (total > settings.MaxOfflineStorageBytes)
                {
                    total -= file.Length;
                    file.Delete();
                }
                // A file without a final line break is incomplete: the process died while writing it.
                else if (File.ReadAllBytes(file.FullName) is [.., (byte)'\n'] line)
                    Enqueue(new Message(file.Name, line));
            }
        }
        catch (Exception e)
        {
            SystemLog("Failed to read stored messages: " + e.Message);
        }

        if (Peek() != null)
            Service();
    }

    void Store(string key, byte[] bytes)
    {
        try
        {
            File.WriteAllBytes(PathOf(key), bytes);
            SystemLog($"Queuing {bytes.Length} bytes to logstash. Saved at {PathOf(key)}");
        }
        catch (Exception e)
        {
            SystemLog($"Queuing {bytes.Length} bytes to logstash in memory only: {e.Message}");
        }
    }

    string PathOf(string key) => Path.Combine(settings.TransactionDirectory, key);

    void Enqueue(Message message)
    {
        lock (queue)
        {
            currentStorage += message.Bytes.Length;
            queue.Enqueue(message);
        }
        queueWaitHandle.Set();
    }

    Message? Peek()
    {
        lock (queue)
            return queue.TryPeek(out var message) ? message : null;
    }

    void Remove(Message message)
    {
        lock (queue)
        {
            queue.Dequeue();
            currentStorage -= message.Bytes.Length;
        }
    }

    /// <summary>
    /// Gives up on a message after several failures, so that it doesn't delay the following ones. Its file stays, and the next run tries
    /// again.
    /// </summary>
    void NoteFailure(Message message)
    {
        message.Failures++;
        if (message.Failures < MostAttempts) return;
        Remove(message);
        SystemLog($"Gave up on {message.Bytes.Length} bytes for this run: {message.Key}");
    }

    void Delivered(Message message)
    {
        Remove(message);
        // If the message couldn't be written to the disk, it has no file.
        if (File.Exists(PathOf(message.Key)))
            File.Delete(PathOf(message.Key));
        SystemLog($"Sent {message.Bytes.Length} bytes to logstash, deleted log {message.Key}");
    }

    void SendThread()
    {
        var delay = settings.InitialReconnectDelay;
        while (true)
        {
            while (Peek() == null)
            {
                SystemLog("Sleeping until something happens");
                queueWaitHandle.WaitOne();
                SystemLog("Woke up");
            }

            try
            {
                SendQueue();
            }
            catch (SocketException e)
            {
                SystemLog($"Socket error {e.Message} {e.SocketErrorCode}");
            }
            catch (Exception e)
            {
                SystemLog("Failed to send logstash stream: " + e.Message);
            }

            Thread.Sleep(delay);
            delay = delay * settings.ReconnectDelayIncrease;
            if (delay > settings.MaximumReconnectDelay)
                delay = settings.MaximumReconnectDelay;
        }
    }

    /// <summary>Sends over one connection until there has been nothing to send for a while.</summary>
    void SendQueue()
    {
        // Without a timeout, a collector that accepts the connection but neither answers nor reads would block this thread for ever.
        var patience = (int)settings.ConnectTimeout.TotalMilliseconds;
        using TcpClient client = new() { SendTimeout = patience, ReceiveTimeout = patience };
        if (!Connect(client)) return;

        using var stream = GetStream(client);
        // The collector never sends anything: reading only shows when it closes the connection.
        var gone = stream.CopyToAsync(Stream.Null);
        _ = gone.ContinueWith(static ended => ended.Exception, TaskScheduler.Default);

        do
        {
            while (Peek() is { } message)
            {
                try
                {
                    stream.Write(message.Bytes);
                    stream.Flush();
                    // This pause limits the rate. If the connection is closed afterwards, the message counts as not delivered.
                    Thread.Sleep(settings.LogSendInterval);
                    // On a busy machine, the socket may report the closed connection before the reading task ends.
                    if (gone.IsCompleted || (client.Client.Poll(0, SelectMode.SelectRead) && client.Available == 0))
                        throw new IOException("The collector closed the connection");
                }
                catch
                {
                    NoteFailure(message);
                    throw;
                }
                Delivered(message);
            }
        }
        while (queueWaitHandle.WaitOne(settings.LogSendWaitBeforeClosing));
    }

    bool Connect(TcpClient client)
    {
        using CancellationTokenSource timeout = new(settings.ConnectTimeout);
        try
        {
            client.ConnectAsync(settings.Host, settings.Port, timeout.Token).AsTask().GetAwaiter().GetResult();
            return true;
        }
        catch (OperationCanceledException)
        {
            SystemLog("Failed to connect");
            return false;
        }
    }

    Stream GetStream(TcpClient client)
    {
        if (!IsSSL) return client.GetStream();
        SslStream secure = new(client.GetStream());
        try
        {
            // This throws if the certificate is invalid, or was issued for another host.
            secure.AuthenticateAsClient(settings.Host);
            return secure;
        }
        catch (Exception e)
        {
            secure.Dispose();
            Logger.Warn($"SSL failed with exception {e.Message}\n{e.StackTrace}");
            throw;
        }
    }

    sealed record Message(string Key, byte[] Bytes)
    {
        public int Failures { get; set; }
    }
}

/// <summary>Prints messages instead of sending them.</summary>
public sealed class LogstashConsoleSender(LogstashLoggerSettings settings) : ILogstashSender
{
    readonly LogstashFormatter formatter = new(settings);

    public void Send(string message, Dictionary<string, object?>? fields = null) =>
        LogConsole.WriteLine(formatter.FormatToJson(message, fields));

    public void Service() { }
}
