using Kestrine.Tests;

namespace Kestrine.Screens.Tests;

/// <summary>A player's game and their server, each in a process of its own, either of which can end at any step.</summary>
public abstract class KilledGameTest : IDisposable
{
    /// <summary>What the game keeps, and what the server does.</summary>
    static readonly string[] sides = ["game", "peer"];

    protected KilledGameTest(string peerOptions = "", bool withMoney = false) => Peer = new(Path.Combine(Folder, "peer"), peerOptions, withMoney);

    public void Dispose()
    {
        Peer.Dispose();
        Directory.Delete(Folder, true);
        GC.SuppressFinalize(this);
    }

    protected string Folder { get; } = Directory.CreateTempSubdirectory("kestrine-killed-").FullName;
    protected PeerProcess Peer { get; }

    /// <summary>The server has come to that step then, and waits there.</summary>
    /// <returns>What the player had when that game had begun.</returns>
    protected int KillGameAt(string step, Type script)
    {
        using GameToKill game = new(Folder, Peer.Port, script);
        var count = game.AwaitCount();
        // Only now, or it would stop what an earlier one brings.
        Peer.Tell("hold " + step);
        game.Go();
        game.AwaitStep(Peer.AwaitHeld);
        return count;
    }

    /// <summary>
    /// Twice from the same step: the server goes on, or ends there, too. What lies on the disks now is all that is left in that case.
    /// </summary>
    protected void GoOn(Action next)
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

    /// <summary>The player's next game.</summary>
    protected void Play(Action<DiContainer> script) => GameToKill.Play(Folder, Peer.Port, script);

    static void Copy(string from, string to)
    {
        Directory.CreateDirectory(to);
        foreach (var file in Directory.GetFiles(from)) File.Copy(file, Path.Combine(to, Path.GetFileName(file)));
        foreach (var inner in Directory.GetDirectories(from)) Copy(inner, Path.Combine(to, Path.GetFileName(inner)));
    }
}
