using Kestrine.Game.Commands;
using Kestrine.Model.Commands;
using Kestrine.Rules.Execution;
using Kestrine.Rules.Rewards;
using Kestrine.Tests;

namespace Kestrine.Screens.Tests;

/// <summary>The game crashes before the server has confirmed the player's last command.</summary>
public sealed class KilledPlayTests() : KilledGameTest("--debug")
{
    [Fact]
    public void A_play_counts_once_whether_or_not_the_server_has_received_it()
    {
        var plays = KillGameAt("playing", typeof(EndSongScript)) + 1;
        ContinueTwice(() =>
        {
            Play(next =>
            {
                Assert.Equal(plays, ServerTests.CountPlayed(next));
                ServerTests.EndSong(next);
                ServerTests.Deliver();
            });
            Play(last => Assert.Equal(plays + 1, ServerTests.CountPlayed(last)));
        });
    }

    /// <summary>Most commands aren't sent at once, but some seconds later and several at a time.</summary>
    [Fact]
    public void A_command_is_executed_exactly_once_whether_or_not_it_was_sent_before_the_crash()
    {
        var done = Path.Combine(Folder, GetGemsScript.DoneFile);
        int? gems = null;
        foreach (var isSent in new[] { false, true, false })
        {
            using (GameToKill game = new(Folder, Peer.Port, typeof(GetGemsScript)))
            {
                var before = game.AwaitCount();
                Assert.Equal(gems ?? before, before);
                gems = before + GetGemsScript.Gems;
                Peer.Tell(isSent ? "hold cheating" : "hold off");
                game.Go();
                if (isSent) game.AwaitStep(Peer.AwaitHeld);
                else game.AwaitStep(() => Eventually.Await(() => File.Exists(done), static () => Thread.Sleep(10)));
            }
            Peer.Tell("hold off");
            File.Delete(done);
        }
        Play(last => Assert.Equal(gems, last.Resolve<UserCurrencies>()!.ActualHardCurrencyAmount));
    }
}

/// <summary>The script that <see cref="KilledPlayTests"/> runs in a process of its own.</summary>
public sealed class EndSongScript
{
    [Fact(Explicit = true)]
    public void The_game_ends_a_song_and_waits_to_be_killed() => GameToKill.Run(static (session, game) =>
    {
        game.TellAndWait(ServerTests.CountPlayed(session));
        ServerTests.EndSong(session);
        GameToKill.Until(static () => false);
    });
}

/// <summary>A script whose command isn't urgent, so it isn't sent at once.</summary>
public sealed class GetGemsScript
{
    public const int Gems = 7;
    public const string DoneFile = "done";

    [Fact(Explicit = true)]
    public void The_game_gets_gems_and_waits_to_be_killed() => GameToKill.Run(static (session, game) =>
    {
        game.TellAndWait(session.Resolve<UserCurrencies>()!.ActualHardCurrencyAmount);
        MorvicEnvironment.IsDebug = true;
        session.Resolve<IMorvicClient>()!.Execute(new Cheat_MorvicAudit(Config.Root)
        {
            cheat = CheatType.Currency, value1 = Gems, longvalue1 = Config.GameConfig.CommonCurrencies.HardCurrency!.id,
        });
        File.WriteAllText(Path.Combine(game.Folder, DoneFile), "");
        GameToKill.Until(static () => false);
    });
}
