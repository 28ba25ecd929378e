using System.Collections;
using Kestrine.Screens.Home;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Promotions;

/// <summary>Looks once, each time when the player comes to the menus, whether a gift waits for them.</summary>
public sealed class ReactivationBundlesController(
    ReactivationBundleSystem reactivationBundleSystem, ScreenManager screenManager, GenericRewardProcess genericRewardProcess,
    GameCanvas gameCanvas) : IHomePopup
{
    bool hasCheckedThisSession;

    [Inject]
    void Listen(Signal<ContextEnabledEvent> cameBack, EventBus eventBus)
    {
        cameBack.Add(_ => hasCheckedThisSession = false);
        eventBus.AddListener<TimeCheatEvent>(_ => hasCheckedThisSession = false, gameCanvas.Object);
    }

    public HomePopupOrder Order => HomePopupOrder.ReactivationBundle;

    public IEnumerator? TryShow()
    {
        if (hasCheckedThisSession) return null;
        hasCheckedThisSession = true;
        return reactivationBundleSystem.GetClaimableReactivationBundle() is { } bundle ? Show(bundle) : null;
    }

    IEnumerator Show(ReactivationBundleTemplate bundle)
    {
        Transaction? gift = null;
        // Coins fly from where they were seen, although the dialog has gone by then.
        var source = new SceneObject("Gift", gameCanvas.BottomLayer.Object).Add<UIRect>();
        yield return screenManager.ShowDialog<ReactivationBundleDialog>(dialog => dialog.Setup(bundle, claimed =>
        {
            gift = claimed;
            if (dialog.CurrencySource is { } picture && picture) source.Object.Position = picture.Object.Position;
        }));
        yield return genericRewardProcess.ShowRewardsProcess(new() { Transaction = gift, CurrencySourceTransform = source });
        source.Object.Destroy();
    }
}
