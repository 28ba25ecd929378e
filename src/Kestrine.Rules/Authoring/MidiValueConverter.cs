/*
 * Holds the numbering scheme of note tracks: which note numbers are lanes, copy commands or visual
 * impacts, which velocities mean stars, flicks or switch holds, and which controllers carry
 * settings. Some methods come in pairs that convert in both directions, so a change to one side
 * must be made to the other. Apart from the lookup of visual impacts, the methods depend only on
 * their arguments and the constants here.
 */
namespace Kestrine.Rules.Authoring;

/// <summary>
/// Converts the raw numbers of a note track into lanes, directions and the like. Finds visual impacts in the game configuration.
/// </summary>
public sealed class MidiValueConverter(GameConfig? config = null)
{
    public const int RightLane = 24, CenterLane = 25, LeftLane = 26;
    /// <summary>
    /// Impact ids are counted from this note number: note 30 is the impact with id 1.
    /// </summary>
    public const int VisualImpactsRowOffset = 29;
    public const int DefaultTimeSignature = 4;
    public const int BeatPerScreenMultiplier = 14, MaxHitMultiplier = 15, SilentBeats = 16, Difficulty = 17;
    /// <summary>
    /// Lies outside the flick ranges below, so a starred note can't also carry one of their flicks.
    /// </summary>
    public const int Star = 127;

    /// <summary>
    /// The two families interleave: 91 and 92 end the first, while 93 and 94 end the second
    /// although they come before its start at 95.
    /// </summary>
    public const int SwitchHold1Start = 90, SwitchHold1End = 100;
    public const int SwitchHold1EndUp = 101, SwitchHold1EndLeft = 102, SwitchHold1EndRight = 103;
    public const int SwitchHold1EndDownLeft = 91, SwitchHold1EndDownRight = 92;
    public const int SwitchHold2Start = 95, SwitchHold2End = 105;
    public const int SwitchHold2EndUp = 106, SwitchHold2EndLeft = 107, SwitchHold2EndRight = 108;
    public const int SwitchHold2EndDownLeft = 93, SwitchHold2EndDownRight = 94;

    /// <summary>The longest tap in beats; a longer note is held.</summary>
    public const float TapLength = 0.5f;

    /// <summary>
    /// Both bounds are inclusive and the ranges don't overlap. The gap from 75 to 109 holds the
    /// velocities of switch holds, which therefore match no flick here.
    /// </summary>
    static readonly (int From, int To, FlickDirection Direction)[] flickDirections =
    [
        (1, 14, FlickDirection.None),
        (15, 29, FlickDirection.Left), (30, 44, FlickDirection.Right), (45, 59, FlickDirection.Up), (60, 74, FlickDirection.Down),
        (110, 110, FlickDirection.LeftUp), (111, 111, FlickDirection.RightUp),
        (112, 112, FlickDirection.RightDown), (113, 113, FlickDirection.LeftDown),
    ];

    public bool IsRhythmNote(int noteId) => noteId is RightLane or CenterLane or LeftLane;

    /// <summary>Lane numbers rise from left to right, note numbers from right to left.</summary>
    public int GetLaneNumber(int noteId) => IsRhythmNote(noteId)
        ? LeftLane + 1 - noteId
        : throw new ArgumentOutOfRangeException(nameof(noteId), noteId, "No lane has this note");

    /// <summary>
    /// Reverses GetLaneNumber: lane 1 is note 26 and lane 3 is note 24. Other lanes give 0 instead
    /// of an exception.
    /// </summary>
    public int GetNoteNumber(int lane) => lane is >= 1 and <= 3 ? LeftLane + 1 - lane : 0;

    public bool IsCopyTypeCommand(int noteId) => noteId is 21 or 22;

    /// <param name="lane">The id of a note, despite the parameter's name.</param>
    public InteractionDataSizeCopyType GetInteractionDataSizeCopyType(int lane) => lane switch
    {
        21 => InteractionDataSizeCopyType.Previous,
        22 => InteractionDataSizeCopyType.Next,
        _ => throw new ArgumentOutOfRangeException(nameof(lane), lane, "No copy type has this note"),
    };

    /// <summary>
    /// Reverses GetInteractionDataSizeCopyType; 0 stands for a type that has no command.
    /// </summary>
    public int GetCopyType(InteractionDataSizeCopyType type) => type switch
    {
        InteractionDataSizeCopyType.Previous => 21,
        InteractionDataSizeCopyType.Next => 22,
        _ => 0,
    };

    public bool IsVisualImpact(int row) => row > VisualImpactsRowOffset;
    /// <summary>
    /// Call this only for rows that IsVisualImpact accepts, since a row below the offset makes the
    /// difference negative before the cast to uint. The result is null without a configuration.
    /// </summary>
    public BeatmapVisualImpactTemplate? GetVisualImpact(int row) =>
        config?.GetBeatmapVisualImpactById((uint)(row - VisualImpactsRowOffset));
    public int GetVisualImpactRow(BeatmapVisualImpactTemplate template) => (int)template.id + VisualImpactsRowOffset;

    public bool IsStar(int val) => val == Star;

    public bool IsSwitchHoldStart(int val) => val is SwitchHold1Start or SwitchHold2Start;
    /// <summary>
    /// True if a note continues a switch hold: its velocity must repeat the start's, so 95 doesn't
    /// continue a hold begun with 90.
    /// </summary>
    public bool IsSwitchHoldStart(int startVel, int vel) => IsSwitchHoldStart(startVel) && startVel == vel;

    /// <summary>
    /// In these patterns "and" binds tighter than "or", so the first family ends at 91, 92 or
    /// anything from 100 to 103. A velocity that starts no hold has no end.
    /// </summary>
    public bool IsSwitchHoldEnd(int startVel, int vel) => startVel switch
    {
        SwitchHold1Start => vel is SwitchHold1EndDownLeft or SwitchHold1EndDownRight or >= SwitchHold1End and <= SwitchHold1EndRight,
        SwitchHold2Start => vel is SwitchHold2EndDownLeft or SwitchHold2EndDownRight or >= SwitchHold2End and <= SwitchHold2EndRight,
        _ => false,
    };

    /// <summary>
    /// The plain ends, 100 and 105, reach the last arm and have no flick.
    /// </summary>
    public FlickDirection GetSwitchHoldFlickDirectionFromVelocity(int vel) => vel switch
    {
        SwitchHold1EndDownLeft or SwitchHold2EndDownLeft => FlickDirection.LeftDown,
        SwitchHold1EndDownRight or SwitchHold2EndDownRight => FlickDirection.RightDown,
        SwitchHold1EndUp or SwitchHold2EndUp => FlickDirection.Up,
        SwitchHold1EndLeft or SwitchHold2EndLeft => FlickDirection.Left,
        SwitchHold1EndRight or SwitchHold2EndRight => FlickDirection.Right,
        _ => FlickDirection.None,
    };

    /// <summary>
    /// A velocity outside all ranges yields the default tuple, and with it the enum's zero value.
    /// </summary>
    public FlickDirection GetFlickDirection(int velocity) =>
        flickDirections.FirstOrDefault(range => velocity >= range.From && velocity <= range.To).Direction;

    /// <summary>
    /// Gives the lowest velocity of the direction's range, such as 15 for Left, which
    /// GetFlickDirection turns back into Left. A direction missing from the table gives 0.
    /// </summary>
    public int GetVelocityDirection(FlickDirection flick) => flickDirections.FirstOrDefault(range => range.Direction == flick).From;

    public bool IsBeatPerScreenModifier(int val) => val == BeatPerScreenMultiplier;
    public bool IsMaxHitTimeOffsetMultiplier(int val) => val == MaxHitMultiplier;
    public bool IsSilentBeat(int val) => val == SilentBeats;
    public bool IsDifficulty(int val) => val == Difficulty;

    public bool IsNoteCommand(int command) => command == 4;
    public bool IsContinuousControllerCommand(int command) => command == 3;
    public float GetContinuousControllerValue(int val) => val / 100f;
}
