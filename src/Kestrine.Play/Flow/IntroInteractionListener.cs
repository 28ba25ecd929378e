namespace Kestrine.Play.Flow;

/// <summary>Ignores what happens to the two notes on which the thumbs rest before a song, since they don't affect the score.</summary>
sealed class IntroInteractionListener : IInteractionListener;
