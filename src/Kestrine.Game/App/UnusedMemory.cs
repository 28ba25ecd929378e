using System.Diagnostics;
using System.Runtime;
using Vantor.Sound;

namespace Kestrine.Game.App;

/// <summary>Releases memory that a play or the menus have used.</summary>
public static class UnusedMemory
{
    const long MostGrowth = 12 << 20;
    static readonly TimeSpan fade = TimeSpan.FromSeconds(2), unseen = TimeSpan.FromSeconds(20), undrawn = TimeSpan.FromMinutes(1);

    /// <summary>The least memory that was in use at any time since the last collection.</summary>
    static long least = long.MaxValue;
    /// <summary>The time stamp at which something large became unused, or 0.</summary>
    static long left;
    static bool isPlaying;

    /// <summary>
    /// Whether releasing memory is worth the time. In runs without drawing, it isn't: hundreds of games may run one after another, and each
    /// needs the memory again at once.
    /// </summary>
    static bool IsWorthIt => Drawing.IsOn && SystemHeap.GivesBack;

    /// <summary>Returns unused memory to the system. Takes a tenth of a second, so it happens behind a loading screen.</summary>
    public static void Release()
    {
        if (!IsWorthIt) return;
        GCSettings.LargeObjectHeapCompactionMode = GCLargeObjectHeapCompactionMode.CompactOnce;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        SystemHeap.Trim();
    }

    /// <summary>Called after the menus have closed. From then on, meshes keep their capacity, so that a play allocates nothing.</summary>
    public static void LeaveMenus()
    {
        isPlaying = true;
        Graphic.ForgetHidden();
        ForgetSpareRoom();
    }

    /// <summary>Frees capacity that meshes no longer use, or that was only reserved for them.</summary>
    static void ForgetSpareRoom()
    {
        CanvasRenderer.ForgetSpareRoom();
        VertexList.ForgetSpares();
        IndexList.ForgetSpares();
    }

    /// <summary>
    /// Compresses the menus' textures and frees their shaders, since the menus are hidden while a song is played. Textures and shaders of
    /// the song are kept, even if they first appear near its end.
    /// </summary>
    /// <param name="closed">How long ago the menus closed. Whatever was created since then is kept.</param>
    public static void BeginPlay(TimeSpan closed)
    {
        if (!IsWorthIt) return;
        // Shaders are freed first: compressing the textures takes so long that the play's shaders could count as unused afterwards.
        Shader.FreeUnused(closed);
        Texture.FoldAllUnused(closed);
    }

    /// <summary>Frees the meshes' spare capacity. Otherwise the menus would use the play's arrays, which are too large.</summary>
    public static void EndPlay()
    {
        isPlaying = false;
        ForgetSpareRoom();
    }

    /// <summary>Finalises textures and meshes that are no longer referenced. They are freed with the next frame.</summary>
    public static void Finalise()
    {
        if (!IsWorthIt) return;
        GC.Collect();
        GC.WaitForPendingFinalizers();
    }

    /// <summary>
    /// Requests a garbage collection, which follows as soon as the last song has faded out. Otherwise its 25 MB would stay in memory, since
    /// the collector doesn't run by itself until memory grows.
    /// </summary>
    public static void CollectSoon() => left = Stopwatch.GetTimestamp();

    /// <summary>Collects garbage in the background, without delaying a frame.</summary>
    static void CollectAside()
    {
        if (IsWorthIt) GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
    }

    /// <summary>
    /// Collects garbage when memory has grown, since the runtime would let 200 MB of closed screens accumulate. Does nothing while a song
    /// is played, which mustn't be disturbed.
    /// </summary>
    public static void CollectWhatGathered()
    {
        if (GCSettings.LatencyMode == GCLatencyMode.SustainedLowLatency) return;

        if (IsWorthIt && !isPlaying)
        {
            Texture.FoldUnused(unseen);
            Shader.FreeUnused(undrawn);
        }

        // Textures and music are outside the managed heap, but are counted, too, since only a collection frees them.
        var now = GC.GetTotalMemory(false) + Texture.Memory + Music.Memory;
        least = Math.Min(least, now);
        var isDue = left != 0 && Stopwatch.GetElapsedTime(left) > fade;
        if (now - least < MostGrowth && !isDue) return;

        least = now;
        left = 0;
        if (!isPlaying) ForgetSpareRoom();
        CollectAside();
    }
}
