using Kestrine.Game.Configuration;
using Kestrine.Game.Start;
using Kestrine.Screens.Shell;
using Kestrine.Tests;
using Quillon.Serialisation;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Screens.Tests;

/// <summary>The whole game with a server of its own, and a session there.</summary>
public abstract class PeerTest : IDisposable
{
    readonly HeadlessPlatform platform = new(1080, 1920);
    readonly string folder = Directory.CreateTempSubdirectory("kestrine-peer-").FullName;
    readonly PeerConnection on;

    /// <param name="peerOptions">Further command-line options for the server.</param>
    protected PeerTest(bool withMoney = false, string peerOptions = "")
    {
        Engine.Start(platform);
        Vantor.Graphics.Drawing.IsOn = false;
        Prepare();
        Peer = new(folder, peerOptions, withMoney);
        on = new(Peer);
        DiContainer? begun = null;
        Routine.Start(GameStart.Begin(container => begun = container));
        // If the server has a new configuration, the session may start again.
        Until(() => begun != null || SessionContext.Current);
        Session = begun ?? SessionContext.Current!.Container;
    }

    public virtual void Dispose()
    {
        on.Dispose();
        Engine.Shutdown();
        // Restores the shipped configuration. If this server's were kept, the next test's server would send its own, and undo what that
        // test has changed.
        Config.ResetConfigs();
        ConfigFiles.CacheFolder = "";
        platform.Dispose();
        Peer.Dispose();
        Directory.Delete(folder, true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Called before the server and the session start.</summary>
    protected virtual void Prepare() { }

    protected PeerProcess Peer { get; }
    /// <summary>The folder with the server's data.</summary>
    protected string Folder => folder;
    protected DiContainer Session { get; set; }

    /// <summary>Waits in real time, on which the connection depends.</summary>
    protected static void Until(Func<bool> condition) => Eventually.Await(condition, static () =>
    {
        Thread.Sleep(1);
        Engine.Frame();
    });

    protected void Dispatch<T>(T happened) => Session.Resolve<Signal<T>>()!.Dispatch(happened);
}
