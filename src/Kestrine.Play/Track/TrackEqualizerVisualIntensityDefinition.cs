namespace Kestrine.Play.Track;

/// <summary>Defines how much of the track's length has equaliser bars when a level of visual intensity is reached.</summary>
public sealed class TrackEqualizerLengthForVisualIntensity
{
    [Authored] public int VisualIntensity = 0;
    [Authored] public float TrackEqualizerLength = 0;
}

/// <summary>
/// Defines how the equaliser bars beside the track depend on the visual intensity: their colours, and how much of the track has bars.
/// </summary>
public sealed class TrackEqualizerVisualIntensityDefinition : VisualIntensityDefinition
{
    /// <summary>The entries are sorted by their level, from low to high. The last one whose level is reached is used.</summary>
    [Authored] TrackEqualizerLengthForVisualIntensity[] equalizerLengthsForVisualIntensity = [];

    /// <summary>Returns null if no entry's level is reached.</summary>
    public float? GetLength(int level)
    {
        float? length = null;
        foreach (var step in equalizerLengthsForVisualIntensity)
            if (level >= step.VisualIntensity) length = step.TrackEqualizerLength;
        return length;
    }
}
