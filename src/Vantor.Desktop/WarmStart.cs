using System.Runtime;

namespace Vantor.Desktop;

/// <summary>
/// The runtime notes which code a start has needed. At the next one it gets that ready on a core of its own, while the first thread waits
/// for the window's driver. Notes of another version count as none.
/// </summary>
public sealed class WarmStart : IDisposable
{
    const string Name = "warm-start";
    /// <summary>
    /// How long the runtime takes notes. The menus are there by then, and what a whole evening has needed would only take memory at the
    /// next start.
    /// </summary>
    static readonly TimeSpan Length = TimeSpan.FromSeconds(5);

    readonly string notes, seal;
    readonly object gate = new();
    readonly Thread thread;
    bool ended;

    /// <param name="folder">Where the notes are kept; no other game uses it meanwhile.</param>
    public WarmStart(string folder)
    {
        notes = Path.Combine(folder, Name);
        seal = notes + ".seal";
        thread = new(() => Run(folder)) { IsBackground = true };
        thread.Start();
    }

    void Run(string folder)
    {
        try
        {
            // The runtime trusts the notes: one changed byte can end the process. So they are sealed, and a seal serves once.
            if (!IsSealed()) File.Delete(notes);
            File.Delete(seal);
            ProfileOptimization.SetProfileRoot(folder);
            ProfileOptimization.StartProfile(Name);
            lock (gate) if (!ended) Monitor.Wait(gate, Length);
            ProfileOptimization.StartProfile(null);
            File.WriteAllBytes(seal, MakeSeal());
        }
        // The next start is a cold one then. So is each with one core, where the runtime notes nothing.
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
    }

    bool IsSealed() => File.Exists(notes) && File.Exists(seal) && File.ReadAllBytes(seal).AsSpan().SequenceEqual(MakeSeal());

    byte[] MakeSeal()
    {
        // Any library for checksums would take longer to load.
        var sum = 1u;
        foreach (var b in File.ReadAllBytes(notes)) sum = BitOperations.Crc32C(sum, b);
        return BitConverter.GetBytes(sum);
    }

    /// <summary>Waits until the notes of this start are written.</summary>
    public void Dispose()
    {
        lock (gate)
        {
            ended = true;
            Monitor.Pulse(gate);
        }
        thread.Join();
    }
}
