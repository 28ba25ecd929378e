namespace Kestrine.Play.Flow;

/// <summary>Hears the notes on which the thumbs rest before a song: nothing comes of them.</summary>
sealed class IntroInteractionListener : IInteractionListener;
