namespace Kestrine.Screens.Reviews;

/// <summary>The store, which asks for reviews itself. Each call fails when that can't be; the shipped game has no store.</summary>
public interface IReviewManager
{
    /// <summary>What the second call needs.</summary>
    Task<object> RequestReviewFlow();
    /// <summary>Ends when the player has left the review, written or not.</summary>
    Task LaunchReviewFlow(object reviewInfo);
}
