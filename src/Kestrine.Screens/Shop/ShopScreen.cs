using Kestrine.Game.Sound;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Shop;

/// <summary>One long page with all that gems and coins can buy.</summary>
public sealed class ShopScreen : UIAnimationScreen, IBackButtonHandler
{
    [Inject] readonly MainMenuController mainMenuController = null!;

    [Authored] ScrollView scrollRect = null!;
    [Authored] ShopScreenDynamicContentElement dynamicContentElement = null!;
    [Authored] AudioFocusAreaController shopScreenAudioController = null!;

    public override string AnalayticsTrackingName => "ShopScreen";
    public ShopScreenDynamicContentElement Content => dynamicContentElement;

    [Inject]
    void Listen(Signal<ShopItemDetailsDialogEvent> itemDetailsDialogSignal)
    {
        dynamicContentElement.Rebuilt += () => shopScreenAudioController.Setup(dynamicContentElement.Elements.Where(static element => element.HasMusic));
        // An offer's details have music of their own.
        itemDetailsDialogSignal.Add(change => shopScreenAudioController.SetEnabled(!change.Opened && State == ScreenState.Active), this);
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        shopScreenAudioController.SetEnabled(true);
    }

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        scrollRect.NormalizedPosition = Vector2.UnitY;
    }

    public bool OnBackButton()
    {
        coroutineRunner.StartCoroutine(mainMenuController.StartFlow(MainMenuModel.Tab.Main));
        return false;
    }

    public override void Close(Action? onComplete = null)
    {
        shopScreenAudioController.SetEnabled(false);
        base.Close(onComplete);
    }
}
