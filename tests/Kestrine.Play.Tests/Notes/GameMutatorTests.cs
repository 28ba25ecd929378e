namespace Kestrine.Play.Tests.Notes;

public sealed class GameMutatorTests
{
    /// <summary>Both change from the song's beginning to its end.</summary>
    static readonly FadingNotesGameMutatorTemplate fading = new()
    {
        FadeOutFractionAtStartOfSong = 0.5f, FadeOutFractionAtEndOfSong = 0.25f, FractionToFadeAtStartOfSong = 0.25f,
        FractionToFadeAtEndOfSong = 0.5f,
    };
    static readonly LateNotesGameMutatorTemplate late = new()
    {
        FadeInFractionAtStartOfSong = 0.75f, FadeInFractionAtEndOfSong = 0.5f, FractionToFadeAtStartOfSong = 0.25f,
    };

    [Theory]
    [InlineData(0, 0.5f, 1)]
    [InlineData(0, 0.625f, 0.5f)]
    [InlineData(0, 0.75f, 0)]
    [InlineData(1, 0.25f, 1)]
    [InlineData(1, 0.5f, 0.5f)]
    public void Notes_fade_on_their_way(float song, float way, float alpha) =>
        Assert.Equal(alpha, Setup(fading, late).GetInteractionAlpha(song, way));

    [Theory]
    [InlineData(0, 0.5f, 0)]
    [InlineData(0, 0.625f, 0.5f)]
    [InlineData(0, 0.75f, 1)]
    [InlineData(1, 0.5f, 0)] // without a fade they come at once, from there on
    [InlineData(1, 0.51f, 1)]
    public void Notes_come_late(float song, float way, float alpha) =>
        Assert.Equal(alpha, Setup(late, fading).GetInteractionAlpha(song, way));

    [Fact]
    public void Unknown_rules_change_nothing() => Assert.Equal(1, Setup(new UnknownGameMutatorTemplate()).GetInteractionAlpha(0, 0));

    static MutatorController Setup(params GameMutatorTemplate[] rules)
    {
        MutatorController mutators = new();
        mutators.Setup(rules);
        return mutators;
    }
}
