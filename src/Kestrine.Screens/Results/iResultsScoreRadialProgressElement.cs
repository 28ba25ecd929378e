namespace Kestrine.Screens.Results;

/// <summary>An element on the ring of the results. It reacts when the ring's fill reaches it.</summary>
public interface iResultsScoreRadialProgressElement
{
    /// <summary>Called when the ring's fill reaches the element.</summary>
    void ProgressHit();
    /// <summary>Called when the ring is set up again. Elements that were copied for the previous result destroy themselves.</summary>
    void Destroy();
}
