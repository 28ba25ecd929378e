namespace Quillon.UI.Animation;

public sealed class LoopSettings
{
    [Authored] public bool Enabled;
    [Authored] public LoopMode LoopType;
    /// <summary>−1 is endless.</summary>
    [Authored] public int LoopCount = 1;
}
