namespace Kestrine.Screens.Results;

/// <summary>An element on the results' ring that waits for the fill.</summary>
public interface iResultsScoreRadialProgressElement
{
    /// <summary>Called when the fill reaches the element.</summary>
    void ProgressHit();
    /// <summary>Called when the ring is set up anew.</summary>
    void Destroy();
}
