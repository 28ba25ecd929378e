/*
 * Makes the game use a server on this machine through GameStart.Services, and goes back to the
 * former settings and local services when disposed.
 */
using System.Globalization;
using Kestrine.Game.Alone;
using Kestrine.Game.Server;
using Kestrine.Screens.Shell;
using Kestrine.Tests;

namespace Kestrine.Screens.Tests;

/// <summary>Games that are started until this object is disposed connect to the given test server.</summary>
sealed class PeerConnection : IDisposable
{
    /// <summary>
    /// Read before the constructor's body runs, so it holds the settings from before TryUse.
    /// </summary>
    readonly (string EndPoint, AppConfig.AppConnectivityType Connectivity) before = (AppConfig.EndPointName, AppConfig.AppConnectivity);

    public PeerConnection(PeerProcess peer) : this(peer.Port) { }

    public PeerConnection(int port) =>
        GameStart.Services = ServerServices.TryUse("127.0.0.1:" + port.ToString(CultureInfo.InvariantCulture))!;

    public void Dispose()
    {
        (AppConfig.EndPointName, AppConfig.AppConnectivity) = before;
        // The session ends while its services are still in place, since the next line replaces
        // them.
        GameStart.Services.EndSession();
        GameStart.Services = new LocalServices();
    }
}
