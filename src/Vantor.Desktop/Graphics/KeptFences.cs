using Silk.NET.OpenGL;

namespace Vantor.Desktop.Graphics;

/// <summary>
/// Keeps the fences of recent pictures alive, to avoid a crash in Mesa's software renderer llvmpipe. It considers a picture finished a
/// moment before the last of its threads releases the picture's fence. If the fence is freed in that moment, the thread writes into freed
/// memory.
/// </summary>
sealed class KeptFences(GL gl)
{
    /// <summary>How many pictures llvmpipe has in work at most.</summary>
    const int Most = 64;

    readonly nint[] kept = new nint[Most];
    int next;

    /// <summary>
    /// Keeps the fence of the last drawing. This ends the picture for the driver, so the next drawing should have another target.
    /// </summary>
    public void Add()
    {
        ref var place = ref kept[next++ % Most];
        if (place != 0) gl.DeleteSync(place);
        place = gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None);
    }
}
