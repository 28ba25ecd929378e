/*
 * Listens on a TCP port and passes the received text on in raw pieces. Injection starts the
 * listening with the instruction cache as receiver; a background task then accepts the workstation
 * and reads until the connection ends. Progress is queued in ConnectionState, which
 * ReaperConnection empties on its updates. Dispose cancels the task and closes the listener.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using static Kestrine.Workshop.ChartLink.ReaperServiceState.StateType;

namespace Kestrine.Workshop.ChartLink;

/// <summary>
/// Receives the messages of the audio workstation in which a chart is written. Accepts one connection, and never answers. Other machines
/// can connect only if the game was started with --from-network.
/// </summary>
public sealed class ReaperService : IDiDestroyedHandler, IDisposable
{
    public const int DefaultPort = 8090;
    /// <summary>
    /// Limits a single read, not an instruction: longer ones arrive in several pieces, which
    /// ReaperInstructionParser joins.
    /// </summary>
    const int BufferSize = 20240;

    readonly CancellationTokenSource ending = new();
    Socket? listener;
    /// <summary>
    /// Whether this service has started the network search. The search counts its users, so Dispose
    /// must give back exactly one start.
    /// </summary>
    bool isFound;

    /// <summary>Whether other machines can connect, too.</summary>
    public static bool IsOpenToNetwork { get; set; }

    public int Port { get; private set; }
    /// <summary>The workstation's address and port. Empty until it connects.</summary>
    public string ForeignHost { get; private set; } = "";
    public ReaperServiceState ConnectionState { get; } = new();

    [Inject]
    void OnInject(ReaperInstructionCache cache)
    {
        StartListening(DefaultPort, cache.Cache);
        if (!IsOpenToNetwork) return;
        UdpNetworkSearch.Instance.Start();
        isFound = true;
    }

    public void StartListening(int port, Action<string> handleRawMsg)
    {
        Port = port;
        listener = new(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        // Queued before the port is bound, so a failure shows up as WaitingForConnection followed
        // by ConnectionError.
        ConnectionState.StateChanged(WaitingForConnection);

        try
        {
            // After a restart of the game, the last connection may still occupy the port.
            listener.SetSocketOption(SocketOptionLevel.Socket, SocketOptionName.ReuseAddress, true);
            listener.Bind(new IPEndPoint(IsOpenToNetwork ? IPAddress.Any : IPAddress.Loopback, port));
            listener.Listen(100);
            // Reads back the port in use, since port 0 lets the system choose a free one.
            Port = ((IPEndPoint)listener.LocalEndPoint!).Port;
        }
        catch (SocketException error)
        {
            ConnectionState.StateChanged(ConnectionError);
            Logger.WarnCh("Reaper", "Nobody can write charts: ", error.Message);
            listener.Close();
            return;
        }

        _ = Task.Run(() => Serve(listener, handleRawMsg, ending.Token));
    }

    async Task Serve(Socket listener, Action<string> handleRawMsg, CancellationToken ending)
    {
        // A close by the workstation queues LostConnection. The filter for cancellation comes
        // before the one for errors, because closing sockets during shutdown can also raise a
        // SocketException, which must not be reported. Otherwise, a socket error or an instruction
        // that never ends queues Finished.
        try
        {
            using var client = await listener.AcceptAsync(ending);
            // Set before Connected is queued, since ReaperConnection puts it into the text for
            // that state.
            ForeignHost = client.RemoteEndPoint?.ToString() ?? "";
            ConnectionState.StateChanged(Connected);

            var buffer = new byte[BufferSize];
            // A read of 0 bytes means that the workstation has closed the connection. In ASCII
            // each byte is one character, so a piece can't end within a character; bytes above 127
            // become question marks.
            while (await client.ReceiveAsync(buffer, ending) is > 0 and var count)
                handleRawMsg(Encoding.ASCII.GetString(buffer, 0, count));
            ConnectionState.StateChanged(LostConnection);
        }
        catch (Exception error) when (error is OperationCanceledException or ObjectDisposedException || ending.IsCancellationRequested) { }
        catch (Exception error) when (error is SocketException or InvalidDataException)
        {
            Logger.WarnCh("Reaper", "The link has ended: ", error.Message);
            ConnectionState.StateChanged(Finished);
        }
    }

    /// <summary>
    /// Can be called repeatedly: the listener and the flag are reset, and cancelling again has no
    /// effect.
    /// </summary>
    public void Dispose()
    {
        ending.Cancel();
        listener?.Dispose();
        listener = null;
        if (isFound) UdpNetworkSearch.Instance.Stop();
        isFound = false;
    }

    public void OnDiDestroyed() => Dispose();
}
