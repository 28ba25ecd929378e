using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Vantor;
using Vantor.Sound;

/// <summary>Banks of sounds outlive the game of one test: to read them took each start a tenth of its time.</summary>
static class KeptSounds
{
    /// <summary>So many take little memory, and nearly every start finds its own among them.</summary>
    const int Most = 8;

    static readonly ConcurrentDictionary<(string File, DateTime Written), SoundBank> Banks = new();

    [ModuleInitializer]
    internal static void Keep()
    {
        RuntimeHelpers.RunClassConstructor(typeof(SoundBank).TypeHandle);
        Assets.RegisterStreamed(Read, "baked/sounds", ".bank");
    }

    static SoundBank Read(Stream file)
    {
        // What was downloaded comes from memory.
        if (file is not FileStream { Name: var path }) return SoundBank.Read(file);
        if (Banks.Count > Most) Banks.Clear();
        return Banks.GetOrAdd((path, File.GetLastWriteTimeUtc(path)), static (_, file) => SoundBank.Read(file), file);
    }
}
