using System.Net.Security;
using System.Net.Sockets;

namespace Quillon.Hosting.Performance.Writers;

/// <summary>
/// Sends each report to a server, over a connection of its own. If that fails, the report is lost, and a warning is logged.
/// </summary>
public static class TcpWriterUtils
{
    /// <summary>The timeout for connecting, for the handshake, and for writing.</summary>
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    /// <param name="host">The server's name; empty for the default server.</param>
    /// <param name="port">The server's port; -1 for the default one.</param>
    /// <param name="onComplete">Called once on a pool thread, whether the report arrived or not.</param>
    /// <returns>A task that ends when the report was sent or lost.</returns>
    public static Task SendMessageAsync(byte[] message, string? host, int port, Action? onComplete) =>
        Task.Run(() => DoSendMessageAsync(new(message, host, port, onComplete)));

    static async Task DoSendMessageAsync(Message message)
    {
        try { await DeliverAsync(message).ConfigureAwait(false); }
        catch (Exception e) when ((e as SocketException ?? e.InnerException) is SocketException error)
        {
            EngineLog.Warning("Failed to upload data " + error.Message);
        }
        catch (Exception e) { EngineLog.Warning(e.ToString()); }
        finally { message.OnComplete?.Invoke(); }
    }

    static async Task DeliverAsync(Message message)
    {
        // Without a host, there is no server that collects reports.
        if (message.Host == "") return;

        using TcpClient client = new();
        if (!await ConnectAsync(client, message).ConfigureAwait(false))
        {
            EngineLog.Warning("Failed to connect");
            return;
        }

        var stream = await GetStreamAsync(client, message).ConfigureAwait(false);
        if (stream == null)
        {
            EngineLog.Warning("Failed to get TcpClient stream. Not sending message.");
            return;
        }

        await using var opened = stream.ConfigureAwait(false);
        using CancellationTokenSource limit = new(Patience);
        await stream.WriteAsync(message.Bytes, limit.Token).ConfigureAwait(false);
    }

    static async Task<bool> ConnectAsync(TcpClient client, Message message)
    {
        using CancellationTokenSource limit = new(Patience);
        try
        {
            await client.ConnectAsync(message.Host, message.Port, limit.Token).ConfigureAwait(false);
            return true;
        }
        catch (OperationCanceledException) { return false; }
        catch (SocketException e) when (e.SocketErrorCode is SocketError.ConnectionRefused or SocketError.TimedOut) { return false; }
    }

    /// <summary>Returns the stream to the server. Null if the server's certificate is invalid.</summary>
    public static async Task<Stream?> GetStreamAsync(TcpClient tcpClient, Message message)
    {
        if (!message.SendWithSSL) return tcpClient.GetStream();

        SslStream secured = new(tcpClient.GetStream());
        try
        {
            using CancellationTokenSource limit = new(Patience);
            await secured.AuthenticateAsClientAsync(new SslClientAuthenticationOptions { TargetHost = message.Host }, limit.Token)
                .ConfigureAwait(false);
            return secured;
        }
        catch (Exception e)
        {
            EngineLog.Warning(e.ToString());
            await secured.DisposeAsync().ConfigureAwait(false);
            return null;
        }
    }

    public sealed class Message(byte[] message, string? host, int port, Action? onComplete)
    {
        const int SecurePort = 443;

        public byte[] Bytes { get; } = message;
        public string Host { get; } = string.IsNullOrEmpty(host) ? RecorderContants.DefaultHost : host;
        public int Port { get; } = port == -1 ? RecorderContants.DefaultPort : port;
        public Action? OnComplete { get; } = onComplete;
        public bool SendWithSSL => Port == SecurePort;
    }
}
