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
                listener.Start();
                return port;
            }
            catch (SocketException) { }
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
