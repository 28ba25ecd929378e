namespace Kestrine.Screens.Reviews;

/// <summary>Where the game comes from asks for reviews itself. Each call fails when that can't be; the shipped game has nobody to ask.</summary>
public interface IReviewManager
{
    /// <summary>What the second call needs.</summary>
    Task<object> RequestReviewFlow();
    /// <summary>Ends when the player has left the review, written or not.</summary>
    Task LaunchReviewFlow(object reviewInfo);
}
