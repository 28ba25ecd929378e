/*
 * Builds a new beatmap from the main data of an existing one and fills its chart. Begin must
 * succeed before a note is added, and Finalize hands the beatmap over and detaches it, so another
 * chart needs another Begin. The public methods for notes all end in the private AddInteraction,
 * which keeps the chart sorted by starting beat.
 */
using Kestrine.Rules.Authoring;

namespace Kestrine.Automation.Plays;

/// <summary>Writes a chart note by note, for one of the player's songs. The song's own chart stays unchanged, for later plays.</summary>
public sealed class TemporaryBeatmapCreator
{
    const string Channel = "Debug";
    const int Lanes = 3;

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;

    public BeatmapTemplate? Beatmap { get; private set; }
    /// <summary>The player's beatmap that the new one is based on.</summary>
    public BeatmapTemplate? Original { get; private set; }

    /// <summary>
    /// Null before Begin and after Finalize, like Interactions below. The methods that add notes
    /// rely on both being set.
    /// </summary>
    BeatmapVariant? Variant => Beatmap?.BeatmapVariantReference;
    BeatmapInteractionsTemplate? Interactions => Variant?.InteractionsReference;

    public TemporaryBeatmapCreator? Begin()
    {
        // The pattern doesn't match an empty list, so a player without songs gets the warning and
        // null.
        if (userBeatmaps.Songs is [var first, ..]) return Begin(first);
        Logger.WarnCh(Channel, "There must be at least 1 unlocked song in collection already in order to create a temporary beatmap");
        return null;
    }

    /// <summary>
    /// Returns null, and leaves Beatmap and Original as they were, if the beatmap, its template or
    /// its variant is missing.
    /// </summary>
    public TemporaryBeatmapCreator? Begin(BeatmapTO? beatmapToReplace)
    {
        if (beatmapToReplace?.template is not { BeatmapVariantReference: { } variant } played)
        {
            Logger.WarnCh(Channel, "BeatmapToReplace must be non null");
            return null;
        }

        Original = played;
        // The template, its variant and its interactions are new objects, so notes added here
        // don't reach the played chart. The song itself is shared. The lane limit is always 3,
        // whatever the played variant has.
        Beatmap = new(played.Root)
        {
            id = played.id, idLabel = played.idLabel, availability = played.availability, Song = played.Song,
            BeatmapVariantReference = new(played.Root)
            {
                id = variant.id, idLabel = variant.idLabel, Song = variant.Song, MaxNumLanes = Lanes, Difficulty = variant.Difficulty,
                BeatmapType = variant.BeatmapType, InteractionsReference = new(played.Root),
            },
        };
        return this;
    }

    /// <summary>
    /// A tap is stored as a flick without direction, and a plain hold below likewise as a hold
    /// flick without one.
    /// </summary>
    public TemporaryBeatmapCreator AddTap(int lane, float beat) => AddFlick(lane, beat, FlickDirection.None);

    public TemporaryBeatmapCreator AddFlick(int lane, float beat, FlickDirection flickDirection) => AddInteraction(new(Beatmap!.Root)
    {
        InteractionType = InteractionType.Tap, Track = lane,
        TapInteractionData = new(Beatmap.Root) { InteractionPoint = CreatePoint(lane, beat), FlickDirection = flickDirection },
    });

    public TemporaryBeatmapCreator AddHold(int lane, float startBeat, float endBeat) =>
        AddHoldFlick(lane, startBeat, endBeat, FlickDirection.None);

    /// <summary>
    /// A hold is a drag with two points in the same lane, at its start and at its end.
    /// </summary>
    public TemporaryBeatmapCreator AddHoldFlick(int lane, float startBeat, float endBeat, FlickDirection flickDirection) =>
        AddInteraction(new(Beatmap!.Root)
        {
            InteractionType = InteractionType.Drag, Track = lane,
            DragInteractionData = new(Beatmap.Root)
            {
                InteractionPoints = [CreatePoint(lane, startBeat), CreatePoint(lane, endBeat)], FlickDirection = flickDirection,
            },
        });

    public TemporaryBeatmapCreator AddSwitchHold(params InteractionPoint[] points) => AddSwitchHoldSwipe(points, FlickDirection.None);

    /// <summary>
    /// Adds a ribbon, which may end in a swipe. This makes the chart a deluxe one, since only deluxe charts have ribbons.
    /// </summary>
    public TemporaryBeatmapCreator AddSwitchHoldSwipe(InteractionPoint[] points, FlickDirection flickDirection)
    {
        // Only the copied variant changes its type. The first point gives the track below, so
        // there must be at least one point.
        Variant!.BeatmapType = BeatmapVariantType.Promode;
        return AddInteraction(new(Beatmap!.Root)
        {
            InteractionType = InteractionType.SwitchHold, Track = points[0].Lane,
            SwitchHoldInteractionData = new(Beatmap.Root) { InteractionPoints = points, FlickDirection = flickDirection },
        });
    }

    InteractionPoint CreatePoint(int lane, float beat) => new(Beatmap!.Root) { BeatOffset = beat, Lane = lane };

    TemporaryBeatmapCreator AddInteraction(InteractionData note)
    {
        // The sort is stable, so notes that start together keep the order in which they were
        // added. Adding beats 4, 2 and 4 gives 2, 4, 4, with the earlier 4 first.
        Interactions!.InteractionData = [.. Interactions.InteractionData.Append(note).OrderBy(static each => each.GetStartBeatIndex())];
        return this;
    }

    /// <summary>Returns the finished beatmap, with the score of a perfect play as its maximum.</summary>
    public BeatmapTemplate? Finalize()
    {
        // Needs the complete chart, so it is done here and not for each note. Without a
        // difficulty, MaxScore isn't set.
        if (Variant is { Difficulty: { } difficulty, InteractionsReference: { } chart })
            Variant.MaxScore = PerfectScore.Of(chart, difficulty, gameConfig.TopOfFunnelConfig);
        var built = Beatmap;
        // Later calls can't change the beatmap that was handed out, and a second Finalize returns
        // null. Original stays available.
        Beatmap = null;
        return built;
    }
}
