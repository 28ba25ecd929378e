using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Vantor;
using Vantor.Platforms;
using Vantor.Sound;

/// <summary>Speeds up tests that start whole games, one after another: what the next game needs, too, is kept.</summary>
static class GameStartCache
{
    /// <summary>The most sound banks that are kept. So many take little memory, and nearly every game finds its own among them.</summary>
    const int MostBanks = 8;

    static readonly ConcurrentDictionary<(string File, DateTime Written), SoundBank> Banks = new();

    [ModuleInitializer]
    internal static void Begin()
    {
        SystemHeap.GivesBack = SafeFile.OutlivesPowerCuts = false;
        AssetReuse.IsOn = true;
        KeepFilesInMemory();
        // Otherwise, reading the sound banks takes a tenth of each start.
        RuntimeHelpers.RunClassConstructor(typeof(SoundBank).TypeHandle);
        Assets.RegisterStreamed(Read, "baked/sounds", ".bank");
    }

    /// <summary>
    /// Moves the temporary folder into memory. Each game creates a player's folder and removes it again, which took a tenth of its time on
    /// a disk.
    /// </summary>
    static void KeepFilesInMemory()
    {
        const string Memory = "/dev/shm";
        const long Enough = 2L << 30;
        // A test's own game, which it may kill, writes into the test's folder.
        if (Path.GetTempPath().StartsWith(Memory, StringComparison.Ordinal)) return;
        if (!Directory.Exists(Memory) || new DriveInfo(Memory).AvailableFreeSpace < Enough) return;
        var own = Directory.CreateDirectory($"{Memory}/kestrine-tests-{Environment.ProcessId}").FullName;
        Environment.SetEnvironmentVariable("TMPDIR", own);
        // Also removes what tests have left there.
        AppDomain.CurrentDomain.ProcessExit += (_, _) => HeadlessPlatform.Remove(own);
    }

    static SoundBank Read(Stream file)
    {
        // What was downloaded comes from memory.
        if (file is not FileStream { Name: var path }) return SoundBank.Read(file);
        if (Banks.Count > MostBanks) Banks.Clear();
        return Banks.GetOrAdd((path, File.GetLastWriteTimeUtc(path)), static (_, file) => SoundBank.Read(file), file);
    }
}
