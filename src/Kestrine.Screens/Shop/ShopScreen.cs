using System.Collections;
using Kestrine.Game.UI.Scrolling;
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

    /// <summary>Brings the first such offer into the middle.</summary>
    public IEnumerator ScrollToItem(Func<IShopItem, bool> isWanted)
    {
        if (dynamicContentElement.Elements.FirstOrDefault(element => element.Item is { } item && isWanted(item)) is not { } wanted) yield break;
        for (var time = 0f; time < 0.5f && wanted; time += Time.Delta)
        {
            var onScreen = wanted.Rect.ScreenArea;
            if (!scrollRect.Content!.ScreenToLocal(onScreen.Min + onScreen.Size / 2, out var middle)) yield break;
            var goal = scrollRect.GetVerticalLerpValForCentredChildPosition(middle.Y);
            scrollRect.NormalizedPosition = scrollRect.NormalizedPosition with { Y = float.Lerp(scrollRect.NormalizedPosition.Y, goal, Math.Min(1, Time.Delta * 12)) };
            yield return null;
        }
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
