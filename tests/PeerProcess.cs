using System.Diagnostics;
using System.Globalization;

namespace Kestrine.Tests;

/// <summary>The small server in a process of its own. It can be killed, and started again on the same port with the same players.</summary>
public sealed class PeerProcess : IDisposable
{
    readonly string options;
    Process? process;

    /// <param name="dataFolder">Where it keeps its players; without one, they end with it.</param>
    public PeerProcess(string? dataFolder = null, string moreOptions = "")
    {
        options = $"{moreOptions}{(dataFolder == null ? "" : $" --data \"{dataFolder}\"")}";
        process = Start();
    }

    public int Port { get; private set; }
    public int WebPort { get; private set; }

    /// <summary>Asks for misbehaviour, and waits until it is prepared.</summary>
    public void Tell(string line)
    {
        process!.StandardInput.WriteLine(line);
        if (process.StandardOutput.ReadLine() is var answer && answer != "ok") throw new ArgumentException(answer, nameof(line));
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

    public void Dispose() => Kill();

    Process Start()
    {
        // Beside this project's output, in a folder of the same names.
        var output = new DirectoryInfo(System.AppContext.BaseDirectory);
        var program = Path.Combine(
            output.Parent!.Parent!.Parent!.Parent!.FullName, "Peer", "bin", output.Parent.Name, output.Name, "Peer.dll");
        var started = Process.Start(new ProcessStartInfo("dotnet", $"\"{program}\" --port {Port} --web-port {WebPort} {options}")
        {
            RedirectStandardInput = true, RedirectStandardOutput = true, UseShellExecute = false,
        })!;
        Port = ReadPort(started, "port ");
        WebPort = ReadPort(started, "web ");
        return started;
    }

    static int ReadPort(Process started, string name) =>
        started.StandardOutput.ReadLine() is { } line && line.StartsWith(name, StringComparison.Ordinal)
            ? int.Parse(line[name.Length..], CultureInfo.InvariantCulture) : throw new InvalidOperationException("The peer didn't start");
}
