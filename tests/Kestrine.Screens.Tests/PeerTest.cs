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
    readonly OnServer on;

    /// <param name="peerOptions">More of the server's.</param>
    protected PeerTest(bool withMoney = false, string peerOptions = "")
    {
        Engine.Start(platform);
        Vantor.Graphics.Drawing.IsOn = false;
        Prepare();
        Peer = new(folder, peerOptions, withMoney);
        on = new(Peer);
        DiContainer? begun = null;
        Routine.Start(GameStart.Begin(container => begun = container));
        // A new configuration may begin the session anew.
        Until(() => begun != null || SessionContext.Current);
        Session = begun ?? SessionContext.Current!.Container;
    }

    public virtual void Dispose()
    {
        on.Dispose();
        Engine.Shutdown();
        // What this server sent would make the next one send its own, in place of what that test has prepared.
        Config.ResetConfigs();
        ConfigFiles.CacheFolder = "";
        platform.Dispose();
        Peer.Dispose();
        Directory.Delete(folder, true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Before the session begins.</summary>
    protected virtual void Prepare() { }

    protected PeerProcess Peer { get; }
    /// <summary>What the server keeps.</summary>
    protected string Folder => folder;
    protected DiContainer Session { get; set; }

    /// <summary>In real time, which the connection goes by.</summary>
    protected static void Until(Func<bool> condition) => Eventually.Await(condition, static () =>
    {
        Thread.Sleep(1);
        Engine.Frame();
    });

    protected void Dispatch<T>(T happened) => Session.Resolve<Signal<T>>()!.Dispatch(happened);
}
