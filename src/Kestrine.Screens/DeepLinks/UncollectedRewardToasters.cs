using System.Collections;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.DeepLinks;

/// <summary>
/// Says why a reward can't be received. Waits until all rewards and news have been shown, since the message would go unnoticed before.
/// </summary>
public sealed class UncollectedRewardToasters(DeeplinkRewardClientSystem deeplinkRewards) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.DeeplinkToasters;

    public IEnumerator? TryShow()
    {
        deeplinkRewards.GenerateToastersForUnCollectedRewards();
        return null;
    }
}
