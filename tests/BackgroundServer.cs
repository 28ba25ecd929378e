using System.Net;
using System.Net.Sockets;

/// <summary>Runs servers and the like for all tests and the gallery, until what they listen on is closed.</summary>
static class BackgroundServer
{
    /// <summary>
    /// Runs the work on other threads, whichever thread calls. Continuations on an engine's own thread are dropped when the engine ends: an
    /// exception would then be found by the garbage collector, and reported as an error of the game that runs by that time.
    /// </summary>
    public static void Run(Func<Task> work) => Task.Run(async () =>
    {
        try { await work(); }
        // Thrown when the listener is closed, or a client has gone.
        catch (Exception e) when (e is IOException or SocketException or HttpListenerException or ObjectDisposedException) { }
        catch (Exception e) { Console.Error.WriteLine(e); }
    });
}
