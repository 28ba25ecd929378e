using System.Diagnostics;
using System.Globalization;
using System.Text;

namespace Kestrine.Tests;

/// <summary>The test server in a process of its own. It can be killed, and started again on the same port with the same players.</summary>
public sealed class PeerProcess : IDisposable
{
    /// <summary>
    /// The server process of an earlier test. The next test reuses it, since starting a new process took half of such a test's time. The
    /// server process ends when the test process ends and closes the server's input.
    /// </summary>
    static Process? idle;

    readonly string options;
    readonly IDisposable[] keptPorts;
    Process? process;
    /// <summary>Whether another test can reuse the process, since this server leaves nothing behind in it.</summary>
    bool leavesNothing;

    /// <param name="dataFolder">The folder in which the server keeps its players. Without one, they are lost when it ends.</param>
    /// <param name="withMoney">Whether games get a configuration with prices in money, and with ads.</param>
    public PeerProcess(string? dataFolder = null, string moreOptions = "", bool withMoney = false)
    {
        options = $"{moreOptions}{(withMoney ? "" : " --as-shipped")}{(dataFolder == null ? "" : $" --data \"{dataFolder}\"")}";
        var words = moreOptions.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        leavesNothing = dataFolder != null && !withMoney && words.All(static word => word is "--debug" or "--their-time");
        process = leavesNothing && Interlocked.Exchange(ref idle, null) is { } ready
            ? Begin(ready, string.Join('\t', ["anew", "--data", dataFolder!, .. words])) : Start();
        keptPorts = [FreePort.Keep(Port), FreePort.Keep(WebPort)];
    }

    public int Port { get; private set; }
    public int WebPort { get; private set; }

    /// <summary>Sends a line that makes the server misbehave, and waits until the server is prepared for it.</summary>
    public void Tell(string line)
    {
        process!.StandardInput.WriteLine(line);
        if (process.StandardOutput.ReadLine() is var answer && answer != "ok") throw new ArgumentException(answer, nameof(line));
    }

    /// <summary>Waits until the server has halted at the step that was chosen before with <c>Tell("hold STEP")</c>.</summary>
    public void AwaitHeld()
    {
        if (process!.StandardOutput.ReadLine() is var line && line != "held") throw new InvalidOperationException($"It said {line}");
    }

    /// <summary>Ends the process at once, as a power cut would.</summary>
    public void Kill()
    {
        leavesNothing = false;
        if (process == null) return;
        process.Kill();
        process.WaitForExit();
        process.Dispose();
        process = null;
    }

    public void Restart() => process = Start();

    public void Dispose()
    {
        if (leavesNothing && TryLeave()) process = Interlocked.Exchange(ref idle, process);
        Kill();
        foreach (var port in keptPorts) port.Dispose();
    }

    /// <summary>
    /// Ends the server, but not its process. Afterwards nothing is written into the server's folder any more. Returns false if a test has
    /// halted the server at some step.
    /// </summary>
    bool TryLeave()
    {
        process!.StandardInput.WriteLine("leave");
        return process.StandardOutput.ReadLine() == "ok";
    }

    Process Start() => ReadPorts(Process.Start(new ProcessStartInfo("dotnet", $"\"{FindBuilt("tests/Peer", "Peer.dll")}\" --port {Port} --web-port {WebPort} {options}")
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            UseShellExecute = false,
            StandardInputEncoding = new UTF8Encoding(false),
        })!);

    Process Begin(Process ready, string line)
    {
        ready.StandardInput.WriteLine(line);
        return ReadPorts(ready);
    }

    Process ReadPorts(Process started)
    {
        Port = ReadPort(started, "port ");
        WebPort = ReadPort(started, "web ");
        return started;
    }

    /// <summary>Returns the path of a file in another project's output, built with the same configuration as this one.</summary>
    public static string FindBuilt(string project, string file)
    {
        var output = new DirectoryInfo(System.AppContext.BaseDirectory);
        var root = output;
        while (!File.Exists(Path.Combine(root.FullName, "Kestrine.slnx"))) root = root.Parent!;
        return Path.Combine(root.FullName, project, "bin", output.Parent!.Name, output.Name, file);
    }

    static int ReadPort(Process started, string name) =>
        started.StandardOutput.ReadLine() is { } line && line.StartsWith(name, StringComparison.Ordinal)
            ? int.Parse(line[name.Length..], CultureInfo.InvariantCulture) : throw new InvalidOperationException("The peer didn't start");
}
