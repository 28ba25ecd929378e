using System.Diagnostics;
using System.Text;

namespace Kestrine.Tests;

/// <summary>The program, started as players start it, but without a window.</summary>
sealed class GameProcess : IDisposable
{
    static readonly TimeSpan patience = TimeSpan.FromMinutes(4);

    readonly Process process;
    readonly StringBuilder output = new();

    /// <param name="dataFolder">Null for a temporary folder of the game's own.</param>
    public GameProcess(string? dataFolder, string moreOptions)
    {
        var program = PeerProcess.FindBuilt("src/Kestrine", "Kestrine.dll");
        var data = dataFolder is null ? "" : $"--data \"{dataFolder}\"";
        process = Process.Start(new ProcessStartInfo("dotnet", $"\"{program}\" --headless {data} {moreOptions}")
        {
            RedirectStandardOutput = true, RedirectStandardError = true, UseShellExecute = false,
        })!;
        process.OutputDataReceived += Note;
        process.ErrorDataReceived += Note;
        process.BeginOutputReadLine();
        process.BeginErrorReadLine();
    }

    /// <summary>All that the program has written so far.</summary>
    public string Output
    {
        get { lock (output) return output.ToString(); }
    }

    void Note(object sender, DataReceivedEventArgs line)
    {
        lock (output) output.AppendLine(line.Data);
    }

    public void AwaitOutput(string text)
    {
        for (var end = DateTime.UtcNow + patience; !Output.Contains(text); Thread.Sleep(10))
            if (DateTime.UtcNow > end || process.HasExited) throw new TimeoutException($"It never said \"{text}\":\n{Output}");
    }

    /// <summary>Waits until the program has ended, and returns its exit code. Then, <see cref="Output"/> is complete.</summary>
    public int AwaitEnd()
    {
        if (!process.WaitForExit(patience)) throw new TimeoutException($"It never ended:\n{Output}");
        process.WaitForExit();
        return process.ExitCode;
    }

    public void Dispose()
    {
        process.Kill();
        process.WaitForExit();
        process.Dispose();
    }
}
