using Kestrine.Model.Scaling;

namespace Kestrine.Game.Configuration;

/// <summary>One density at which the picture can be drawn, in dots per inch.</summary>
/// <param name="Default">Whether this is the density that the quality level prefers.</param>
public readonly record struct KestrineDPIOption(float DPI, bool Default);

/// <summary>Calculates the render resolution for machines that are too slow for their screen's full resolution.</summary>
public static class RenderResolution
{
    // Fractions of the screen's own density.
    const float MIN_REAL_DPI_FRACTION = 0.4f, DPI_ADJUSTMENT_FRACTION = 0.2f, DPI_FRACTION_TO_IGNORE = 0.05f;
    const float SmallestScale = 0.333f;

    /// <summary>Returns the scale that lowers a screen's density to the preferred one. Returns 1 if the density isn't higher.</summary>
    public static float GetDpiScale(ResolutionScalingModule module, float dpi) =>
        module.preferredDpi > 0 && dpi > module.preferredDpi ? Math.Max(module.preferredDpi / dpi, SmallestScale) : 1;

    /// <summary>Returns the quality level's own scale, which may be above 1.</summary>
    public static float GetOwnScale(ResolutionScalingModule module) => module.scale > 0 ? module.scale : 1;

    /// <summary>Returns the scale before it is limited by the largest width and height.</summary>
    public static float GetWantedScale(ResolutionScalingModule module, float dpi) =>
        GetDpiScale(module, dpi) is < 1 and var limit ? Math.Min(GetOwnScale(module), limit) : GetOwnScale(module);

    /// <summary>Returns the render resolution as a fraction of the window's size.</summary>
    public static float GetScale(ResolutionScalingModule module, float dpi, float width, float height)
    {
        var scale = GetWantedScale(module, dpi);
        if (module.maxWidth > 0) scale = Math.Min(scale, module.maxWidth / width);
        if (module.maxHeight > 0) scale = Math.Min(scale, module.maxHeight / height);
        return scale;
    }

    /// <summary>Returns evenly spaced densities between the lowest and the screen's own. The target density is one of them.</summary>
    /// <param name="target">The preferred density. 0 for the screen's own.</param>
    public static List<KestrineDPIOption> GetDpiOptions(float target, float screen)
    {
        float least = MIN_REAL_DPI_FRACTION * screen, step = DPI_ADJUSTMENT_FRACTION * screen, near = DPI_FRACTION_TO_IGNORE * screen;
        float NotAbove(float dpi) => screen - dpi <= near ? screen : dpi;
        float NotBelow(float dpi) => dpi - least <= near ? least : dpi;
        List<KestrineDPIOption> options = [new(target <= 0 ? screen : NotAbove(Math.Clamp(target, least, screen)), Default: true)];
        while (options[^1].DPI < screen) options.Add(new(NotAbove(options[^1].DPI + step), Default: false));
        while (options[0].DPI > least) options.Insert(0, new(NotBelow(options[0].DPI - step), Default: false));
        return options;
    }

    /// <param name="wanted">The density that a developer has chosen. Null for the default.</param>
    public static KestrineDPIOption Choose(List<KestrineDPIOption> options, float? wanted, float screen)
    {
        if (wanted is not { } dpi) return options.Find(static option => option.Default);
        var target = dpi > 0 ? dpi : screen;
        return options.MinBy(option => Math.Abs(option.DPI - target));
    }
}
