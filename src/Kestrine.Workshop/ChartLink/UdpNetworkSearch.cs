using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Kestrine.Workshop.ChartLink;

/// <summary>Finds other running games on the network: one game asks who is there, and the others answer.</summary>
/// <param name="through">
/// This machine's address in the network to be searched; <see cref="IPAddress.Any"/> leaves the choice to the system.
/// </param>
public sealed class UdpNetworkSearch(IPAddress through)
{
    public const string SearchStr = "IsAnyoneThere", ResponseStr = "ImHere";
    const int Port = 8765, Hops = 50;
    const string Channel = "RemoteControl";

    static readonly IPAddress multicastGroupAddress = IPAddress.Parse("224.0.0.224");

    Action<string>? onIpReceived;
    int referenceCount;
    UdpClient? udpClient;

    public static UdpNetworkSearch Instance { get; } = new(IPAddress.Any);

    /// <summary>Sets the callback for the address of each game that answers. It is called on the thread pool.</summary>
    public void SetListener(Action<string>? onIpReceived) => this.onIpReceived = onIpReceived;

    /// <summary>
    /// Starts answering and listening to other games. Each call needs a <see cref="Stop"/> of its own. Without a network, only a log entry
    /// is written.
    /// </summary>
    public void Start()
    {
        if (referenceCount++ > 0) return;
        try
        {
            udpClient = new() { ExclusiveAddressUse = false };
            udpClient.Client.SetSocketOption(SocketOptionLevel.Socket, SocketOptionName.ReuseAddress, true);
            udpClient.Client.Bind(new IPEndPoint(IPAddress.Any, Port));
            Join(udpClient);
            _ = Receive(udpClient);
        }
        catch (SocketException error)
        {
            Logger.LogCh(Channel, "Nobody can find this game: ", error.Message);
            Close();
        }
    }

    public void Stop()
    {
        if (referenceCount == 0) return;
        referenceCount--;
        if (referenceCount == 0) Close();
    }

    void Close()
    {
        udpClient?.Dispose();
        udpClient = null;
    }

    public void FindDevicesOnNetwork() => SendMessage(SearchStr);

    /// <exception cref="SocketException">There is no network for multicast messages.</exception>
    public void SendMessage(string message)
    {
        using UdpClient sender = new(AddressFamily.InterNetwork);
        Join(sender);
        sender.Send(Encoding.UTF8.GetBytes(message), new IPEndPoint(multicastGroupAddress, Port));
    }

    void Join(UdpClient client)
    {
        client.JoinMulticastGroup(multicastGroupAddress, through);
        client.Client.SetSocketOption(SocketOptionLevel.IP, SocketOptionName.MulticastInterface, through.GetAddressBytes());
        client.Client.SetSocketOption(SocketOptionLevel.IP, SocketOptionName.MulticastTimeToLive, Hops);
    }

    async Task Receive(UdpClient client)
    {
        try
        {
            while (true)
            {
                var received = await client.ReceiveAsync().ConfigureAwait(false);
                Handle(Encoding.UTF8.GetString(received.Buffer), received.RemoteEndPoint.Address);
            }
        }
        catch (ObjectDisposedException) { }
        catch (SocketException error)
        {
            Logger.LogCh(Channel, "Exception with socket: ", error.Message);
        }
    }

    void Handle(string message, IPAddress sender)
    {
        if (message == SearchStr)
        {
            Logger.LogCh(Channel, "Search request recieved. Broadcasting ip");
            SendMessage(ResponseStr);
        }
        if (message != ResponseStr) return;
        Logger.LogCh(Channel, "Ip address received: ", sender);
        onIpReceived?.Invoke(sender.ToString());
    }
}
