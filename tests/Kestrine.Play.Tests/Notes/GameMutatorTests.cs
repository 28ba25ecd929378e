/*
 * Checks how visible a note is, given the progress of the song and the note's progress on its way,
 * both from 0 to 1. Each test hands its mutator templates to a MutatorController through Setup and
 * asks it for the alpha value. The templates are shared between tests, and their order in the call
 * decides which one takes effect.
 */
namespace Kestrine.Play.Tests.Notes;

public sealed class GameMutatorTests
{
    // The effects of these two mutators change gradually during the song. If a play has both mutators, only the first one is used.
    static readonly FadingNotesGameMutatorTemplate fading = new()
    {
        FadeOutFractionAtStartOfSong = 0.5f, FadeOutFractionAtEndOfSong = 0.25f, FractionToFadeAtStartOfSong = 0.25f,
        FractionToFadeAtEndOfSong = 0.5f,
    };
    static readonly LateNotesGameMutatorTemplate late = new()
    {
        FadeInFractionAtStartOfSong = 0.75f, FadeInFractionAtEndOfSong = 0.5f, FractionToFadeAtStartOfSong = 0.25f,
        FractionToFadeAtEndOfSong = 0.25f,
    };

    /// <summary>
    /// The fade begins at the fade-out fraction. At the start of the song it runs from 0.5 to 0.5 +
    /// 0.25 = 0.75, so 0.625 gives half the alpha. At the end it runs from 0.25 to 0.75.
    /// </summary>
    [Theory]
    [InlineData(0, 0.5f, 1)]
    [InlineData(0, 0.625f, 0.5f)]
    [InlineData(0, 0.75f, 0)]
    [InlineData(0, 0.9f, 0)]
    [InlineData(1, 0.25f, 1)]
    [InlineData(1, 0.5f, 0.5f)]
    public void A_mutator_can_make_notes_fade_out_before_the_perfect_line(float song, float way, float alpha) =>
        Assert.Equal(alpha, Setup(fading, late).GetInteractionAlpha(song, way));

    /// <summary>
    /// Here the fraction marks the end of the fade, not its beginning: at the start of the song the
    /// fade runs from 0.75 - 0.25 = 0.5 to 0.75, and at the end from 0.25 to 0.5.
    /// </summary>
    [Theory]
    [InlineData(0, 0.5f, 0)]
    [InlineData(0, 0.625f, 0.5f)]
    [InlineData(0, 0.75f, 1)]
    [InlineData(0, 0.9f, 1)]
    [InlineData(1, 0.25f, 0)]
    [InlineData(1, 0.375f, 0.5f)]
    [InlineData(1, 0.5f, 1)]
    public void A_mutator_can_make_notes_fade_in_shortly_before_the_perfect_line(float song, float way, float alpha) =>
        Assert.Equal(alpha, Setup(late, fading).GetInteractionAlpha(song, way));

    [Theory]
    [InlineData(0.5f, 0)]
    [InlineData(0.51f, 1)]
    public void A_mutator_without_a_fade_length_makes_notes_appear_abruptly(float way, float alpha) =>
        Assert.Equal(alpha, Setup(new LateNotesGameMutatorTemplate { FadeInFractionAtStartOfSong = 0.5f }).GetInteractionAlpha(0, way));

    /// <summary>
    /// The second controller has not been set up at all, and must still answer with full
    /// visibility.
    /// </summary>
    [Fact]
    public void Notes_stay_visible_without_a_mutator_or_with_an_unknown_one()
    {
        Assert.Equal(1, Setup(new UnknownGameMutatorTemplate()).GetInteractionAlpha(0, 0));
        Assert.Equal(1, new MutatorController().GetInteractionAlpha(1, 1));
    }

    static MutatorController Setup(params GameMutatorTemplate[] rules)
    {
        MutatorController mutators = new();
        mutators.Setup(rules);
        return mutators;
    }
}
