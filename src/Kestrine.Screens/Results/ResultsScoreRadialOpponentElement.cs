using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Players;

namespace Kestrine.Screens.Results;

/// <summary>Shows one of several opponents on the ring. It is a copy, which is destroyed when the ring is set up again.</summary>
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
