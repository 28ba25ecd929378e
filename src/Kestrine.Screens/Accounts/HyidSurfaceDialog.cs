using Kestrine.Game.Commands;
using Kestrine.Screens.Elements;
using Kestrine.Screens.FirstRun;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Promotions;

namespace Kestrine.Screens.Accounts;

/// <summary>Asks the player to sign in to the account service. Afterwards, they can choose a free song.</summary>
public sealed class HyidSurfaceDialog : PromoInterstitialDialog
{
    [Inject] readonly AccountServiceWindow accountService = null!;
    [Inject] readonly UserRoostersClient roostersClient = null!;
    [Inject] readonly KestrineTime time = null!;
    [Inject] readonly FreeSongChoice freeSongChoice = null!;
    [Inject] readonly HomePopups homePopups = null!;

    bool isWaiting;

    protected override bool ClosesAfterAction => true;

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        roostersClient.SetSeenDated(DatedRoosterType.HyidLoginPrompt, time.Timestamp);
    }

    protected override void CallToAction()
    {
        if (isWaiting || !CanClose()) return;
        isWaiting = true;
        StartRoutine(accountService.Open(InterstitialActionComplete));
    }

    void InterstitialActionComplete(bool isSignedIn)
    {
        isWaiting = false;
        if (isSignedIn)
        {
            GoOn(freeSongChoice.TryShow(gameConfig!.Config.hyidBtnFreeSongChoice));
            return;
        }
        // A player who has declined isn't shown any further popups now.
        homePopups.PostponeRest();
        TryClose();
    }
}
