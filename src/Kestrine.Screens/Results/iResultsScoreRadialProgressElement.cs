namespace Kestrine.Screens.Results;

/// <summary>Whatever stands on the ring of the score and waits for the fill.</summary>
public interface iResultsScoreRadialProgressElement
{
    /// <summary>The fill has reached it.</summary>
    void ProgressHit();
    /// <summary>The ring is set up anew.</summary>
    void Destroy();
}
