using System.Collections.Concurrent;
using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Cryptography.X509Certificates;
using Kestrine.Online.Gateway;

namespace Kestrine.Peer;

/// <summary>Accepts connections, and passes each request to the service that the request names.</summary>
public sealed class Gateway : IDisposable
{
    readonly PeerHost host;
    readonly X509Certificate2? certificate;
    readonly TcpListener listener;
    /// <summary>The connection of each player. If a player connects again, the older connection is told that it was replaced.</summary>
    readonly ConcurrentDictionary<string, Connection> players = [];
    readonly ConcurrentDictionary<Connection, bool> connections = [];
    readonly Task listening;

    public Gateway(PeerHost host, int port, X509Certificate2? certificate)
    {
        (this.host, this.certificate) = (host, certificate);
        // If the system chose the port, other programs could take it while the server restarts.
        listener = new(IPAddress.Loopback, port == 0 ? FreePort.Find() : port);
        listener.Start();
        host.FaultInjection.SendToAll += bytes =>
        {
            foreach (var connection in connections.Keys) connection.SendRaw(bytes);
        };
        host.FaultInjection.HangUp += () =>
        {
            foreach (var connection in connections.Keys) connection.Dispose();
        };
        host.Push = Push;
        listening = Task.Run(Listen);
    }

    public int Port => ((IPEndPoint)listener.LocalEndpoint).Port;

    async Task Listen()
    {
        List<(TcpClient Client, Task Served)> all = [];
        try
        {
            while (true)
            {
                var client = await listener.AcceptTcpClientAsync();
                client.NoDelay = true;
                var number = all.Count;
                all.Add((client, Task.Run(() => Serve(client, number))));
            }
        }
        // Thrown when the listener is stopped.
        catch (Exception e) when (e is SocketException or ObjectDisposedException) { }
        foreach (var (client, _) in all) client.Dispose();
        await Task.WhenAll(all.Select(static one => one.Served));
    }

    /// <summary>Stops the server, and waits until all connections have ended.</summary>
    public void Dispose()
    {
        listener.Stop();
        PeerHost.AwaitEnd(listening);
    }

    async Task Serve(TcpClient client, int number)
    {
        Connection? connection = null;
        try
        {
            Stream stream = client.GetStream();
            if (certificate != null)
            {
                SslStream secure = new(stream);
                await secure.AuthenticateAsServerAsync(certificate);
                stream = secure;
            }
            connection = new(client, stream, number);
            connections[connection] = true;
            var lengthBuffer = new byte[4];
            while (true)
            {
                var (header, payload) = Frames.Split<ClientServerMessageHeader>(await Frames.Read(stream, lengthBuffer));
                Answer(connection, header, payload);
            }
        }
        // Clients may disconnect at any time.
        catch (Exception e) when (e is IOException or ObjectDisposedException or SocketException) { }
        catch (Exception e)
        {
            Console.Error.WriteLine($"A connection ended: {e}");
        }
        finally
        {
            if (connection != null)
            {
                connections.TryRemove(connection, out _);
                if (connection.Player is { } player) players.TryRemove(new(player, connection));
            }
            client.Dispose();
        }
    }

    void Answer(Connection connection, ClientServerMessageHeader header, byte[] payload)
    {
        ServerClientMessageHeader reply = new()
        {
            version = "peer", timestamp = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds(),
            tokenid = header.tokenid, service = header.service,
        };
        byte[] answer = [];
        var player = host.Tickets.FindPlayer(header.authentication);
        if (player != null) Recognise(connection, player, header.authentication);
        if (header.service != "ping" && !connection.IsReplaced)
            try
            {
                host.FaultInjection.MayRefuse(reply);
                answer = (host.FindService(header.service) ?? UnknownService.Instance)
                    .Answer(new(header.service, player, header.tokenid, payload));
                if (host.FaultInjection.Take("garble")) Random.Shared.NextBytes(answer);
            }
            catch (NoAnswer)
            {
                return;
            }
            catch (GatewayRefusal refusal)
            {
                reply.status = refusal.Status;
            }
            catch (Exception e)
            {
                Console.Error.WriteLine($"{header.service} failed: {e}");
                reply.status = GatewayStatus.GW_SERVICE_FAILED;
            }
        // A replaced connection only learns that it was replaced: the session belongs to the other one now.
        if (connection.IsReplaced) (reply.status, answer) = (GatewayStatus.GW_DUPLICATE_CONNECTION_FOUND, []);
        // Small answers aren't compressed, since that would make them longer.
        reply.compressed = header.supportsCompression && answer.Length > 1000;
        var frame = Frames.Write(reply, reply.compressed ? Frames.Compress(answer) : answer);
        host.FaultInjection.Send(connection, frame, header.service == "ping");
    }

    void Push(string player, string service, byte[] payload)
    {
        if (!players.TryGetValue(player, out var connection)) return;
        connection.SendRaw(Frames.Write(new ServerClientMessageHeader
        {
            version = "peer",
            timestamp = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds(),
            tokenid = $"push-{Guid.NewGuid()}",
            service = service,
        }, payload));
    }

    void Recognise(Connection connection, string player, string ticket)
    {
        if (connection.Player == player) return;
        (connection.Player, connection.Ticket) = (player, ticket);
        if (players.TryGetValue(player, out var other) && other != connection)
        {
            var replaced = connection.IsOlderThan(other) ? connection : other;
            replaced.IsReplaced = true;
            replaced.SendRaw(Frames.Write(new ServerClientMessageHeader { status = GatewayStatus.GW_DUPLICATE_CONNECTION_FOUND }, []));
            if (replaced == connection) return;
        }
        players[player] = connection;
    }
}

/// <summary>The connection of one client. Several threads write to it, one message at a time.</summary>
/// <param name="number">Connections are numbered in the order in which they were accepted.</param>
public sealed class Connection(TcpClient client, Stream stream, int number) : IDisposable
{
    readonly Lock writing = new();

    int Number => number;
    public string? Player { get; set; }
    /// <summary>The ticket by which the player was recognised.</summary>
    public string Ticket { get; set; } = "";
    public volatile bool IsReplaced;

    /// <summary>
    /// Whether the other connection replaces this one. The connection with the newer ticket stays, even if a device with an older ticket
    /// reconnects. With the same ticket, the later connection stays: after a pause, the server may accept several attempts of a client at
    /// once, and the client only uses the last one.
    /// </summary>
    public bool IsOlderThan(Connection other) =>
        Ticket == other.Ticket ? Number < other.Number : Tickets.IsOlder(Ticket, other.Ticket);

    public void SendRaw(ReadOnlySpan<byte> bytes)
    {
        try
        {
            lock (writing) stream.Write(bytes);
        }
        // The client has disconnected. The loop that reads from it notices that, too.
        catch (Exception e) when (e is IOException or ObjectDisposedException) { }
    }

    public void Dispose() => client.Dispose();
}
