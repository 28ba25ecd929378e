using Kestrine.Model.Rpc;
using Kestrine.Tests;
using PlayerYear;
using Quillon.Base.Logging;
using Quillon.Serialisation;
using Vantor;

namespace Kestrine.Game.Tests.Economy;

/// <summary>
/// Simulated players with a server, which also runs each of their commands. The profiles on the device and on the server must then be
/// equal.
/// </summary>
public sealed class ServerTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("kestrine-").FullName;
    readonly PeerProcess peer;

    public ServerTests()
    {
        Device.Prepare();
        peer = new(folder, "--their-time");
    }

    public void Dispose()
    {
        peer.Dispose();
        Engine.Shutdown();
        Logger.Destroy();
        Directory.Delete(folder, true);
    }

    [Fact]
    public void A_player_makes_the_same_progress_with_and_without_a_server()
    {
        using PlayerYear.Server server = new(peer.Port, "Kim");
        Player there = new(PlayStyle.All[2], 1, server), here = new(PlayStyle.All[2], 1);
        here.Play(4);
        there.Play(4);
        Assert.Equal(here.Count(), there.Count());
    }

    [Fact]
    public void The_server_adopts_the_device_time_of_a_new_player()
    {
        DateTime monday = new(2026, 12, 21, 10, 0, 0, DateTimeKind.Utc);
        using PlayerYear.Server server = new(peer.Port, "Kim");
        BatchRequest first = new() { timestamp = monday, requests = [] };
        Assert.Equal(monday, ProtoItem.FromBytes<BatchResponse>(server.Send("gameservice", first.ToBytes(), server.Ticket)).serverTime);
    }

    [Fact]
    public void A_command_sent_again_after_a_server_restart_counts_once()
    {
        using PlayerYear.Server server = new(peer.Port, "Kim");
        Player player = new(PlayStyle.All[1], 1, server);
        player.Visit(1);
        peer.Kill();
        peer.Restart();
        // The server must repeat its first answer, since the rules would refuse to run the command a second time.
        Assert.Null(ProtoItem.FromBytes<BatchResponse>(server.CommandAgain(peer.Port)).responses[0].error);
        // After each command of this visit, the player's profile is compared with the server's.
        player.Visit(1);
    }
}
