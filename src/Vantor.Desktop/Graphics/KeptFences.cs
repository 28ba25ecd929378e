using Silk.NET.OpenGL;

namespace Vantor.Desktop.Graphics;

/// <summary>
/// Mesa's llvmpipe, which draws by the processor, counts a picture as finished a moment before the last of its threads lets go of the
/// picture's fence, and may free the fence in that moment: the thread then writes into memory that belongs to somebody else. A fence that is
/// held here outlives that.
/// </summary>
sealed class KeptFences(GL gl)
{
    /// <summary>As many pictures as that driver has in work at most.</summary>
    const int Most = 64;

    readonly nint[] kept = new nint[Most];
    int next;

    /// <summary>Holds that of what was drawn last. It ends the picture, so the next should have another target.</summary>
    public void Add()
    {
        ref var kept = ref this.kept[next++ % Most];
        if (kept != 0) gl.DeleteSync(kept);
        kept = gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None);
    }
}
