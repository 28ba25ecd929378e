using System.Diagnostics;
using System.Globalization;

namespace Kestrine.Tests;

/// <summary>The small server in a process of its own. It can be killed, and started again on the same port with the same players.</summary>
public sealed class PeerProcess : IDisposable
{
    readonly string options;
    readonly IDisposable[] keptPorts;
    Process? process;

    /// <param name="dataFolder">Where it keeps its players; without one, they end with it.</param>
    /// <param name="withMoney">It sends games another configuration: one with prices in money, and ads.</param>
    public PeerProcess(string? dataFolder = null, string moreOptions = "", bool withMoney = false)
    {
        options = $"{moreOptions}{(withMoney ? "" : " --as-shipped")}{(dataFolder == null ? "" : $" --data \"{dataFolder}\"")}";
        process = Start();
        keptPorts = [FreePort.Keep(Port), FreePort.Keep(WebPort)];
    }

    public int Port { get; private set; }
    public int WebPort { get; private set; }

    /// <summary>Asks for misbehaviour, and waits until it is prepared.</summary>
    public void Tell(string line)
    {
        process!.StandardInput.WriteLine(line);
        if (process.StandardOutput.ReadLine() is var answer && answer != "ok") throw new ArgumentException(answer, nameof(line));
    }

    /// <summary>After "hold STEP": until something has come to that step.</summary>
    public void AwaitHeld()
    {
        if (process!.StandardOutput.ReadLine() is var line && line != "held") throw new InvalidOperationException($"It said {line}");
    }

    /// <summary>As a power cut would.</summary>
    public void Kill()
    {
        if (process == null) return;
        process.Kill();
        process.WaitForExit();
        process.Dispose();
        process = null;
    }

    public void Restart() => process = Start();

    public void Dispose()
    {
        Kill();
        foreach (var port in keptPorts) port.Dispose();
    }

    Process Start()
    {
        var started = Process.Start(new ProcessStartInfo("dotnet", $"\"{FindBuilt("tests/Peer", "Peer.dll")}\" --port {Port} --web-port {WebPort} {options}")
        {
            RedirectStandardInput = true, RedirectStandardOutput = true, UseShellExecute = false,
        })!;
        Port = ReadPort(started, "port ");
        WebPort = ReadPort(started, "web ");
        return started;
    }

    /// <summary>Another project's output, built as this one was.</summary>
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
