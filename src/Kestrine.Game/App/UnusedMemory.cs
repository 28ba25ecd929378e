using System.Diagnostics;
using System.Runtime;
using Vantor.Sound;

namespace Kestrine.Game.App;

/// <summary>Gives back to the system what a play or the menus held.</summary>
public static class UnusedMemory
{
    const long MostGrowth = 12 << 20;
    static readonly TimeSpan fade = TimeSpan.FromSeconds(2), unseen = TimeSpan.FromSeconds(20), undrawn = TimeSpan.FromMinutes(1);

    /// <summary>What was in use at the quietest moment since the last look for garbage.</summary>
    static long least = long.MaxValue;
    /// <summary>When something large was left behind, or 0.</summary>
    static long left;
    static bool isPlaying;

    /// <summary>Games without a picture come and go by the hundred, and take that memory again at once.</summary>
    static bool IsWorthIt => Drawing.IsOn && SystemHeap.GivesBack;

    /// <summary>Takes a tenth of a second, so it happens behind a loading screen.</summary>
    public static void Release()
    {
        if (!IsWorthIt) return;
        GCSettings.LargeObjectHeapCompactionMode = GCLargeObjectHeapCompactionMode.CompactOnce;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        SystemHeap.Trim();
    }

    /// <summary>From here on, meshes keep whatever room they get, so that a play allocates nothing.</summary>
    public static void LeaveMenus()
    {
        isPlaying = true;
        Graphic.ForgetHidden();
        ForgetSpareRoom();
    }

    /// <summary>Room that meshes needed once, or that was laid in for them.</summary>
    static void ForgetSpareRoom()
    {
        CanvasRenderer.ForgetSpareRoom();
        VertexList.ForgetSpares();
        IndexList.ForgetSpares();
    }

    /// <summary>
    /// While a song is played, nobody looks at the pictures of the menus. What the song needs stays, even if it is drawn late or never.
    /// </summary>
    /// <param name="closed">How long ago the menus closed. What was made since then is the play's.</param>
    public static void BeginPlay(TimeSpan closed)
    {
        if (!IsWorthIt) return;
        // First what takes no time, or the play's own would count as unused.
        Shader.FreeUnused(closed);
        Texture.FoldAllUnused(closed);
    }

    /// <summary>The menus are built anew in arrays that fit them, rather than in the play's.</summary>
    public static void EndPlay()
    {
        isPlaying = false;
        ForgetSpareRoom();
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
        (least, left) = (now, 0);
        if (!isPlaying) ForgetSpareRoom();
        CollectAside();
    }
}
