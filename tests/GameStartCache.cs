using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Vantor;
using Vantor.Platforms;
using Vantor.Sound;

/// <summary>
/// Speeds up tests that start whole games one after another: sound banks and other assets stay in memory for the next game.
/// </summary>
static class GameStartCache
{
    /// <summary>
    /// The cache is emptied when it has more sound banks than this. Eight banks take little memory, and are enough for those that nearly
    /// every game needs.
    /// </summary>
    const int MostBanks = 8;

    static readonly ConcurrentDictionary<(string File, DateTime Written), SoundBank> Banks = new();

    [ModuleInitializer]
    internal static void Begin()
    {
        SystemHeap.GivesBack = SafeFile.OutlivesPowerCuts = false;
        AssetReuse.IsOn = true;
        KeepFilesInMemory();
        // Replaces the reader that SoundBank's static constructor registers. Without the cache, reading sound banks takes a tenth of each
        // start.
        RuntimeHelpers.RunClassConstructor(typeof(SoundBank).TypeHandle);
        Assets.RegisterStreamed(Read, "baked/sounds", ".bank");
    }

    /// <summary>
    /// Moves the temporary folder into memory. Each game creates and removes a player's folder, which took a tenth of a game's time on a
    /// disk.
    /// </summary>
    static void KeepFilesInMemory()
    {
        const string Memory = "/dev/shm";
        const long Enough = 2L << 30;
        // If a test has started this process, the temporary folder is in memory already. This process doesn't create another one, since
        // nothing would remove it if the test killed the process.
        if (Path.GetTempPath().StartsWith(Memory, StringComparison.Ordinal)) return;
        if (!Directory.Exists(Memory) || new DriveInfo(Memory).AvailableFreeSpace < Enough) return;
        var own = Directory.CreateDirectory($"{Memory}/kestrine-tests-{Environment.ProcessId}").FullName;
        Environment.SetEnvironmentVariable("TMPDIR", own);
        // The folder is removed with everything that tests have left in it.
        AppDomain.CurrentDomain.ProcessExit += (_, _) => HeadlessPlatform.Remove(own);
    }

    static SoundBank Read(Stream file)
    {
        // Downloaded sound banks are read from memory, so they have no file name, and aren't cached.
        if (file is not FileStream { Name: var path }) return SoundBank.Read(file);
        if (Banks.Count > MostBanks) Banks.Clear();
        return Banks.GetOrAdd((path, File.GetLastWriteTimeUtc(path)), static (_, file) => SoundBank.Read(file), file);
    }
}
