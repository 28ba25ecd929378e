namespace Kestrine.Play.Track;

/// <summary>How far along the track the bars show, from a level of visual intensity on.</summary>
public sealed class TrackEqualizerLengthForVisualIntensity
{
    [Authored] public int VisualIntensity = 0;
    [Authored] public float TrackEqualizerLength = 0;
}

/// <summary>How the visual intensity changes the bars beside the track: their colours, and how many there are.</summary>
public sealed class TrackEqualizerVisualIntensityDefinition : VisualIntensityDefinition
{
    /// <summary>In rising order: the last one that applies counts.</summary>
    [Authored] TrackEqualizerLengthForVisualIntensity[] equalizerLengthsForVisualIntensity = [];

    /// <summary>None for a level below all of them.</summary>
    public float? GetLength(int level)
    {
        float? length = null;
        foreach (var step in equalizerLengthsForVisualIntensity)
            if (level >= step.VisualIntensity) length = step.TrackEqualizerLength;
        return length;
    }
}
