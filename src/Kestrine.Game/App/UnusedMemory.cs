using System.Diagnostics;
using System.Runtime;
using System.Runtime.InteropServices;
using Vantor.Graphics;
using Vantor.Sound;

namespace Kestrine.Game.App;

/// <summary>Gives back to the system what a play or the menus held.</summary>
public static partial class UnusedMemory
{
    const int MemoryMapThreshold = -3, LargeBlock = 128 << 10;
    const long MostGrowth = 24 << 20;
    static readonly TimeSpan fade = TimeSpan.FromSeconds(2), unseen = TimeSpan.FromSeconds(20);

    /// <summary>What was in use at the quietest moment since the last look for garbage.</summary>
    static long least = long.MaxValue;
    /// <summary>When something large was left behind, or 0.</summary>
    static long left;

    /// <summary>
    /// From now on, large blocks of libraries, such as pictures, go back as soon as they are freed. By itself the C library soon puts them
    /// between small ones that stay, and keeps the gaps.
    /// </summary>
    public static void ReturnLargeBlocks()
    {
        if (!OperatingSystem.IsLinux()) return;
        try { _ = SetHeapOption(MemoryMapThreshold, LargeBlock); }
        catch (EntryPointNotFoundException) { } // a C library that does so by itself
    }

    /// <summary>Games without a picture come and go by the hundred, and take that memory again at once.</summary>
    static bool IsWorthIt => Drawing.IsOn;

    /// <summary>Takes a tenth of a second, so it happens behind a loading screen.</summary>
    public static void Release()
    {
        if (!IsWorthIt) return;
        GCSettings.LargeObjectHeapCompactionMode = GCLargeObjectHeapCompactionMode.CompactOnce;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        if (!OperatingSystem.IsLinux()) return;
        try { TrimHeap(0); }
        catch (EntryPointNotFoundException) { } // a C library that trims by itself
    }

    /// <summary>While a song is played, nobody looks at the pictures of the menus.</summary>
    /// <param name="closed">How long ago the menus closed. What was made since then is the play's.</param>
    public static void FoldMenus(TimeSpan closed)
    {
        if (IsWorthIt) Texture.FoldAllUnused(closed);
    }

    /// <summary>Textures and meshes that nobody has any more are finalised now, and freed with the next frame.</summary>
    public static void Finalise()
    {
        if (!IsWorthIt) return;
        GC.Collect();
        GC.WaitForPendingFinalizers();
    }

    /// <summary>
    /// Once the last song has faded away, nobody needs its 25 MB any more. They were there before, so nothing grows, and the collector
    /// wouldn't look for them.
    /// </summary>
    public static void CollectSoon() => left = Stopwatch.GetTimestamp();

    /// <summary>Holds up no frame.</summary>
    static void CollectAside()
    {
        if (IsWorthIt) GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
    }

    /// <summary>
    /// Screens come and go, and by itself the collector lets 200 MB of them gather before it looks at what has lived for a while.
    /// Nothing gathers in a play, which it mustn't disturb.
    /// </summary>
    public static void CollectWhatGathered()
    {
        if (GCSettings.LatencyMode == GCLatencyMode.SustainedLowLatency) return;
        if (IsWorthIt) Texture.FoldUnused(unseen);
        // Pictures and music lie outside the heap, but leave only after a collection.
        var now = GC.GetTotalMemory(false) + Texture.Memory + Music.Memory;
        least = Math.Min(least, now);
        var isDue = left != 0 && Stopwatch.GetElapsedTime(left) > fade;
        if (now - least < MostGrowth && !isDue) return;
        (least, left) = (now, 0);
        CollectAside();
    }

    [LibraryImport("libc", EntryPoint = "mallopt")]
    private static partial int SetHeapOption(int option, int value);

    [LibraryImport("libc", EntryPoint = "malloc_trim")]
    private static partial int TrimHeap(nuint keep);
}
