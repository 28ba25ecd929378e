/*
 * Checks how RestoredIAPQueue tells the player about dropped and restored payments. Each test
 * hands the queue a result and then waits with Until for the popup to become active, since dialogs
 * take time to open and close. Where a test presses something, it first waits until
 * InteractionLocker has released the input.
 */
using Kestrine.Rules.Rewards;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Settings;

namespace Kestrine.Screens.Tests;

public sealed class RestoredPurchaseTests : MenusTest
{
    [Theory, InlineData(false), InlineData(true)]
    public void A_failed_purchase_is_reported_at_once_if_the_home_screen_is_open(bool goesBack)
    {
        Session<RestoredIAPQueue>().PurchaseDropped();
        Until(() => SceneObject.FindAll<PopupScreen>() is [{ State: ScreenState.Active }, ..] && !Session<InteractionLocker>().Locked);
        if (goesBack) PressBack();
        else Press(SceneObject.FindAll<PopupScreen>()[0].Object, "ButtonA");
        Until(IsHome);
    }

    [Fact]
    public void Each_restored_payment_is_announced_separately()
    {
        var rewards = Session<IRewardSystem>();
        foreach (var gems in (ReadOnlySpan<int>)[31, 47])
        {
            var payment = rewards.CreateTransaction(RewardSource.IAP);
            rewards.AddRewardFromTemplate(new CurrencyRewardTemplate(Config.GameConfig.Root)
            {
                Currency = Config.GameConfig.CommonCurrencies.HardCurrency, Amount = gems,
            }, payment, null);
            payment.Complete();
            Session<RestoredIAPQueue>().IAPsRestoredSuccessfully([payment]);
        }
        foreach (var gems in (ReadOnlySpan<string>)["31", "47"])
        {
            PopupScreen? popup = null;
            Until(() => popup = FindOpen<PopupScreen>());
            Until(() => !Session<InteractionLocker>().Locked);
            // Collects which of the two amounts the popup mentions. Exactly one may remain, so a
            // popup that adds up or lists both payments fails, and so does a wrong order.
            Assert.Equal([gems], new[] { "31", "47" }.Where(
                amount => popup!.Object.GetAllInChildren<TamberText>().Any(text => text.Text.Contains(amount))));
            Press(popup!.Object, "ButtonA");
            // Without this wait, the next round could find the same popup again while it is still
            // closing.
            Until(() => popup.State != ScreenState.Active);
        }
    }

    [Fact]
    public void The_popup_for_a_pending_purchase_can_close_other_dialogs()
    {
        var flags = Config.GameConfig.FeatureFlags;
        flags.PendingIAPClaimDialogClosesAllOthers = Config.GameConfig.FeatureFlagGroups.First(static group => group.id == "on");
        Session<ScreenManager>().RequestDialog<OptionsDialog>();
        Until(() => SceneObject.FindAll<OptionsDialog>() is [{ State: ScreenState.Active }, ..]);
        Session<RestoredIAPQueue>().PurchaseDropped();
        // The flag is on only around the call above and is off again before any frame is awaited.
        flags.PendingIAPClaimDialogClosesAllOthers = null;
        Until(() => SceneObject.FindAll<PopupScreen>() is [{ State: ScreenState.Active }, ..]);
    }
}
