using System.Collections;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.DeepLinks;

/// <summary>
/// Says why a reward can't be had, after all rewards and news: shown above them, the message would go unread. Nothing has to wait for it.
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
