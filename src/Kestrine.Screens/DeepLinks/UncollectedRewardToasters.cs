using System.Collections;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.DeepLinks;

/// <summary>Why a present can't be had is told after rewards and news, over which it would go unread. Nothing has to wait for it.</summary>
public sealed class UncollectedRewardToasters(DeeplinkRewardClientSystem deeplinkRewards) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.DeeplinkToasters;

    public IEnumerator? TryShow()
    {
        deeplinkRewards.GenerateToastersForUnCollectedRewards();
        return null;
    }
}
