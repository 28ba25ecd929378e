namespace Kestrine.Play.Lanes;

/// <summary>Lays out a track for what the camera sees, and says how fast notes run along it.</summary>
public interface ITrackCreator
{
    void PopulateTrackSplineData(TrackSplineData trackSplineData);
    float InteractionVisualAreaHeightToWidthRatio { get; }
    TrackGenerationTimingType TimingType { get; }
    float TimeForInteractionToTravelFromVisibleToPerfect { get; }
    float NumberOfBeatsBetweenVisibleAndPerfect { get; }
    /// <summary>In world units a second.</summary>
    float SpeedOfMovement { get; }
}
