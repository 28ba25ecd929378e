using System.Net;
using System.Net.Sockets;

/// <summary>Shared by all tests and the gallery: servers and the like, which run until what they listen on is closed.</summary>
static class Aside
{
    /// <summary>
    /// On other threads, whoever calls. What waits on an engine's own thread is forgotten when the engine ends; nobody would take its
    /// exception, and the game that runs by the time the collector finds it would show it as an error of its own.
    /// </summary>
    public static void Run(Func<Task> work) => Task.Run(async () =>
    {
        try { await work(); }
        // That is how it ends, or whoever had asked is gone.
        catch (Exception e) when (e is IOException or SocketException or HttpListenerException or ObjectDisposedException) { }
        catch (Exception e) { Console.Error.WriteLine(e); }
    });
}
