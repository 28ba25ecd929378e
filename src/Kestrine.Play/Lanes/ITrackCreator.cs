namespace Kestrine.Play.Lanes;

/// <summary>Creates a track that fits the camera's view, and determines how fast notes move along it.</summary>
public interface ITrackCreator
{
    void PopulateTrackSplineData(TrackSplineData trackSplineData);
    float InteractionVisualAreaHeightToWidthRatio { get; }
    TrackGenerationTimingType TimingType { get; }
    float TimeForInteractionToTravelFromVisibleToPerfect { get; }
    float NumberOfBeatsBetweenVisibleAndPerfect { get; }
    /// <summary>The speed of the notes, in world units per second.</summary>
    float SpeedOfMovement { get; }
}
