namespace Quillon.UI.Animation;

public sealed class LoopSettings
{
    [Authored] public bool Enabled;
    [Authored] public LoopMode LoopType;
    /// <summary>The number of loops; −1 for endless ones.</summary>
    [Authored] public int LoopCount = 1;
}
