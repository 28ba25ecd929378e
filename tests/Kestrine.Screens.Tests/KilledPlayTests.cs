using Kestrine.Tests;

namespace Kestrine.Screens.Tests;

/// <summary>The game crashes before it has heard that a song's end arrived.</summary>
public sealed class KilledPlayTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("kestrine-killed-").FullName;
    readonly PeerProcess peer;

    public KilledPlayTests() => peer = new(Path.Combine(folder, "peer"));

    public void Dispose()
    {
        peer.Dispose();
        Directory.Delete(folder, true);
    }

    [Fact]
    public void A_play_counts_once_whether_the_server_got_it_or_not()
    {
        var plays = 0;
        foreach (var killsPeer in new[] { true, false, true })
        {
            using (GameToKill game = new(folder, peer.Port, typeof(PlayerTests)))
            {
                Assert.Equal(plays++, game.AwaitCount());
                // Only now, or it would stop what an earlier one brings.
                peer.Tell("hold playing");
                game.Go();
                game.AwaitStep(peer.AwaitHeld);
            }
            if (killsPeer)
            {
                peer.Kill();
                peer.Restart();
            }
            else peer.Tell("hold off");
        }
        using GameToKill last = new(folder, peer.Port, typeof(PlayerTests));
        Assert.Equal(plays, last.AwaitCount());
    }
}

/// <summary>What it starts as a game of its own.</summary>
public sealed class PlayerTests
{
    [Fact(Explicit = true)]
    public void Ends_a_song() => GameToKill.Run(static (session, game) =>
    {
        game.TellAndWait(ServerTests.CountPlayed(session));
        ServerTests.EndSong(session);
        GameToKill.Until(static () => false);
    });
}
