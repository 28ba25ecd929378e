/*
 * Accepts loopback connections in the background and reads each one frame by frame, so that client
 * code meets real sockets. The constructor starts the listener and the accept loop, which starts
 * one read loop per connection. A read loop records the token, unless the service is ping, and
 * then awaits Serve, which a test may replace.
 */
using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using Kestrine.Online.Gateway;

namespace Kestrine.Online.Tests.Gateway;

/// <summary>A gateway on the loopback that does what a test says, frame by frame.</summary>
sealed class TestGateway : IDisposable
{
    /// <summary>
    /// Port 0 lets the system pick a free port, which is known only after Start.
    /// </summary>
    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    readonly ConcurrentBag<TcpClient> clients = [];

    public EndPointConfig EndPoint { get; }
    /// <summary>The tokens of all received messages, except for pings.</summary>
    public ConcurrentQueue<string> Seen { get; } = new();
    /// <summary>
    /// This is a field because Interlocked.Increment needs a reference to it.
    /// </summary>
    public int Connections;
    /// <summary>Answers a message. The next message of the same connection is read only afterwards.</summary>
    public Func<ClientServerMessageHeader, byte[], Stream, Task> Serve { get; set; } =
        (header, payload, stream) => Answer(stream, header.tokenid, payload);

    public TestGateway()
    {
        listener.Start();
        EndPoint = new("127.0.0.1", ((IPEndPoint)listener.LocalEndpoint).Port);
        BackgroundServer.Run(Accept);
    }

    async Task Accept()
    {
        while (true)
        {
            var client = await listener.AcceptTcpClientAsync();
            client.NoDelay = true;
            clients.Add(client);
            Interlocked.Increment(ref Connections);
            BackgroundServer.Run(() => Listen(client));
        }
    }

    async Task Listen(TcpClient client)
    {
        using var stream = client.GetStream();
        while (true)
        {
            var (header, payload) = Frames.Split<ClientServerMessageHeader>(await Frames.Read(stream, new byte[4]));
            if (header.service != "ping") Seen.Enqueue(header.tokenid);
            await Serve(header, payload, stream);
        }
    }

    /// <summary>
    /// The change runs after the token is set, so it can replace the token too.
    /// </summary>
    public static Task Answer(Stream stream, string token, byte[] payload, Action<ServerClientMessageHeader>? change = null)
    {
        var header = new ServerClientMessageHeader { tokenid = token };
        change?.Invoke(header);
        return stream.WriteAsync(Frames.Write(header, payload)).AsTask();
    }

    /// <summary>
    /// The listener stays open, so a client can connect again afterwards.
    /// </summary>
    public void DropAll()
    {
        while (clients.TryTake(out var client)) client.Dispose();
    }

    public void Dispose()
    {
        listener.Dispose();
        DropAll();
    }
}
