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
    /// Whether releasing memory is worth the time. Games that aren't drawn run by the hundred, and need it again at once.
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

    /// <summary>
    /// Called once the menus have closed. From here on, meshes keep whatever room they get, so that a play allocates nothing.
    /// </summary>
    public static void LeaveMenus()
    {
        isPlaying = true;
        Graphic.ForgetHidden();
        ForgetSpareRoom();
    }

    /// <summary>Frees the spare capacity that meshes needed once, or that was reserved for them.</summary>
    static void ForgetSpareRoom()
    {
        CanvasRenderer.ForgetSpareRoom();
        VertexList.ForgetSpares();
        IndexList.ForgetSpares();
    }

    /// <summary>
    /// Compresses the menus' textures and frees their shaders, which aren't seen while a song is played. Those of the song stay, even if
    /// they are drawn late or never.
    /// </summary>
    /// <param name="closed">How long ago the menus closed. What was made since then is the play's.</param>
    public static void BeginPlay(TimeSpan closed)
    {
        if (!IsWorthIt) return;
        // Shaders first: textures take some time, after which the play's own shaders would count as unused.
        Shader.FreeUnused(closed);
        Texture.FoldAllUnused(closed);
    }

    /// <summary>Frees the meshes' spare capacity, so that the menus get arrays that fit them, rather than the play's.</summary>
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
    /// Requests a collection for when the last song has faded out, and its 25 MB are unused. Memory doesn't grow meanwhile, so the
    /// collector wouldn't run by itself.
    /// </summary>
    public static void CollectSoon() => left = Stopwatch.GetTimestamp();

    /// <summary>Collects garbage in the background, without delaying a frame.</summary>
    static void CollectAside()
    {
        if (IsWorthIt) GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
    }

    /// <summary>
    /// Collects garbage after some growth: by itself, the collector would let 200 MB of closed screens gather. Not during a play, which
    /// mustn't be disturbed, and in which nothing gathers.
    /// </summary>
    public static void CollectWhatGathered()
    {
        if (GCSettings.LatencyMode == GCLatencyMode.SustainedLowLatency) return;

        if (IsWorthIt && !isPlaying)
        {
            Texture.FoldUnused(unseen);
            Shader.FreeUnused(undrawn);
        }

        // Pictures and music lie outside the heap, but leave only after a collection.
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
