using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Players;

namespace Kestrine.Screens.Results;

/// <summary>One of several opponents on the ring: a copy, which goes when the ring is set up anew.</summary>
public sealed class ResultsScoreRadialOpponentElement : UIElement, iResultsScoreRadialProgressElement
{
    [Authored] ProfileElement? profileElement = null;
    [Authored] FlowMotion? passAnimation = null;

    public void Setup(SocialPlayer player)
    {
        if (profileElement) profileElement.Setup(player);
    }

    public void ProgressHit()
    {
        if (passAnimation) passAnimation.PlayForward();
    }

    void iResultsScoreRadialProgressElement.Destroy() => Object.Destroy();
}
