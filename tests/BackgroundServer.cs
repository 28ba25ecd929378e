using System.Net;
using System.Net.Sockets;

/// <summary>Runs the servers that tests and the gallery start in their own process. Each ends when its listener is closed.</summary>
static class BackgroundServer
{
    /// <summary>
    /// Runs the work on the thread pool, even if the engine's thread calls this method. On that thread, the work would be dropped when the
    /// engine ends, and its exception would then be reported as an error of a later game.
    /// </summary>
    public static void Run(Func<Task> work) => Task.Run(async () =>
    {
        try { await work(); }
        // Thrown when the listener is closed, or when a client has disconnected.
        catch (Exception e) when (e is IOException or SocketException or HttpListenerException or ObjectDisposedException) { }
        catch (Exception e) { Console.Error.WriteLine(e); }
    });
}
