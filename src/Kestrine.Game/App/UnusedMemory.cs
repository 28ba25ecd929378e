using System.Runtime;
using System.Runtime.InteropServices;

namespace Kestrine.Game.App;

/// <summary>
/// Gives back to the system what a play or the menus held. That takes a tenth of a second, so it happens behind a loading screen.
/// </summary>
public static partial class UnusedMemory
{
    public static void Release()
    {
        GCSettings.LargeObjectHeapCompactionMode = GCLargeObjectHeapCompactionMode.CompactOnce;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        if (!OperatingSystem.IsLinux()) return;
        try { TrimHeap(0); }
        catch (EntryPointNotFoundException) { } // a C library that trims by itself
    }

    [LibraryImport("libc", EntryPoint = "malloc_trim")]
    private static partial int TrimHeap(nuint keep);
}
