namespace Kestrine.Play.Tests.Notes;

public sealed class GameMutatorTests
{
    /// <summary>
    /// Both mutators change from the song's beginning to its end. Of several mutators of a kind, only the first one counts.
    /// </summary>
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

    [Theory]
    [InlineData(0, 0.5f, 1)]
    [InlineData(0, 0.625f, 0.5f)]
    [InlineData(0, 0.75f, 0)]
    [InlineData(0, 0.9f, 0)]
    [InlineData(1, 0.25f, 1)]
    [InlineData(1, 0.5f, 0.5f)]
    public void Notes_fade_on_their_way(float song, float way, float alpha) =>
        Assert.Equal(alpha, Setup(fading, late).GetInteractionAlpha(song, way));

    [Theory]
    [InlineData(0, 0.5f, 0)]
    [InlineData(0, 0.625f, 0.5f)]
    [InlineData(0, 0.75f, 1)]
    [InlineData(0, 0.9f, 1)]
    [InlineData(1, 0.25f, 0)]
    [InlineData(1, 0.375f, 0.5f)]
    [InlineData(1, 0.5f, 1)]
    public void Late_notes_fade_in_on_their_way(float song, float way, float alpha) =>
        Assert.Equal(alpha, Setup(late, fading).GetInteractionAlpha(song, way));

    [Theory]
    [InlineData(0.5f, 0)]
    [InlineData(0.51f, 1)]
    public void Late_notes_without_a_fade_appear_at_once(float way, float alpha) =>
        Assert.Equal(alpha, Setup(new LateNotesGameMutatorTemplate { FadeInFractionAtStartOfSong = 0.5f }).GetInteractionAlpha(0, way));

    [Fact]
    public void Without_a_known_mutator_notes_stay_visible()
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
