namespace Kestrine.Play.Notes;

/// <summary>How large a note's tile is, how fast it runs, and when it is seen. Times are song times in seconds.</summary>
public struct InteractionVisualSizeInformation
{
    public float VisualWidthInWorldUnits, VisualHeightInWorldUnits;
    public float TrackSplineProgressPerSecond, TrackSplineDistancePerSecondWorldUnits;
    /// <summary>When the tile's leading edge reaches the perfect line.</summary>
    public double VisualStartTimeInSeconds;
    public double VisualEndTimeInSeconds;
    public double TimeToTravelFromVisibleToPerfect, TimeToTravelFromPerfectToHidden;
    public double VisualLengthInSeconds;
    public double TimeWhenVisible, TimeWhenHidden;
    public double TimeForDefaultHeight;
}

/// <summary>What is known of a note before the song starts.</summary>
public sealed class InteractionInfo
{
    /// <summary>From 0 in the chart's order; the intro's notes have negative ones.</summary>
    public int Id;
    public InteractionData Data = null!;
    /// <summary>Perfect times in seconds.</summary>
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
    /// <summary>Half way to the neighbour whose tile would overlap.</summary>
    public double? BorderWithPreviousBeatOnLane, BorderWithNextBeatOnLane;
    /// <summary>How far the tile may reach.</summary>
    public double SquaredBorderWithPreviousBeatOnLane, SquaredBorderWithNextBeatOnLane;
    public float FractionOfSong;
    public bool SwitchHoldOverlapsWithAnother;
    public float BeatIndexAsProgressOfSong;
    public InteractionVisualSizeInformation VisualSizeInformation;
    /// <summary>A note on the same beat, -1 for none.</summary>
    public int AdjacentInteractionId = -1;

    public int FirstLaneIndex => Data.Track - 1;

    public bool IsHold => InteractionType is not (GameInteractionType.Tap or GameInteractionType.Flick);

    /// <summary>Works out the beats on which a hold scores while it is held.</summary>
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
                // The last beat is the flick's.
                HapticBeatsEndIndex = IntermediateBeatsEndIndex = MathF.Floor(EndBeatIndex - 1);
                break;
            default:
                HapticBeatsEndIndex = IntermediateBeatsEndIndex = EndBeatIndex;
                IntermediateBeatTimes.AddRange(HoldBeats.GenerateSwitchHoldIntermediateBeatScoringTimes(
                    IntermediateBeatsStartIndex, IntermediateBeatsEndIndex, TimePerBeat,
                    InteractionUtils.GetBeatmapHoldScoringBeatType(beatmap?.Song, gameConfig)));
                return;
        }

        for (var beat = IntermediateBeatsStartIndex; beat <= IntermediateBeatsEndIndex; beat++)
            IntermediateBeatTimes.Add(TimePerBeat * beat);
    }

    /// <summary>The moments at which this note has to be looked at, however long a frame takes.</summary>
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
