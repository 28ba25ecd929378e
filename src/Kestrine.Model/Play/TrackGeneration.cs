/*
 * Describes the layout of tracks and the travel of notes on them, along with positions on a track
 * and its skins. TrackGenerationTemplate places the start, the end and the perfect point relative
 * to the screen, and has a field for each way of timing the travel.
 */
namespace Kestrine.Model.Play;

public enum TrackGenerationTimingType : byte { TimeForTravel, BeatsPerHeight, SpeedForTravel }

[Record]
public partial class TrackGenerationTemplate : TesselItem
{
    [F(1)] public AnimationCurveTO? Curve;
    [F(2)] public float ScreenHeightPercentageAtStart;
    [F(3)] public float ScreenWidthPercentageAtStart;
    [F(4)] public float ScreenHeightPercentageOfEndPoint;
    [F(5)] public float ScreenWidthPercentageOfEndPoint;
    [F(6)] public float ScreenHeightPercentageOfPerfect;
    [F(7)] public int NumTrackDivisions;
    [F(8)] public string Name;
    [F(10)] public float InteractionVisualAreaHeightToWidthRatio;
    [F(11)] public float FadeStartProgress;
    [F(12)] public float FadeEndProgress;
    /// <summary>
    /// Its three values correspond to the three fields below, in the same order: TimeForTravel to
    /// TimeToPerfect, BeatsPerHeight to its namesake, and SpeedForTravel to SpeedOfMovement.
    /// </summary>
    [F(13)] public TrackGenerationTimingType TimingType;
    [F(14)] public float TimeToPerfect;
    [F(15)] public float BeatsPerHeight;
    [F(16)] public float SpeedOfMovement;
}

[Record]
public partial class TrackPositionEntry : TesselItem
{
    [F(1)] public float BeatIndex;
    [F(2)] public Vec2? Position;
    [F(3)] public bool ShowWarning;
    /// <summary>
    /// Starts at 2 while ShowWarning starts as false, so a duration alone doesn't mean that there
    /// is a warning.
    /// </summary>
    [F(4)] public float WarningDuration = 2.0f;
}

[Record]
public partial class TrackSkinSetTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3), Unread] public partial Translation? titleLoc { get; set; }
    [F(4), Unread] public int sortOrder;
    [F(5), Unread] public int setColour;
}

[Record]
public partial class TrackSkinSettings : TesselItem
{
    [F(1), Unread] public bool MustHaveAGenreSet;
}
