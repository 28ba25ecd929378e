/*
 * Walks the notes in track order and sorts them into interactions, stars and visual impacts, using
 * MidiValueConverter to interpret note numbers and velocities. Interactions and impacts are
 * grouped by start beat, and a switch hold gathers several notes into one interaction. Copy
 * commands are applied only after the walk, when all interactions exist. Mistakes in the track are
 * added to the shared result and the walk goes on, so one run can report several.
 */
namespace Kestrine.Rules.Authoring;

/// <summary>Turns the notes and settings of a note track into a chart.</summary>
public sealed class InteractionsBuilder(MidiValueConverter values)
{
    public BeatmapInteractionsTemplate Generate(
        IReadOnlyList<MidiNoteData> notes, IReadOnlyList<MidiCCData> continuousControllers, MidiBuildResult result)
    {
        // Holds note number, start and end, but not velocity: of two notes that differ only in
        // velocity, the second is dropped once the first has been handled.
        var seen = new HashSet<(int, float, float)>();
        var consumed = new HashSet<MidiNoteData>(); // notes that are part of a switch hold
        // Groups keep the order in which their beats first appear, not numerical order. Notes at
        // beats 1, 2 and 1 come out as 1, 1, 2.
        var interactions = new OrderedDictionary<float, List<InteractionData>>();
        var visualImpacts = new OrderedDictionary<float, List<int>>();
        var stars = new List<BeatmapStar>();

        for (var i = 0; i < notes.Count; i++)
        {
            var note = notes[i];
            var key = (note.NoteId, note.StartBeat, note.EndBeat);
            if (seen.Contains(key)) continue;

            if (values.IsRhythmNote(note.NoteId) && !consumed.Contains(note))
            {
                var path = new List<MidiNoteData>();
                // Only a switch hold fills the path; for other notes it stays empty and consumes
                // nothing. If the end is missing, nothing is consumed either, so later points of
                // the same hold are tried as starts of their own and each reports its own error.
                if (values.IsSwitchHoldStart(note.Velocity) && !FindPath(notes, i, path))
                {
                    result.AddError(FormattableString.Invariant($"The switch hold at beat {note.StartBeat} has no end"));
                    continue;
                }
                // Later points of the hold must not become interactions of their own when the loop
                // reaches them.
                consumed.UnionWith(path);
                if (values.IsStar(note.Velocity)) stars.Add(new BeatmapStar { BeatIndex = note.StartBeat });
                At(interactions, note.StartBeat).Add(CreateInteraction(note, path, result));
            }
            // Tested apart from the lanes, so a note above the impact offset counts here even if a
            // switch hold has consumed it.
            if (values.IsVisualImpact(note.NoteId)) At(visualImpacts, note.StartBeat).Add(note.NoteId);
            seen.Add(key);
        }

        return new BeatmapInteractionsTemplate
        {
            NumBeatsInHeightModifiers = GetBeatsPerScreen(continuousControllers),
            MaxHitTimeOffsetMultipliers = GetMaxTimeHitOffset(continuousControllers),
            InteractionData = SetInteractionsCopySize(notes, interactions, result),
            Stars = [.. stars],
            VisualImpacts = CreateVisualImpacts(visualImpacts, result),
        };
    }

    /// <summary>
    /// Collects the notes of a switch hold, from its start to the first end of the same family. Returns false if there is no such end.
    /// </summary>
    bool FindPath(IReadOnlyList<MidiNoteData> notes, int start, List<MidiNoteData> path)
    {
        // The start's velocity names the family. With velocities 90, 95, 90, 101 the path takes
        // the first, third and fourth notes, since 95 starts the other family and 101 ends this
        // one.
        var family = notes[start].Velocity;
        path.Add(notes[start]);
        for (var i = start + 1; i < notes.Count; i++)
        {
            var ends = values.IsSwitchHoldEnd(family, notes[i].Velocity);
            // An end is added before the search stops, so the last note of a complete path is its
            // end. CreateInteraction reads the flick from it.
            if (ends || values.IsSwitchHoldStart(family, notes[i].Velocity)) path.Add(notes[i]);
            if (ends) return true;
        }
        return false;
    }

    /// <summary>
    /// The note must lie on a lane, or GetLaneNumber throws. The path matters only for a switch
    /// hold.
    /// </summary>
    InteractionData CreateInteraction(MidiNoteData note, List<MidiNoteData> path, MidiBuildResult result)
    {
        var lane = values.GetLaneNumber(note.NoteId);
        var type = GetInteractionType(note.StartBeat, note.EndBeat, note.Velocity);
        var interaction = new InteractionData { InteractionType = type, Track = lane };

        switch (type)
        {
            case InteractionType.Tap:
                interaction.TapInteractionData = GetTapInteractionData(note.StartBeat, note.Velocity, lane);
                break;
            case InteractionType.Drag:
                interaction.DragInteractionData = GetDragInteractionData(note.StartBeat, note.EndBeat, note.Velocity, lane);
                break;
            default:
                // A path is matched by velocity alone, so it can contain notes that lie on no
                // lane. They are reported and left out of the points, because GetLaneNumber would
                // throw on them.
                foreach (var stray in path.Where(point => !values.IsRhythmNote(point.NoteId)))
                    result.AddError(FormattableString.Invariant(
                        $"Note {stray.NoteId} at beat {stray.StartBeat} is part of a switch hold but lies on no lane"));
                var points = path.Where(point => values.IsRhythmNote(point.NoteId))
                    .Select(point => Point(point.StartBeat, values.GetLaneNumber(point.NoteId)));
                // The flick comes from the unfiltered path, so it is kept even if the end itself
                // lies on no lane.
                interaction.SwitchHoldInteractionData = GetSwitchHoldInteractionData(
                    [.. points], values.GetSwitchHoldFlickDirectionFromVelocity(path[^1].Velocity));
                break;
        }
        return interaction;
    }

    /// <summary>
    /// Length is tested first, so a long note is a drag whatever its velocity. From beat 4 to 4.5
    /// is exactly the tap length and still a tap; from 4 to 4.75 is a drag.
    /// </summary>
    public InteractionType GetInteractionType(float startBeatIndex, float endBeatIndex, int startBeatVelocity) =>
        endBeatIndex - startBeatIndex > MidiValueConverter.TapLength ? InteractionType.Drag
        : values.IsSwitchHoldStart(startBeatVelocity) ? InteractionType.SwitchHold
        : InteractionType.Tap;

    public TapInteractionData GetTapInteractionData(float startBeatIndex, int velocity, int lane) =>
        new() { InteractionPoint = Point(startBeatIndex, lane), FlickDirection = values.GetFlickDirection(velocity) };

    /// <summary>
    /// Both points share a lane: a drag is held in place, and only a switch hold can change lanes.
    /// </summary>
    public DragInteractionData GetDragInteractionData(float startBeatIndex, float endBeatIndex, int velocity, int lane) =>
        new()
        {
            InteractionPoints = [Point(startBeatIndex, lane), Point(endBeatIndex, lane)],
            FlickDirection = values.GetFlickDirection(velocity),
        };

    public SwitchHoldInteractionData GetSwitchHoldInteractionData(InteractionPoint[] points, FlickDirection flickDirection) =>
        new() { InteractionPoints = points, FlickDirection = flickDirection };

    /// <summary>
    /// The parser has already divided the value by 100, so 150 in the track arrives here as a
    /// multiplier of 1.5.
    /// </summary>
    public BeatmapNumBeatsInHeightMultiplier[] GetBeatsPerScreen(IEnumerable<MidiCCData> continuousControllers) =>
        [.. continuousControllers.Where(c => values.IsBeatPerScreenModifier(c.Channel))
            .Select(c => new BeatmapNumBeatsInHeightMultiplier { BeatIndex = c.StartBeat, Multiplier = c.Value })];

    public BeatmapMaxHitTimeOffsetMultiplier[] GetMaxTimeHitOffset(IEnumerable<MidiCCData> continuousControllers) =>
        [.. continuousControllers.Where(c => values.IsMaxHitTimeOffsetMultiplier(c.Channel))
            .Select(c => new BeatmapMaxHitTimeOffsetMultiplier { BeatIndex = c.StartBeat, Multiplier = c.Value })];

    /// <summary>
    /// Makes interactions copy the size of a neighbour if a copy command is on the same beat. Returns all interactions in one list.
    /// </summary>
    public InteractionData[] SetInteractionsCopySize(
        IEnumerable<MidiNoteData> notes, OrderedDictionary<float, List<InteractionData>> interactionDataItems, MidiBuildResult result)
    {
        // The command must have exactly the start beat of the notes it affects. It applies to
        // every interaction on that beat, and if two commands share a beat, the later one wins.
        foreach (var note in notes.Where(n => values.IsCopyTypeCommand(n.NoteId)))
        {
            var copy = values.GetInteractionDataSizeCopyType(note.NoteId);
            if (interactionDataItems.TryGetValue(note.StartBeat, out var together))
                foreach (var interaction in together) interaction.CopySize = copy;
            else
                result.AddError(FormattableString.Invariant($"No matching note at beat {note.StartBeat} for copy type {copy}"));
        }
        return [.. interactionDataItems.Values.SelectMany(group => group)];
    }

    /// <summary>
    /// A row without a configured impact is reported and skipped, but its beat stays in the list,
    /// possibly with no impacts. Without a game configuration, every row is reported.
    /// </summary>
    public BeatmapVisualImpactBeatTemplate[] CreateVisualImpacts(
        OrderedDictionary<float, List<int>> visualImpactData, MidiBuildResult result)
    {
        var beats = new List<BeatmapVisualImpactBeatTemplate>();
        foreach (var (beat, rows) in visualImpactData)
        {
            var impacts = new List<BeatmapVisualImpactTemplate>();
            foreach (var row in rows)
            {
                if (values.GetVisualImpact(row) is { } impact) impacts.Add(impact);
                else result.AddError(FormattableString.Invariant($"No visual impact is configured for note {row} at beat {beat}"));
            }
            beats.Add(new BeatmapVisualImpactBeatTemplate { BeatIndex = beat, Impacts = [.. impacts] });
        }
        return [.. beats];
    }

    static InteractionPoint Point(float beat, int lane) => new() { BeatOffset = beat, Lane = lane };

    /// <summary>
    /// Returns the group of a beat, and stores a new one first if there is none, so that what the
    /// caller adds ends up in the dictionary.
    /// </summary>
    static List<T> At<T>(OrderedDictionary<float, List<T>> groups, float beat)
    {
        if (!groups.TryGetValue(beat, out var group)) groups[beat] = group = [];
        return group;
    }
}
