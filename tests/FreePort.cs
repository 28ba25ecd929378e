using System.Net;
using System.Net.Sockets;

/// <summary>
/// Shared by all tests, the gallery and the peer: finds free ports to listen on, now or in a while. The port that a system offers as free
/// may be gone a moment later, since outgoing connections get theirs from the same range. The ports found here lie outside it.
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
                // Done first, since a server that keeps this port may be about to open it.
                using var mark = Keep(port);
                listener.Start();
                return port;
            }
            catch (SocketException) { }
        }
    }

    /// <summary>
    /// Reserves the port until the result is disposed, even while nothing listens there: a server that is started again needs the same one.
    /// Servers use TCP, so an open UDP port of the same number can serve as the mark.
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
    /// <param name="address">Ends with a slash.</param>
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
            // Another program was quicker.
            catch (HttpListenerException) { }
        }
    }
}
