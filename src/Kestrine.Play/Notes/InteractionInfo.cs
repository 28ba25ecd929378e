namespace Kestrine.Play.Notes;

/// <summary>The size of a note's tile, its speed, and the times when it is visible. Times are song times in seconds.</summary>
public struct InteractionVisualSizeInformation
{
    public float VisualWidthInWorldUnits, VisualHeightInWorldUnits;
    public float TrackSplineProgressPerSecond, TrackSplineDistancePerSecondWorldUnits;
    /// <summary>The time at which the tile's front edge reaches the perfect line.</summary>
    public double VisualStartTimeInSeconds;
    public double VisualEndTimeInSeconds;
    public double TimeToTravelFromVisibleToPerfect, TimeToTravelFromPerfectToHidden;
    public double VisualLengthInSeconds;
    public double TimeWhenVisible, TimeWhenHidden;
    public double TimeForDefaultHeight;
}

/// <summary>The data about a note that is known before the song starts.</summary>
public sealed class InteractionInfo
{
    /// <summary>The note's index in the chart. The intro's notes have negative ids.</summary>
    public int Id;
    public InteractionData Data = null!;
    /// <summary>The song times at which the note should be started and ended, in seconds.</summary>
    public double StartExecuteTime, EndExecuteTime;
    public float IntermediateBeatsStartIndex, IntermediateBeatsEndIndex;
    public double HapticBeatsEndIndex;
    public List<double> IntermediateBeatTimes = [];
    public float StartBeatIndex, EndBeatIndex, GroupBeatIndex;
    public InteractionPoint[] InteractionPoints = [];
    public float BeatsInHeightModifier = 1;
    public double HalfTimeForHit, HalfTimeForScoring;
    public GameInteractionType InteractionType;
    public double TimePerBeat;
    /// <summary>
    /// If this tile would overlap with the previous one on its lane, the time at which they meet instead. Otherwise null.
    /// </summary>
    public double? BorderWithPreviousBeatOnLane;
    /// <summary>If this tile would overlap with the next one on its lane, the time at which they meet instead. Otherwise null.</summary>
    public double? BorderWithNextBeatOnLane;
    /// <summary>The earliest time to which the tile may extend.</summary>
    public double SquaredBorderWithPreviousBeatOnLane;
    /// <summary>The latest time to which the tile may extend.</summary>
    public double SquaredBorderWithNextBeatOnLane;
    public float FractionOfSong;
    public bool SwitchHoldOverlapsWithAnother;
    public float BeatIndexAsProgressOfSong;
    public InteractionVisualSizeInformation VisualSizeInformation;
    /// <summary>The id of a note on the same beat, or -1 if there is none.</summary>
    public int AdjacentInteractionId = -1;

    public int FirstLaneIndex => Data.Track - 1;

    public bool IsHold => InteractionType is not (GameInteractionType.Tap or GameInteractionType.Flick);

    /// <summary>Calculates the beats at which a hold scores while it is held.</summary>
    public void SetupIntermediateBeatTimes(BeatmapTemplate? beatmap, GameConfig gameConfig)
    {
        IntermediateBeatTimes.Clear();
        if (!IsHold) return;
        IntermediateBeatsStartIndex = MathF.Floor(StartBeatIndex + 1);
        switch (InteractionType)
        {
            case GameInteractionType.Hold:
                IntermediateBeatsEndIndex = MathF.Floor(EndBeatIndex);
                HapticBeatsEndIndex = EndBeatIndex;
                break;
            case GameInteractionType.HoldFlick:
                // The last beat belongs to the swipe.
                IntermediateBeatsEndIndex = MathF.Floor(EndBeatIndex - 1);
                HapticBeatsEndIndex = IntermediateBeatsEndIndex;
                break;
            default:
                HapticBeatsEndIndex = EndBeatIndex;
                IntermediateBeatsEndIndex = EndBeatIndex;
                IntermediateBeatTimes.AddRange(HoldBeats.GenerateSwitchHoldIntermediateBeatScoringTimes(
                    IntermediateBeatsStartIndex, IntermediateBeatsEndIndex, TimePerBeat,
                    InteractionUtils.GetBeatmapHoldScoringBeatType(beatmap?.Song, gameConfig)));
                return;
        }

        for (var beat = IntermediateBeatsStartIndex; beat <= IntermediateBeatsEndIndex; beat++)
            IntermediateBeatTimes.Add(TimePerBeat * beat);
    }

    /// <summary>
    /// Adds the times at which this note scores. The note has to be updated at each of them, even if several lie within one frame.
    /// </summary>
    public void AddScoringTimes(List<double>? times)
    {
        if (times == null) return;
        times.Add(StartExecuteTime);
        if (!IsHold) return;
        times.AddRange(IntermediateBeatTimes);
        times.Add(EndExecuteTime);
    }

    public static float RoundBeatToWhole(float beat) => MathF.Floor(beat + float.Epsilon);
    public static bool TestIsWholeBeat(float beat) => MathF.Abs(beat - RoundBeatToWhole(beat)) < float.Epsilon;
    public static bool TestBeatTimesAreTheSame(float a, float b) => MathF.Abs(a - b) < float.Epsilon;
    public static bool TestSongTimesAreTheSame(double a, double b) => Math.Abs(a - b) < double.Epsilon;
    public static bool TestBeatIsAhead(float a, float b) => a - b > float.Epsilon;
}
