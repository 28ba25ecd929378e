using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Vantor;
using Vantor.Platforms;
using Vantor.Sound;

/// <summary>Shared by tests that start whole games, one after another: what the next one needs, too, stays.</summary>
static class ManyGames
{
    /// <summary>Banks of sounds. So many take little memory, and nearly every start finds its own among them.</summary>
    const int MostBanks = 8;

    static readonly ConcurrentDictionary<(string File, DateTime Written), SoundBank> Banks = new();

    [ModuleInitializer]
    internal static void Begin()
    {
        SystemHeap.GivesBack = SafeFile.OutlivesPowerCuts = false;
        KeptAssets.IsOn = true;
        KeepFilesInMemory();
        // To read them took each start a tenth of its time.
        RuntimeHelpers.RunClassConstructor(typeof(SoundBank).TypeHandle);
        Assets.RegisterStreamed(Read, "baked/sounds", ".bank");
    }

    /// <summary>Each game writes a player's folder and removes it again. On a disk that took a tenth of its time, and it waited for others.</summary>
    static void KeepFilesInMemory()
    {
        const string Memory = "/dev/shm";
        const long Enough = 2L << 30;
        // A test's own game, which it may kill, writes into the test's folder.
        if (Path.GetTempPath().StartsWith(Memory, StringComparison.Ordinal)) return;
        if (!Directory.Exists(Memory) || new DriveInfo(Memory).AvailableFreeSpace < Enough) return;
        var own = Directory.CreateDirectory($"{Memory}/kestrine-tests-{Environment.ProcessId}").FullName;
        Environment.SetEnvironmentVariable("TMPDIR", own);
        // With what tests leave there.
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
