/*
 * Registers the payment test dialog and a console entry that opens it. The dialog is always
 * registered, but the menu is bound only if a payment service resolves, so without one nothing
 * here opens the dialog.
 */
using Kestrine.Online.Payments;
using Kestrine.Workshop.Payments;
using Quillon.UI.Console;

[assembly: Feature<PaymentsTestFeature>]

namespace Kestrine.Workshop.Payments;

/// <summary>Adds the payment tests to the console's menu, if the game has a payment service.</summary>
public sealed class PaymentsTestFeature : Feature
{
    public override void BindFrontend(DiVantorContainer container)
    {
        if (container.Resolve<IPaymentService>() != null) container.Bind<PaymentsTestMenu>();
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates) =>
        screens.AddDialog<PaymentsTestUI>("workshop/payments_test_ui");
}

sealed class PaymentsTestMenu : IDiDestroyedHandler
{
    const string MenuPath = "Payments";

    [Inject] readonly ScreenManager screenManager = null!;

    [Inject]
    void Listen() => ZephConsole.AddMenu(MenuPath, () =>
    {
        // The console is hidden first so that it doesn't cover the dialog.
        ZephConsole.instance!.Visible = false;
        screenManager.RequestDialog<PaymentsTestUI>(static panel => panel.Populate());
    });

    public void OnDiDestroyed() => ZephConsole.RemoveMenu(MenuPath);
}
