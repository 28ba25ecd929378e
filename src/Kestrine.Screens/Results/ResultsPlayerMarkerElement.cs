using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Players;

namespace Kestrine.Screens.Results;

/// <summary>Stands on the ring where somebody's score is, and answers when the fill passes it.</summary>
public sealed class ResultsPlayerMarkerElement : UIElement, iResultsScoreRadialProgressElement
{
    [Authored] ProfileElement? profileElement = null;
    [Authored] TamberText? scoreLabel = null;
    [Authored] FlowMotion? reachedAni = null;
    [Authored] float distanceFromCenter = 280;

    public float DistanceFromCenter => distanceFromCenter;
    public UIRect? Label => scoreLabel ? scoreLabel.Rect : null;

    public void Setup(SocialPlayer player, int score)
    {
        if (profileElement) profileElement.Setup(player);
        if (scoreLabel) scoreLabel.SetLoc(score);
    }

    public void ProgressHit()
    {
        if (reachedAni) reachedAni.PlayFromStart();
    }

    // Part of the ring's template, which sets it up again instead of destroying it.
    void iResultsScoreRadialProgressElement.Destroy() { }
}
