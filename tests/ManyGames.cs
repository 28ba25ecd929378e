using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Vantor;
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
        // To read them took each start a tenth of its time.
        RuntimeHelpers.RunClassConstructor(typeof(SoundBank).TypeHandle);
        Assets.RegisterStreamed(Read, "baked/sounds", ".bank");
    }

    static SoundBank Read(Stream file)
    {
        // What was downloaded comes from memory.
        if (file is not FileStream { Name: var path }) return SoundBank.Read(file);
        if (Banks.Count > MostBanks) Banks.Clear();
        return Banks.GetOrAdd((path, File.GetLastWriteTimeUtc(path)), static (_, file) => SoundBank.Read(file), file);
    }
}
