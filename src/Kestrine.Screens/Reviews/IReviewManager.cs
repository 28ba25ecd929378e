namespace Kestrine.Screens.Reviews;

/// <summary>The store, which asks for reviews itself. Calls fail if it can't. The shipped game has no store.</summary>
public interface IReviewManager
{
    /// <summary>Prepares a review, and returns what <see cref="LaunchReviewFlow"/> needs.</summary>
    Task<object> RequestReviewFlow();
    /// <summary>Ends when the player has left the review, written or not.</summary>
    Task LaunchReviewFlow(object reviewInfo);
}
