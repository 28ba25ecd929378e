using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;

namespace Kestrine.Workshop.ChartLink;

/// <summary>Finds the address at which other machines of the network can reach this one.</summary>
public static class ReaperConnectionAddress
{
    const string Unknown = "UNKNOWN IP";

    /// <summary>Returns this machine's IPv4 address. This may take a while, since host names are looked up.</summary>
    public static string GetIP4Address() =>
        GetIPV4AddressFromHostName(GetHostName()) ?? GetIPV4AddressFromHostName("") ?? GetFallbackIPV4Address() ?? Unknown;

    public static string GetHostName()
    {
        try { return Dns.GetHostName(); }
        catch (SocketException error)
        {
            Logger.Log("Beatmapping", "Exception getting HostName: ", error.Message);
            return "";
        }
    }

    /// <summary>
    /// Returns a host's last IPv4 address, or null if there is none. Loopback addresses are left out: many machines have one for their own
    /// name.
    /// </summary>
    public static string? GetIPV4AddressFromHostName(string hostName)
    {
        try { return Dns.GetHostAddresses(hostName).LastOrDefault(IsReachable)?.ToString(); }
        catch (SocketException error)
        {
            Logger.Log("Reaper", "Exception getting IPAddress: ", error.Message);
            return null;
        }
    }

    public static string? GetFallbackIPV4Address() => NetworkInterface.GetAllNetworkInterfaces()
        .Where(static network => network.NetworkInterfaceType is NetworkInterfaceType.Wireless80211 or NetworkInterfaceType.Ethernet)
        .SelectMany(static network => network.GetIPProperties().UnicastAddresses)
        .Select(static unicast => unicast.Address).FirstOrDefault(IsReachable)?.ToString();

    static bool IsReachable(IPAddress address) => address.AddressFamily == AddressFamily.InterNetwork && !IPAddress.IsLoopback(address);
}
