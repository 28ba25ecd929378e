/*
 * Holds colour gradients in two forms that differ in how a colour is stored: GradientTO has it as
 * a string, CompactGradientTO as an int. In both, alpha and colour keys are separate lists with
 * their own times.
 */
namespace Kestrine.Model.Cosmetics;

/// <summary>
/// Blend is 0, so it applies to a gradient whose mode was not set.
/// </summary>
public enum GradientMode : byte { Blend, Fixed }

/// <summary>A colour gradient, whose keys have positions from 0 to 1.</summary>
[Record]
public partial class GradientTO : TesselItem
{
    [F(1)] public GradientMode Mode;
    [F(2)] public GradientAlphaKeyTO[] AlphaKeys;
    [F(3)] public GradientColorKeyTO[] ColorKeys;
}

[Record]
public partial class GradientAlphaKeyTO : TesselItem
{
    [F(1)] public float Alpha;
    [F(2)] public float Time;
}

[Record]
public partial class GradientColorKeyTO : TesselItem
{
    /// <summary>
    /// Equals compares this text exactly, so "ff" and "FF" make two gradients differ.
    /// </summary>
    [F(1)] public string Color;
    [F(2)] public float Time;
}

[Record]
public partial class CompactGradientTO : TesselItem
{
    [F(1)] public GradientMode mode;
    [F(2)] public CompactGradientAlphaKeyTO[] alphaKeys;
    [F(3)] public CompactGradientColorKeyTO[] colorKeys;
}

[Record]
public partial class CompactGradientAlphaKeyTO : TesselItem
{
    [F(1)] public float alpha;
    [F(2)] public float time;
}

[Record]
public partial class CompactGradientColorKeyTO : TesselItem
{
    [F(1)] public int color;
    [F(2)] public float time;
}
