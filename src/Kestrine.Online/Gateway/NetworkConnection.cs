using System.Collections.Concurrent;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Authentication;
using System.Security.Cryptography.X509Certificates;
using Quillon.Base.Logging.Channels;

namespace Kestrine.Online.Gateway;

/// <summary>
/// One connection, from the attempt to its end. It runs on pool threads, and notifies its owner of every change. Any failure ends the
/// connection, without an exception for the caller.
/// </summary>
/// <param name="changed">Called after every change, on any thread.</param>
/// <param name="readTimeout">
/// The socket's timeout for reading; <paramref name="writeTimeout"/> is the one for writing. Zero means no timeout. The owner has deadlines
/// of its own, and closes a connection that stalls.
/// </param>
sealed class NetworkConnection(
    string host, int port, bool useSsl, Action changed, ILogger logger, TimeSpan readTimeout = default, TimeSpan writeTimeout = default)
{
    readonly ConcurrentQueue<byte[]> received = new();
    readonly CancellationTokenSource end = new();
    readonly TcpClient client = new()
    {
        NoDelay = true, ReceiveTimeout = (int)readTimeout.TotalMilliseconds, SendTimeout = (int)writeTimeout.TotalMilliseconds,
    };
    Stream? stream;
    long lastActivity = DateTime.UtcNow.Ticks;
    int state = (int)NetworkState.Connecting;
    DateTime lastSendTime, lastReceiveTime;

    public NetworkState State => (NetworkState)Volatile.Read(ref state);
    /// <summary>The last time at which the attempt began, the stream was opened or bytes arrived, in UTC.</summary>
    public DateTime LastActivity => new(Volatile.Read(ref lastActivity), DateTimeKind.Utc);
    public string? ErrorMessage { get; private set; }
    /// <summary>Whether the server's certificate was refused. Another attempt would fail in the same way.</summary>
    public bool IsUntrusted { get; private set; }
    public ConnectionInfo Info => new(host, lastSendTime, lastReceiveTime, State);

    /// <summary>Connects, and reads until the connection has ended.</summary>
    public async Task Run()
    {
        try
        {
            logger.Debug($"Connecting {host}:{port} ssl: {useSsl}");
            await client.ConnectAsync(host, port, end.Token).ConfigureAwait(false);
            BumpActivity();

            if (!useSsl) logger.Debug("Connected. No TLS.");
            stream = useSsl ? await Secure(client.GetStream()).ConfigureAwait(false) : client.GetStream();
            BumpActivity();

            // The connection may have been closed meanwhile.
            if (Interlocked.CompareExchange(ref state, (int)NetworkState.Connected, (int)NetworkState.Connecting)
                != (int)NetworkState.Connecting) return;
            logger.Debug("stream ready");
            changed();
            await ReadFrames(stream).ConfigureAwait(false);
        }
        catch (Exception e) { Fail(e); }
    }

    async Task<Stream> Secure(Stream stream)
    {
        logger.Debug("Connected. Starting TLS stream");
        var secure = new SslStream(stream);
        await secure.AuthenticateAsClientAsync(new()
        {
            TargetHost = host,
            EnabledSslProtocols = SslProtocols.Tls12,
            CertificateRevocationCheckMode = X509RevocationMode.NoCheck,
            RemoteCertificateValidationCallback = Accept,
        }, end.Token).ConfigureAwait(false);
        return secure;
    }

    bool Accept(object sender, X509Certificate? certificate, X509Chain? chain, SslPolicyErrors errors)
    {
        if (errors == SslPolicyErrors.None) return true;
        logger.Error(ErrorCodes.SslError, "Certificate validation error:", errors);
        IsUntrusted = true;
        return false;
    }

    async Task ReadFrames(Stream stream)
    {
        var lengthBuffer = new byte[4];
        Action bump = BumpActivity;
        while (State == NetworkState.Connected)
        {
            received.Enqueue(await Frames.Read(stream, lengthBuffer, bump, end.Token).ConfigureAwait(false));
            lastReceiveTime = DateTime.Now;
            changed();
        }
    }

    /// <summary>Writes a whole frame. Only one may be written at a time.</summary>
    public async Task Send(byte[] frame)
    {
        if (State != NetworkState.Connected || this.stream is not { } stream) return;
        lastSendTime = DateTime.Now;
        try { await stream.WriteAsync(frame, end.Token).ConfigureAwait(false); }
        catch (Exception e) { Fail(e); }
    }

    /// <summary>Takes the oldest received frame out of the queue, without its length. Null if there is none.</summary>
    public byte[]? PopReceivedMessage() => received.TryDequeue(out var body) ? body : null;

    void Fail(Exception e)
    {
        if (State == NetworkState.NotConnected) return;
        ErrorMessage = $"{e.Message}\n {e.StackTrace}";
        Close();
    }

    public void Close()
    {
        if (Interlocked.Exchange(ref state, (int)NetworkState.NotConnected) == (int)NetworkState.NotConnected) return;
        logger.Debug("closed");
        end.Cancel();
        try
        {
            stream?.Dispose();
            client.Dispose();
        }
        catch (Exception e) when (e is IOException or SocketException) { }
        changed();
    }

    void BumpActivity() => Volatile.Write(ref lastActivity, DateTime.UtcNow.Ticks);
}
