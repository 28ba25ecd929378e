using System.Net;
using System.Net.Sockets;
using System.Text.Json;
using Kestrine.Rules.Execution;
using Kestrine.Rules.Player;
using Kestrine.Screens.Shell;
using Kestrine.Screens.Support;
using Quillon.Base.Logging.Remote;

namespace Kestrine.Screens.Tests;

/// <summary>The remote log, sent to a collector on this machine.</summary>
public sealed class RemoteLogTests : MenusTest
{
    [Fact]
    public void A_support_request_contains_the_players_id_but_not_the_names_of_their_folders()
    {
        using TcpListener collector = new(IPAddress.Loopback, FreePort.Find());
        collector.Start();
        GameLogging.Remote = new("127.0.0.1", ((IPEndPoint)collector.LocalEndpoint).Port);
        LogstashLogger.Instance = GameLogging.Remote.LogstashLogger;
        try
        {
            var before = SessionContext.Current;
            Session<Signal<RestartEvent>>().Dispatch(default);
            Until(() => SessionContext.Current is { } next && next && next != before && IsHome());
            var home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);
            Logger.Warn("Can't read " + Path.Combine(home, "song.ogg"));
            Session<ContactCustomerSupport>().SendMessageToCustomerSupport(null);

            using var client = collector.AcceptTcpClient();
            using StreamReader reader = new(client.GetStream());
            var line = reader.ReadLine();
            Assert.DoesNotContain(home, line);
            var message = JsonDocument.Parse(line!).RootElement;
            Assert.StartsWith("User submitted feedback ", message.GetProperty("@message").GetString());
            var fields = message.GetProperty("@fields");
            Assert.Equal(ErrorCodes.ContactCustomerSupport.ToString(), fields.GetProperty("errorCode").GetString());
            Assert.Equal(Session<UserBasicInfo>().Clide, fields.GetProperty("clide").GetString());
            Assert.Equal(Session<UserBasicInfo>().Name, fields.GetProperty("profileName").GetString());
            Assert.Equal(-1, fields.GetProperty("playerHubStatus").GetInt32());
            Assert.Contains("~/song.ogg", fields.GetProperty("previousLogMessages").GetString());
        }
        finally { GameLogging.Remote = null; LogstashLogger.Instance = null; }
    }

    /// <summary>An error that ends a session is logged as a warning, and the remote log only gets warnings that have a code.</summary>
    [Fact]
    public void An_error_that_ends_a_session_is_logged_with_its_code()
    {
        var usual = Logger.Ring;
        using LogRing ring = new([], 1024);
        Logger.Ring = ring;
        try { Session<ErrorHandling>().Throw(new(ErrorCodes.Maintenance)); }
        finally { Logger.Ring = usual; }
        Quillon.Base.Logging.LogEntry first = default;
        Assert.True(ring.TryRead(0, ref first));
        Assert.Equal(ErrorCodes.Maintenance, first.errorCode);
    }
}
