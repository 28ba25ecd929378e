using System.Net;
using System.Net.Sockets;

/// <summary>
/// Finds and reserves free ports. A port that the system offers as free may be taken a moment later, since outgoing connections get theirs
/// from the same range. The ports found here lie outside that range. Shared by all tests, the gallery and the test server.
/// </summary>
static class FreePort
{
    const int First = 20_000, Last = 31_999;

    public static int Find()
    {
        while (true)
        {
            var port = Random.Shared.Next(First, Last + 1);
            using TcpListener listener = new(IPAddress.Loopback, port);
            try
            {
                // Fails if the port is reserved for a server. That server may be about to open the port, so this check comes before
                // listening on it.
                using var mark = Keep(port);
                listener.Start();
                return port;
            }
            catch (SocketException) { }
        }
    }

    /// <summary>
    /// Reserves the port until the result is disposed, so that a server can be restarted on it: meanwhile, <see cref="Find"/> returns other
    /// ports. A reservation is an open UDP socket with the same port number. It doesn't disturb the server, which uses TCP.
    /// </summary>
    public static IDisposable Keep(int port)
    {
        Socket mark = new(SocketType.Dgram, ProtocolType.Udp);
        try
        {
            mark.Bind(new IPEndPoint(IPAddress.Loopback, port));
            return mark;
        }
        catch
        {
            mark.Dispose();
            throw;
        }
    }

    /// <summary>Starts a web server on a free port.</summary>
    /// <param name="address">The server's address, which ends with a slash.</param>
    public static HttpListener Listen(out string address)
    {
        while (true)
        {
            HttpListener listener = new();
            listener.Prefixes.Add(address = $"http://127.0.0.1:{Find()}/");
            try
            {
                listener.Start();
                return listener;
            }
            // Another program has taken the port meanwhile.
            catch (HttpListenerException) { }
        }
    }
}
