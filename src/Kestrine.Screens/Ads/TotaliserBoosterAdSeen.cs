using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Ads;

/// <summary>
/// When the player returns home, withdraws the offer to raise the last song's event points by watching an ad. Shows no popup.
/// </summary>
public sealed class TotaliserBoosterAdSeen(UserVideoAds userVideoAds, IMorvicClient morvicClient) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.TotaliserBoosterAd;

    public IEnumerator? TryShow()
    {
        if (userVideoAds.TotaliserEventBoosterVideoAdOffered())
            morvicClient.Execute(new UpdateEventTotaliserVideoAds_MorvicAudit(Config.Root));
        return null;
    }
}
