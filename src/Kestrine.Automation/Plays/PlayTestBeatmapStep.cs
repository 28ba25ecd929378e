/*
 * Turns the notes of a script into a chart and starts a play of it. Setup only parses: each note
 * becomes a definition whose lane and beats are still unread values. RunCoroutineAction reads them
 * when it hands the definitions to a TemporaryBeatmapCreator, checks the result for a note that
 * can't be played, and then lets the home screen start the song with the new chart in place of its
 * own.
 */
using System.Collections;
using Kestrine.Automation.GameSteps;
using Kestrine.Screens.Home;

namespace Kestrine.Automation.Plays;

/// <summary>Plays a chart that is written in the script, with the music of the player's first song.</summary>
public sealed class PlayTestBeatmapStep : GameTrialwickStep<Play_test_beatmap_stepContext>
{
    /// <summary>
    /// Filled by Setup and read by RunCoroutineAction. The notes keep the script's order here,
    /// which needn't be that of their beats, since the creator sorts them.
    /// </summary>
    readonly List<IBeatmapInteractionDefinition> beatmapInteractionDefinitions = [];

    protected override void Setup(Play_test_beatmap_stepContext context)
    {
        foreach (var note in context.beatmap_definition().beatmap_interaction_definition()) beatmapInteractionDefinitions.Add(Create(note));
        if (beatmapInteractionDefinitions.Count == 0) LogError("This chart has no notes");
    }

    /// <summary>
    /// Tests the kinds of note in turn, as the accessor of a kind that wasn't written returns null.
    /// The hold with a flick is what remains, so it has no test of its own. A further kind of note
    /// needs its test before that last case.
    /// </summary>
    IBeatmapInteractionDefinition Create(Beatmap_interaction_definitionContext note)
    {
        if (note.beatmap_tap_definition() is { } tap)
            return new BeatmapTapDefinition(
                ReadValue(tap.beatmap_lane_definition().value()), ReadValue(tap.beatmap_beat_definition().value()));
        if (note.beatmap_flick_definition() is { } flick)
            return new BeatmapFlickDefinition(ReadValue(flick.beatmap_lane_definition().value()),
                ReadValue(flick.beatmap_beat_definition().value()), ReadDirection(flick.beatmap_flick_direction()));
        if (note.beatmap_hold_definition() is { } hold)
            return new BeatmapHoldDefinition(ReadValue(hold.beatmap_lane_definition().value()),
                ReadValue(hold.beatmap_beat_definition(0).value()), ReadValue(hold.beatmap_beat_definition(1).value()));
        // The two beats are told apart only by their position in the script: the first is the
        // start, the second is the end.
        var swiped = note.beatmap_hold_flick_definition();
        return new BeatmapHoldFlickDefinition(ReadValue(swiped.beatmap_lane_definition().value()),
            ReadValue(swiped.beatmap_beat_definition(0).value()), ReadValue(swiped.beatmap_beat_definition(1).value()),
            ReadDirection(swiped.beatmap_flick_direction()));
    }

    /// <summary>
    /// Combines a vertical and a horizontal word. UP with LEFT gives LeftUp, UP alone gives Up, and
    /// LEFT alone gives Left. If both sides are written, left wins, and if no other case fits, the
    /// result is Right.
    /// </summary>
    static FlickDirection ReadDirection(Beatmap_flick_directionContext context)
    {
        var isLeft = context.LEFT().Length > 0;
        var isRight = context.RIGHT().Length > 0;
        if (context.UP() != null)
            return isLeft ? FlickDirection.LeftUp : isRight ? FlickDirection.RightUp : FlickDirection.Up;
        if (context.DOWN() != null)
            return isLeft ? FlickDirection.LeftDown : isRight ? FlickDirection.RightDown : FlickDirection.Down;
        return isLeft ? FlickDirection.Left : FlickDirection.Right;
    }

    protected override IEnumerator? RunCoroutineAction()
    {
        // The injector creates it, because the creator's config and song list are injected fields.
        var creator = resolver.Need<DiInjector>().CreateInstance<TemporaryBeatmapCreator>();
        // Without a beatmap from Begin, the calls below would dereference null.
        if (creator.Begin() == null)
        {
            LogError("The player has no song whose music could be played");
            yield break;
        }

        foreach (var definition in beatmapInteractionDefinitions) definition.AddInteraction(creator);
        // This has to come before Finalize, which sets the creator's Beatmap to null.
        if (BeatmapUtils.FindBrokenNote(creator.Beatmap!) is { } broken)
        {
            LogError(FormattableString.Invariant($"This chart can't be played: no {broken.GetLogString()} can lie in lane {broken.Track}")
                + FormattableString.Invariant($" from beat {broken.GetStartBeatIndex()} to {broken.GetEndBeatIndex()}"));
            yield break;
        }

        // The home screen gets the player's own beatmap as the song, and the written chart
        // replaces it only in the setup of this play.
        var original = creator.Original!;
        var beatmap = creator.Finalize();
        var home = resolver.Need<PlaySongScreenController>();
        home.SetSong(original, SongSelectSourceType.SongCollection, playAudio: true);
        home.ToRhythmGame(original, setup => setup.BeatMap = beatmap);
        // The step ends a frame later and doesn't wait for the song. Steps that depend on the
        // song's time wait for the play themselves.
        yield return null;
    }
}

/// <summary>A note as a script writes it.</summary>
public interface IBeatmapInteractionDefinition
{
    /// <summary>
    /// Reads the values and adds the note. Call it between the creator's Begin and Finalize, as the
    /// creator has no beatmap at other times.
    /// </summary>
    void AddInteraction(TemporaryBeatmapCreator creator);
}

/// <summary>
/// The lane is read as a whole number but the beat as a float, so a note can lie between two beats,
/// at 1.5 for example.
/// </summary>
public sealed record BeatmapTapDefinition(ITrialwickValue LaneValue, ITrialwickValue BeatValue) : IBeatmapInteractionDefinition
{
    public void AddInteraction(TemporaryBeatmapCreator creator) => creator.AddTap(LaneValue.GetIntValue(), BeatValue.GetFloatValue());
}

public sealed record BeatmapFlickDefinition(ITrialwickValue LaneValue, ITrialwickValue BeatValue, FlickDirection FlickDirection)
    : IBeatmapInteractionDefinition
{
    public void AddInteraction(TemporaryBeatmapCreator creator) =>
        creator.AddFlick(LaneValue.GetIntValue(), BeatValue.GetFloatValue(), FlickDirection);
}

public sealed record BeatmapHoldDefinition(ITrialwickValue LaneValue, ITrialwickValue StartBeatValue, ITrialwickValue EndBeatValue)
    : IBeatmapInteractionDefinition
{
    public void AddInteraction(TemporaryBeatmapCreator creator) =>
        creator.AddHold(LaneValue.GetIntValue(), StartBeatValue.GetFloatValue(), EndBeatValue.GetFloatValue());
}

public sealed record BeatmapHoldFlickDefinition(
    ITrialwickValue LaneValue, ITrialwickValue StartBeatValue, ITrialwickValue EndBeatValue, FlickDirection FlickDirection)
    : IBeatmapInteractionDefinition
{
    public void AddInteraction(TemporaryBeatmapCreator creator) =>
        creator.AddHoldFlick(LaneValue.GetIntValue(), StartBeatValue.GetFloatValue(), EndBeatValue.GetFloatValue(), FlickDirection);
}
