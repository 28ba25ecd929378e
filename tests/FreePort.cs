using System.Net;
using System.Net.Sockets;

/// <summary>
/// Shared by all tests, the gallery and the peer: ports to listen on, now or in a while. A system hands out those that it calls free to any
/// program that connects to something, so one from there may be gone a moment later. It doesn't do so with these.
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
                // First: whoever keeps the port may open it at this very moment.
                using var mark = Keep(port);
                listener.Start();
                return port;
            }
            catch (SocketException) { }
        }
    }

    /// <summary>
    /// Nobody else finds the port until this is disposed of, also while nothing listens there: a server that is started again wants its own
    /// back. Servers speak TCP, so the same number for UDP can say that.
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

    /// <summary>A web server that holds its port already.</summary>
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
            // Somebody was quicker.
            catch (HttpListenerException) { }
        }
    }
}
