namespace Kestrine.Play.Flow;

/// <summary>Ignores the notes on which the thumbs rest before a song: they have no effect on the score.</summary>
sealed class IntroInteractionListener : IInteractionListener;
