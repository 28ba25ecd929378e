using Kestrine.Screens.Payments;
using Kestrine.Screens.Popups;
using Vantor;

namespace Kestrine.Screens.Tests;

public sealed class RestoredPurchaseTests : MenusTest
{
    [Fact]
    public void Who_is_at_home_hears_at_once_of_a_purchase_that_fell_through()
    {
        Session<RestoredIAPQueue>().PurchaseDropped();
        Until(() => SceneObject.FindAll<PopupScreen>() is [{ State: ScreenState.Active }, ..] && !Session<InteractionLocker>().Locked);
        Press(SceneObject.FindAll<PopupScreen>()[0].Object, "ButtonA");
        Until(IsHome);
    }
}
