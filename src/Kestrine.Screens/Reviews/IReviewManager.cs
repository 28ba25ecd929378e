namespace Kestrine.Screens.Reviews;

/// <summary>
/// Connects the game to a store that can ask players for reviews. Tasks fail if the store can't do this. The game itself is shipped without
/// a store.
/// </summary>
public interface IReviewManager
{
    /// <summary>Prepares a review, and returns the object that <see cref="LaunchReviewFlow"/> needs.</summary>
    Task<object> RequestReviewFlow();
    /// <summary>Completes when the player has left the review, whether they have written one or not.</summary>
    Task LaunchReviewFlow(object reviewInfo);
}
