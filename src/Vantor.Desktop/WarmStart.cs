using System.Runtime;

namespace Vantor.Desktop;

/// <summary>
/// Makes the game start faster. The runtime records which code a start needs. At the next start, it prepares this code on another core,
/// while the first thread waits for the window's driver.
/// </summary>
public sealed class WarmStart : IDisposable
{
    const string Name = "warm-start";
    /// <summary>
    /// The time for which the runtime records which code a start needs. The menus are shown by then. Code that is only needed later would
    /// take memory at the next start without speeding it up.
    /// </summary>
    static readonly TimeSpan Length = TimeSpan.FromSeconds(5);

    readonly string profile, seal;
    readonly object gate = new();
    readonly Thread thread;
    bool ended;

    /// <param name="folder">The folder in which the runtime records which code a start needs. No other running game may use it.</param>
    public WarmStart(string folder)
    {
        profile = Path.Combine(folder, Name);
        seal = profile + ".seal";
        thread = new(() => Run(folder)) { IsBackground = true };
        thread.Start();
    }

    void Run(string folder)
    {
        try
        {
            // The runtime doesn't check its record, and one changed byte in it can end the process. So the game stores a checksum beside
            // it, the seal, which is valid for one start only.
            if (!IsSealed()) File.Delete(profile);
            File.Delete(seal);
            ProfileOptimization.SetProfileRoot(folder);
            ProfileOptimization.StartProfile(Name);
            lock (gate) if (!ended) Monitor.Wait(gate, Length);
            ProfileOptimization.StartProfile(null);
            File.WriteAllBytes(seal, MakeSeal());
        }
        // Without the runtime's record, the next start is just slower. On a machine with a single core, the runtime never writes one.
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
    }

    bool IsSealed() => File.Exists(profile) && File.Exists(seal) && File.ReadAllBytes(seal).AsSpan().SequenceEqual(MakeSeal());

    byte[] MakeSeal()
    {
        // The checksum is calculated here, since loading any library for it would take longer.
        var sum = 1u;
        foreach (var b in File.ReadAllBytes(profile)) sum = BitOperations.Crc32C(sum, b);
        return BitConverter.GetBytes(sum);
    }

    /// <summary>Stops recording which code the start needs, and waits until the record is stored.</summary>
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
