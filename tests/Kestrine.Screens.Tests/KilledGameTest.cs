using Kestrine.Tests;

namespace Kestrine.Screens.Tests;

/// <summary>A player's game and its server, each in a process of its own. Either can be killed at any step.</summary>
public abstract class KilledGameTest : IDisposable
{
    /// <summary>The folders with the game's and the server's data.</summary>
    static readonly string[] sides = ["game", "peer"];

    protected KilledGameTest(string peerOptions = "", bool withMoney = false) =>
        Peer = new(Path.Combine(Folder, "peer"), peerOptions, withMoney);

    public void Dispose()
    {
        Peer.Dispose();
        Directory.Delete(Folder, true);
        GC.SuppressFinalize(this);
    }

    protected string Folder { get; } = Directory.CreateTempSubdirectory("kestrine-killed-").FullName;
    protected PeerProcess Peer { get; }

    /// <summary>Kills the game when the server has come to the given step. The server waits there.</summary>
    /// <returns>What the player had when the killed game began.</returns>
    protected int KillGameAt(string step, Type script)
    {
        using GameToKill game = new(Folder, Peer.Port, script);
        var count = game.AwaitCount();
        // The server is told only now to stop at this step. Otherwise, it could stop at a command from an earlier game, which the client
        // sends again when it starts.
        Peer.Tell("hold " + step);
        game.Go();
        game.AwaitStep(Peer.AwaitHeld);
        return count;
    }

    /// <summary>
    /// Continues twice from the same step. The first time, the server goes on. The second time, the server is killed, too, and both restart
    /// from the data that was on the disk at this step.
    /// </summary>
    protected void ContinueTwice(Action next)
    {
        var halted = Path.Combine(Folder, "halted");
        foreach (var side in sides) Copy(Path.Combine(Folder, side), Path.Combine(halted, side));
        Peer.Tell("hold off");
        next();

        Peer.Kill();
        foreach (var side in sides)
        {
            Directory.Delete(Path.Combine(Folder, side), true);
            Directory.Move(Path.Combine(halted, side), Path.Combine(Folder, side));
        }
        Peer.Restart();
        next();
    }

    /// <summary>Runs the player's next game.</summary>
    protected void Play(Action<DiContainer> script) => GameToKill.Play(Folder, Peer.Port, script);

    static void Copy(string from, string to)
    {
        Directory.CreateDirectory(to);
        foreach (var file in Directory.GetFiles(from)) File.Copy(file, Path.Combine(to, Path.GetFileName(file)));
        foreach (var inner in Directory.GetDirectories(from)) Copy(inner, Path.Combine(to, Path.GetFileName(inner)));
    }
}
