using System.Collections;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Promotions;

/// <summary>Looks once, each time when the player comes to the menus, whether a gift waits for them.</summary>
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

    /// <summary>The bus lives longer than a session.</summary>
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
        // Coins fly from where they were seen, although the dialog has gone by then.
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
