/*
 * Turns the chart's records into a list of notes with times in seconds, hit windows and tile
 * borders. Build creates the notes first and then passes the same list through several steps, each
 * of which changes the notes in place. The steps depend on their order: borders between neighbours
 * on a lane feed the borders of chords, and copied sizes overwrite both. The final tile sizes and
 * the beats within holds are calculated last. CreateIntroTap makes single notes apart from that
 * list. The list must be in the order of start beats, since the steps look for neighbours, chords
 * and overlaps by position.
 */
namespace Kestrine.Play.Notes;

/// <summary>
/// Calculates everything about notes that depends only on the chart and the track: when each note is due, how long it can be hit, and how
/// large its tile is.
/// </summary>
sealed class InteractionInfoBuilder(GameConfig gameConfig, DeviceSettings deviceSettings, FeatureFlags featureFlags,
    TrackSplineData trackSplineData, TrackSplineBeatmapData trackSplineBeatmapData, BeatmapInstance beatmapInstance)
{
    TopOfFunnelConfigTemplate Config => gameConfig.TopOfFunnelConfig;

    public List<InteractionInfo> Build()
    {
        List<InteractionInfo> infos = [.. beatmapInstance.InteractionData.Select(Create)];
        if (deviceSettings.Developer.GenerousTapAreas.Value) infos.ForEach(WidenTapArea);
        SetBordersOnLanes(infos);
        MarkCrossingSwitchHolds(infos);
        SetChords(infos);
        CopySizes(infos);

        // DefaultIfEmpty makes the latest start 0 for a chart without notes, where Max alone would
        // throw.
        var latestStart = infos.Select(info => info.StartExecuteTime).DefaultIfEmpty().Max();
        foreach (var info in infos)
        {
            info.VisualSizeInformation = InteractionUtils.GetInteractionVisualSizeInformation(
                info, trackSplineData, trackSplineBeatmapData);
            // With the latest start at 120 s, a note at 30 s gets 0.25. If all notes start at 0,
            // the fraction is 0 instead of a division by zero.
            info.FractionOfSong = latestStart > 0 ? (float)(info.StartExecuteTime / latestStart) : 0;
            info.SetupIntermediateBeatTimes(beatmapInstance.BeatmapTemplate, gameConfig);
        }
        return infos;
    }

    /// <summary>Creates one of the notes on which the player's thumbs rest before the song.</summary>
    public InteractionInfo CreateIntroTap(int id, int lane)
    {
        // Lanes count from 0 here, but from 1 in the chart's data. InteractionInfo.FirstLaneIndex
        // subtracts the 1 again.
        InteractionPoint point = new() { ScreenPosition = new() { x = 0.5f, y = 0.5f }, Lane = lane + 1 };
        InteractionInfo info = new()
        {
            Id = id,
            Data = new()
            {
                InteractionType = InteractionType.Tap, Track = lane + 1, TapInteractionData = new() { InteractionPoint = point },
            },
            InteractionPoints = [point],
            HalfTimeForHit = Config.HitAreaDefaultTime * 0.5f,
            HalfTimeForScoring = Config.HitAreaDefaultTime * 0.5f,
            TimePerBeat = beatmapInstance.BeatIndexToSeconds,
        };

        // This note has no neighbours and doesn't pass through SetChords, so the borders come
        // straight from the default size. Its start time stays 0.
        var size = GetDefaultSize(info);
        info.SquaredBorderWithPreviousBeatOnLane = size.VisualStartTimeInSeconds;
        info.SquaredBorderWithNextBeatOnLane = size.VisualEndTimeInSeconds;
        info.VisualSizeInformation = InteractionUtils.GetInteractionVisualSizeInformation(info, trackSplineData, trackSplineBeatmapData);
        return info;
    }

    InteractionInfo Create(InteractionData record, int id)
    {
        float start = (float)record.GetStartBeatIndex(), end = (float)record.GetEndBeatIndex(),
            secondsPerBeat = beatmapInstance.BeatIndexToSeconds;
        var kind = InteractionUtils.GetInteractionType(record, featureFlags);
        // Half of the default window is scaled by the modifier at the start beat and by the first
        // entry for this kind of note, or 1 if there is none. A default of 0.4 s with modifiers
        // 1.5 and 1 gives 0.3 s on each side.
        var half = Config.HitAreaDefaultTime * 0.5f * beatmapInstance.GetTapAreaModifierForBeatIndex(start)
            * (Config.HitAreaModifierForInteractions.FirstOrDefault(entry => entry.GameInteractionType == kind)?.Value ?? 1);

        return new()
        {
            Id = id,
            Data = record,
            InteractionPoints = record.GetPoints() ?? [],
            InteractionType = kind,
            StartBeatIndex = start,
            EndBeatIndex = end,
            StartExecuteTime = start * secondsPerBeat,
            EndExecuteTime = end * secondsPerBeat,
            TimePerBeat = secondsPerBeat,
            BeatsInHeightModifier = beatmapInstance.GetTimeToTravelBetweenVisibleAndPerfectModifierForBeatIndex(start),
            HalfTimeForHit = half,
            HalfTimeForScoring = half,
        };
    }

    /// <summary>Makes the time window for hits at least as long as a tile needs to pass the perfect line.</summary>
    void WidenTapArea(InteractionInfo info)
    {
        var factor = gameConfig.Gameplay.GenerousTapAreaDefaultSizeMultiplier;
        // A factor of 0 counts as 2. A tile that takes 0.3 s then gives at least 0.3 s on each
        // side. HalfTimeForScoring keeps its value, so only the window for hits grows.
        info.HalfTimeForHit = Math.Max(info.HalfTimeForHit, GetDefaultSize(info).TimeForDefaultHeight * 0.5 * (factor == 0 ? 2 : factor));
    }

    /// <summary>If two tiles would overlap on a lane, sets the border between them to the middle of the overlap.</summary>
    void SetBordersOnLanes(List<InteractionInfo> infos)
    {
        for (var i = 0; i < infos.Count; i++)
        {
            var info = infos[i];
            if (IsSwitchHold(info)) continue;
            // For the last note the search starts at Count, which FindIndex accepts and answers
            // with -1.
            var next = infos.FindIndex(i + 1, other => !IsSwitchHold(other) && other.FirstLaneIndex == info.FirstLaneIndex);
            if (next < 0) continue;
            double end = GetDefaultSize(info).VisualEndTimeInSeconds, start = GetDefaultSize(infos[next]).VisualStartTimeInSeconds;
            // If one tile ends at 2.3 s and the next starts at 2.1 s, both get the border 2.2 s.
            // Without an overlap the borders stay null, and the default size counts.
            if (end > start) info.BorderWithNextBeatOnLane = infos[next].BorderWithPreviousBeatOnLane = start + (end - start) * 0.5;
        }
    }

    void MarkCrossingSwitchHolds(List<InteractionInfo> infos)
    {
        for (var i = 0; i < infos.Count; i++)
        {
            if (!IsSwitchHold(infos[i])) continue;
            // The search stops at the first note that starts after this hold's end, which only
            // works with sorted starts.
            for (var j = i + 1; j < infos.Count && infos[j].StartBeatIndex <= infos[i].EndBeatIndex; j++)
            {
                if (!IsSwitchHold(infos[j]) || !Cross(infos[i].InteractionPoints, infos[j].InteractionPoints)) continue;
                foreach (var info in (InteractionInfo[])[infos[i], infos[j]])
                {
                    info.SwitchHoldOverlapsWithAnother = true;
                    info.BeatIndexAsProgressOfSong = info.StartBeatIndex / infos[^1].StartBeatIndex;
                }
            }
        }
    }

    /// <summary>Whether one of the two paths moves to a lane while the other path is on that lane.</summary>
    static bool Cross(InteractionPoint[] path, InteractionPoint[] other)
    {
        // Only points with about the same offset are compared. If one path goes from lane 1 to 2
        // while the other goes from 2 to 3, they cross. AreTogether is also in the loop's
        // condition, because an offset that is larger by a rounding error would otherwise end the
        // loop too early.
        for (var i = 0; i < path.Length; i++)
            for (var j = 0; j < other.Length && (other[j].BeatOffset <= path[i].BeatOffset || AreTogether(i, j)); j++)
            {
                if (!AreTogether(i, j)) continue;
                if (j + 1 < other.Length && other[j + 1].Lane == path[i].Lane || i + 1 < path.Length && path[i + 1].Lane == other[j].Lane)
                    return true;
            }
        return false;

        bool AreTogether(int i, int j) => InteractionUtils.TimesAreApproximatelyTheSame(path[i].BeatOffset, other[j].BeatOffset);
    }

    /// <summary>Connects the notes that begin on the same beat, and gives their tiles the same size.</summary>
    void SetChords(List<InteractionInfo> infos)
    {
        // A single note is a group of one and still gets its borders. With three notes A, B and C
        // on a beat, B and C refer to A, and A refers to C, the last one linked.
        for (int first = 0, end; first < infos.Count; first = end)
        {
            for (end = first + 1; end < infos.Count && infos[end].StartBeatIndex == infos[first].StartBeatIndex; end++)
            {
                infos[first].AdjacentInteractionId = infos[end].Id;
                infos[end].AdjacentInteractionId = infos[first].Id;
            }
            SetTileBorders(infos[first..end]);
        }
    }

    void SetTileBorders(List<InteractionInfo> chord)
    {
        // The chord's tightest limits apply to all its tiles: the latest front and the earliest
        // end. A missing border becomes an extreme value, so that it never wins.
        var low = chord.Max(
            info => Math.Max(GetDefaultSize(info).VisualStartTimeInSeconds, info.BorderWithPreviousBeatOnLane ?? double.MinValue));
        var high = chord.Min(
            info => Math.Min(GetDefaultSize(info).VisualEndTimeInSeconds, info.BorderWithNextBeatOnLane ?? double.MaxValue));

        foreach (var info in chord)
        {
            var size = GetDefaultSize(info);
            // Half of the spacing, converted from world units to seconds by the tile's speed. Two
            // tiles that meet at a border each give up one half.
            var gap = trackSplineBeatmapData.LaneWidth * Config.InteractionSpacingLaneWidthFraction * 0.5f
                / size.TrackSplineDistancePerSecondWorldUnits;
            // The shorter side counts for both, which keeps the tile centred on its start. With
            // start 10, low 9.8, high 10.1 and gap 0.02, half is 0.08, and a tap reaches from 9.92
            // to 10.08.
            double start = info.StartExecuteTime, half = Math.Min(start - low, high - start) - gap;
            info.SquaredBorderWithPreviousBeatOnLane = start - half;
            // A hold's end is its own and not the chord's: its default end, cut off at the next
            // tile on the lane.
            info.SquaredBorderWithNextBeatOnLane = info.StartBeatIndex == info.EndBeatIndex
                ? start + half
                : Math.Min(size.VisualEndTimeInSeconds, info.BorderWithNextBeatOnLane ?? double.MaxValue);
        }
    }

    static void CopySizes(List<InteractionInfo> infos)
    {
        // Going forwards lets a size pass along a run of notes that each copy the previous one.
        // The second loop goes backwards for the same reason.
        for (var i = 1; i < infos.Count; i++)
            if (infos[i].Data.CopySize == InteractionDataSizeCopyType.Previous) CopySize(infos[i - 1], infos[i]);
        for (var i = infos.Count - 2; i >= 0; i--)
            if (infos[i].Data.CopySize == InteractionDataSizeCopyType.Next) CopySize(infos[i + 1], infos[i]);
    }

    static void CopySize(InteractionInfo from, InteractionInfo to)
    {
        var start = to.StartExecuteTime;
        // Distances are copied, not times: a source at 5 s with borders 4.9 and 5.1 gives a note
        // at 8 s the borders 7.9 and 8.1. A null border in the source makes this one null too.
        to.BorderWithPreviousBeatOnLane = start - (from.StartExecuteTime - from.BorderWithPreviousBeatOnLane);
        // Measured from the source's end, so that the length of a hold isn't copied.
        to.BorderWithNextBeatOnLane = start + (from.BorderWithNextBeatOnLane - from.EndExecuteTime);
        to.SquaredBorderWithPreviousBeatOnLane = start - (from.StartExecuteTime - from.SquaredBorderWithPreviousBeatOnLane);
        to.SquaredBorderWithNextBeatOnLane = start + (from.SquaredBorderWithNextBeatOnLane - from.EndExecuteTime);
    }

    InteractionVisualSizeInformation GetDefaultSize(InteractionInfo info) =>
        InteractionUtils.GetInteractionVisualDefaultSizeInformation(info, trackSplineData, trackSplineBeatmapData);

    bool IsSwitchHold(InteractionInfo info) => info.Data.IsSwitchHoldSanitised(featureFlags);
}
