using System.Collections;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Promotions;

/// <summary>Checks whether there is a gift for a returning player, each time they come to the menus.</summary>
public sealed class ReactivationBundlesController(
    ReactivationBundleSystem reactivationBundleSystem, ScreenManager screenManager, GenericRewardProcess genericRewardProcess,
    GameCanvas gameCanvas, EventBus eventBus) : IHomePopup, IDiDestroyedHandler
{
    bool hasCheckedThisSession;

    [Inject]
    void Listen(Signal<ContextEnabledEvent> cameBack)
    {
        cameBack.Add(_ => hasCheckedThisSession = false);
        eventBus.AddListener<TimeCheatEvent>(OnTimeCheat);
    }

    /// <summary>The event bus exists longer than this object, so the listener has to be removed.</summary>
    public void OnDiDestroyed() => eventBus.RemoveListener<TimeCheatEvent>(OnTimeCheat);

    void OnTimeCheat(TimeCheatEvent _) => hasCheckedThisSession = false;

    public HomePopupOrder Order => HomePopupOrder.ReactivationBundle;

    public IEnumerator? TryShow()
    {
        if (hasCheckedThisSession) return null;
        hasCheckedThisSession = true;
        if (Config.GameConfig.UIConfig.Screens.ReactivationDlg == null) return null;
        return reactivationBundleSystem.GetClaimableReactivationBundle() is { } bundle ? ShowReactivationBundle(bundle) : null;
    }

    /// <param name="debugCheat">Whether the player gets the gift although it isn't due.</param>
    public IEnumerator ShowReactivationBundle(ReactivationBundleTemplate bundle, bool debugCheat = false)
    {
        Transaction? gift = null;
        // Coins fly from the place where the dialog showed them. The dialog has closed by then, so this object marks the place.
        var source = new SceneObject("Gift", gameCanvas.BottomLayer.Object).Add<UIRect>();
        yield return screenManager.ShowDialog<ReactivationBundleDialog>(dialog => dialog.Setup(bundle, claimed =>
        {
            gift = claimed;
            if (dialog.CurrencySource is { } picture && picture) source.Object.Position = picture.Object.Position;
        }, debugCheat));
        yield return genericRewardProcess.ShowRewardsProcess(new() { Transaction = gift, CurrencySourceTransform = source });
        source.Object.Destroy();
    }
}
