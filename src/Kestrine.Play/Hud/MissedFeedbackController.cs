/*
 * Turns missed notes or a wrong touch into a feedback type, and that type into the key of a text.
 * The methods that take a list first check for mixed kinds of notes, and otherwise let the first
 * note decide through Create, which the single-note methods call directly. GetTextLoc then maps
 * the type to its key. Nothing is stored between calls, so they can come in any order.
 */
namespace Kestrine.Play.Hud;

/// <summary>
/// Create picks the members ending in FTUE for new players. The first member is the default value,
/// so a default MissedFeedbackData stands for a missed tap, not for Generic.
/// </summary>
public enum MissedFeedbackType
{
    TapInteractionMissed, FlickInteractionMissed, HoldInteractionMissed, HoldFlickInteractionMissed, MixedInteractionsMissed,
    TapInteractionMissedFTUE, FlickInteractionMissedFTUE, HoldInteractionMissedFTUE, HoldFlickInteractionMissedFTUE,
    MixedInteractionsMissedFTUE,
    WrongLane, CorrectLaneButEmptyArea, Generic, GenericFTUE,
    SwitchHoldInteractionMissed, SwitchHoldInteractionMissedFTUE, SwitchHoldFlickInteractionMissed, SwitchHoldFlickInteractionMissedFTUE,
}

/// <summary>
/// The direction has a meaning only for the types with a flick. The others carry the default value,
/// and GetTextLoc doesn't look at it.
/// </summary>
public readonly record struct MissedFeedbackData(FlickDirection FlickDirection, MissedFeedbackType MissedFeedbackType);

/// <summary>Chooses the text that explains a miss. New players get more detailed texts.</summary>
public sealed class MissedFeedbackController
{
    /// <summary>
    /// An empty list isn't mixed and has no first note, so it ends up as Generic. If all notes are
    /// of one type, the first one also supplies the flick direction.
    /// </summary>
    public MissedFeedbackData CreateMissedFeedbackData(IReadOnlyList<Interaction> notes) =>
        DoesListContainMixedInteractions(notes)
            ? new(default, MissedFeedbackType.MixedInteractionsMissed) : Create(notes.FirstOrDefault(), false);

    public MissedFeedbackData CreateMissedFeedbackFTUEData(IReadOnlyList<Interaction> notes) =>
        DoesListContainMixedInteractions(notes)
            ? new(default, MissedFeedbackType.MixedInteractionsMissedFTUE) : Create(notes.FirstOrDefault(), true);

    /// <summary>
    /// Null is allowed and gives the generic type.
    /// </summary>
    public MissedFeedbackData CreateMissedFeedbackData(Interaction? note) => Create(note, false);
    public MissedFeedbackData CreateMissedFeedbackFTUEData(Interaction? note) => Create(note, true);
    public MissedFeedbackData CreateWrongLaneFeedback() => new(default, MissedFeedbackType.WrongLane);
    public MissedFeedbackData CreateCompletelyMissedInteractionFeedback() => new(default, MissedFeedbackType.CorrectLaneButEmptyArea);

    /// <summary>
    /// Compares each note with the first: a tap and a flick are mixed, a single note isn't. An
    /// empty list returns false without reading notes[0], since the condition never runs.
    /// </summary>
    public static bool DoesListContainMixedInteractions(IReadOnlyList<Interaction> notes) =>
        notes.Any(note => note.Info.InteractionType != notes[0].Info.InteractionType);

    /// <summary>
    /// Several types share a text. Generic has no arm of its own and takes the last one, as would a
    /// new member that isn't added here.
    /// </summary>
    public string GetTextLoc(MissedFeedbackData data) => data.MissedFeedbackType switch
    {
        MissedFeedbackType.TapInteractionMissed => "gameplay-fail-tap-message",
        MissedFeedbackType.FlickInteractionMissed => "gameplay-fail-flick-message",
        MissedFeedbackType.HoldInteractionMissed or MissedFeedbackType.SwitchHoldInteractionMissed
            or MissedFeedbackType.SwitchHoldFlickInteractionMissed => "gameplay-fail-hold-message",
        MissedFeedbackType.HoldFlickInteractionMissed => "gameplay-fail-hold-flick-message",
        MissedFeedbackType.MixedInteractionsMissed => "gameplay-fail-mixed-message",
        MissedFeedbackType.TapInteractionMissedFTUE => "gameplay-fail-ftue-tap-message",
        MissedFeedbackType.FlickInteractionMissedFTUE or MissedFeedbackType.MixedInteractionsMissedFTUE =>
            "gameplay-fail-ftue-flick-message",
        MissedFeedbackType.HoldInteractionMissedFTUE or MissedFeedbackType.SwitchHoldInteractionMissedFTUE =>
            "gameplay-fail-ftue-hold-message",
        MissedFeedbackType.HoldFlickInteractionMissedFTUE or MissedFeedbackType.SwitchHoldFlickInteractionMissedFTUE =>
            "gameplay-fail-ftue-hold-flick-message",
        MissedFeedbackType.WrongLane => "gameplay-feedback-wrong-lane-message",
        MissedFeedbackType.CorrectLaneButEmptyArea => "gameplay-feedback-tap-tile-message",
        MissedFeedbackType.GenericFTUE => "gameplay-ftue-overlay-instructionsperfectzone",
        _ => "gameplay-fail-generic-message",
    };

    /// <summary>
    /// Chooses by the note's class, while the check for mixed notes compares InteractionType. The
    /// first matching arm wins, so an arm for a subclass has to stand before that of its base
    /// class. Null and other classes reach the last arm.
    /// </summary>
    static MissedFeedbackData Create(Interaction? note, bool isNewPlayer) => note switch
    {
        TapInteraction => new(default, isNewPlayer ? MissedFeedbackType.TapInteractionMissedFTUE : MissedFeedbackType.TapInteractionMissed),
        HoldInteraction =>
            new(default, isNewPlayer ? MissedFeedbackType.HoldInteractionMissedFTUE : MissedFeedbackType.HoldInteractionMissed),
        FlickInteraction flick => new(flick.FlickDirection,
            isNewPlayer ? MissedFeedbackType.FlickInteractionMissedFTUE : MissedFeedbackType.FlickInteractionMissed),
        HoldFlickInteraction flick => new(flick.FlickDirection,
            isNewPlayer ? MissedFeedbackType.HoldFlickInteractionMissedFTUE : MissedFeedbackType.HoldFlickInteractionMissed),
        SwitchHoldInteraction =>
            new(default, isNewPlayer ? MissedFeedbackType.SwitchHoldInteractionMissedFTUE : MissedFeedbackType.SwitchHoldInteractionMissed),
        SwitchHoldFlickInteraction flick => new(flick.FlickDirection,
            isNewPlayer ? MissedFeedbackType.SwitchHoldFlickInteractionMissedFTUE : MissedFeedbackType.SwitchHoldFlickInteractionMissed),
        _ => new(default, isNewPlayer ? MissedFeedbackType.GenericFTUE : MissedFeedbackType.Generic),
    };
}
