using System.Diagnostics;
using System.Globalization;
using Kestrine.Game.Start;
using Kestrine.Screens.Shell;
using Kestrine.Tests;
using Quillon.Serialisation;
using Vantor.Platforms;

namespace Kestrine.Screens.Tests;

/// <summary>
/// A game that runs in a process of its own, with its player on a server. It reports an amount that the player has, and continues when told
/// to.
/// </summary>
sealed class GameToKill : IDisposable
{
    const string FolderVariable = "KESTRINE_KILLED_GAME", PortVariable = "KESTRINE_KILLED_GAME_PEER";

    readonly Process process;
    readonly Task<string> output;
    readonly Side side;

    /// <param name="script">The test class whose explicit test calls <see cref="Run"/>.</param>
    public GameToKill(string folder, int port, Type script)
    {
        side = new(folder);
        foreach (var file in new[] { side.CountFile, side.GoFile }) File.Delete(file);
        ProcessStartInfo start = new("dotnet", [typeof(GameToKill).Assembly.Location, "-class", script.FullName!, "-explicit", "only"])
        {
            UseShellExecute = false, RedirectStandardOutput = true,
        };
        (start.Environment[FolderVariable], start.Environment[PortVariable]) = (folder, port.ToString(CultureInfo.InvariantCulture));
        process = Process.Start(start)!;
        output = process.StandardOutput.ReadToEndAsync();
    }

    /// <summary>Waits until the game has started, and returns the amount that it has reported, such as the player's gems.</summary>
    public int AwaitCount()
    {
        Eventually.Await(() => File.Exists(side.CountFile) || process.HasExited, static () => Thread.Sleep(10));
        Assert.True(File.Exists(side.CountFile), process.HasExited ? output.Result : "");
        return int.Parse(File.ReadAllText(side.CountFile), CultureInfo.InvariantCulture);
    }

    public void Go() => File.WriteAllText(side.GoFile, "");

    /// <summary>Waits until the game has reached a step. Fails if the game's process ends before.</summary>
    public void AwaitStep(Action comesTo)
    {
        var there = Task.Run(comesTo);
        // If the process has ended, this task goes on waiting. Its exception is observed here, so that it can't fail a later test.
        there.ContinueWith(static ended => ended.Exception, TaskScheduler.Default);
        Eventually.Await(() => there.IsCompleted || process.HasExited, static () => Thread.Sleep(10));
        Assert.True(there.IsCompleted, there.IsCompleted ? "" : output.Result);
        Assert.Null(there.Exception);
    }

    public void Dispose()
    {
        process.Kill();
        process.WaitForExit();
        process.Dispose();
    }

    /// <summary>Called in the other process: begins a session, runs the script and ends the session.</summary>
    public static void Run(Action<DiContainer, Side> script)
    {
        var folder = Environment.GetEnvironmentVariable(FolderVariable);
        Assert.SkipWhen(folder is null, "Only another test starts it");
        Play(folder, int.Parse(Environment.GetEnvironmentVariable(PortVariable)!, CultureInfo.InvariantCulture),
            session => script(session, new(folder)));
    }

    /// <summary>
    /// Runs the same player's game in this process, for scripts that needn't be killed. That is faster than a new process, since most code
    /// is already compiled.
    /// </summary>
    public static void Play(string folder, int port, Action<DiContainer> script)
    {
        using HeadlessPlatform platform = new(1080, 1920, dataFolder: Directory.CreateDirectory(Path.Combine(folder, "game")).FullName);
        Engine.Start(platform);
        Vantor.Graphics.Drawing.IsOn = false;
        try
        {
            using PeerConnection on = new(port);
            DiContainer? session = null;
            Routine.Start(GameStart.Begin(begun => session = begun));
            Until(() => session != null);
            script(session!);
        }
        finally
        {
            Engine.Shutdown();
            // Restores the shipped configuration, since other tests share it, and this server may have changed it.
            Config.ResetConfigs();
            ConfigFiles.CacheFolder = "";
        }
    }

    public static void Until(Func<bool> condition) => Eventually.Await(condition, static () =>
    {
        Thread.Sleep(1);
        Engine.Frame();
    });

    /// <summary>The files through which the test and the game's process communicate.</summary>
    public sealed class Side(string folder)
    {
        public string Folder => folder;
        public string CountFile => Path.Combine(folder, "count");
        public string GoFile => Path.Combine(folder, "go");

        public void TellAndWait(int count)
        {
            // The file gets its final name only when it is complete, since the test reads it as soon as it exists.
            var written = CountFile + ".new";
            File.WriteAllText(written, count.ToString(CultureInfo.InvariantCulture));
            File.Move(written, CountFile, true);
            Until(() => File.Exists(GoFile));
        }
    }
}
